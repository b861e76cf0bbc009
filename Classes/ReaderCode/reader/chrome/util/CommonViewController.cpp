#include "readerchrome/util/CommonViewController.h"

#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "util/Notifications.h"

CommonViewController::CommonViewController()
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    NotificationCenter::observe(this, Notifications::kWillEnterBackground,
                                [this] { inBackgroundSince_ = inBackgroundSince_.value_or(Clock::seconds()); });
    NotificationCenter::observe(this, Notifications::kWillEnterForeground, [this] {
        if (const auto since = std::exchange(inBackgroundSince_, std::nullopt))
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
    inBackgroundSince_.reset();
}

void CommonViewController::residentTimeFlush()
{
    if (!interfaceId.isEmpty() && startTime_) {
        const int seconds = int(inBackgroundSince_.value_or(Clock::seconds()) - *startTime_ - backgroundHangOnTime_);
        qInfo().noquote() << QString("统计： 界面：%1 时长：%2s").arg(interfaceId, QString::number(seconds));
    }
    residentTimeReset();
}
