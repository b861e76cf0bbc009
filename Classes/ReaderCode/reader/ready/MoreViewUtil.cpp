/*
 * A set of small, mostly independent helpers that change views directly: their frames, fonts,
 * gestures, subviews and brightness. The frame helpers share one function that shifts the edges of
 * a rectangle, and the gesture helpers one template that passes over null. Brightness is the
 * exception to their independence: the level saved by one call is what its counterpart puts back,
 * so the two belong together in that order.
 */
#include "readerready/MoreViewUtil.h"

#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/util/BrightnessWindow.h"
#include "readerchrome/util/ViewUtil.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextInput.h"
#include "ui/lists/TableView.h"
#include "ui/screens/TabBar.h"
#include "ui/screens/TabBarController.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/web/WebView.h"

namespace {

constexpr Timing kPush{std::chrono::milliseconds(350), QEasingCurve::OutQuad};
// The height offered to a text when the caller sets no limit of its own.
constexpr double kHighestLabel = 1000;

// Holds one level, not a stack. Until something is saved, recovering sets full brightness.
double savedBrightness = 1;

template <class Kind, class... Arguments>
Kind* addGesture(View* view, Arguments&&... arguments)
{
    return view ? view->addGesture<Kind>(std::forward<Arguments>(arguments)...) : nullptr;
}

// Each number is added to the edge of its name. Moving the right edge alone by 20 widens a view
// from 100 to 120; moving left and right by 20 shifts it and keeps its width.
void adjust(View* view, double left, double top, double right, double bottom)
{
    if (view)
        view->setFrame(view->frame().adjusted(left, top, right, bottom));
}

/// False when the view is not of that class.
template <class Text>
bool takeReaderFace(View* view)
{
    auto* text = dynamic_cast<Text*>(view);
    if (text)
        text->setStyle(NRFontManager::sharedManager().inCurrentFace(text->style()));
    return text != nullptr;
}

} // namespace

