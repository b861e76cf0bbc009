#include "books/import/WrappedLines.h"

#include "books/import/txt2epub.h"

#include <QRegularExpression>

#include <algorithm>
#include <array>

namespace {

/// Narrower lines are verse.
constexpr qsizetype kNarrowest = 60;
constexpr qsizetype kWidest = 100;
constexpr int kFewestLines = 8;
/// The width fits most lines, but a few may have been broken a little earlier.
constexpr qsizetype kSlack = 4;
/// More lines that begin like a title are a paragraph.
constexpr qsizetype kLongestTitle = 4;
/// A paragraph this long is none, and is not waited for.
constexpr qsizetype kMostLines = 1000;
constexpr QStringView kSentenceEnds = u".!?\"'”’";

struct Line {
    explicit Line(QStringView line)
        : text(line.trimmed()), indent(text.isEmpty() ? 0 : text.begin() - line.begin()), length(indent + text.size())
    {
    }

    /// The length with the first word of the next line, which had no room in a line that is full.
    qsizetype lengthWithWordOf(const Line& next) const
    {
        const qsizetype blank = next.text.indexOf(' ');
        return length + 1 + (blank < 0 ? next.text.size() : blank);
    }
    /// Not every text has an empty line between its paragraphs.
    bool endsSentence() const { return kSentenceEnds.contains(text.back()); }
    bool beginsSpeech() const { return QStringView(u"\"'“‘").contains(text.front()); }

    QStringView text;
    qsizetype indent;
    qsizetype length;
};

/// Somebody who mends a word leaves the lines as they are, so one that goes on may be shorter than the others.
qsizetype leastLength(qsizetype width)
{
    return width * 4 / 5;
}

/// Before an item of a list: "*", "12." or "(a)", with the blanks behind it.
QStringView signOf(QStringView text)
{
    static const QRegularExpression sign(R"(^(?:[*•+-]|[(\[]?(?:\d{1,3}(?:\.\d{1,3})*+|[A-Za-z])[.)\]])\s++)");
    return text.first(sign.match(text.toString()).capturedLength());
}

/// Whether both belong to one list.
bool areAlike(QStringView sign, QStringView other)
{
    return !sign.isEmpty() && !other.isEmpty() && sign.front().category() == other.front().category() &&
           sign.trimmed().back() == other.trimmed().back();
}

/// Justified text has its blanks spread evenly, but for one more behind a sentence.
bool hasWideGap(QStringView text)
{
    qsizetype narrowest = kWidest;
    qsizetype widest = 0;
    for (qsizetype from = 0, to = 0; (from = text.indexOf(' ', to)) >= 0;) {
        for (to = from; text[to] == ' ';)
            ++to;
        narrowest = std::min(narrowest, to - from);
        widest = std::max(widest, to - from - qsizetype(kSentenceEnds.contains(text[from - 1])));
    }
    return widest > 4 || (widest > 2 && widest > narrowest + 1);
}

/// Like the one below a title, around a table or between two scenes. A last line may be nothing but "…)".
bool isDrawn(QStringView text)
{
    return std::ranges::none_of(text, [](QChar character) { return character.isLetterOrNumber(); }) &&
           !QStringView(u".,;:!?…)]\"'”’").contains(text.front());
}

/// Of a table, or of a list in which dots lead to the page numbers.
bool isRow(QStringView text)
{
    static const QRegularExpression leader(R"(\.{5}|(?:\. ?){4} *\S+$)");
    return isDrawn(text) || text.contains('\t') || leader.match(text.toString()).hasMatch() || hasWideGap(text);
}

bool isChinese(QStringView text)
{
    const auto signs = std::ranges::count_if(
        text, [](QChar character) { return character.unicode() >= 0x3000 && character.unicode() < 0xA000; });
    return signs * 5 > text.size();
}

bool isProse(QStringView line)
{
    const QStringView text = line.trimmed();
    return !text.isEmpty() && !isChinese(text) && !isRow(text.sliced(signOf(text).size()));
}

bool isWrapped(const QStringList& paragraph, qsizetype width)
{
    qsizetype full = 0;
    for (qsizetype index = 0; index + 1 < paragraph.size(); ++index)
        full += Line(paragraph[index]).lengthWithWordOf(Line(paragraph[index + 1])) > width - kSlack;
    return paragraph.size() > 1 && full * 3 >= (paragraph.size() - 1) * 2;
}

/// Behind a dash or a hyphen that has none before it, there is no blank either.
bool endsInDash(QStringView text)
{
    static const QRegularExpression dash("[^ ‐—-][‐—-]{1,2}$");
    return dash.match(text.last(std::min(text.size(), qsizetype(3))).toString()).hasMatch();
}

/// With single blanks: more of them only filled the lines.
QString joined(const QStringList& paragraph)
{
    QString text;
    for (const QString& line : paragraph)
        text += (text.isEmpty() || endsInDash(text) ? "" : " ") + line.simplified();
    return text;
}

/// Whether the next word had room in the line, which was ended on purpose then.
bool endsEarly(const Line& line, const Line& next, qsizetype width)
{
    return line.lengthWithWordOf(next) <= width - kSlack;
}

/// Whether no empty lines stand between the paragraphs.
bool hasTightParagraphs(const QStringList& lines, qsizetype width)
{
    int tight = 0;
    for (qsizetype index = 0; index + 1 < lines.size(); ++index) {
        const Line line(lines[index]);
        const Line next(lines[index + 1]);
        if (line.length >= kNarrowest / 2 && isProse(lines[index]) && line.endsSentence())
            tight += next.text.isEmpty() ? -1 : endsEarly(line, next, width);
    }
    return tight > 0;
}

} // namespace

