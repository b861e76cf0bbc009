#pragma once

#include "KLWordBookManager/WordEntry.h"
#include "core/MainQueue.h"

/// Keeps track of the words that are due for review: for the wordbook's tip, its tab's badge and the reminder that
/// comes while the window is not the active one. Main thread only.
class ReviewCheck {
public:
    /// Posted after every check.
    static inline const QString kChecked = QStringLiteral("kReviewChecked");
    /// The key of the reminder, and the entry of its user information by which a click on it is known.
    static inline const QString kReminder = QStringLiteral("review");

    ReviewCheck();

    /// The number of due words differs from the one that was last announced, in this run or an earlier one.
    std::function<void(int count)> onBadge;

    /// Lets queued words into the plan, and checks.
    void rebuildPlan();
    /// Schedules the reminder for the next moment at which words fall due.
    void startReminding();
    void stopReminding();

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
    Lifetime reminding_;
    Lifetime lifetime_;
};
