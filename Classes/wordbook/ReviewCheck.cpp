/*
 * Keeps the list of due words fresh by asking the word book at intervals, after a sync and after a
 * change of account. The answers arrive in `checkReview`, which stores the words, updates the
 * badge and posts `kChecked`; reminders are scheduled from the same answer.
 */
#include "wordbook/ReviewCheck.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "core/Setting.h"
#include "ui/desktop/DesktopNotifier.h"
#include "util/Notifications.h"

namespace {

constexpr std::chrono::minutes kCheckInterval{5};
const Setting<int> announcedCount{"review_words_count_badge"};

} // namespace

ReviewCheck::ReviewCheck()
{
    for (const QString& name : {Notifications::kAccountChanged, WordBookNotification::kSyncDone})
        NotificationCenter::observe(lifetime_, name, [this] { startReviewTimer(); });
}

void ReviewCheck::startReminding()
{
    checkReview(reminding_, [this] { scheduleReminder(); });
}

void ReviewCheck::stopReminding()
{
    // Ends the owner that `startReminding` passed, so a check still under way schedules no
    // reminder.
    reminding_.renewLifetime();
    DesktopNotifier::cancel(kReminder);
    checkReview(lifetime_);
}

void ReviewCheck::rebuildPlan()
{
    KLWordBook::sharedInstance().makeRemWordsToReviewPlan(lifetime_);
    startReviewTimer();
}

void ReviewCheck::startReviewTimer()
{
    timer_.repeat(kCheckInterval, [this] { checkReview(lifetime_); });
    checkReview(lifetime_);
}

void ReviewCheck::checkReview(Owner owner, std::function<void()> done)
{
    // The query lives with this object and not with the caller: if the owner has gone, words and
    // badge are updated and just `done` is skipped.
    KLWordBook::sharedInstance().getNeedRemWords(lifetime_, [this, owner, done](QList<WordEntry> due) {
        dueWords_ = std::move(due);
        updateBadge();
        NotificationCenter::post(kChecked);
        if (done && owner.alive())
            done();
    });
}

void ReviewCheck::updateBadge()
{
    const int count = int(dueWords_.size());
    // Without a handler the count is not stored, so a later check can still announce it once there
    // is one.
    if (!onBadge || count == announcedCount())
        return;
    announcedCount.set(count);
    onBadge(count);
}

void ReviewCheck::scheduleReminder()
{
    const KLWordBook& wordBook = KLWordBook::sharedInstance();
    const std::chrono::seconds wait = wordBook.getNearestReviewTime();
    if (wait == std::chrono::seconds::zero())
        return;
    // Four due now and three at the next time make seven.
    const qsizetype dueThen = dueWords_.size() + wordBook.getNearestReviewNum();
    DesktopNotifier::schedule({.key = kReminder,
                               .title = "复习单词",
                               .body = QStringLiteral("您有%1个单词需要复习").arg(dueThen),
                               .userInfo = {{kReminder, true}}},
                              Clock::now().addSecs(wait.count()));
}
