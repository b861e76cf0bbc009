#include "ui/screens/ViewController.h"

#include "ui/screens/NavigationBar.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/view/ScreenReader.h"

/// Passes on to the screen what its views leave alone.
class ViewController::RootView : public View {
public:
    explicit RootView(ViewController& screen) : screen_(screen) {}

    bool touchBegan(const Touch& touch) override
    {
        screen_.touchesBegan(touch);
        return true;
    }

    bool keyPressed(const QKeyEvent& key) override
    {
        if (!screen_.isActive())
            return false;
        return screen_.keyPressed(key) || (key.key() == Qt::Key_Escape && !screen_.isContainer_ && screen_.goBack());
    }

protected:
    void layoutSubviews() override { screen_.viewDidLayoutSubviews(); }

private:
    ViewController& screen_;
};

ViewController::ViewController() : owned_(std::make_unique<QObject>()) {}

ViewController::~ViewController() = default;

void ViewController::release(ViewController* screen)
{
    // Leaving the window ends editing, and the screen must be whole to hear of that.
    if (screen->frame_)
        screen->frame_->removeFromSuperview();
    screen->willRelease();
    screen->endLifetime();
    delete screen;
}

View* ViewController::view()
{
    if (view_)
        return view_;
    frame_ = own<View>();
    frame_->resize({Metric::screenWidth, Metric::screenHeight});
    frame_->setBackgroundColor(isContainer_ ? Color::clear : Color::page);
    view_ = frame_->add<RootView>(*this);
    for (View* bar : std::initializer_list<View*>{toolbar_, navigationBar()})
        if (bar)
            frame_->addSubview(bar);
    arrange(false);
    viewDidLoad();
    return view_;
}

View* ViewController::frameView()
{
    view();
    return frame_;
}

bool ViewController::isActive() const
{
    return appearance_ == Appearance::Appearing || appearance_ == Appearance::Shown;
}

NavigationBar* ViewController::navigationBar()
{
    if (!navigationBar_)
        navigationBar_ = own<NavigationBar>();
    return navigationBar_;
}

void ViewController::setTitle(const QString& title)
{
    navigationBar()->setTitle(title);
}

void ViewController::setNavigationBarHidden(bool hidden, bool animated)
{
    if (std::exchange(navigationBarHidden_, hidden) != hidden)
        arrange(animated);
}

void ViewController::setToolbar(View* toolbar, bool animated)
{
    if (toolbar == toolbar_)
        return;
    if (View* former = std::exchange(toolbar_, toolbar))
        former->removeFromSuperview();
    if (toolbar && !toolbar->parent())
        toolbar->setParent(owned_.get());
    if (toolbar && frame_) {
        frame_->addSubview(toolbar);
        toolbar->stackAfter(view_);
        toolbar->setOrigin(view_->frame().bottomLeft());
    }
    arrange(animated);
}

void ViewController::setHidesTabBar(bool hides, bool animated)
{
    if (std::exchange(hidesTabBar_, hides) == hides)
        return;
    arrange(animated);
    surroundingsChanged(animated);
}

void ViewController::setStatusBarStyle(StatusBarStyle style)
{
    if (std::exchange(statusBarStyle_, style) != style)
        surroundingsChanged(false);
}

void ViewController::becomeContainer()
{
    isContainer_ = true;
    navigationBarHidden_ = true;
}

void ViewController::arrange(bool animated)
{
    if (!view_)
        return;
    // A screen that is built ahead of its push is nearly always bound for a tab.
    const bool inTabs = parent_ ? hasTabBar() : appearance_ == Appearance::Gone;
    const double barHeight = navigationBar_->height();
    const double top = navigationBarHidden_ ? 0 : barHeight;
    const double bottom = Metric::screenHeight - (inTabs && !isContainer_ && !hidesTabBar_ ? tabBarHeight() : 0) -
                          (toolbar_ ? toolbar_->height() : 0);

    navigationBar_->setHidden(false);
    Animation::runIf(
        animated && isActive(), this, Motion::move,
        [&] {
            navigationBar_->setOrigin({0, top - barHeight});
            view_->setFrame(0, top, Metric::screenWidth, bottom - top);
            if (toolbar_)
                toolbar_->setFrame(0, bottom, Metric::screenWidth, toolbar_->height());
        },
        [this](bool) { navigationBar_->setHidden(navigationBarHidden_); });
}

void ViewController::surroundingsChanged(bool animated)
{
    if (parent_)
        parent_->surroundingsChanged(animated);
    else if (frame_ && frame_->window())
        Window::shared()->surroundingsChanged();
}

NavigationController* ViewController::navigationController() const
{
    auto* navigation = dynamic_cast<NavigationController*>(parent_);
    return navigation && navigation->contains(this) ? navigation : nullptr;
}

void ViewController::present(std::shared_ptr<ViewController> screen, bool animated)
{
    Window::shared()->present(std::move(screen), animated);
}

void ViewController::dismiss(bool animated)
{
    const ViewController* outermost = this;
    while (outermost->parent_)
        outermost = outermost->parent_;
    Window::shared()->dismiss(outermost, animated);
}

bool ViewController::goBack()
{
    NavigationController* navigation = navigationController();
    if (navigation && navigation->root() != this) {
        navigation->remove(this);
        return true;
    }
    return Window::shared()->dismiss(navigation ? navigation : this, true);
}

void ViewController::beginAppearance(bool appearing, bool animated)
{
    if (appearing == isActive())
        return;
    view();
    appearance_ = appearing ? Appearance::Appearing : Appearance::Disappearing;
    if (appearing) {
        arrange(false);
        viewWillAppear(animated);
        view_->setNeedsLayout();
        frame_->layoutIfNeeded();
    } else {
        viewWillDisappear(animated);
        frame_->endEditing();
    }
}

void ViewController::endAppearance(bool animated)
{
    if (appearance_ == Appearance::Appearing) {
        appearance_ = Appearance::Shown;
        ScreenReader::placeChanged();
        viewDidAppear(animated);
    } else if (appearance_ == Appearance::Disappearing) {
        appearance_ = Appearance::Gone;
        viewDidDisappear(animated);
    }
}
