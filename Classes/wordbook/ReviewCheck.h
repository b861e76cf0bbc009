#pragma once

#include "KLWordBookManager/WordEntry.h"
#include "core/MainQueue.h"

/// Keeps track of the words that are due for review: for the wordbook's tip, its tab's badge and the reminder that
/// comes while the app is in the background. Main thread only.
class ReviewCheck {
public:
    /// Posted after every check.
    static inline const QString kChecked = QStringLiteral("kReviewChecked");
    /// The key of the reminder, and the entry of its user information by which a click on it is known.
    static inline const QString kReminder = QStringLiteral("review");

    ReviewCheck();

    /// The number of due words differs from the one that was last announced, in this run or an earlier one.
    std::function<void(int count)> onBadge;

    /// At launch too. Lets queued words into the plan, and takes the reminder back.
    void willEnterForeground();
    /// Schedules the reminder for the next moment at which words fall due.
    void didEnterBackground();

    /// Checks now, and every five minutes from now on.
    void startReviewTimer();
    /// Checks now; `done` comes once `dueWords()` is up to date.
    void checkReview(Owner owner, std::function<void()> done = {});

    const QList<WordEntry>& dueWords() const { return dueWords_; }

private:
    void scheduleReminder();
    void updateBadge();

    QList<WordEntry> dueWords_;
    Timer timer_;
    Lifetime background_;
    Lifetime lifetime_;
};
