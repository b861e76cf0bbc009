#include "ui/view/TextBlock.h"

#include "ui/view/TextFont.h"

#include <QFontMetricsF>
#include <QGlyphRun>
#include <QPainter>
#include <QRawFont>

#include <cmath>
#include <set>

namespace {

/// Where the baseline lies below the middle of a line, as a share of the size: Latin capitals and Chinese characters
/// are then both centred.
constexpr double kBaselineDrop = 0.37;
/// No line of a phone screen holds more, so the rest of a huge text need not be shaped.
constexpr int kLongestLine = 400;

/// Hinting in height alone, as the pages have it, leaves a text as wide at one scale as at another.
QFont fontOf(TextStyle style, const QString& text)
{
    QFont font = fontFor(style, text);
    font.setHintingPreference(QFont::PreferVerticalHinting);
    return font;
}

/// Strokes meet the pixels only in a font of the size at which it is shown; one that the painter scales is blurred.
const QRawFont& inDevicePixels(const QRawFont& font)
{
    // Never destroyed: fonts must not outlive the application object.
    thread_local auto* scaled = new QHash<QRawFont, QRawFont>;
    QRawFont& found = (*scaled)[font];
    if (!found.isValid()) {
        found = font;
        found.setPixelSize(font.pixelSize() * Metric::scale());
    }
    return found;
}

} // namespace

TextBlock::TextBlock(const QString& text, TextStyle style, double width, int maxLines, const QList<TextSpan>& spans)
    : style_(style)
{
    QTextOption option;
    option.setWrapMode(maxLines == 1 ? QTextOption::WrapAnywhere : QTextOption::WrapAtWordBoundaryOrAnywhere);
    option.setUseDesignMetrics(true);
    layout_.setTextOption(option);
    layout_.setFont(fontOf(style, text));
    layout_.setCacheEnabled(true);

    QList<QTextLayout::FormatRange> formats;
    for (const TextSpan& span : spans) {
        QTextCharFormat format;
        if (span.style)
            format.setFont(fontOf(*span.style, text));
        if (span.color)
            format.setForeground(*span.color);
        formats.append({span.start, span.length, format});
    }
    layout_.setFormats(formats);

    QString shown = maxLines > 0 ? text.left(qsizetype(maxLines) * kLongestLine) : text;
    shown.replace('\n', maxLines == 1 ? QChar(' ') : QChar(QChar::LineSeparator));
    if (shown.isEmpty())
        return;
    // Sizes that were measured come back rounded; a hair of room keeps such a text from being cut.
    width = std::max(width, 0.0) + 0.05;
    breakLines(shown, width, maxLines);

    const QTextLine last = layout_.lineAt(layout_.lineCount() - 1);
    int end = last.textStart() + last.textLength();
    if (end >= shown.size())
        return;
    cut_ = true;
    const double room = width - QFontMetricsF(layout_.font()).horizontalAdvance(u'…');
    while (end > last.textStart() && (last.cursorToX(end) > room || shown.at(end - 1).isSpace()))
        end = layout_.previousCursorPosition(end);
    // The dots look like the text that they follow.
    for (auto& format : formats) {
        if (format.start < end && format.start + format.length >= end)
            format.length = end + 1 - format.start;
    }
    layout_.setFormats(formats);
    breakLines(shown.left(end) + u'…', width, maxLines);
}

void TextBlock::warmUp(TextStyle style)
{
    const TextBlock block("abcdefghijklmnopqrstuvwxyz.-'()[]…“词”，；", style);
    QImage scratch((block.size() * Metric::scale()).toSize(), QImage::Format_ARGB32_Premultiplied);
    scratch.setDevicePixelRatio(Metric::scale());
    scratch.fill(Qt::transparent);
    QPainter painter(&scratch);
    painter.setRenderHint(QPainter::TextAntialiasing);
    block.draw(painter, {QPointF(), block.size()}, Color::text);
}

void TextBlock::breakLines(const QString& text, double width, int maxLines)
{
    layout_.setText(text);
    layout_.beginLayout();
    for (int index = 0; maxLines <= 0 || index < maxLines; ++index) {
        QTextLine line = layout_.createLine();
        if (!line.isValid())
            break;
        line.setLineWidth(width);
    }
    layout_.endLayout();
}

QSizeF TextBlock::size() const
{
    double width = 0;
    for (int index = 0; index < lineCount(); ++index)
        width = std::max(width, layout_.lineAt(index).naturalTextWidth());
    return {std::ceil(width), double(lineCount()) * style_.lineHeight};
}

void TextBlock::draw(QPainter& painter, const QRectF& rect, QColor color, Qt::Alignment alignment) const
{
    const auto offset = [alignment](double room, Qt::Alignment middle, Qt::Alignment end) {
        return alignment & middle ? room / 2 : alignment & end ? room : 0;
    };
    const double top = rect.top() + offset(rect.height() - size().height(), Qt::AlignVCenter, Qt::AlignBottom);
    for (int index = 0; index < lineCount(); ++index) {
        const QTextLine line = layout_.lineAt(index);
        const double left =
            rect.left() + offset(rect.width() - line.naturalTextWidth(), Qt::AlignHCenter, Qt::AlignRight);
        const double baseline = top + (index + 0.5) * style_.lineHeight + style_.size * kBaselineDrop;
        drawLine(painter, line, {left, Metric::snapped(baseline)}, color);
    }
}

void TextBlock::drawLine(QPainter& painter, const QTextLine& line, QPointF baseline, QColor color) const
{
    const QList<QTextLayout::FormatRange> formats = layout_.formats();
    const int lineEnd = line.textStart() + line.textLength();
    std::set<int> ends{lineEnd};
    for (const auto& format : formats) {
        for (const int edge : {format.start, format.start + format.length})
            ends.insert(std::clamp(edge, line.textStart(), lineEnd));
    }
    ends.erase(line.textStart());

    const double scale = Metric::scale();
    painter.save();
    painter.scale(1 / scale, 1 / scale);
    int start = line.textStart();
    for (const int end : ends) {
        painter.setPen(color);
        for (const auto& [from, length, format] : formats) {
            if (from <= start && start < from + length && format.hasProperty(QTextFormat::ForegroundBrush))
                painter.setPen(format.foreground().color());
        }
        for (QGlyphRun run : line.glyphRuns(start, end - start)) {
            QList<QPointF> places = run.positions();
            for (QPointF& place : places)
                place = (baseline + place - QPointF(0, line.y() + line.ascent())) * scale;
            run.setPositions(places);
            run.setRawFont(inDevicePixels(run.rawFont()));
            painter.drawGlyphRun({}, run);
        }
        start = end;
    }
    painter.restore();
}