namespace ViewUtil {

Window* keyWindow()
{
    return Window::shared();
}

// ---- Brightness

void tempTopScreenBrightness()
{
    savedBrightness = brightnessValue(1);
    // Uses the dimming window only if there is one already; without it there is nothing to lift.
    if (BrightnessWindow* dimming = BrightnessWindow::existing())
        dimming->setLevel(1);
}

void recoverScreenBrightness()
{
    setScreenBrightness(savedBrightness);
}

// ---- Subviews and gestures

ImageView* showImage(const Picture& image, View* inView, int tag)
{
    if (!inView)
        return nullptr;
    auto* shown = inView->add<ImageView>(image, ImageView::Mode::Stretch);
    shown->fillSuperview();
    shown->tag = tag;
    return shown;
}

View* addViewInView(View* view, int tag)
{
    if (!view)
        return nullptr;
    View* added = view->add();
    added->setFrame(view->bounds());
    added->tag = tag;
    return added;
}

void removeViewOfTag(int tag, View* inView)
{
    // The view itself is spared if the search by tag answers it, so a caller cannot dispose of the
    // container by mistake.
    if (View* found = inView ? inView->viewWithTag(tag) : nullptr; found && found != inView)
        found->dispose();
}

SwipeGesture* addSwipeRightGestureForView(View* view, std::function<void()> action)
{
    return addGesture<SwipeGesture>(view, SwipeGesture::Direction::Right, std::move(action));
}

SwipeGesture* addSwipeLeftGestureForView(View* view, std::function<void()> action)
{
    return addGesture<SwipeGesture>(view, SwipeGesture::Direction::Left, std::move(action));
}

TapGesture* addSingleTapGestureForView(View* view, std::function<void()> action)
{
    // A tap needs a view that takes touches, so this is switched on for good.
    if (view)
        view->userInteractionEnabled = true;
    return addGesture<TapGesture>(view, std::move(action));
}

void removeAllGestureOfView(View* view)
{
    if (view)
        view->removeGestures();
}

// ---- Texts

double updateLabel(Label* label, const std::optional<QString>& text)
{
    return label ? updateLabel(label, text, {label->frame().width(), kHighestLabel}) : 0;
}

double updateLabel(Label* label, const std::optional<QString>& text, QSizeF constrainedSize)
{
    if (!label)
        return 0;
    // No text keeps what the label shows and just measures it again; an empty text clears it.
    if (text)
        label->setText(*text);
    const double height = label->sizeThatFits(constrainedSize).height();
    // The label is rounded up to whole points so that no line is cut, while the answer stays
    // exact: a text 37.2 high gets a label of 38 and returns 37.2.
    label->resize({std::ceil(constrainedSize.width()), std::ceil(height)});
    return height;
}

std::optional<TextStyle> fontWithSize(double size)
{
    // The size gives the line height too: 17 becomes a style of 17 with lines of 23, from 22.95.
    return NRFontManager::fontWithFace(NRFontManager::sharedManager().currentFontDesc(), systemFontOfSize(size));
}

void updateFontOfView(View* view)
{
    // The descent ends at a table and at a view that has taken the face, so subviews of a button
    // or an input are not visited. Other views are just passed through.
    if (!view || dynamic_cast<TableView*>(view) || takeReaderFace<Label>(view) || takeReaderFace<Button>(view) ||
        takeReaderFace<TextInput>(view))
        return;
    for (View* subview : view->subviews())
        updateFontOfView(subview);
}

// ---- Frames

void extentViewByOffsetX(View* view, double offset)
{
    adjust(view, 0, 0, offset, 0);
}

void extentViewByOffsetY(View* view, double offset)
{
    adjust(view, 0, 0, 0, offset);
}

void translateViewByOffsetX(View* view, double offset)
{
    adjust(view, offset, 0, offset, 0);
}

void translateViewByOffsetY(View* view, double offset)
{
    adjust(view, 0, offset, 0, offset);
}

void resetView(View* view, double width)
{
    if (view)
        view->resize({width, view->frame().height()});
}

void translateView(View* view, QPointF origin)
{
    if (view)
        view->setOrigin(origin);
}

void hideTabBar(TabBarController& tabs)
{
    // The bar's top goes to the lower edge of the screen's view, so in a height of 800 it sits at
    // 800, just out of sight.
    const double bottom = tabs.view()->height();
    tabs.tabBar()->setOrigin({tabs.tabBar()->frame().x(), bottom});
}

void showTabBar(TabBarController& tabs)
{
    // Starts from the hidden place, so that repeated calls do not push the bar further up: a bar
    // of 50 in a height of 800 ends at 750 each time.
    hideTabBar(tabs);
    translateViewByOffsetY(tabs.tabBar(), -tabs.tabBar()->height());
}

void hideShadowOfWebView(WebView* page)
{
    if (page)
        page->setPageColor(Color::clear);
}

QColor parserFromString(const QString& hex)
{
    // Anchored at both ends, so that colour names and forms with other lengths, which QColor would
    // accept, come out invalid. The sign stays outside the capture and is put back below.
    static const QRegularExpression form("^#?([0-9a-fA-F]{3}|[0-9a-fA-F]{6})$");
    const QRegularExpressionMatch match = form.match(hex);
    return match.hasMatch() ? QColor('#' + match.captured(1)) : QColor();
}

// ---- Coming and going

void customPresentModalViewAnimationFromViewController(ViewController& from, std::shared_ptr<ViewController> screen)
{
    from.present(std::move(screen));
}

void customDissmissModalViewAnimationFromViewController(ViewController& screen)
{
    screen.dismiss();
}

void addPushAnimationToView(View* view, bool isRight)
{
    if (!view)
        return;
    // The final frame is kept before the view is moved away by its own width. From the right, a
    // view of width 320 at 0 starts at 320 and slides back to 0.
    const QRectF place = view->frame();
    view->setFrame(place.translated(isRight ? place.width() : -place.width(), 0));
    Animation::run(view, kPush, [&] { view->setFrame(place); });
}

} // namespace ViewUtil
