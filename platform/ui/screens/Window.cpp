#include "ui/screens/Window.h"

#include "ui/controls/private/CandidatePlace.h"
#include "ui/controls/private/MissedKeys.h"
#include "ui/screens/TabBarController.h"
#include "ui/screens/private/StatusBar.h"
#include "ui/screens/private/TouchRouter.h"
#include "ui/view/Animation.h"
#include "ui/view/Fonts.h"
#include "ui/view/Reach.h"
#include "ui/view/ScreenReader.h"

#include <malloc.h>

namespace {

Window* current = nullptr;

enum class KeyFate { Unused, Taken, Blocked };

KeyFate offerKey(View& view, const QKeyEvent& key)
{
    if (!view.isVisible() || !view.userInteractionEnabled || view.opacity() < 0.01)
        return KeyFate::Unused;
    const QList<View*> inner = view.subviews();
    for (auto subview = inner.crbegin(); subview != inner.crend(); ++subview) {
        if (const KeyFate fate = offerKey(**subview, key); fate != KeyFate::Unused)
            return fate;
    }
    return view.keyPressed(key) ? KeyFate::Taken : view.isModal ? KeyFate::Blocked : KeyFate::Unused;
}

/// Left alone, the allocator learns to put whole-screen pictures on the heap, where it cannot reuse the holes that
/// aligned ones leave: every turned page would cost 2 MB for good. The price is that each large block is fresh memory
/// from the kernel, so what changes with every frame should not be painted into one: see `ImageMosaic`.
void keepPicturesOffTheHeap()
{
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 512 << 10);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
#endif
}

} // namespace

void Window::prepare()
{
    // Views draw with their own members, which belong to the main thread.
    qputenv("QSG_RENDER_LOOP", "basic");
    // Qt would make an OpenGL context only to learn whether other threads may draw.
    qputenv("QT_OPENGL_NO_SANITY_CHECK", "1");
    // Qt has FreeType thicken the strokes of these fonts, for a gamma correction that is not made when drawing into a
    // transparent picture. The pages' text is not thickened.
    qputenv("FREETYPE_PROPERTIES",
            qgetenv("FREETYPE_PROPERTIES") + " cff:darkening-parameters=500,0,1000,0,1500,0,2000,0");
    keepPicturesOffTheHeap();
}

Window::Window() : fontList_(Fonts::readListAhead()), root_(new View)
{
    current = this;
    ScreenReader::install();
    connect(this, &QQuickWindow::activeFocusItemChanged, ScreenReader::placeChanged);
    CandidatePlace::correct();
    const QSize size(int(Metric::screenWidth), int(Metric::screenHeight));
    resize(size);
    setMinimumSize(size);
    setMaximumSize(size);
    setColor(Color::page);

    root_->setParentItem(contentItem());
    root_->resize(size);
    for (View*& each : layers_) {
        each = root_->add();
        each->fillSuperview();
        each->passesTouches = true;
    }
    layer(Layer::Dimming)->userInteractionEnabled = false;
    statusBar_ = layer(Layer::StatusBar)->add<StatusBar>();
    statusBar_->addGesture<TapGesture>([this] {
        if (onStatusBarTapped)
            onStatusBarTapped();
    });
    touches_ = std::make_unique<TouchRouter>(*root_);
    connect(this, &QQuickWindow::frameSwapped, this, [this] { hasDrawn_ = true; }, Qt::SingleShotConnection);
    afterFirstFrame(this, ScreenReader::waitForOne);
}

Window::~Window()
{
    endLifetime();
    finishTransition();
    touches_.reset();
    while (!controllers_.empty()) {
        const auto controller = controllers_.back();
        controller->beginAppearance(false, false);
        controller->endAppearance(false);
        controllers_.pop_back();
    }
    current = nullptr;
    delete root_;
}

Window* Window::shared()
{
    return current;
}

void Window::afterFirstFrame(Owner owner, std::function<void()> step)
{
    const auto post = [owner, step = std::move(step)] { MainQueue::post(owner, step); };
    if (hasDrawn_)
        post();
    else
        connect(this, &QQuickWindow::frameSwapped, this, post, Qt::SingleShotConnection);
}

// ---- Screens

void Window::setRootController(std::shared_ptr<ViewController> controller)
{
    finishTransition();
    for (const auto& former : std::exchange(controllers_, {controller})) {
        former->beginAppearance(false, false);
        former->frameView()->removeFromSuperview();
        former->endAppearance(false);
    }
    layer(Layer::Screens)->addSubview(controller->frameView());
    controller->beginAppearance(true, false);
    surroundingsChanged();
    controller->endAppearance(false);
}

ViewController* Window::rootController() const
{
    return controllers_.empty() ? nullptr : controllers_.front().get();
}

ViewController* Window::visibleScreen() const
{
    return controllers_.empty() ? nullptr : controllers_.back()->visibleScreen();
}

