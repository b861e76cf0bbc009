#pragma once

#include <QList>
#include <QMarginsF>
#include <QRectF>

#include <functional>
#include <optional>

/// Where the cells and pages of a grid lie in its scrolling content. A plain value.
struct GridLayout {
    QSizeF pageSize{0, 0};
    bool horizontal = true;
    int numberOfCells = 0;

    int rowCount = 1;
    int colCount = 1;
    /// A cell's size divided by the gap beside it.
    float plotratioX = 100000;
    float plotratioY = 1000000;
    /// Without margins the cells are centred, with a gap at either end.
    std::optional<QMarginsF> margins;

    /// Takes the place of rows and columns.
    struct Custom {
        std::function<QRectF(int index)> rectAt;
        QSizeF contentSize;
        bool fillsLastPage = true;
    };
    std::optional<Custom> custom;

    int cellsPerPage() const { return rowCount * colCount; }
    /// At least 1.
    int numberOfPages() const;
    QSizeF contentSize() const;
    QRectF cellRect(int index) const;
    /// Ascending. Looks only at the pages that `rect` touches.
    QList<int> indexesIn(const QRectF& rect) const;
    /// -1 beside the cells.
    int indexAt(QPointF point) const;

    int clampedPage(int page) const { return std::clamp(page, 0, numberOfPages() - 1); }
    QPointF offsetOfPage(int page) const { return towards(page * pageLength()); }
    int pageNear(QPointF offset) const;

    enum class Reach { BothWays, Forward, Backward };
    /// `pages` page lengths around `visible`, moved inside the content.
    QRectF band(const QRectF& visible, double pages, Reach reach) const;

    // The axis along which pages follow each other.
    double along(QPointF point) const { return horizontal ? point.x() : point.y(); }
    double along(QSizeF size) const { return horizontal ? size.width() : size.height(); }
    QPointF towards(double distance) const { return horizontal ? QPointF(distance, 0) : QPointF(0, distance); }
    double pageLength() const { return along(pageSize); }
};
