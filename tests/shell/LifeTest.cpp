/*
 * Checks how the app tells being inactive from being in the background, and what hangs on that
 * difference: which notifications it posts and whether a copied word is announced on the desktop.
 * The window cases move focus between the app's window and a bare QWindow and compare what was
 * heard in order. Two plain tests cover the choice of display platform from environment variables
 * and the end of an observer's lifetime.
 */
#include "core/NotificationCenter.h"
#include "notices/DesktopNotifier.h"
#include "settings/DictSettings.h"
#include "testapp/AppTest.h"
#include "testui/WindowTest.h"
#include "ui/desktop/DisplayServer.h"
#include "util/Notifications.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace Notifications;
using testing::ElementsAre;

namespace {

using Life = AppTest;

TEST_F(Life, AnotherWindowInFrontIsNotTheBackgroundButAClosedWindowIs)
{
    DictSettings::sharedInstance().clipboardQuery.set(true);
    QStringList announced;
    DesktopNotifier::setPresenter([&](const DesktopNotice& notice) { announced << notice.title; });
    Window& window = launch().window();
    Lifetime listening;
    QStringList heard;
    for (const QString& name : {kWillResignActive, kDidBecomeActive, kWillEnterBackground, kWillEnterForeground})
        NotificationCenter::observe(listening, name, [&heard, name] { heard << name; });

    QWindow other;
    activate(other);
    activate(window);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(kWillResignActive, kDidBecomeActive));

    window.close();
    ASSERT_TRUE(waitUntil([&] { return app->isInBackground(); }));
    QGuiApplication::clipboard()->setText("wander");
    EXPECT_TRUE(waitUntil([&] { return announced.contains("wander"); }));
    activate(window);
    EXPECT_THAT(heard, ElementsAre(kWillResignActive, kWillEnterBackground, kWillEnterForeground, kDidBecomeActive));
    // The presenter holds a reference to the local announced, so it must be removed before the
    // case returns.
    DesktopNotifier::setPresenter({});
}

TEST_F(Life, WhatTheWindowLearnsOfTheClipboardAsItComesBackIsNotAnnounced)
{
    DictSettings::sharedInstance().clipboardQuery.set(true);
    QStringList announced;
    DesktopNotifier::setPresenter([&](const DesktopNotice& notice) { announced << notice.title; });
    launch();
    QWindow other;
    activate(other);
    ASSERT_TRUE(waitUntil([&] { return !app->isActive(); }));
    QGuiApplication::clipboard()->setText("wander");
    // Coming to the front shows the window wander, so that word is used up; only journey, copied
    // after it has left again, may be announced.
    activate(app->window());
    activate(other);
    QGuiApplication::clipboard()->setText("journey");
    EXPECT_TRUE(waitUntil([&] { return !announced.isEmpty(); }));
    EXPECT_THAT(announced, ElementsAre("journey"));
    DesktopNotifier::setPresenter({});
}

TEST_F(Life, AWindowThatOpensBehindAnotherIsNotActive)
{
    app = std::make_unique<KemlinDictAppDelegate>();
    app->didFinishLaunching();
    QWindow other;
    activate(other);
    EXPECT_TRUE(waitUntil([&] { return !app->isActive(); }));
    EXPECT_FALSE(app->isInBackground());
}

TEST(Display, IsX11sOnGnomeUnlessThereIsNoneOrTheUserHasChosen)
{
    const auto preferred = [](const QString& desktop, const QString& display, const QString& chosen) {
        QProcessEnvironment variables;
        variables.insert("WAYLAND_DISPLAY", "wayland-0");
        variables.insert("XDG_CURRENT_DESKTOP", desktop);
        variables.insert("DISPLAY", display);
        variables.insert("QT_QPA_PLATFORM", chosen);
        return DisplayServer::preferred(variables);
    };
    EXPECT_EQ(preferred("GNOME", ":0", ""), "xcb;wayland");
    // The desktop variable is a list split by colons, so GNOME has to be found behind ubuntu as
    // well.
    EXPECT_EQ(preferred("ubuntu:GNOME", ":0", ""), "xcb;wayland");
    // An empty answer means no preference: there is no X11 display to use here, a platform is
    // already chosen in the next check, and KDE is not GNOME.
    EXPECT_EQ(preferred("GNOME", "", ""), "");
    EXPECT_EQ(preferred("GNOME", ":0", "wayland"), "");
    EXPECT_EQ(preferred("KDE", ":0", ""), "");
}

TEST(Notices, AClassAndItsBaseBothHearTheSameOne)
{
    Lifetime screen;
    QStringList heard;
    NotificationCenter::observe(screen, kScrollToTop, [&] { heard << "base"; });
    NotificationCenter::observe(screen, kScrollToTop, [&] { heard << "subclass"; });
    NotificationCenter::post(kScrollToTop);
    // The second post comes after the lifetime has ended, so the list must still hold one entry
    // from each observer.
    screen.endLifetime();
    NotificationCenter::post(kScrollToTop);
    EXPECT_THAT(heard, ElementsAre("base", "subclass"));
}

} // namespace
