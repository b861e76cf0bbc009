/*
 * Follows screens through pushing, popping, presenting and switching tabs, and checks the order of
 * their life-cycle calls. A test screen writes its steps into a shared list, which takeEvents
 * hands over and empties once the window is at rest. The fixture shows a first screen and discards
 * its events, so a test begins with an empty list and one screen on the stack. Background
 * operations and their callbacks are checked here too, as they depend on the life of their screen.
 */
#include "kit/screens/BSBaseViewController.h"
#include "testui/WindowTest.h"
#include "ui/controls/Button.h"
#include "ui/screens/TabBarController.h"

using testing::ElementsAre;
using namespace std::chrono_literals;

namespace {

QStringList events;

QStringList takeEvents()
{
    person::waitForRest();
    // Emptying the list while reading it means that a check sees just the events since the
    // previous one.
    return std::exchange(events, {});
}

class Screen : public BSBaseViewController {
public:
    explicit Screen(QString name) : name_(std::move(name)) { setTitle(name_); }

    std::function<void()> whenAppearing;

private:
    void viewWillAppear(bool animated) override
    {
        BSBaseViewController::viewWillAppear(animated);
        events << name_ + " will appear";
        // The step is taken out before it runs, so it happens on the first appearance alone.
        // Otherwise a screen that comes back would push its successor again.
        if (const auto step = std::exchange(whenAppearing, nullptr))
            step();
    }
    void viewDidAppear(bool) override { events << name_ + " did appear"; }
    void viewWillDisappear(bool animated) override
    {
        BSBaseViewController::viewWillDisappear(animated);
        events << name_ + " will disappear";
    }
    void viewDidDisappear(bool) override { events << name_ + " did disappear"; }
    void willRelease() override { events << name_ + " released"; }

    QString name_;
};

class Navigation : public WindowTest {
protected:
    void SetUp() override
    {
        root = show(makeScreen<Screen>("A"));
        stack = root->navigationController();
        takeEvents();
    }

