#pragma once

#include "ui/view/View.h"

#include <QMarginsF>
#include <QPointer>

#include <optional>

class GridRoles;

/// Shares a grid's area between the side views and the pages, and works out the GridLayout from the delegate's answers.
/// It places no cells.
class GridArranger {
public:
    explicit GridArranger(GridRoles& grid) : grid_(grid) {}

    /// Asks for the side views anew.
    void replaceSideViews();
    /// Keeps the current page in sight, or else the last one.
    void arrange();
    /// Only the number of cells has changed.
    void recount(int numberOfCells);

    bool autoLayout = true;
    QSizeF expectSize{0, 0};
    std::optional<QMarginsF> centerContentInsets;

private:
    /// Answers how thick they are.
    QMarginsF placeSideViews();

    GridRoles& grid_;
    /// By GridViewProtocol::Side.
    std::array<QPointer<View>, 4> sideViews_;
};
