/*
 * Draws the label as usual and then a line over its text, in the text's colour.
 */
#include "store/parts/StrikeThroughLabel.h"

#include <QPainter>

void StrikeThroughLabel::setStrikeThroughEnabled(bool enabled)
{
    strikeThroughEnabled_ = enabled;
    setNeedsDisplay();
}

void StrikeThroughLabel::draw(QPainter& painter)
{
    Label::draw(painter);
    if (!strikeThroughEnabled_)
        return;
    const double length = sizeThatFits(size()).width();
    const double share = alignment().testFlag(Qt::AlignRight) ? 1 : alignment().testFlag(Qt::AlignHCenter) ? 0.5 : 0;
    // The line is as long as the text, not the label: text 40 wide in a label of 100 starts at 0,
    // 30 or 60.
    painter.fillRect(QRectF((width() - length) * share, Metric::snapped(height() / 2 - 0.5), length, 1), textColor());
}
