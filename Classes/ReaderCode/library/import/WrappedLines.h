#pragma once

#include <QStringList>

#include <functional>

/// Joins the lines of a text that was broken at a fixed width, as most free English texts are, into paragraphs. On this
/// narrow page every line of such a text would leave a stump.
///
/// Verses, lists and tables in it keep their lines, which end long before the width. So does the last of a paragraph,
/// which may also end at an empty line, or before one that is indented deeper or opens a chapter.
class WrappedLines {
public:
    using WriteLine = std::function<bool(QStringView)>;

    /// The width, as the first lines of a text show it. 0 for a text that was not broken, or not in Latin letters.
    static qsizetype widthOf(const QStringList& lines);

    /// `write` takes the paragraphs, and the empty lines between them; false stops everything. Without a width every
    /// line is a paragraph.
    WrappedLines(qsizetype width, WriteLine write);

    bool addLine(QStringView line);
    /// Writes what has been held back.
    bool finish();

private:
    const qsizetype width_;
    const WriteLine write_;
    QStringList paragraph_;
};
