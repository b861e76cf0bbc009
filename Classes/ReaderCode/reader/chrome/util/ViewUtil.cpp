/*
 * Helpers for the reader's screens: brightness, snapshots with a caption strip, spinner colours,
 * and screens presented over the window. A brightness goes both to the dimming view, if there is
 * one, and to the setting from which a later view starts. Snapshots are brought to one pixel per
 * point before anything is drawn on them.
 */
#include "readerchrome/util/ViewUtil.h"

#include "core/Setting.h"
#include "readerchrome/util/BrightnessWindow.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Window.h"
#include "ui/view/TextBlock.h"

#include <QPainter>

namespace {

const Setting<double> brightnessSetting{"userBrightness"};

constexpr int kCaptionStrip = 51;
constexpr int kCustomWindowTag = 28712;

QImage withCaptionStrip(const QImage& page, const Picture& logo, QColor logoTitleColor, QColor backgroundColor,
                        bool needMark)
{
    if (page.isNull())
        return {};
    // The canvas has a pixel ratio of 1, so the page needs the same for its size and the offsets
    // below to agree. A page of 750 by 1334 at ratio 2 becomes 375 by 667; with the strip the
    // canvas is 718 high, the logo at 681 and the caption at 680.
    const QImage top = ViewUtil::atScaleOne(page);
    QImage canvas(top.size() + QSize(0, backgroundColor.isValid() ? kCaptionStrip : 0), QImage::Format_RGB32);
    canvas.fill(backgroundColor.isValid() ? backgroundColor : Color::black);
    QPainter painter(&canvas);
    painter.drawImage(0, 0, top);
    // Without a valid background colour there is no strip, and the mark is drawn over the foot of
    // the page itself.
    if (needMark) {
        logo.draw(painter, {QPointF(13, canvas.height() - 37), logo.size()});
        TextBlock("更多好书，尽在书城", Type::detail)
            .draw(painter, QRectF(94, canvas.height() - 38, 150, Type::detail.lineHeight), logoTitleColor);
    }
    return canvas;
}

} // namespace

namespace ViewUtil {

void setScreenBrightness(double level)
{
    // Put as a negation so that NaN, which fails every comparison, is turned away too.
    if (!(level >= 0 && level <= 1))
        return;
    if (BrightnessWindow* dimming = BrightnessWindow::existing())
        dimming->setLevel(level);
    brightnessSetting.set(level);
}

double brightnessValue(double absent)
{
    return brightnessSetting.isSet() ? brightnessSetting() : absent;
}

QImage atScaleOne(const QImage& image)
{
    QImage scaled = image.isNull() ? image
                                   : image.scaled(image.deviceIndependentSize().toSize(), Qt::IgnoreAspectRatio,
                                                  Qt::SmoothTransformation);
    // The pixels now equal the points in number; with a ratio still at 2, 375 pixels would be
    // drawn 187.5 wide.
    scaled.setDevicePixelRatio(1);
    return scaled;
}

void snapImageFromView(Owner owner, View& view, const Picture& logo, QColor logoTitleColor, QColor backgroundColor,
                       bool needMark, std::function<void(const QImage&)> take)
{
    // The lambda holds copies, so it does not depend on the caller's arguments when the snapshot
    // arrives. A null snapshot reaches `take` as a null image.
    view.snapshot(owner, [=, take = std::move(take)](const QImage& image) {
        take(withCaptionStrip(image, logo, logoTitleColor, backgroundColor, needMark));
    });
}

void setIndicatorStyle(IndicatorStyle style, Spinner& indicator)
{
    if (style == IndicatorStyle::Gray)
        indicator.setColors(Color::idle, Color::track);
    else
        indicator.setColors(Color::white, Color::idle);
}

void addCustomWindowOpenController(std::shared_ptr<ViewController> screen)
{
    // Tagged before the pointer is moved away. By this tag removeCustomWindowController() knows
    // the screens opened here and leaves others alone.
    screen->frameView()->tag = kCustomWindowTag;
    Window::shared()->present(std::move(screen), true);
}

bool removeCustomWindowController(ViewController& screen, bool animated)
{
    if (!screen.isViewLoaded() || screen.frameView()->tag != kCustomWindowTag)
        return false;
    // Cleared before dismissing, so a second call for the same screen returns false.
    screen.frameView()->tag = 0;
    return Window::shared()->dismiss(&screen, animated);
}

} // namespace ViewUtil
