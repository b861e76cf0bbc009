#pragma once

#include "testui/Person.h"
#include "ui/screens/Window.h"

/// A real window without the app in it, for single screens and controls.
class WindowTest : public testing::Test {
protected:
    WindowTest();

    /// Makes `screen` the root of a stack that fills the window.
    template <class Screen>
    Screen* show(std::shared_ptr<Screen> screen)
    {
        showInStack(screen);
        return screen.get();
    }
    /// A blank screen without bars, as large as the window.
    View* blankView();

    Window window;

private:
    void showInStack(std::shared_ptr<ViewController> screen);
};

/// Shows the window and waits until it has the keyboard.
void activate(QWindow& window);
