/*
 * Draws one map pin from a named picture, tinted while it is selected, and puts a number badge on
 * a point whose num is not zero.
 */
#include "pronounce/map/PinView.h"

#include "pronounce/map/KLPronouncePoint.h"
#include "ui/controls/Label.h"
#include "ui/view/Picture.h"

namespace {

constexpr double kBadgeHeight = 16;

} // namespace

PinView::PinView(const KLPronouncePoint& point) : imageName_(point.imageName())
{
    resize(KLPronouncePoint::kPinSize);
    setDrawsContent(true);
    setAccessibleName(point.data->countryName + "的发音");
    if (point.num == 0)
        return;
    auto* badge = add<Label>(QString::number(point.num + 1), Type::tab, Color::white);
    badge->setAlignment(Qt::AlignHCenter);
    badge->setBackgroundColor(Color::danger);
    badge->setCornerRadius(kBadgeHeight / 2);
    // With num at 9 the text is "10", two characters, so the badge is 10 + 6 * 2 = 22 wide.
    badge->setFrame(width() - 12, -3, 10 + 6 * badge->text().size(), kBadgeHeight);
}

void PinView::draw(QPainter& painter)
{
    // A hundred pins may come into sight within one frame.
    static QHash<std::pair<QString, bool>, QImage> drawn;
    // A reference into the shared cache, so filling it here also serves other pins with the same
    // picture and state.
    QImage& image = drawn[{imageName_, isSelected()}];
    if (image.isNull())
        image = Picture::named(imageName_).tinted(isSelected() ? Color::accent : QColor()).toImage();
    painter.drawImage(QPointF(), image);
}
