/*
 * Computes cell frames, page counts and page offsets from the plain values of a GridLayout. A
 * cell's index gives its column, row and page, and its frame is worked out on the first page and
 * then moved to its own. Searches go the other way, from a rectangle to a range of pages and then
 * to the cells that really meet it.
 */
#include "grid/cells/GridLayout.h"

#include <cmath>

namespace {

struct Span {
    double start;
    double length;
};

/// The place of one of `count` cells across a page, in whole points. In single precision, where a gap of a hundred
/// millionth is none.
Span spanOf(int place, int count, float page, float ratio, std::optional<std::pair<float, float>> margins)
{
    const float room = margins ? page - margins->first - margins->second : page;
    const float gaps = margins ? count - 1 : count + 1;
    // Page 320, three cells, ratio 10, no margins: 320 / 3.4 gives length 94 and gap 9. The points
    // lost by truncation are shared between both ends, so the cells start at 10, 113 and 216, and
    // the last ends at 310.
    const double length = std::trunc(room / (count + gaps / ratio));
    const double gap = std::trunc(length / ratio);
    const double first = margins ? margins->first : (page - gap - count * (length + gap)) / 2 + gap;
    return {std::trunc(first + (length + gap) * place), length};
}

} // namespace

int GridLayout::numberOfPages() const
{
    if (custom)
        return pageLength() > 0 ? std::max(1, int(std::ceil(along(custom->contentSize) / pageLength()))) : 1;
    // Rounds up: 10 cells at 4 a page make 3 pages.
    return std::max(1, (numberOfCells + cellsPerPage() - 1) / cellsPerPage());
}

QSizeF GridLayout::contentSize() const
{
    if (custom && !custom->fillsLastPage)
        return custom->contentSize;
    const QPointF lastPage = offsetOfPage(numberOfPages() - 1);
    return pageSize + QSizeF(lastPage.x(), lastPage.y());
}

QRectF GridLayout::cellRect(int index) const
{
    if (custom)
        return custom->rectAt(index);
    std::optional<std::pair<float, float>> beside, around;
    if (margins) {
        beside.emplace(margins->left(), margins->right());
        around.emplace(margins->top(), margins->bottom());
    }
    const Span x = spanOf(index % colCount, colCount, pageSize.width(), plotratioX, beside);
    const Span y = spanOf(index / colCount % rowCount, rowCount, pageSize.height(), plotratioY, around);
    return QRectF(x.start, y.start, x.length, y.length).translated(offsetOfPage(index / cellsPerPage()));
}

QList<int> GridLayout::indexesIn(const QRectF& rect) const
{
    if (pageSize.isEmpty())
        return {};
    int first = 0;
    int end = numberOfCells;
    if (!custom) {
        // pageNear rounds, so a rectangle that starts at 1.6 pages yields page 2 while page 1 is
        // still touched; hence one page less. Custom frames may lie anywhere, so there every cell
        // is tested.
        first = std::max(0, pageNear(rect.topLeft()) - 1) * cellsPerPage();
        end = std::min(end, (pageNear(rect.bottomRight()) + 1) * cellsPerPage());
    }
    QList<int> indexes;
    for (int index = first; index < end; ++index) {
        if (cellRect(index).intersects(rect))
            indexes.append(index);
    }
    return indexes;
}

int GridLayout::indexAt(QPointF point) const
{
    constexpr double kSpeck = 0.001;
    // A rectangle without size intersects nothing, so the point is given a tiny one.
    return indexesIn({point, QSizeF(kSpeck, kSpeck)}).value(0, -1);
}

int GridLayout::pageNear(QPointF offset) const
{
    return pageLength() > 0 ? clampedPage(qRound(along(offset) / pageLength())) : 0;
}

QRectF GridLayout::band(const QRectF& visible, double pages, Reach reach) const
{
    const double length = along(visible.size()) * pages;
    // The share of the extra length that lies before `visible`. With 320 visible at 640 and 3
    // pages, BothWays covers 320 to 1280, Forward 640 to 1600, Backward 0 to 960, before the
    // content's ends are considered.
    const double behind = reach == Reach::Forward ? 0 : reach == Reach::Backward ? 1 : 0.5;
    const double wanted = along(visible.topLeft()) - (length - along(visible.size())) * behind;
    const double start = std::max(0.0, std::min(wanted, along(contentSize()) - length));
    return horizontal ? QRectF(start, visible.y(), length, visible.height())
                      : QRectF(visible.x(), start, visible.width(), length);
}
