#pragma once

#include <QSet>
#include <QString>

#include <vector>

/// A web page shows nothing before all of it is laid out, so a long page file would open as slowly as it is long. It is
/// cut into pieces of some fifty screens: before a heading where one is near, and else between two paragraphs.
namespace PageCutter {

/// A file up to this size is left whole.
inline constexpr qint64 kLongestFile = 48'000;

struct Piece {
    /// A page of its own in UTF-8, with the styles of the file, the elements around its text, and the notes to it.
    QByteArray html;
    /// Those of the wanted anchors that lie in it.
    QSet<QString> anchors;
    /// And those of them that no text precedes.
    QSet<QString> anchorsAtTop;
};

/// `anchors` are the places to which the table of contents leads.
std::vector<Piece> cut(const QByteArray& file, const QSet<QString>& anchors);

} // namespace PageCutter
