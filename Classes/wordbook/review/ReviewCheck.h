#pragma once

#include "KLWordBookManager/WordEntry.h"
#include "core/MainQueue.h"

#include <QDate>

#include <optional>

/// Keeps track of the words that are due for review: for the wordbook's tip, its tab's badge and the reminder that
/// comes while the window is not the active one. Main thread only.
class ReviewCheck {
public:
    /// Posted after every check.
    static inline const QString kChecked = QStringLiteral("kReviewChecked");
    /// The key of every reminder, and the entry of its user information by which a click on it is known.
    static inline const QString kReminder = QStringLiteral("review");

    /// The app's argument that opens the review.
    static inline const QString kArgument = QStringLiteral("--review");

    ReviewCheck();

    /// The number of due words differs from the one that was last announced, in this run or an earlier one.
    std::function<void(int count)> onBadge;

    /// Lets queued words into the plan, and checks.
    void rebuildPlan();
    /// From now on a reminder comes whenever words fall due.
    void startReminding();
    void stopReminding();

    /// Checks now, and every five minutes from now on.
    void startReviewTimer();
    /// Checks now; `done` comes once `dueWords()` is up to date.
    void checkReview(Owner owner, std::function<void()> done = {});

    const QList<WordEntry>& dueWords() const { return dueWords_; }
    /// Whether any word is due, or will be.
    bool hasWaitingWords() const;

private:
    void goOnReminding();
    void awaitNextReview();
    void remindOf(qsizetype due);
    void updateBadge();

    QList<WordEntry> dueWords_;
    /// Present while it reminds: how many due words the learner has been told of.
    std::optional<qsizetype> told_;
    /// The day on which queued words were last let into the plan.
    QDate planned_;
    Timer timer_;
    Timer nextReview_;
    Lifetime reminding_;
    Lifetime lifetime_;
};