void Window::present(std::shared_ptr<ViewController> screen, bool animated)
{
    finishTransition();
    if (std::ranges::find(controllers_, screen) != controllers_.end())
        return;
    const auto covered = controllers_.back();
    controllers_.push_back(screen);
    View* sheet = screen->frameView();
    layer(Layer::Screens)->addSubview(sheet);
    sheet->setOrigin({0, Metric::screenHeight});
    sheet->userInteractionEnabled = true;
    covered->frameView()->userInteractionEnabled = false;
    covered->beginAppearance(false, animated);
    screen->beginAppearance(true, animated);
    transition(
        animated, [sheet] { sheet->setOrigin({0, 0}); },
        [covered, screen, animated] {
            covered->endAppearance(animated);
            screen->endAppearance(animated);
        });
}

bool Window::dismiss(const ViewController* screen, bool animated)
{
    finishTransition();
    const auto first = std::ranges::find(controllers_, screen, &std::shared_ptr<ViewController>::get);
    if (first == controllers_.end() || first == controllers_.begin())
        return false;
    const std::vector leaving(first, controllers_.end());
    controllers_.erase(first, controllers_.end());
    const auto uncovered = controllers_.back();
    leaving.back()->frameView()->userInteractionEnabled = false;
    uncovered->frameView()->userInteractionEnabled = true;
    leaving.back()->beginAppearance(false, animated);
    uncovered->beginAppearance(true, animated);
    transition(
        animated,
        [&leaving] {
            for (const auto& each : leaving)
                each->frameView()->setOrigin({0, Metric::screenHeight});
        },
        [leaving, uncovered, animated] {
            for (const auto& each : leaving)
                each->frameView()->removeFromSuperview();
            leaving.back()->endAppearance(animated);
            uncovered->endAppearance(animated);
            // Released outside the call that dismissed them.
            MainQueue::post(Owner::app(), [leaving] {});
        });
    return true;
}

void Window::dismissAll()
{
    if (controllers_.size() > 1)
        dismiss(controllers_[1].get(), false);
}

void Window::transition(bool animated, const std::function<void()>& changes, std::function<void()> finish)
{
    finishTransition_ = std::move(finish);
    surroundingsChanged();
    Animation::runIf(animated, transition_, Motion::arrive, changes, [this](bool) { finishTransition(); });
}

void Window::finishTransition()
{
    transition_.renewLifetime();
    if (const auto finish = std::exchange(finishTransition_, nullptr))
        finish();
}

// ---- Around the screens

void Window::surroundingsChanged()
{
    const ViewController* screen = visibleScreen();
    if (!screen)
        return;
    statusBar_->setStyle(screen->statusBarStyle());
    if (inputBar_) {
        const bool aboveTabs = dynamic_cast<TabBarController*>(controllers_.back().get()) && !screen->hidesTabBar();
        const double bottom = Metric::screenHeight - (aboveTabs ? screen->tabBarHeight() : 0);
        inputBar_->setFrame(0, bottom - inputBar_->height(), Metric::screenWidth, inputBar_->height());
    }
}

void Window::dockInputBar(View* bar)
{
    if (inputBar_ && inputBar_ != bar)
        inputBar_->setParentItem(nullptr);
    inputBar_ = bar;
    if (bar)
        layer(Layer::InputBar)->addSubview(bar);
    surroundingsChanged();
}

void Window::setShowsOffline(bool offline)
{
    statusBar_->setShowsOffline(offline);
}

// ---- Input

void Window::cancelTouch()
{
    touches_->cancel();
}

bool Window::event(QEvent* event)
{
    if (!touches_)
        return QQuickWindow::event(event);
    if (event->type() == QEvent::KeyPress) {
        handleKey(static_cast<QKeyEvent*>(event));
        return true;
    }
    if (event->isPointerEvent() || event->type() == QEvent::TouchCancel) {
        if (touches_->route(static_cast<QPointerEvent*>(event)))
            return true;
    }
    return QQuickWindow::event(event);
}

void Window::handleKey(QKeyEvent* key)
{
    if (MissedKeys::offerIfWaiting(*key))
        return;
    QQuickItem* focused = activeFocusItem();
    const bool isTab = (key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab) &&
                       !(key->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    // Texts and pages that have the focus do this by themselves.
    if (const View* view = viewAround(focused); isTab && (!view || view == focused || !isReachable(*view)))
        return moveFocus(focused ? *focused : *contentItem(), key->key() == Qt::Key_Tab);
    // A page would keep these to itself, and under an alert nothing may be typed.
    const bool composing = focused && !focused->property("preeditText").toString().isEmpty();
    const bool alerted = !layer(Layer::Alerts)->childItems().isEmpty();
    const bool screensFirst = (!composing && key->key() == Qt::Key_Escape) || key->matches(QKeySequence::Find) ||
                              (alerted && !isTab && !layer(Layer::Alerts)->isAncestorOf(focused));
    if (screensFirst && offerKey(*root_, *key) != KeyFate::Unused)
        return;
    key->ignore();
    QQuickWindow::event(key);
    if (!key->isAccepted() && !screensFirst)
        key->setAccepted(offerKey(*root_, *key) == KeyFate::Taken);
}
