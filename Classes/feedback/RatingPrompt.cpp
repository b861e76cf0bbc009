/*
 * Counts significant events in the settings until the question has been asked, and tells through
 * isDue() when there are enough. The caller checks isDue() before ask(), which does not check
 * again.
 */
#include "feedback/RatingPrompt.h"

#include "core/Http.h"
#include "feedback/AppUpdateInfoManager.h"
#include "kit/browser/Links.h"
#include "ui/screens/Alert.h"

namespace {

/// Unless the update check has named a number.
constexpr int kEventsBeforeAsking = 50;

} // namespace

QString RatingPrompt::address() const
{
    return qEnvironmentVariable("KEMLIN_RATING_ADDRESS", address_());
}

void RatingPrompt::userDidSignificantEvent()
{
    if (!asked_())
        events_.set(events_() + 1);
}

bool RatingPrompt::isDue() const
{
    if (asked_() || !Http::isWebAddress(address()))
        return false;
    // An empty or unreadable number turns into 0, and then the default of 50 holds; "20" makes the
    // question due at the 20th event.
    const int named = AppUpdateInfoManager::sharedInstance().info().event_count_to_rate.toInt();
    return events_() >= (named > 0 ? named : kEventsBeforeAsking);
}

void RatingPrompt::ask()
{
    // Stored before the alert is shown, so the question counts as asked even if it goes
    // unanswered.
    asked_.set(true);
    Alert::show(lifetime_, "喜欢 Kemlin 词典吗？", "您的评分能帮助更多人找到它。\n只问这一次。",
                {{"不了，谢谢", Choice::Role::Cancel},
                 {"去评分", Choice::Role::Default, [this] { Links::openInSafari(address()); }}});
}
