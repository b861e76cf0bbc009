#include "ui/screens/private/StatusBar.h"

#include "core/Clock.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

StatusBar::StatusBar()
    : shadow_(add<Label>(QString(), Type::clock, Color::withOpacity(Color::black, 0.4))),
      time_(add<Label>(QString(), Type::clock)), offline_(add<ImageView>())
{
    setAccessibleRole(QAccessible::StatusBar);
    setAccessibleName("状态栏");
    resize({Metric::screenWidth, Metric::statusBar});
    time_->setFrame(width() / 2 - 30, 0, 60, height());
    time_->setAlignment(Qt::AlignCenter);
    shadow_->setFrame(time_->frame().translated(Metric::hairline(), Metric::hairline()));
    shadow_->setAlignment(Qt::AlignCenter);
    shadow_->setAccessibleRole(QAccessible::NoRole);
    offline_->setFrame(width() - 26, 0, height(), height());
    offline_->setAccessibleName("没有网络");
    offline_->setHidden(true);
    setStyle(StatusBarStyle::Dark);
    showTime();
}

void StatusBar::setStyle(StatusBarStyle style)
{
    const bool light = style == StatusBarStyle::Light;
    setHidden(style == StatusBarStyle::Hidden);
    shadow_->setHidden(!light);
    time_->setTextColor(light ? Color::white : Color::text);
    offline_->setPicture(Picture::icon("wifi_slash", Metric::chevron, light ? Color::white : Color::idle));
}

void StatusBar::setShowsOffline(bool offline)
{
    offline_->setHidden(!offline);
}

void StatusBar::showTime()
{
    const QTime now = Clock::now().time();
    time_->setText(now.toString("HH:mm"));
    shadow_->setText(time_->text());
    minute_.start(std::chrono::seconds(60 - now.second()), [this] { showTime(); });
}
