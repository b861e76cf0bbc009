#pragma once

#include "grid/GridView.h"
#include "testui/WindowTest.h"

/// A grid of 320 × 460 in the window's corner over numbered items, with a diary of what its delegate hears.
class GridTest : public WindowTest, protected GridViewDataSourceProtocol, protected GridViewProtocol {
protected:
    GridTest();
    ~GridTest() override;

    /// Items 0 to `count` - 1, at rest on `page`, with an empty diary.
    void open(FlipPageModel model, int count, int page = 0);
    void waitForRest();
    /// The items of the cells that are in sight, in the order of their places.
    QList<int> shown();
    /// Empties the diary.
    QStringList heard() { return std::exchange(diary, {}); }
    void note(const QString& what, const QList<int>& numbers = {});

    int numberOfCellsInGridView(GridView&) override { return int(items.size()); }
    GridViewCell* gridViewCellAtIndex(GridView&, int index) override;
    int rowCountInGridView(GridView&) override { return rows; }
    int colCountInGridView(GridView&) override { return columns; }
    float plotratioXInGridView(GridView&) override { return plotratio; }
    float plotratioYInGridView(GridView&) override { return plotratio; }
    int gridViewMaxReuseCountForIdentifiy(GridView&, const QString&) override { return mostReused; }
    void gridViewPageScrolledFrom(GridView&, int from, int to) override { note("page", {from, to}); }
    void animationFinished(GridView&) override { note("rest"); }
    void movePageOverBeginOnGridView(GridView&) override { note("before first"); }
    void movePageOverEndOnGridView(GridView&) override { note("after last"); }

    GridView* grid;
    QList<int> items;
    int rows = 1;
    int columns = 1;
    float plotratio = 1e8;
    int mostReused = 4;
    /// The indexes for which cells were asked.
    QList<int> asked;
    QStringList diary;
};
