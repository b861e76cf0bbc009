#pragma once

#include <QStringList>

#include <functional>

/// Joins the lines of a text that was broken at a fixed width, as most free English texts are, into paragraphs. On this
/// narrow page every line of such a text would leave a stump.
///
/// Verses keep their lines, which end long before the width. So does the last of a paragraph, which may also end at an
/// empty line, or before one that is indented deeper, opens a chapter or begins the next item of a list. The rows of a
/// table and Chinese lines are never joined.
class WrappedLines {
public:
    using WriteLine = std::function<bool(QStringView)>;

    /// How a text was set.
    struct Shape {
        /// As its first lines show it.
        static Shape of(const QStringList& lines);

        /// 0 for a text that was not broken.
        qsizetype width = 0;
        /// The indent of a paragraph's first line, where the others begin further left.
        qsizetype indent = 0;
        /// No empty lines stand between the paragraphs.
        bool isTight = false;
    };

    /// `write` takes the paragraphs, and the empty lines between them; false stops everything. Without a width every
    /// line is a paragraph.
    WrappedLines(Shape shape, WriteLine write);

    bool addLine(QStringView line);
    /// Writes what has been held back.
    bool finish();

private:
    bool goesOnIn(QStringView line) const;

    const Shape shape_;
    const WriteLine write_;
    QStringList paragraph_;
};
