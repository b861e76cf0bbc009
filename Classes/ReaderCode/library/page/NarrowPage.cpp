#include "books/page/NarrowPage.h"

#include "books/markup/Replaced.h"

#include <QHash>

namespace {

/// A character's width: less than this does no harm.
constexpr double kSlight = 18;
/// The page's own margin, into which a first line may hang.
constexpr double kPageMargin = 20;
/// What the engine takes for the size of running text where a book names none.
constexpr double kMediumSize = 16;

/// Roughly, on this page; 0 for what is no plain length.
double pointsOf(const QString& value)
{
    static const QRegularExpression length(R"(^([+-]?[\d.]+)([a-z%]+)$)");
    static const QHash<QString, double> units{{"px", 1},  {"pt", 4 / 3.0}, {"pc", 16}, {"mm", 3.78},  {"cm", 37.8},
                                              {"in", 96}, {"em", 17.5},    {"ex", 9},  {"rem", 17.5}, {"ch", 9},
                                              {"%", 2.8}, {"vw", 3.2},     {"vh", 5}};
    const QRegularExpressionMatch match = length.match(value.toLower());
    return match.captured(1).toDouble() * units.value(match.captured(2));
}

/// An indent keeps up to two characters and any other space one, and less the narrower the box around it is: however
/// many are nested, more than half a line is left.
QString sideSpace(const QString& value, bool isIndent)
{
    const double points = pointsOf(value);
    if (points <= kSlight)
        return points < 0 ? "0" : value;
    return QString("min(%1, max(0px, %2))").arg(value, isIndent ? "35% - 63px" : "17.5% - 31.5px");
}

QString verticalSpace(const QString& value)
{
    return pointsOf(value) < -kSlight ? "0" : value;
}

/// One to four values, clockwise from the top.
QString spaceAround(const QString& value)
{
    const QStringList given = value.simplified().split(' ');
    const QString top = given[0];
    const QString right = given.value(1, top);
    const QStringList sides{top, right, given.value(2, top), given.value(3, right)};
    const QStringList fitted{verticalSpace(sides[0]), sideSpace(sides[1], false), verticalSpace(sides[2]),
                             sideSpace(sides[3], sides[3] != sides[1])};
    return fitted == sides ? value : fitted.join(' ');
}

QString indent(const QString& value)
{
    const double points = pointsOf(value);
    return points < -kPageMargin ? QString::number(-kPageMargin) + "px" : points > 4 * kSlight ? "4em" : value;
}

/// A size or line height that would stay the same whatever size the reader chooses becomes a multiple of the reader's.
QString scalable(const QString& value)
{
    static const QRegularExpression fixed("^[\\d.]+(px|pt|pc|mm|cm|in)$", QRegularExpression::CaseInsensitiveOption);
    static const QHash<QString, double> words{{"xx-small", 0.56}, {"x-small", 0.63}, {"small", 0.81}, {"medium", 1},
                                              {"large", 1.13},    {"x-large", 1.5},  {"xx-large", 2}, {"xxx-large", 3}};
    const double factor = value.contains(fixed) ? pointsOf(value) / kMediumSize : words.value(value.toLower());
    return factor > 0 ? QString("calc(var(--size) * %1)").arg(factor, 0, 'g', 5) : value;
}

/// In the shorthand, the size stands behind the words for style and weight, and before the height of a line.
QString withScalableFonts(const QString& css)
{
    static const QRegularExpression font(
        R"((?<![\w-])font\s*+:\s*+(?:[\w-]++\s++){0,5}?([\d.]++[a-z]++|(?:xx?-)?(?:small|large)|medium)(?![\w%-]))"
        R"((?:\s*+/\s*+([\d.]++[a-z]++))?)",
        QRegularExpression::CaseInsensitiveOption);
    const auto scaled = [](const QRegularExpressionMatch& match) {
        return scalable(match.captured(1)) + (match.hasCaptured(2) ? '/' + scalable(match.captured(2)) : "");
    };
    return replaced(css, font, scaled, 1);
}

QString fitted(const QString& property, const QString& value)
{
    // A box inside a line cannot go on to the next page, and boxes in a row share a line that is short already.
    static const QHash<QString, QString> displays{
        {"inline-block", "inline"}, {"inline-flex", "inline"}, {"inline-grid", "inline"}, {"inline-table", "table"},
        {"flex", "block"},          {"grid", "block"},         {"-webkit-box", "block"}};
    static const QHash<QString, QString> blanks{{"nowrap", "normal"}, {"pre", "pre-wrap"}};
    if (property == "display" || property == "white-space")
        return (property == "display" ? displays : blanks).value(value.toLower(), value);
    if (property == "text-align")
        return value.toLower() == "justify" ? "var(--running-text)" : value;
    if (property == "text-indent")
        return indent(value);
    if (property == "font-size" || property == "line-height")
        return scalable(value);
    if (!property.contains('-'))
        return spaceAround(value);
    if (property.endsWith("top") || property.endsWith("bottom"))
        return verticalSpace(value);
    return sideSpace(value, property.endsWith("left") || property.endsWith("start"));
}

} // namespace

QString NarrowPage::fit(const QString& css)
{
    static const QRegularExpression declaration(
        R"((?<![\w-])((?:margin|padding)(?:-(?:top|right|bottom|left|inline-start|inline-end))?|text-indent|text-align|)"
        R"(font-size|line-height|display|white-space)\s*+:\s*+)"
        R"(([\w.%+-]++(?:\s++[\w.%+-]++){0,3}+)(?=\s*+(?:[;}!]|/\*|$)))",
        QRegularExpression::CaseInsensitiveOption);
    const auto fittedValue = [](const QRegularExpressionMatch& match) {
        return fitted(match.captured(1).toLower(), match.captured(2));
    };
    return withScalableFonts(replaced(css, declaration, fittedValue, 2));
}

QString NarrowPage::withFixedSizes(const QString& html)
{
    static const QRegularExpression multiple(R"(calc\(var\(--size\) \* ([\d.]+)\))");
    return replaced(html, multiple, [](const QRegularExpressionMatch& match) {
        return QString::number(match.captured(1).toDouble() * kMediumSize) + "px";
    });
}

QString NarrowPage::fitAttribute(const QString& style)
{
    static const QRegularExpression important(R"(!\s*+important)", QRegularExpression::CaseInsensitiveOption);
    return fit(style).remove(important);
}
