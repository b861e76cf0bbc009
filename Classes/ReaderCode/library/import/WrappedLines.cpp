#include "books/import/WrappedLines.h"

#include "books/import/txt2epub.h"

#include <algorithm>

namespace {

/// Narrower lines are verse.
constexpr qsizetype kNarrowest = 60;
constexpr qsizetype kWidest = 100;
constexpr std::size_t kFewestLines = 8;
/// The width is known from the longest lines, which may be a little too long themselves.
constexpr qsizetype kSlack = 4;
/// More lines that begin like a title are a paragraph.
constexpr qsizetype kLongestTitle = 4;
/// A paragraph this long is none, and is not waited for.
constexpr qsizetype kMostLines = 1000;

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
    bool mayGoOnIn(const Line& next) const { return !text.isEmpty() && !next.text.isEmpty() && next.indent <= indent; }

    QStringView text;
    qsizetype indent;
    qsizetype length;
};

/// Somebody who mends a word leaves the lines as they are, so one that goes on may be shorter than the others.
qsizetype leastLength(qsizetype width)
{
    return width * 4 / 5;
}

/// Not every text has an empty line before it. Inside a sentence, the same words only speak of a chapter.
bool beginsChapter(const Line& line, const Line& last)
{
    return QStringView(u".!?\"'”’").contains(last.text.back()) && txt2epub::isHeading(line.text);
}

bool isWrapped(const QStringList& paragraph, qsizetype width)
{
    qsizetype full = 0;
    for (qsizetype index = 0; index + 1 < paragraph.size(); ++index)
        full += Line(paragraph[index]).lengthWithWordOf(Line(paragraph[index + 1])) > width - kSlack;
    return paragraph.size() > 1 && full * 5 >= (paragraph.size() - 1) * 4;
}

QString joined(const QStringList& paragraph)
{
    QString text;
    for (const QString& line : paragraph) {
        // A line ends behind a dash, or the hyphen of a compound, without a blank.
        const bool goesOn = text.endsWith('-') && !text.endsWith(" -");
        text += (text.isEmpty() || goesOn ? "" : " ") + line.trimmed();
    }
    return text;
}

} // namespace

qsizetype WrappedLines::widthOf(const QStringList& lines)
{
    const auto isChinese = [](QChar character) {
        return character.unicode() >= 0x3000 && character.unicode() < 0xA000;
    };
    std::vector<qsizetype> lengths;
    for (qsizetype index = 0; index + 1 < lines.size(); ++index) {
        if (std::ranges::any_of(lines[index], isChinese))
            return 0;
        if (const Line line(lines[index]); line.mayGoOnIn(Line(lines[index + 1])))
            lengths.push_back(line.length);
    }
    if (lengths.size() < kFewestLines)
        return 0;
    // A few lines may be longer than the others.
    const auto longest = lengths.end() - 1 - lengths.size() / 50;
    std::ranges::nth_element(lengths, longest);
    const qsizetype width = *longest;
    const auto isLong = [&](qsizetype length) { return length >= leastLength(width); };
    const bool isWrapped = std::ranges::count_if(lengths, isLong) * 2 > std::ssize(lengths);
    return width >= kNarrowest && width <= kWidest && isWrapped ? width : 0;
}

WrappedLines::WrappedLines(qsizetype width, WriteLine write) : width_(width), write_(std::move(write)) {}

bool WrappedLines::addLine(QStringView line)
{
    if (width_ == 0)
        return write_(line);
    const auto goesOn = [&](const Line& last, const Line& next) {
        return last.mayGoOnIn(next) && last.lengthWithWordOf(next) >= leastLength(width_) && !beginsChapter(next, last);
    };
    const bool isSame =
        !paragraph_.isEmpty() && paragraph_.size() < kMostLines && goesOn(Line(paragraph_.last()), Line(line));
    if (!isSame && !finish())
        return false;
    if (line.trimmed().isEmpty())
        return write_(line);
    paragraph_.append(line.toString());
    return true;
}

bool WrappedLines::finish()
{
    QStringList paragraph = std::exchange(paragraph_, {});
    if (!isWrapped(paragraph, width_))
        return std::ranges::all_of(paragraph, write_);
    // As a whole, a title of some lines may be too long for one. Its first line alone still opens the chapter.
    if (paragraph.size() <= kLongestTitle && txt2epub::isHeading(paragraph.first()) &&
        !txt2epub::isHeading(joined(paragraph)) && !write_(paragraph.takeFirst()))
        return false;
    return write_(joined(paragraph));
}
