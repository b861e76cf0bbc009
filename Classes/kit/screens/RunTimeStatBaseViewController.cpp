/*
 * Adds up the spans in which the screen is on show and the app is active. `startTime_` is set only
 * while a span runs; `pageInterupt` closes it into `duration_` and `pageResume` opens the next.
 */
#include "kit/screens/RunTimeStatBaseViewController.h"

#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "util/Notifications.h"

void RunTimeStatBaseViewController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    duration_ = 0;
    startTime_ = Clock::seconds();
    NotificationCenter::observe(whileActive(), Notifications::kWillResignActive, [this] { pageInterupt(); });
    NotificationCenter::observe(whileActive(), Notifications::kDidBecomeActive, [this] { pageResume(); });
}

void RunTimeStatBaseViewController::viewDidDisappear(bool animated)
{
    BSBaseViewController::viewDidDisappear(animated);
    pageInterupt();
}

void RunTimeStatBaseViewController::pageResume()
{
    // A running span keeps its start.
    if (!startTime_)
        startTime_ = Clock::seconds();
}

void RunTimeStatBaseViewController::pageInterupt()
{
    // Emptying the start makes a second interruption add nothing, as when the screen disappears
    // while the app is inactive.
    if (const auto start = std::exchange(startTime_, std::nullopt))
        duration_ += std::max(0.0, Clock::seconds() - *start);
}
