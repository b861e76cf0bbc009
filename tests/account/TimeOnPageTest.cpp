/*
 * Checks that a page's time counts only while the app is active.
 */
#include "core/Clock.h"
#include "kit/screens/RunTimeStatBaseViewController.h"
#include "testapp/AppTest.h"

using namespace std::chrono_literals;

TEST_F(AppTest, TimeOnAPageLeavesOutTheBackground)
{
    Clock::set(QDateTime::fromSecsSinceEpoch(1'700'000'000));
    auto& stack = launch().tabViewController().gotoTab(Tab::Settings);
    const auto screen = makeScreen<RunTimeStatBaseViewController>();
    for (int appearance = 0; appearance < 2; ++appearance) {
        stack.push(screen);
        person::waitForRest();
        Clock::advance(5s);
        app->didResignActive();
        Clock::advance(60s);
        app->didBecomeActive();
        Clock::advance(3s);
        stack.pop();
        person::waitForRest();
        // 5 s before and 3 s after the 60 s in the background make 8; the second round would give
        // 16 if appearances added up.
        EXPECT_EQ(screen->duration(), 8);
    }
}
