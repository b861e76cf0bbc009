#pragma once

#include "ui/screens/ViewController.h"

#include <QQuickWindow>

#include <future>

class StatusBar;
class TouchRouter;

/// The one phone-shaped window. It holds the screens, the layers above them, and hands out all input.
class Window : public QQuickWindow, public Lifetime {
public:
    /// Back to front. A layer takes no touches itself; the views put into it do, except in the last.
    enum class Layer { Screens, InputBar, Overlay, StatusBar, Alerts, Toasts, Dimming };

    /// Settles how Qt draws. Before the application object exists.
    static void prepare();

    Window();
    ~Window() override;

    /// Null while there is none.
    static Window* shared();

    bool hasDrawn() const { return hasDrawn_; }
    /// For work that would hold up the first frame. Never inside this call.
    void afterFirstFrame(Owner owner, std::function<void()> step);

    View* rootView() const { return root_; }
    View* layer(Layer layer) const { return layers_[static_cast<int>(layer)]; }

    void setRootController(std::shared_ptr<ViewController> controller);
    ViewController* rootController() const;
    void present(std::shared_ptr<ViewController> screen, bool animated);
    /// Takes away a presented screen and those above it. False when it is not presented.
    bool dismiss(const ViewController* screen, bool animated);
    void dismissAll();
    /// The screen that a person sees.
    ViewController* visibleScreen() const;

    /// Follows the visible screen's wishes for the status strip and the place of the input bar.
    void surroundingsChanged();
    /// Shows a text input's bar at the bottom of the visible screen; null takes it away.
    void dockInputBar(View* bar);
    void setShowsOffline(bool offline);
    /// Ends the touch that is under way, if any, as cancelled.
    void cancelTouch();

    std::function<void()> onStatusBarTapped;

protected:
    bool event(QEvent* event) override;

private:
    void handleKey(QKeyEvent* key);
    void transition(bool animated, const std::function<void()>& changes, std::function<void()> finish);
    void finishTransition();

    std::future<void> fontList_;
    View* root_;
    std::array<View*, int(Layer::Dimming) + 1> layers_;
    StatusBar* statusBar_;
    std::unique_ptr<TouchRouter> touches_;
    QPointer<View> inputBar_;
    /// The root controller, then those presented over it.
    std::vector<std::shared_ptr<ViewController>> controllers_;
    std::function<void()> finishTransition_;
    bool hasDrawn_ = false;
    Lifetime transition_;
};
