/*
 * Measures how long a screen is on show and logs it when the screen disappears. Appearing starts
 * the clock, the window's notifications collect the inactive time, and flushing subtracts it and
 * starts over.
 */
#include "readerchrome/util/CommonViewController.h"

#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "util/Notifications.h"

CommonViewController::CommonViewController()
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    // A second notice without activation between keeps the earlier time.
    NotificationCenter::observe(this, Notifications::kWillResignActive,
                                [this] { inactiveSince_ = inactiveSince_.value_or(Clock::seconds()); });
    NotificationCenter::observe(this, Notifications::kDidBecomeActive, [this] {
        if (const auto since = std::exchange(inactiveSince_, std::nullopt))
            backgroundHangOnTime_ += Clock::seconds() - *since;
    });
}

void CommonViewController::viewDidAppear(bool animated)
{
    ViewController::viewDidAppear(animated);
    residentTimeReset();
}

void CommonViewController::viewDidDisappear(bool animated)
{
    ViewController::viewDidDisappear(animated);
    residentTimeFlush();
}

void CommonViewController::residentTimeReset()
{
    startTime_ = Clock::seconds();
    backgroundHangOnTime_ = 0;
    inactiveSince_.reset();
}

void CommonViewController::residentTimeFlush()
{
    if (!interfaceId.isEmpty() && startTime_) {
        // A screen that goes while the window is inactive is counted up to when that began. Shown
        // at 100, inactive from 130 to 150 and gone at 160, it logs 60 - 20 = 40 seconds; gone at
        // 140, it logs 30. Fractions are dropped.
        const int seconds = int(inactiveSince_.value_or(Clock::seconds()) - *startTime_ - backgroundHangOnTime_);
        qInfo().noquote() << QString("统计： 界面：%1 时长：%2s").arg(interfaceId, QString::number(seconds));
    }
    residentTimeReset();
}
