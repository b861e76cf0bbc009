/*
 * Gives single screens a window that is already active: the constructor shows it and waits, and a
 * screen then becomes its root controller.
 */
#include "testui/WindowTest.h"

#include "ui/screens/NavigationController.h"

WindowTest::WindowTest()
{
    activate(window);
}

void WindowTest::showInStack(std::shared_ptr<ViewController> screen)
{
    window.setRootController(makeScreen<NavigationController>(std::move(screen)));
}

View* WindowTest::blankView()
{
    auto screen = makeScreen<ViewController>();
    screen->setNavigationBarHidden(true);
    screen->setStatusBarStyle(StatusBarStyle::Hidden);
    return show(screen)->view();
}

void activate(QWindow& window)
{
    window.show();
    window.requestActivate();
    // Both states arrive as events, so the main loop has to run before either can hold.
    if (!waitUntil([&] { return window.isActive() && window.isExposed(); }))
        throw std::runtime_error("the window never became active");
}
