/*
 * Lays the text out with a new `TextBlock` for each measurement and each drawing, so no layout has
 * to be kept in step with the fields. The setters for text, style and colour ask for a redraw only
 * if something differs.
 */
#include "ui/controls/Label.h"

Label::Label(const QString& text, TextStyle style, QColor color) : text_(text), style_(style), color_(color)
{
    setDrawsContent(true);
    setAccessibleRole(QAccessible::StaticText);
}

void Label::setText(const QString& text, const QList<TextSpan>& spans)
{
    if (text == text_ && spans == spans_)
        return;
    text_ = text;
    spans_ = spans;
    setNeedsDisplay();
}

void Label::setStyle(TextStyle style)
{
    if (std::exchange(style_, style) != style)
        setNeedsDisplay();
}

void Label::setTextColor(QColor color)
{
    if (std::exchange(color_, color) != color)
        setNeedsDisplay();
}

void Label::setAlignment(Qt::Alignment alignment)
{
    // Each mask replaces only the bits of its own direction: `AlignTop` on a label that is left
    // and centred leaves it left.
    for (const Qt::Alignment direction : {Qt::AlignHorizontal_Mask, Qt::AlignVertical_Mask}) {
        if (alignment & direction)
            alignment_ = (alignment_ & ~direction) | (alignment & direction);
    }
    setNeedsDisplay();
}

void Label::setNumberOfLines(int lines)
{
    lines_ = lines;
    setNeedsDisplay();
}

QSizeF Label::sizeThatFits(QSizeF limit) const
{
    return TextBlock(text_, style_, limit.width(), lines_, spans_).size().boundedTo(limit);
}

void Label::draw(QPainter& painter)
{
    // Lines that have no room end in "…" instead of being cut through.
    const int room = std::max(1, static_cast<int>((height() + 1) / style_.lineHeight));
    TextBlock(text_, style_, width(), lines_ > 0 ? std::min(lines_, room) : room, spans_)
        .draw(painter, bounds(), color_, alignment_);
}
