#pragma once

#include "ui/screens/ViewController.h"

/// A stack of screens. The stack changes at once; the slide, and with it did-appear and did-disappear, follow.
/// A popped screen is released after its slide, never inside the call that popped it.
class NavigationController : public ViewController {
public:
    using Stack = std::vector<std::shared_ptr<ViewController>>;

    explicit NavigationController(std::shared_ptr<ViewController> root);
    ~NavigationController() override;

    const Stack& screens() const { return stack_; }
    ViewController* root() const { return stack_.front().get(); }
    ViewController* top() const { return stack_.back().get(); }
    bool contains(const ViewController* screen) const;

    /// A screen that is on the stack already is popped to.
    void push(std::shared_ptr<ViewController> screen, bool animated = true);
    void pop(bool animated = true);
    void popTo(const ViewController* screen, bool animated = true);
    void popToRoot(bool animated = true) { popTo(root(), animated); }
    /// Takes a screen out from anywhere above the root.
    void remove(const ViewController* screen, bool animated = true);

    ViewController* visibleScreen() override { return top()->visibleScreen(); }

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidDisappear(bool animated) override;

private:
    void setStack(Stack stack, bool animated);
    void showTop(bool animated);
    void startSlide(bool animated);
    void finishSlide(bool animated);
    void followSwipe(const PanGesture& pan, Gesture::Phase phase);

    Stack stack_;
    std::shared_ptr<ViewController> shown_;
    std::shared_ptr<ViewController> leaving_;
    bool changing_ = false;
    /// The screen that a swipe from the edge is uncovering.
    std::shared_ptr<ViewController> uncovered_;
    Lifetime sliding_;
};
