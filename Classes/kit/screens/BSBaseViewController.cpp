/*
 * Gives a screen its back button, its waiting signs and observers that last from one appearance to
 * the next disappearance. Those observers hang on `active_`, which is renewed at each
 * disappearance and ended at release. `showsActivity_` remembers whether this screen has asked for
 * the app-wide sign.
 */
#include "kit/screens/BSBaseViewController.h"

#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "ui/controls/Button.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "util/Notifications.h"

void BSBaseViewController::viewDidLoad()
{
    backButton_ =
        NavigationBar::iconButton(Picture::icon("chevron_left", Metric::toolbarIcon), "返回", [this] { goBack(); });
    navigationBar()->setLeftItem(backButton_);
}

void BSBaseViewController::viewWillAppear(bool)
{
    // The root of a tab has nowhere to go back to.
    const NavigationController* stack = navigationController();
    // Decided anew at each appearance. A root without a tab bar keeps its button, and so does a
    // screen outside a stack.
    if (backButton_)
        backButton_->setHidden(stack && stack->root() == this && hasTabBar());
    NotificationCenter::observe(active_, Notifications::kScrollToTop, [this] { scrollToTop(); });
    registerNotifications();
}

void BSBaseViewController::viewWillDisappear(bool)
{
    // Renewed, not ended, because the screen may appear again and then observes with the same
    // member.
    active_.renewLifetime();
    unRegisterNotifications();
}

void BSBaseViewController::willRelease()
{
    active_.endLifetime();
    // The sign is shared by the whole app, so a screen that has not asked for it leaves it alone.
    if (showsActivity_)
        hideTip();
}

void BSBaseViewController::push(std::shared_ptr<ViewController> screen, bool animated)
{
    if (NavigationController* stack = navigationController())
        stack->push(std::move(screen), animated);
}

void BSBaseViewController::dissmissSelfAnimated(bool animated)
{
    if (NavigationController* stack = navigationController())
        stack->remove(this, animated);
}

void BSBaseViewController::displayActivity(const QString& text)
{
    showsActivity_ = true;
    Toast::showActivity(text);
}

void BSBaseViewController::displayFailed(const QString& text)
{
    hideTip();
    // The toast is placed in the scene's coordinates, so the middle of the view has to be mapped
    // first.
    Toast::show(text, Toast::kBrief, view()->mapToScene(view()->bounds().center()));
}

void BSBaseViewController::hideTip()
{
    showsActivity_ = false;
    Toast::hideActivity();
}

void BSBaseViewController::startWaiting()
{
    // Made at the first wait and then kept. The flexible margins hold it in the middle when the
    // view changes size.
    if (!waiting_) {
        waiting_ = view()->add<Spinner>();
        waiting_->autoresizing = FlexibleLeft | FlexibleRight | FlexibleTop | FlexibleBottom;
    }
    waiting_->setCenter(view()->bounds().center());
    // Views added since the last wait would otherwise cover it.
    waiting_->bringToFront();
    waiting_->start();
}

void BSBaseViewController::stopWaiting()
{
    if (waiting_)
        waiting_->stop();
}

void BSBaseViewController::alert(const QString& title, const QString& message)
{
    Alert::show(this, title, message);
}

void BSBaseViewController::setHidesAds(bool hides)
{
    // Set before the two calls below, so that `tabBarHeight()` gives the new height to whatever
    // asks during them.
    hidesAds_ = hides;
    rearrange(*this, true);
    surroundingsChanged(true);
}

double BSBaseViewController::tabBarHeight() const
{
    return hidesAds_ ? Metric::tabBar : ViewController::tabBarHeight();
}

bool BSBaseViewController::connected()
{
    return Reachability::isConnected();
}

bool BSBaseViewController::WIFIConnected()
{
    return Reachability::isWiFi();
}
