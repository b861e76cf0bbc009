#include "books/import/ChapterFinder.h"

#include "books/import/txt2epub.h"

#include <QRegularExpression>

#include <algorithm>
#include <array>
#include <ranges>

namespace {

/// "12章" of "第十二章", "第012章" and "第１２章": a list may say it in another way than the chapter does.
QString withPlainNumber(const QString& sign)
{
    static const QString digits = "零一二三四五六七八九〇壹贰叁肆伍陆柒捌玖";
    static const QString units = "十百千拾佰仟";
    quint64 sum = 0;
    quint64 digit = 0;
    for (const QChar character : QStringView(sign).sliced(1).chopped(1)) {
        const qsizetype unit = units.indexOf(character);
        const qsizetype value = character == u'两'    ? 2
                                : character.isDigit() ? character.digitValue()
                                                      : digits.indexOf(character);
        if (unit < 0 && value < 0)
            return sign;
        sum += unit < 0 ? 0 : std::max<quint64>(digit, 1) * std::array{10, 100, 1000}[unit % 3];
        digit = unit < 0 ? digit * 10 + value % 10 : 0;
    }
    return QString::number(sum + digit) + sign.back();
}

} // namespace

void ChapterFinder::addLine(QStringView line)
{
    if (txt2epub::isHeading(line))
        addHeading(headingOf(line));
    else if (!line.trimmed().isEmpty())
        isRunOpen_ = false;
    ++lineCount_;
}

QSet<qsizetype> ChapterFinder::linesOfChapters() const
{
    QSet<qsizetype> lines;
    for (const Run& run : runs_) {
        for (auto heading = firstChapterOf(run); heading != run.end(); ++heading)
            lines.insert(heading->line);
    }
    return lines;
}

ChapterFinder::Heading ChapterFinder::headingOf(QStringView line) const
{
    static const QRegularExpression sign(
        R"(第[^部集卷章节回]*([部集卷章节回])|\b(chapter|book|part|volume)\s+[\w-]+|\b(prologue|epilogue|preface))",
        QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression noLetter(R"(\P{L})");
    Heading heading{.line = lineCount_};
    for (const auto& match : sign.globalMatch(line.toString())) {
        heading.number += '/' + withPlainNumber(match.captured().simplified().toLower());
        heading.unit = match.captured(match.lastCapturedIndex()).toLower();
        heading.title = line.sliced(match.capturedEnd()).toString().remove(noLetter).left(2).toLower();
    }
    return heading;
}

void ChapterFinder::addHeading(const Heading& heading)
{
    // "第一卷 完"
    static const QStringList ends{"完", "终", "完结", "结束"};
    const bool isLatest = std::exchange(latest_[heading.unit], heading.number) == heading.number;
    if (isLatest && ends.contains(heading.title)) {
        isRunOpen_ = false;
        return;
    }
    if (!std::exchange(isRunOpen_, true))
        runs_.emplace_back();
    // Some texts say it twice, the first time with the volume.
    else if (runs_.back().back().number.endsWith(heading.number))
        return;
    lastLines_[heading.number] = heading.line;
    lastLines_[heading.number + ' ' + heading.title] = heading.line;
    runs_.back().push_back(heading);
}

/// Each volume may have a second chapter, with a title of its own. Where the chapter is, the title may have a line of
/// its own.
bool ChapterFinder::standsLater(const Heading& heading) const
{
    const auto stands = [this, &heading](const QString& words) { return lastLines_.value(words) > heading.line; };
    const QString untitled = heading.number + ' ';
    return heading.title.isEmpty() ? stands(heading.number) : stands(untitled + heading.title) || stands(untitled);
}

ChapterFinder::Run::const_iterator ChapterFinder::firstChapterOf(const Run& run) const
{
    // What opens one chapter, such as the heading of its volume and its own. Those above may be rows.
    auto last = run.end();
    for (QSet<QString> units; last != run.begin() && !units.contains(std::prev(last)->unit);)
        units.insert((--last)->unit);
    const std::ranges::subrange rows(run.begin(), last);
    if (std::ranges::none_of(rows, [this](const Heading& row) { return standsLater(row); }))
        return run.begin();
    // Either the story begins right below the list, or these are its last rows. Only one of the two may have titles.
    const bool beginsStory = std::any_of(last, run.end(), [rows](const Heading& heading) {
        return std::ranges::any_of(rows, [&heading](const Heading& row) {
            return row.number == heading.number &&
                   (row.title.isEmpty() || heading.title.isEmpty() || row.title == heading.title);
        });
    });
    if (beginsStory)
        return last;
    // A site's own heading may stand above the author's, with another number.
    return rows.size() > 1 || standsLater(run.back()) ? run.end() : run.begin();
}
