#pragma once

#include "core/WorkQueues.h"
#include "ui/screens/NavigationBar.h"
#include "ui/screens/NavigationController.h"

class Spinner;

/// The base of the app's screens: a back button, work in the background, and words to the user.
///
/// Requests go through core's Http with the screen as their owner.
class BSBaseViewController : public ViewController {
public:
    /// workQueue().run() with a step before it: `begin` on the main thread (queued, never inside this call),
    /// `operation` on the work queue, then `finish` on the main thread with what the operation returned. The operation
    /// captures values, never `this`: it runs even when the screen has gone.
    template <class Operation, class Finish>
    void addOperation(std::function<void()> begin, Operation operation, Finish finish)
    {
        enqueue(workQueue(), std::move(begin), std::move(operation), std::move(finish));
    }
    template <class Operation, class Finish>
    void addOperation(Operation operation, Finish finish)
    {
        enqueue(workQueue(), {}, std::move(operation), std::move(finish));
    }
    template <class Operation, class Finish>
    void addLowOperation(Operation operation, Finish finish)
    {
        enqueue(lowPriorityQueue(), {}, std::move(operation), std::move(finish));
    }

    /// Onto this screen's stack.
    void push(std::shared_ptr<ViewController> screen, bool animated = true);
    void dissmissSelfAnimated(bool animated = true);

    /// The app-wide waiting sign, until `hideTip` or `displayFailed`, or until the screen is released.
    void displayActivity(const QString& text);
    void displayFailed(const QString& text);
    void hideTip();
    /// The screen's own ring, in the middle of its view.
    void startWaiting();
    void stopWaiting();
    void alert(const QString& title, const QString& message);

    /// These hold for this screen only: the bar comes and goes as screens do.
    void hideTabBarAnimated(bool animated) { setHidesTabBar(true, animated); }
    void showTabBarAnimated(bool animated) { setHidesTabBar(false, animated); }
    /// Likewise the banner that stands on the bar.
    void hideAds() { setHidesAds(true); }
    void showAds() { setHidesAds(false); }
    double tabBarHeight() const override;

    static bool connected();
    static bool WIFIConnected();

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void willRelease() override;

    /// Called at each appearance. What is observed with `whileActive()` as the owner ends by itself at disappearance.
    virtual void registerNotifications() {}
    virtual void unRegisterNotifications() {}
    Owner whileActive() const { return active_; }
    /// The status strip was tapped.
    virtual void scrollToTop() {}

private:
    template <class Operation, class Finish>
    void enqueue(SerialQueue& queue, std::function<void()> begin, Operation operation, Finish finish)
    {
        MainQueue::post(Owner::app(), [&queue, owner = Owner(this), begin, operation, finish] {
            if (begin && owner.alive())
                begin();
            queue.run(owner, operation, finish);
        });
    }

    void setHidesAds(bool hides);

    View* backButton_ = nullptr;
    Spinner* waiting_ = nullptr;
    bool showsActivity_ = false;
    bool hidesAds_ = false;
    Lifetime active_;
};
