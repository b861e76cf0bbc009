#pragma once

#include "KLWordBookManager/WordEntry.h"

/// The words that the wordbook screen has loaded, and those of them that its search leaves on show.
class WordList {
public:
    void setGroups(WordGroups groups);
    /// Shows the words that begin with `text`, in any case. It stays in force when the groups are replaced.
    void searchword(const QString& text);

    bool isEmpty() const { return groups_.isEmpty(); }
    bool inSearch() const { return !search_.trimmed().isEmpty(); }

    const WordGroups& shownGroups() const { return shown_; }
    QStringList shownWords() const;
    /// Shown or not, in the order of the list.
    QList<WordEntry> allEntries() const;

private:
    WordGroups groups_;
    WordGroups shown_;
    QString search_;
};
