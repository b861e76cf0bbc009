/*
 * Turns the slider's position into a page and names that page in a bubble over the thumb. A drag
 * goes through pageUnderThumb to showBubble; letting go hides the bubble and calls onJump. The
 * bubble's visibility doubles as the sign that a drag is under way, and both the release handler
 * and showPage rely on it. The callbacks are called unchecked, so the owner has to set them before
 * the panel is used.
 */
#include "readerchrome/overlay/ProgressPanel.h"

#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/skin/SkinPalette.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/Slider.h"

namespace {

constexpr double kMargin = 20;
constexpr double kHeight = 60;
constexpr double kHalfThumb = 10;
constexpr double kBubbleHeight = 52;
constexpr double kBubblePadding = 15;
constexpr double kBubbleMargin = 2;
constexpr double kNarrowestTitle = 120;
constexpr double kWidestTitle = 280;

} // namespace

ProgressPanel::ProgressPanel()
    : line_(addHairline(Qt::TopEdge)), sliderProgress_(add<Slider>()),
      buttonJump_(add<Button>(Picture(), "回到跳转前", [this] { onJumpBack(); })), viewProgressTips_(add()),
      background_(viewProgressTips_->add<ImageView>(Picture(), ImageView::Mode::Stretch)),
      arrow_(viewProgressTips_->add<ImageView>()),
      labelProgressTitle_(viewProgressTips_->add<Label>(QString(), Type::value, Color::white)),
      labelProgressPageIndex_(viewProgressTips_->add<Label>(QString(), Type::detail, Color::off))
{
    resize({Metric::screenWidth, kHeight});
    buttonJump_->setFrame(width() - Metric::cardMargin - Metric::touchTarget, 0, Metric::touchTarget, height());
    sliderProgress_->setAccessibleName("阅读进度");
    // The width takes off kMargin because the slider starts there; it ends one card margin short
    // of the button.
    sliderProgress_->setFrame(kMargin, 0, buttonJump_->x() - Metric::cardMargin - kMargin, height());
    sliderProgress_->onChanged = [this](double) {
        if (const auto page = pageUnderThumb())
            showBubble(*page);
    };
    sliderProgress_->onReleased = [this](double) {
        // Without a bubble the thumb has only been touched.
        const auto page = viewProgressTips_->isHidden() ? std::nullopt : pageUnderThumb();
        // Hidden only after the page is read, since the line above tests it, and before onJump, so
        // that a showPage made during the jump moves the thumb instead of reopening the bubble.
        viewProgressTips_->setHidden(true);
        if (page)
            onJump(*page);
    };

    viewProgressTips_->setAccessibleRole(QAccessible::ToolTip);
    viewProgressTips_->userInteractionEnabled = false;
    viewProgressTips_->setHidden(true);
    for (Label* label : {labelProgressTitle_, labelProgressPageIndex_})
        label->setAlignment(Qt::AlignHCenter);
}

void ProgressPanel::showPage(int page, bool canJumpBack)
{
    buttonJump_->setEnabled(canJumpBack);
    // A book without pages puts the thumb at 0 instead of dividing by zero.
    if (const int count = pageCount(); viewProgressTips_->isHidden())
        sliderProgress_->setValue(count > 0 ? double(page) / count : 0);
    else if (const auto held = pageUnderThumb())
        showBubble(*held); // The pages may have been numbered anew.
}

std::optional<int> ProgressPanel::pageUnderThumb() const
{
    const int count = pageCount();
    // Scaling by count - 1 makes the far end the last page, not one past it: of 101 pages, 0.5
    // gives page 50 and 1 gives page 100.
    return count > 0 ? std::optional(int((count - 1) * sliderProgress_->value())) : std::nullopt;
}

void ProgressPanel::showBubble(int page)
{
    labelProgressTitle_->setText(titleOfPage(page));
    labelProgressPageIndex_->setText(QString("%1页").arg(page + 1));
    const QSizeF title = labelProgressTitle_->sizeThatFits({kWidestTitle, kBubbleHeight});
    // A title 150.2 wide is rounded up to 151, and the padding makes the bubble 181.
    const double textWidth = std::max(std::ceil(title.width()), kNarrowestTitle);
    const double wide = textWidth + 2 * kBubblePadding;
    const double high = kBubbleHeight + arrow_->height();

    // The thumb's centre stays half a thumb inside both ends: a slider at 20, 280 wide, has it at
    // 160 for a value of 0.5.
    const double thumb =
        sliderProgress_->x() + kHalfThumb + (sliderProgress_->width() - 2 * kHalfThumb) * sliderProgress_->value();
    // Centred on the thumb, then held inside the panel: a thumb at 30 under a bubble 150 wide
    // would give -45, which becomes 2.
    const double left = std::min(std::max(std::floor(thumb - wide / 2), kBubbleMargin), width() - wide - kBubbleMargin);
    viewProgressTips_->setFrame(left, Metric::cardMargin - high, wide, high);
    background_->setFrame(0, 0, wide, kBubbleHeight);
    // Taking off left turns the panel's coordinates into the bubble's, so the arrow still points
    // at the thumb when the bubble has been held back at an edge.
    arrow_->setOrigin({std::floor(thumb - arrow_->width() / 2 - left), kBubbleHeight});

    const double top = (kBubbleHeight - title.height() - Type::detail.lineHeight) / 2;
    labelProgressTitle_->setFrame(kBubblePadding, top, textWidth, title.height());
    labelProgressPageIndex_->setFrame(kBubblePadding, top + title.height(), textWidth, Type::detail.lineHeight);
    viewProgressTips_->setHidden(false);
}

void ProgressPanel::refreshSkin()
{
    const SkinPalette skin;
    setBackgroundColor(skin.bar);
    line_->setBackgroundColor(skin.line);
    skin.dress(*sliderProgress_);
    skin.dress(*buttonJump_, Picture::icon("arrow_uturn_left"));
    background_->setPicture(skinImage("imageKdbkPageIndicatorBackground"));
    arrow_->setPicture(skinImage("imageKdbkPageIndicatorArrow"));
    // The bubble's height and the arrow's place are worked out from this size, so it has to be set
    // before showBubble runs.
    arrow_->sizeToFit();
    labelProgressTitle_->setStyle(NRFontManager::sharedManager().inCurrentFace(Type::value));
}
