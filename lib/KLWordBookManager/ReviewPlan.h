#pragma once

#include "KLWordBookManager/KLWordBookDb.h"

#include <QSet>

/// The spaced review of the words on show.
///
/// A word's stage is 0 while it waits for the daily quota, 1 to 9 while it is in the plan, each with a longer interval
/// than the last, and -1 once it is learned or taken out. Stage 10 comes only from the server and is never due.
class ReviewPlan {
public:
    /// The next moment at which words fall due, and how many do so within ten seconds of it.
    struct Nearest {
        QDateTime time;
        int count = 0;
    };

    ReviewPlan(KLWordBookDb& store, WordBookUsers users);

    /// Starts words at stage 1 while today's quota lasts, and queues the rest. A word under way keeps its stage.
    bool addRemForWords(const QStringList& words);
    bool setNotRemWords(const QStringList& words);
    /// The word was remembered. False when it has no stage to advance from.
    bool setNextProgressForWord(const QString& word);
    /// Starts queued words as far as today's quota allows.
    bool makeRemWordsToReviewPlan();

    /// Queued ones included.
    QSet<QString> wordsInReviewPlan();
    /// The due words, the most advanced first. Also brings `nearest()` up to date.
    QList<WordEntry> getNeedRemWords(int limit);
    static Nearest nearest();

private:
    void findNearest(const QDateTime& now);

    KLWordBookDb& store_;
    Database& database_;
    const WordBookUsers users_;
};
