#include "ui/screens/TabBarController.h"

#include "ui/screens/TabBar.h"
#include "ui/view/Animation.h"

namespace {

bool leavesRoomForAccessory(const ViewController& screen)
{
    return !screen.hidesTabBar() && screen.tabBarHeight() > Metric::tabBar;
}

} // namespace

TabBarController::TabBarController() : bar_(own<TabBar>())
{
    becomeContainer();
    bar_->onTap = [this](int index) {
        if (index == selected_)
            stackAt(index).popToRoot();
        else
            setSelectedIndex(index);
    };
}

void TabBarController::addTab(const QString& title, const QString& icon,
                              std::function<std::shared_ptr<ViewController>()> makeRoot)
{
    tabs_.push_back({title, std::move(makeRoot), nullptr});
    bar_->addTab(title, icon);
}

NavigationController& TabBarController::stackAt(int index)
{
    Entry& tab = tabs_.at(index);
    if (!tab.stack) {
        tab.stack = makeScreen<NavigationController>(tab.makeRoot());
        adopt(*tab.stack);
    }
    return *tab.stack;
}

ViewController* TabBarController::existingRootAt(int index) const
{
    return tabs_.at(index).stack ? tabs_[index].stack->root() : nullptr;
}

void TabBarController::viewDidLoad()
{
    view()->addSubview(bar_);
    view()->insertSubviewAtBack(stackAt(selected_).frameView());
    bar_->setSelectedIndex(selected_);
    surroundingsChanged(false);
}

void TabBarController::setSelectedIndex(int index)
{
    const int former = std::exchange(selected_, index);
    if (former == index || !isViewLoaded())
        return;
    NavigationController& leaving = stackAt(former);
    NavigationController& arriving = stackAt(index);
    bar_->setSelectedIndex(index);
    view()->insertSubviewAtBack(arriving.frameView());
    leaving.beginAppearance(false, false);
    if (isActive())
        arriving.beginAppearance(true, false);
    leaving.frameView()->removeFromSuperview();
    surroundingsChanged(false);
    leaving.endAppearance(false);
    arriving.endAppearance(false);
    didSelectTab(index);
}

bool TabBarController::keyPressed(const QKeyEvent& key)
{
    if (key.key() == Qt::Key_Escape && !key.isAutoRepeat() && onAccessoryEscape_ &&
        leavesRoomForAccessory(*visibleScreen())) {
        // A copy, since it may take the strip away.
        const auto escape = onAccessoryEscape_;
        escape();
        return true;
    }
    const int index = key.key() - Qt::Key_1;
    if (key.modifiers() != Qt::ControlModifier || index < 0 || index >= int(tabs_.size()))
        return false;
    setSelectedIndex(index);
    return true;
}

void TabBarController::surroundingsChanged(bool animated)
{
    if (!isViewLoaded())
        return;
    const bool hidden = visibleScreen()->hidesTabBar();
    const QPointF place(0, Metric::screenHeight - (hidden ? 0 : Metric::tabBar));
    if (bar_->frame().topLeft() != place) {
        bar_->setHidden(false);
        Animation::runIf(
            animated, this, Motion::arrive, [&] { bar_->setOrigin(place); },
            [this](bool) { bar_->setHidden(bar_->frame().top() >= Metric::screenHeight); });
    }
    placeAccessory(animated);
    ViewController::surroundingsChanged(animated);
}

void TabBarController::setAccessory(View* accessory, std::function<void()> onEscape)
{
    onAccessoryEscape_ = std::move(onEscape);
    if (accessory == accessory_)
        return;
    if (accessory_)
        accessory_->removeFromSuperview();
    accessory_ = accessory;
    if (accessory) {
        view()->addSubview(accessory);
        accessory->stackBefore(bar_);
        accessory->setOrigin(bar_->frame().topLeft());
        accessory->setHidden(bar_->isHidden());
    }
    rearrange(*visibleScreen(), accessory != nullptr);
    surroundingsChanged(true);
}

double TabBarController::tabBarHeight() const
{
    return Metric::tabBar + (accessory_ ? accessory_->height() : 0);
}

void TabBarController::placeAccessory(bool animated)
{
    const QPointF place(0, Metric::screenHeight - (leavesRoomForAccessory(*visibleScreen()) ? tabBarHeight() : 0));
    View* strip = accessory_;
    if (!strip || strip->frame().topLeft() == place)
        return;
    strip->setHidden(false);
    // A click that was meant for what lay there a moment ago must not land on it.
    strip->userInteractionEnabled = false;
    Animation::runIf(
        animated, strip, Motion::arrive, [&] { strip->setOrigin(place); },
        [strip](bool) {
            strip->userInteractionEnabled = true;
            strip->setHidden(strip->frame().top() >= Metric::screenHeight);
        });
}

void TabBarController::willRelease()
{
    for (const Entry& tab : tabs_) {
        if (tab.stack)
            abandon(*tab.stack);
    }
}
