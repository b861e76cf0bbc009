/*
 * Fills, sizes and places the bubble that stands over a pin. open() sets the texts and the size,
 * then grows the bubble through standOver(). Later calls to standOver() keep it on a moving pin,
 * even while it grows, because tip_ and grown_ are kept between calls.
 */
#include "pronounce/map/PronounceBubble.h"

#include "pronounce/map/KLPronouncePoint.h"
#include "pronounce/world/GlobalPronounceTableViewCell.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/view/Animation.h"

namespace {

constexpr double kHeight = 52;
constexpr double kGap = 8;
constexpr double kWidestText = 108;
constexpr Timing kGrowth{std::chrono::milliseconds(200), QEasingCurve::OutCubic};

} // namespace

PronounceBubble::PronounceBubble(View& map)
    : map_(map), language_(add<Label>()), infoLabel_(add<Label>(QString(), Type::caption)),
      voteLabel_(add<Label>(QString(), Type::caption, Color::secondary))
{
    setAccessibleName("播放发音");
    setHidden(true);
    setBackgroundColor(Color::card);
    setCornerRadius(Metric::buttonRadius);
    setShadow(Shadows::roundButton);
    add<ImageView>(Picture::named("dict_pronounce_icon"))->setCenter({24, kHeight / 2});
    onStateChanged = [this] { setBackgroundColor(isHighlighted() ? Color::pressed : Color::card); };
}

void PronounceBubble::open(const KLPronounceData& data, bool animated)
{
    language_->setText(data.langName);
    infoLabel_->setText(data.sexName() + "  " + data.countryName);
    showVoteCount(*voteLabel_, data.votes);
    double left = 44;
    for (Label* label : {language_, infoLabel_, voteLabel_}) {
        label->sizeToFit();
        // The capped width is what left moves by: widths of 30, 108 and 40 take it from 44 to 82,
        // 198 and 246.
        label->setFrame(left, 0, std::min(label->width(), kWidestText), kHeight);
        left += label->width() + kGap;
    }
    // standOver() reads width(), so the size is set before grow() runs.
    resize({left - kGap + Metric::margin, kHeight});
    setHidden(false);

    const auto grow = [this](double share) {
        grown_ = share;
        setZoom(share);
        standOver(tip_);
    };
    growing_.renewLifetime();
    grow(animated ? 0 : 1);
    if (animated)
        Animation::tween(growing_, kGrowth, grow);
}

void PronounceBubble::standOver(QPointF tip)
{
    tip_ = tip;
    // It stays whole at the screen's edge for as long as its pin is in sight.
    const double room = map_.width();
    // Half the room at most, so that the lower bound of the clamp below cannot pass its upper one.
    const double half = std::min(width() / 2 + kGap, room / 2);
    const double inSight = std::clamp(tip.x(), 0.0, room);
    // In a room of 400, a bubble 200 wide has a half of 108, and a tip at 50 shifts it by 58. A
    // tip at -30 counts as 0 and shifts it by 108, so the bubble leaves together with its pin.
    const double shift = std::clamp(inSight, half, room - half) - inSight;
    setCenter(tip + QPointF(shift * grown_, -KLPronouncePoint::kPinSize.height() - 4 - grown_ * kHeight / 2));
}
