#pragma once

#include <QHash>
#include <QSet>

#include <vector>

/// Finds the lines at which the chapters of a plain text begin. Many texts open with a list of their headings, whose
/// rows must not become a page each: they stand together, and come again where the chapters are.
class ChapterFinder {
public:
    /// Takes every line, in order.
    void addLine(QStringView line);

    /// Counted from 0.
    QSet<qsizetype> linesOfChapters() const;

private:
    struct Heading {
        qsizetype line;
        /// "/1卷/2章" or "/chapter ii".
        QString number;
        /// Its first letters, since page numbers and other notes may follow.
        QString title;
        /// What is numbered: 章 or "chapter".
        QString unit;
    };
    /// Headings with nothing between them.
    using Run = std::vector<Heading>;

    Heading headingOf(QStringView line) const;
    void addHeading(const Heading& heading);
    bool standsLater(const Heading& heading) const;
    Run::const_iterator firstChapterOf(const Run& run) const;

    qsizetype lineCount_ = 0;
    /// Nothing but empty lines has come since the last heading.
    bool isRunOpen_ = false;
    std::vector<Run> runs_;
    /// The number that each unit had last.
    QHash<QString, QString> latest_;
    /// Where each number stands last, and where with which title.
    QHash<QString, qsizetype> lastLines_;
};
