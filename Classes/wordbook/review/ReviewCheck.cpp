/*
 * Asks the wordbook which words are due and spreads the answer: to the badge, to observers and,
 * while reminding, to the desktop. `checkReview` is the centre, reached from the five-minute
 * timer, from account changes and finished syncs, and from callers. A second timer waits for the
 * next words to fall due. Whether `told_` holds a value decides if reminders are given at all.
 */
#include "review/ReviewCheck.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "core/Setting.h"
#include "notices/DesktopNotifier.h"
#include "util/Notifications.h"

namespace {

constexpr std::chrono::minutes kCheckInterval{5};
// A wait of ten minutes is cut into steps of 30 seconds, so after a sleep the clock is soon read
// again.
constexpr std::chrono::milliseconds kLongestWait{30'000};
const Setting<int> announcedCount{"review_words_count_badge"};

} // namespace

ReviewCheck::ReviewCheck()
{
    for (const QString& name : {Notifications::kAccountChanged, WordBookNotification::kSyncDone})
        NotificationCenter::observe(lifetime_, name, [this] { startReviewTimer(); });
}

void ReviewCheck::startReminding()
{
    // `told_` is filled only when the check has answered. With 5 words due at the start nothing is
    // shown; the sixth brings the first reminder.
    checkReview(reminding_, [this] {
        told_ = dueWords_.size();
        awaitNextReview();
    });
}

void ReviewCheck::stopReminding()
{
    // Drops a `startReminding` whose check is still under way; its answer would otherwise fill
    // `told_` again.
    reminding_.renewLifetime();
    told_.reset();
    nextReview_.stop();
    DesktopNotifier::cancel(kReminder);
    checkReview(lifetime_);
}

void ReviewCheck::rebuildPlan()
{
    // Set before the check below, whose answer compares it with today and would otherwise rebuild
    // the plan again and again.
    planned_ = Clock::today();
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
    // The list is brought up to date even if the asker has gone meanwhile; only `done` depends on
    // `owner`.
    KLWordBook::sharedInstance().getNeedRemWords(lifetime_, [this, owner, done](QList<WordEntry> due) {
        dueWords_ = std::move(due);
        updateBadge();
        NotificationCenter::post(kChecked);
        if (told_)
            goOnReminding();
        if (done && owner.alive())
            done();
    });
}

bool ReviewCheck::hasWaitingWords() const
{
    return !dueWords_.isEmpty() || KLWordBook::sharedInstance().getNearestReviewNum() > 0;
}

void ReviewCheck::updateBadge()
{
    const int count = int(dueWords_.size());
    // Without a listener the count is not recorded either, so it is still announced by a later
    // check.
    if (!onBadge || count == announcedCount())
        return;
    announcedCount.set(count);
    onBadge(count);
}

void ReviewCheck::goOnReminding()
{
    // Some may have been reviewed on another device; those that fall due next are news all the same.
    told_ = std::min(*told_, dueWords_.size());
    // If 5 were told and 3 are left, `told_` is now 3, and a fourth word is news again.
    remindOf(dueWords_.size());
    awaitNextReview();
    // Nobody may return for days, and yet the words that were put off are to come.
    if (planned_ != Clock::today())
        rebuildPlan();
}

// Timers stand still while the machine sleeps, so the wall clock is asked again and again.
void ReviewCheck::awaitNextReview()
{
    const KLWordBook& wordBook = KLWordBook::sharedInstance();
    const std::chrono::milliseconds wait = wordBook.getNearestReviewTime();
    if (wait == std::chrono::milliseconds::zero())
        return nextReview_.stop();
    // Fixed in advance so that the reminder need not wait for the next check: 3 due and 2 to come
    // make 5. When that check then finds 5, `remindOf` stays silent.
    const qsizetype dueThen = dueWords_.size() + wordBook.getNearestReviewNum();
    nextReview_.start(std::min(wait, kLongestWait), [this, &wordBook, dueThen] {
        if (wordBook.getNearestReviewTime() > std::chrono::seconds::zero())
            return awaitNextReview();
        remindOf(dueThen);
        checkReview(lifetime_);
    });
}

void ReviewCheck::remindOf(qsizetype due)
{
    // Reads `told_` unasked, so it may run only while reminding; `stopReminding` therefore stops
    // the timer that leads here.
    if (due <= *told_)
        return;
    told_ = due;
    DesktopNotifier::show({.key = kReminder,
                           .title = "复习单词",
                           .body = QStringLiteral("您有%1个单词需要复习").arg(due),
                           .userInfo = {{kReminder, true}}});
}