    Screen* root = nullptr;
    NavigationController* stack = nullptr;
};

TEST_F(Navigation, ChangesTheStackAtOnceAndReleasesAScreenAfterItHasGone)
{
    root->push(makeScreen<Screen>("B"));
    // The stack has changed before the animation has run; the life-cycle steps follow it.
    EXPECT_EQ(stack->screens().size(), 2u);
    EXPECT_THAT(takeEvents(), ElementsAre("A will disappear", "B will appear", "A did disappear", "B did appear"));

    person::tap("返回");
    EXPECT_EQ(stack->top(), root);
    // The release comes last, after the screen beneath has fully appeared.
    EXPECT_THAT(takeEvents(),
                ElementsAre("B will disappear", "A will appear", "B did disappear", "A did appear", "B released"));
}

TEST_F(Navigation, KeepsStepsInPairsWhenChangesOvertakeEachOther)
{
    const auto second = makeScreen<Screen>("B");
    // While B is still appearing it pushes C, then both are popped and B is pushed again, with no
    // pause between. Holding B in "second" keeps it from being released by the pop, so the same
    // screen can return.
    second->whenAppearing = [&] { second->push(makeScreen<Screen>("C")); };
    root->push(second);
    stack->popToRoot();
    root->push(second);

    const QStringList seen = takeEvents();
    // Picks out the steps of one screen and strips its name. The order between B and C is left
    // open; what must hold is that each "will" is followed by its own "did" before the next
    // begins.
    const auto of = [&](const char* name) { return seen.filter(name).replaceInStrings(name, "").join(','); };
    EXPECT_EQ(of("B "), "will appear,did appear,will disappear,did disappear,will appear,did appear");
    EXPECT_EQ(of("C "), "will appear,did appear,will disappear,did disappear,released");
    EXPECT_EQ(second->frameView()->frame(), window.rootView()->bounds());
    EXPECT_TRUE(person::sees("B"));
    EXPECT_FALSE(person::sees("A") || person::sees("C"));
}

TEST_F(Navigation, GoesBackByEscapeAndByASwipeThatComesFarEnough)
{
    root->push(makeScreen<Screen>("B"), false);
    root->push(makeScreen<Screen>("C"), false);
    takeEvents();

    // A swipe of 55 units is not enough: the screen slides back to 0, and no life-cycle call may
    // be made for a return that did not happen.
    person::drag({5, 300}, {60, 300});
    EXPECT_THAT(takeEvents(), testing::IsEmpty());
    EXPECT_EQ(stack->top()->frameView()->x(), 0);
    EXPECT_FALSE(person::sees("B"));

    person::drag({5, 300}, {250, 300}, 400ms, person::Hand::Finger);
    EXPECT_THAT(takeEvents(), testing::Contains("C released"));
    person::press(Qt::Key_Escape);
    EXPECT_THAT(takeEvents(), testing::Contains("B released"));
    // The first screen has nothing beneath it, so Escape does nothing.
    person::press(Qt::Key_Escape);
    EXPECT_THAT(takeEvents(), testing::IsEmpty());
}

TEST_F(Navigation, APresentedScreenCoversTheOthersUntilItIsDismissed)
{
    int taps = 0;
    root->view()->add<Button>("behind", Button::Kind::Primary, [&] { ++taps; })->setFrame(0, 100, 320, 44);
    root->present(makeScreen<NavigationController>(makeScreen<Screen>("M")));
    // The tap comes while M is still arriving. A's view begins 64 below the window's top, so the
    // button's middle is at 64 + 100 + 22 = 186, and the covered button must already be out of
    // reach.
    person::tapAt({160, 186});
    EXPECT_THAT(takeEvents(), ElementsAre("A will disappear", "M will appear", "A did disappear", "M did appear"));

    person::press(Qt::Key_Escape);
    EXPECT_THAT(takeEvents(),
                ElementsAre("M will disappear", "A will appear", "M did disappear", "A did appear", "M released"));
    EXPECT_EQ(taps, 0);
    person::tapAt({160, 186});
    EXPECT_EQ(taps, 1);
}

TEST_F(Navigation, WorkOfAReleasedScreenIsDoneButNotReported)
{
    const auto written = std::make_shared<std::atomic<bool>>(false);
    bool reported = false;
    // Nothing holds this screen once the statement ends. Its work still runs to the end, but
    // neither callback may be called. The flag is shared with the work, which may run after the
    // statement is over.
    makeScreen<Screen>("B")->addOperation([&] { reported = true; }, [written] { *written = true; },
                                          [&] { reported = true; });
    settle();
    EXPECT_TRUE(*written);
    EXPECT_FALSE(reported);

    QStringList order;
    // What the work returns is passed to the last callback, so "blocked" would mean it ran on the
    // main thread. "returned" comes first because even the opening callback waits for a later
    // turn.
    root->addOperation([&] { order << "begin"; }, [] { return MainQueue::isCurrent(); },
                       [&](bool onMain) { order << (onMain ? "blocked" : "finish"); });
    order << "returned";
    settle();
    EXPECT_THAT(order, ElementsAre("returned", "begin", "finish"));
}

TEST_F(Navigation, TheTabBarComesAndGoesWithTheScreenThatHidesIt)
{
    const auto tabs = makeScreen<TabBarController>();
    tabs->addTab("一", "book", [] { return makeScreen<Screen>("first"); });
    tabs->addTab("二", "cloud", [] { return makeScreen<Screen>("second"); });
    window.setRootController(tabs);
    // A tab's first screen is made when it is needed, not when the tab is added.
    EXPECT_EQ(tabs->existingRootAt(1), nullptr);
    EXPECT_EQ(tabs->visibleScreen()->view()->height(), 454);

    const auto full = makeScreen<Screen>("full");
    full->setHidesTabBar(true);
    tabs->stackAt(0).push(full);
    person::waitUntilGone("二");
    // The 50 units between 454 and 504 are the tab bar's height, given to the screen that hides
    // it.
    EXPECT_EQ(full->view()->height(), 504);
    takeEvents();

    person::press(Qt::Key_2, Qt::ControlModifier);
    // There is no "full released": the screen stays on the first tab's stack while the second is
    // shown.
    EXPECT_THAT(takeEvents(),
                ElementsAre("full will disappear", "second will appear", "full did disappear", "second did appear"));
    EXPECT_TRUE(person::sees("一"));
}

} // namespace
