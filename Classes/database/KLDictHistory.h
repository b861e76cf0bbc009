#pragma once

#include "core/Database.h"

#include <vector>

/// A word that was looked up.
struct DictQueryHistoryItem {
    /// An encyclopedia lookup is "bk:" followed by the term.
    QString displayWord;
    /// Meaning lines joined by the two characters backslash and n; may be empty.
    QString definition;

    bool deleteFromDB() const;
};

/// A text that was translated.
struct TransHistoryItem {
    QString sentense;
    QString translation;
    /// The index of the language pair.
    int language = 0;

    bool deleteFromDB() const;
};

/// What was looked up and translated, in Documents/historyPro.db. Callable from any thread. When the database cannot
/// be used the lists are empty and every change answers false.
class KLDictHistory {
public:
    explicit KLDictHistory(const QString& path);
    static KLDictHistory& sharedInstance();

    static constexpr int kAll = -1;

    /// Newest first: at most `most` of those that follow the first `skipped`.
    std::vector<DictQueryHistoryItem> getDictHistory(int skipped = 0, int most = kAll) const;
    /// A word that is there already only moves to the top.
    bool addWord(const QString& word, const QString& definition, const QString& json);
    /// For encyclopedia answers; does nothing when either is blank.
    bool addWordWithJsonDefinition(const QString& word, const QString& json);
    bool deleteDictQueryHistory(const DictQueryHistoryItem& item);

    /// Newest first.
    std::vector<TransHistoryItem> getTransHistory() const;
    /// A sentence that is there already for this language pair moves to the top and gets the new translation, unless
    /// that is empty: a failed attempt must not cost the learner the translation that they had.
    bool addTrans(const QString& sentence, const QString& translation, int language);
    bool deleteTransHistory(const TransHistoryItem& item);

private:
    mutable Database database_;
};
