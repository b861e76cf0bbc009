#include "result/PageText.h"

#include "ui/view/Fonts.h"

#include <QPainter>
#include <QTextBoundaryFinder>
#include <QTextLayout>

#include <cmath>

namespace {

/// Texts are shaped in this size, since the widths of small letters come rounded.
constexpr int kShapedSize = 256;

/// The engine reckons in whole pixels, from heights that the font states as shares of its size. Where it sets letters
/// between pixels, it never rounds the lower one down.
double baselineOf(TextStyle style, PageText::Font font)
{
    const bool chinese = font == PageText::Font::Chinese;
    const double size = style.size * Metric::scale();
    const double exactDescent = (chinese ? 0.288 : 0.2415) * size;
    double ascent = std::round((chinese ? 1.16 : 0.96875) * size);
    double descent = std::round(exactDescent);
    if (Metric::scale() > 1 && descent < exactDescent) {
        ++descent;
        --ascent;
    }
    return (ascent + std::floor((style.lineHeight * Metric::scale() - ascent - descent) / 2)) / Metric::scale();
}

/// `share` is the width as a share of the size. The engine multiplies by a rounded number and then rounds up, which
/// decides whether sixteen characters fit on a line that is as wide as they are.
double widthInPage(double share, double size)
{
    constexpr double kUnitsOfFont = 1000;
    constexpr double kFactor = 64 * 65536 / kUnitsOfFont;
    const double scale = Metric::scale();
    const double width = share * std::round(size * scale * kFactor) / kFactor;
    return std::ceil(width * 64) / 64 / scale;
}

} // namespace

PageText::PageText(const QString& text, TextStyle style, QColor color, Font font)
    : style_(style), color_(color), above_(baselineOf(style, font))
{
    QFont shaped = style.font();
    if (font == Font::Chinese)
        shaped.setFamilies({"Noto Sans CJK SC"});
    shaped.setPixelSize(kShapedSize);
    // Letters between pixels are not hinted.
    shaped.setHintingPreference(Metric::scale() > 1 ? QFont::PreferNoHinting : QFont::PreferVerticalHinting);
    QTextOption option;
    option.setUseDesignMetrics(true);
    QTextLayout layout(text, shaped);
    layout.setTextOption(option);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setNumColumns(int(text.size()));
    layout.endLayout();
    const double share = double(style.size) / kShapedSize;
    width_ = widthInPage(line.cursorToX(int(text.size())) / kShapedSize, style.size);
    letters_ = line.glyphRuns();
    for (QGlyphRun& run : letters_) {
        QList<QPointF> places = run.positions();
        for (QPointF& place : places)
            place = (place - QPointF(0, line.ascent())) * share;
        run.setPositions(places);
    }
}

PageText::Font PageText::fontOf(const QString& text)
{
    int characters = 0;
    int latinWords = 0;
    QChar::Script last = QChar::Script_Common;
    for (const QChar letter : text) {
        const QChar::Script script = letter.script();
        characters += script == QChar::Script_Han;
        latinWords += script == QChar::Script_Latin && last != script;
        last = script;
    }
    return characters > 0 && characters >= latinWords ? Font::Chinese : Font::Plain;
}

void PageText::draw(QPainter& painter, QPointF baseline) const
{
    const double scale = Metric::scale();
    baseline.setY(Metric::snapped(baseline.y()));
    painter.save();
    painter.scale(1 / scale, 1 / scale);
    painter.setPen(color_);
    const Fonts::PlainStems stems;
    for (QGlyphRun run : letters_) {
        QList<QPointF> places = run.positions();
        for (QPointF& place : places)
            place = (baseline + place) * scale;
        run.setPositions(places);
        QRawFont font = run.rawFont();
        font.setPixelSize(style_.size * scale);
        run.setRawFont(font);
        painter.drawGlyphRun({}, run);
    }
    painter.restore();
}

double PageWord::width() const
{
    double width = gap * double(texts.size() - 1);
    for (const PageText& text : texts)
        width += text.width();
    return width;
}

std::vector<PageWord> PageWord::split(const QString& text, TextStyle style, QColor color, PageText::Font font)
{
    constexpr double kOverhang = 0.3;
    std::vector<PageWord> words;
    const double blank = PageText(" ", style, color, font).width();
    double before = 0;
    bool inBrackets = false;
    QTextBoundaryFinder finder(QTextBoundaryFinder::Line, text);
    for (qsizetype start = 0, end = finder.toNextBoundary(); end > start; start = end, end = finder.toNextBoundary()) {
        const QString letters = text.sliced(start, end - start);
        const QString word = letters.trimmed();
        inBrackets |= word.startsWith('(');
        words.push_back({{{word, style, inBrackets ? Color::quiet : color, font}}, before, 0, kOverhang});
        inBrackets &= !word.contains(')');
        before = word == letters ? 0 : blank;
    }
    return words;
}
