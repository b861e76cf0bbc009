#include "books/import/ChapterFinder.h"

#include "books/import/txt2epub.h"

#include <QRegularExpression>

#include <algorithm>
#include <ranges>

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
        heading.number += match.captured().simplified().toLower();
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
    ++uses_[heading.number];
    ++uses_[heading.number + ' ' + heading.title];
    runs_.back().push_back(heading);
}

/// Each volume may have a second chapter, with a title of its own. Where the chapter is, the title may have a line of
/// its own.
bool ChapterFinder::standsElsewhere(const Heading& heading) const
{
    const QString untitled = heading.number + ' ';
    return heading.title.isEmpty() ? uses_[heading.number] > 1
                                   : uses_[untitled + heading.title] > 1 || uses_.contains(untitled);
}

ChapterFinder::Run::const_iterator ChapterFinder::firstChapterOf(const Run& run) const
{
    // What opens one chapter, such as the heading of its volume and its own. Those above may be rows.
    auto last = run.end();
    for (QSet<QString> units; last != run.begin() && !units.contains(std::prev(last)->unit);)
        units.insert((--last)->unit);
    const std::ranges::subrange rows(run.begin(), last);
    if (std::ranges::none_of(rows, [this](const Heading& row) { return standsElsewhere(row); }))
        return run.begin();
    // Either the story begins right below the list, or these are its last rows.
    const bool beginsStory = std::any_of(last, run.end(), [rows](const Heading& heading) {
        return std::ranges::find(rows, heading.number, &Heading::number) != rows.end();
    });
    return beginsStory ? last : run.end();
}
