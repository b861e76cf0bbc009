/*
 * Shows a short message or a waiting ring in one shared box on the window's toast layer. The
 * static calls make the instance on demand and pass on to showWaitingDialogOnString, which hides
 * what was there, fills in text and picture, lays them out and then starts the ring or the toast.
 * Animations and timers hang on showing_, so renewing it cuts off those of the former showing.
 */
#include "readerchrome/popups/CustomIndicator.h"

#include "readerchrome/skin/NRFontManager.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/view/ScreenReader.h"

namespace {

using namespace std::chrono_literals;

constexpr QSizeF kBox{101, 101};
constexpr QSizeF kHugeBox{182, 182};
constexpr double kPadding = 4;
constexpr double kGap = 8;
constexpr double kPoint = 0.001;
constexpr double kDouble = 2;
constexpr Timing kZoom{300ms};
constexpr auto kStay = 800ms;

// Becomes null by itself when the view is deleted, so the next showing makes a new one.
QPointer<CustomIndicator> instance;

Picture pictureOf(CustomIndicator::Type type)
{
    using enum CustomIndicator::Type;
    switch (type) {
    case LastPage: return Picture::named("icon_endpage");
    case Favoured: return Picture::named("public_shoucang_highLight_normal");
    case Unfavoured: return Picture::named("public_shoucang_normalMode");
    case Comment: return Picture::named("public_pinglun_normalMode");
    case Shared: return Picture::named("picture_share");
    case Downloaded:
    case AllDownloaded: return Picture::named("picture_download");
    case Offline: return Picture::named("public_none");
    default: return {};
    }
}

} // namespace

CustomIndicator::CustomIndicator()
    : box_(add()), activityIndicator_(box_->add<Spinner>(Color::white, Color::idle)),
      imageView_(box_->add<ImageView>()), titleLable_(box_->add<Label>(QString(), ::Type::caption, Color::white))
{
    box_->setBackdrop({.fill = Color::dark, .radius = 7});
    titleLable_->setAlignment(Qt::AlignHCenter);
    titleLable_->setNumberOfLines(0);
    hideWaitingDialog();
}

// Null while there is no window; the callers then drop their message.
CustomIndicator* CustomIndicator::initGlobalInstance()
{
    if (!instance && Window::shared()) {
        instance = new CustomIndicator;
        Window::shared()->layer(Window::Layer::Toasts)->addSubview(instance);
        instance->fillSuperview();
    }
    return instance;
}

void CustomIndicator::uninitGlobalInstance()
{
    if (instance)
        std::exchange(instance, nullptr)->dispose();
}

void CustomIndicator::showLoadingView()
{
    showIndicatorOnTimerWithType(Type::Loading, {});
}

void CustomIndicator::hideLoadingView()
{
    if (instance)
        instance->hideWaitingDialog();
}

void CustomIndicator::showIndicatorOnTimerWithType(Type type, const QString& text)
{
    if (initGlobalInstance())
        instance->showWaitingDialogOnString(text, type);
}

void CustomIndicator::showIndicatorOnTimerString(const QString& text, QSizeF size)
{
    if (initGlobalInstance())
        instance->showWaitingDialogOnString(text, Type::Text, size);
}

void CustomIndicator::showWaitingDialogOnString(const QString& text, Type type, QSizeF customSize)
{
    // Comes first because it also stops the ring and gives input back, so a toast that replaces
    // the ring does not block. For the ring, setBlocks(true) has to come after it.
    hideWaitingDialog();
    titleLable_->setText(text);
    titleLable_->setStyle(NRFontManager::sharedManager().inCurrentFace(titleLable_->style()));
    imageView_->setPicture(pictureOf(type));
    if (type == Type::Loading) {
        arrange(kBox, activityIndicator_->size());
        setBlocks(true);
        showWaitingDialog();
        return;
    }
    // The default size is invalid, with a width of -1, so a Text without a size of its own gets
    // kBox.
    const bool isCustom = type == Type::Text && customSize.width() > 1;
    arrange(isCustom ? customSize : type == Type::Offline ? kHugeBox : kBox, imageView_->picture().size());
    playToast(type == Type::Unfavoured ? kPoint : kDouble);
    ScreenReader::announce(*box_, text);
}

void CustomIndicator::showWaitingDialog()
{
    showing_.renewLifetime();
    // A toast ends with the box at alpha 0, and one that is cut off leaves it halfway, so both
    // values are put back.
    box_->setZoom(1);
    box_->setAlpha(1);
    setHidden(false);
    activityIndicator_->start({});
}

void CustomIndicator::hideWaitingDialog()
{
    showing_.renewLifetime();
    activityIndicator_->stop();
    setBlocks(false);
    setHidden(true);
}

/// The ring or the picture above the text, together in the middle of the box.
void CustomIndicator::arrange(QSizeF boxSize, QSizeF signSize)
{
    box_->resize(boxSize);
    box_->setCenter(bounds().center());
    const double textWidth = boxSize.width() - 2 * kPadding;
    const double gap = signSize.isEmpty() || titleLable_->text().isEmpty() ? 0 : kGap;
    // In a box 101 high, a sign of 30 and a text of 15 give above 38 and top 24. The sign's centre
    // is then at 39 and the text starts at 62.
    const double above = signSize.height() + gap;
    const double textHeight = titleLable_->sizeThatFits({textWidth, boxSize.height() - above}).height();
    const double top = (boxSize.height() - above - textHeight) / 2;

    imageView_->sizeToFit();
    // Both can share the spot, because the picture is empty while the ring turns and the ring is
    // stopped during a toast.
    for (View* sign : std::initializer_list<View*>{imageView_, activityIndicator_})
        sign->setCenter({boxSize.width() / 2, top + signSize.height() / 2});
    titleLable_->setFrame(kPadding, top + above, textWidth, textHeight);
}

void CustomIndicator::setBlocks(bool blocks)
{
    userInteractionEnabled = blocks;
    isModal = blocks;
}

void CustomIndicator::playToast(double startScale)
{
    const auto look = [this](double scale, double alpha) {
        box_->setZoom(scale);
        box_->setAlpha(alpha);
    };
    // Leaves at the opposite scale: a toast that came in from 2 shrinks to 0.001, and one that
    // came from 0.001 grows to 2. It copies look and startScale, as it runs after playToast has
    // returned.
    const auto leave = [=, this] {
        Animation::run(
            showing_, kZoom, [&] { look(kDouble + kPoint - startScale, 0); }, [this](bool) { hideWaitingDialog(); });
    };
    // Set before the box is unhidden, so that it does not flash up in its former state. Coming
    // takes 300 ms, staying 800 ms and leaving 300 ms.
    look(startScale, 0);
    setHidden(false);
    Animation::run(showing_, kZoom, [&] { look(1, 1); }, [=, this](bool) { MainQueue::after(showing_, kStay, leave); });
}
