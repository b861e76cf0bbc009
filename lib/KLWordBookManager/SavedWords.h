#pragma once

#include "KLWordBookManager/WordBookAccounts.h"

#include <QSet>

/// Which words are on show, kept in memory: the file may be busy with a long list or a sync when a screen asks.
///
/// Written on the wordbook's queue after the file has taken a change, and asked on any thread.
class SavedWords {
public:
    /// `stored` are in the form that they have in the file.
    void replace(const WordBookUsers& users, QSet<QString> stored);
    void add(const QString& word);
    void remove(const QStringList& words);

    /// False while it still holds the words of other users.
    bool contains(const WordBookUsers& users, const QString& word) const;

private:
    mutable std::mutex mutex_;
    QVariantList accounts_;
    QSet<QString> words_;
};
