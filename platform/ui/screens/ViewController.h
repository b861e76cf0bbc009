#pragma once

#include "ui/view/View.h"

#include <memory>

class NavigationBar;
class NavigationController;

enum class StatusBarStyle { Dark, Light, Hidden };

/// A screen: a view with a life cycle. Made with `makeScreen` and held by `std::shared_ptr`.
///
/// The order is: constructor, `viewDidLoad` (at the first use of `view()`), then any number of times
/// `viewWillAppear`, `viewDidAppear`, `viewWillDisappear`, `viewDidDisappear`, and at last `willRelease`. An override
/// calls the base first.
///
/// The view lies between the navigation bar (or the very top of the window when that is hidden) and the toolbar or
/// the tab bar: 320 × 454 with both bars. It has that size in `viewDidLoad` if the constructor has chosen the bars.
class ViewController : public Lifetime, public std::enable_shared_from_this<ViewController> {
public:
    ViewController();
    virtual ~ViewController();

    View* view();
    bool isViewLoaded() const { return view_ != nullptr; }
    /// From the start of `viewWillAppear` until that of `viewWillDisappear`.
    bool isActive() const;

    /// Makes a view that lives as long as the screen, wherever it is shown.
    template <class T, class... Arguments>
    T* own(Arguments&&... arguments)
    {
        auto* view = new T(std::forward<Arguments>(arguments)...);
        view->setParent(owned_.get());
        return view;
    }

    // ---- What stands around the view. Each screen says what it wants; nothing needs putting back when it leaves.

    NavigationBar* navigationBar();
    void setTitle(const QString& title);
    bool isNavigationBarHidden() const { return navigationBarHidden_; }
    void setNavigationBarHidden(bool hidden, bool animated = false);
    /// A bar between the view and the tab bar, at its own height; null takes it away.
    void setToolbar(View* toolbar, bool animated = false);
    bool hidesTabBar() const { return hidesTabBar_; }
    void setHidesTabBar(bool hides, bool animated = false);
    StatusBarStyle statusBarStyle() const { return statusBarStyle_; }
    void setStatusBarStyle(StatusBarStyle style);
    /// The view with its bars: the size of the window. For what must cover the bars too, as a drop-down list does.
    View* frameView();

    // ---- Neighbours

    /// Null when the screen is on no stack.
    NavigationController* navigationController() const;
    ViewController* parentController() const { return parent_; }
    /// What the tab bar takes at the bottom where it shows, with whatever stands on it.
    virtual double tabBarHeight() const { return parent_ ? parent_->tabBarHeight() : Metric::tabBar; }
    /// The screen inside this one that a person sees: itself, unless it is a container.
    virtual ViewController* visibleScreen() { return this; }

    /// Slides `screen` up over the whole window.
    void present(std::shared_ptr<ViewController> screen, bool animated = true);
    /// Takes away the presented screen that this one is, or is inside.
    void dismiss(bool animated = true);

    /// Asked before a swipe from the left edge starts to take the screen away.
    virtual bool allowsSwipeBack() const { return true; }
    /// Escape, or the back button. Pops the screen, or dismisses it; false when there is nowhere to go.
    virtual bool goBack();

    // ---- For containers

    void beginAppearance(bool appearing, bool animated);
    void endAppearance(bool animated);

protected:
    /// Builds the subviews.
    virtual void viewDidLoad() {}
    virtual void viewWillAppear(bool animated) {}
    virtual void viewDidAppear(bool animated) {}
    virtual void viewWillDisappear(bool animated) {}
    virtual void viewDidDisappear(bool animated) {}
    virtual void viewDidLayoutSubviews() {}
    /// The last reference has gone; the screen is still whole.
    virtual void willRelease() {}
    /// A touch that no view took.
    virtual void touchesBegan(const Touch&) {}
    /// A key that no view of the screen took.
    virtual bool keyPressed(const QKeyEvent&) { return false; }

    /// For containers: they have no bars of their own, and tell their children where the tab bar begins.
    void becomeContainer();
    void adopt(ViewController& child) { child.parent_ = this; }
    static void abandon(ViewController& child) { child.parent_ = nullptr; }
    static void rearrange(ViewController& child, bool animated) { child.arrange(animated); }
    virtual bool hasTabBar() const { return parent_ && parent_->hasTabBar(); }
    /// The visible screen, or what it wants around it, has changed. Travels outwards to the window.
    virtual void surroundingsChanged(bool animated);

private:
    template <class T, class... Arguments>
    friend std::shared_ptr<T> makeScreen(Arguments&&...);
    class RootView;
    enum class Appearance { Gone, Appearing, Shown, Disappearing };

    static void release(ViewController* screen);
    void arrange(bool animated);

    std::unique_ptr<QObject> owned_;
    ViewController* parent_ = nullptr;
    View* frame_ = nullptr;
    View* view_ = nullptr;
    NavigationBar* navigationBar_ = nullptr;
    View* toolbar_ = nullptr;
    Appearance appearance_ = Appearance::Gone;
    StatusBarStyle statusBarStyle_ = StatusBarStyle::Dark;
    bool navigationBarHidden_ = false;
    bool hidesTabBar_ = false;
    bool isContainer_ = false;
};

/// The screen's lifetime ends before any of its members does.
template <class T, class... Arguments>
std::shared_ptr<T> makeScreen(Arguments&&... arguments)
{
    return std::shared_ptr<T>(new T(std::forward<Arguments>(arguments)...), &ViewController::release);
}
