#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

#include <QUrl>

class ImageView;
class Label;
class TabBarController;
class ViewController;
class WebView;
class Window;

/// The rest of ViewUtil. Main thread only; whatever takes a view does nothing with null.
///
/// Nothing calls it yet: the reader's screens ask the layer itself.
namespace ViewUtil {

// ---- The screen, which is always upright

inline double screenWidth()
{
    return Metric::screenWidth;
}
inline double screenHeight()
{
    return Metric::screenHeight;
}
inline double statusBarHeight()
{
    return Metric::statusBar;
}
inline bool isRetinaScreen()
{
    return Metric::scale() != 1;
}
inline Qt::ScreenOrientation curOrientation()
{
    return Qt::PortraitOrientation;
}
inline bool isPortrait()
{
    return curOrientation() == Qt::PortraitOrientation;
}
inline double curWidth()
{
    return isPortrait() ? screenWidth() : screenHeight();
}
inline double curHeight()
{
    return isPortrait() ? screenHeight() : screenWidth();
}
inline QRectF viewBoundRect()
{
    return {0, 0, screenWidth(), screenHeight()};
}
Window* keyWindow();

/// Full brightness for a while, without forgetting the stored level.
void tempTopScreenBrightness();
void recoverScreenBrightness();

// ---- Pictures. A view's picture comes later, and is null for a view that is in no window.

using TakePicture = std::function<void(const QImage&)>;

void imageFromView(Owner owner, View* view, TakePicture take);
/// One pixel a point.
void noScaleImageFromView(Owner owner, View* view, TakePicture take);
/// `rect` is in points; the picture has all its pixels, and the scale 1.
void imageFromView(Owner owner, View* view, const QRectF& rect, TakePicture take);

/// Coded anew as PNG if the file that it came from is a GIF.
QImage CovertToPng(const QImage& image, const QString& localPath);
QString compatibleImageName(const QString& name);
/// Just covers `size`, in the same proportions.
QImage scaledImage(const QImage& image, QSizeF size, bool opaque = true);

// ---- Subviews and gestures

ImageView* showImage(const Picture& image, View* inView, int tag);
View* addViewInView(View* view, int tag);
void removeViewOfTag(int tag, View* inView);

SwipeGesture* addSwipeRightGestureForView(View* view, std::function<void()> action);
SwipeGesture* addSwipeLeftGestureForView(View* view, std::function<void()> action);
TapGesture* addSingleTapGestureForView(View* view, std::function<void()> action);
void removeAllGestureOfView(View* view);

// ---- Texts

/// Sets the text, if there is one, and fits the label's height to it. Answers the height.
double updateLabel(Label* label, const std::optional<QString>& text);
double updateLabel(Label* label, const std::optional<QString>& text, QSizeF constrainedSize);
/// For sizes that come from a skin or a caller, not from the table of type.
inline TextStyle systemFontOfSize(double size)
{
    return {qRound(size), qRound(size * 1.35)};
}
/// The reader's face; nothing when views cannot draw it.
std::optional<TextStyle> fontWithSize(double size);
/// Gives labels, buttons and text inputs in and below `view` the reader's face at their own size. Tables are left
/// alone.
void updateFontOfView(View* view);

// ---- Frames

void extentViewByOffsetX(View* view, double offset);
void extentViewByOffsetY(View* view, double offset);
void translateViewByOffsetX(View* view, double offset);
void translateViewByOffsetY(View* view, double offset);
void resetView(View* view, double width);
void translateView(View* view, QPointF origin);

void hideTabBar(TabBarController& tabs);
void showTabBar(TabBarController& tabs);
/// Lets what lies behind a page show through it.
void hideShadowOfWebView(WebView* page);

/// "#RGB" or "#RRGGBB", with or without the sign; invalid for anything else.
QColor parserFromString(const QString& hex);

// ---- Coming and going

void customPresentModalViewAnimationFromViewController(ViewController& from, std::shared_ptr<ViewController> screen);
void customDissmissModalViewAnimationFromViewController(ViewController& screen);
/// The view slides into its place from one side.
void addPushAnimationToView(View* view, bool isRight);

// ---- The reading service's styles and scripts, which are never fetched

QStringList getBookCssJsUrls();
/// The address's file name if it is one of theirs; otherwise empty.
QString bookUrlRelativeToken(const QString& url);
/// The packaged copy; empty when the file is none of theirs, or the package has none.
QUrl getLocalFilePathForCachedUrl(const QString& url);

} // namespace ViewUtil