WrappedLines::Shape WrappedLines::Shape::of(const QStringList& lines)
{
    int measured = 0;
    // How many lines may have been broken at a width, and how many of those with an indent go on further left.
    std::array<int, kWidest + 1> broken{};
    std::array<int, kWidest + 1> hanging{};
    for (qsizetype index = 0; index + 1 < lines.size(); ++index) {
        const Line line(lines[index]);
        const Line next(lines[index + 1]);
        if (next.indent > line.indent || !isProse(lines[index]) || !isProse(lines[index + 1]))
            continue;
        ++measured;
        const qsizetype end = std::min(line.lengthWithWordOf(next) + kSlack, kWidest + 1);
        for (qsizetype width = std::max(line.length, kNarrowest); width < end; ++width)
            ++broken[width];
        if (line.length >= kNarrowest && line.indent <= kWidest)
            hanging[line.indent] += next.indent < line.indent ? 1 : -1;
    }
    const auto width = std::ranges::max_element(broken);
    if (*width < kFewestLines || *width * 4 < measured)
        return {};
    Shape shape{.width = width - broken.begin()};
    if (const auto indent = std::ranges::max_element(hanging); *indent >= kFewestLines)
        shape.indent = indent - hanging.begin();
    else
        shape.isTight = hasTightParagraphs(lines, shape.width);
    return shape;
}

WrappedLines::WrappedLines(Shape shape, WriteLine write) : shape_(shape), write_(std::move(write)) {}

bool WrappedLines::goesOnIn(QStringView line) const
{
    if (paragraph_.isEmpty() || paragraph_.size() == kMostLines)
        return false;
    const Line last(paragraph_.last());
    const Line next(line);
    if (last.lengthWithWordOf(next) < leastLength(shape_.width))
        return false;
    const Line first(paragraph_.first());
    const QStringView sign = signOf(first.text);
    if (areAlike(sign, signOf(next.text)))
        return false;
    // The further lines of an item stand below its words.
    if (next.indent > last.indent)
        return paragraph_.size() == 1 && !sign.isEmpty() && next.indent == first.indent + sign.size();
    // The rows of a list of chapters end without a sign.
    if (txt2epub::isHeading(next.text))
        return !last.endsSentence() && !txt2epub::isHeading(last.text);
    const bool isIndented = shape_.indent > 0 && next.indent == shape_.indent;
    const bool isSetOff = shape_.isTight && (endsEarly(last, next, shape_.width) || next.beginsSpeech());
    return !last.endsSentence() || !(isIndented || isSetOff);
}

bool WrappedLines::addLine(QStringView line)
{
    if (shape_.width == 0)
        return write_(line);
    const bool isProse = ::isProse(line);
    if (!(isProse && goesOnIn(line)) && !finish())
        return false;
    if (!isProse)
        return write_(line);
    paragraph_.append(line.toString());
    return true;
}

bool WrappedLines::finish()
{
    QStringList paragraph = std::exchange(paragraph_, {});
    if (!isWrapped(paragraph, shape_.width))
        return std::ranges::all_of(paragraph, write_);
    // As a whole, a title of some lines may be too long for one. Its first line alone still opens the chapter.
    if (paragraph.size() <= kLongestTitle && txt2epub::isHeading(paragraph.first()) &&
        !txt2epub::isHeading(joined(paragraph)) && !write_(paragraph.takeFirst()))
        return false;
    return write_(joined(paragraph));
}
