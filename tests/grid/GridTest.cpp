/*
 * Builds the grid under test and answers as its data source and delegate, so what the grid asks
 * lands in `asked` and what it reports in `diary`. `open` loads the items, waits for rest and then
 * clears both records, which leaves a test with just the effects of its own steps.
 */
#include "GridTest.h"

#include "ui/lists/ScrollView.h"

GridTest::GridTest() : grid(blankView()->add<GridView>())
{
    grid->setFrame(0, 0, 320, 460);
    grid->dataSource = this;
    grid->gridViewDelegate = this;
}

GridTest::~GridTest()
{
    // Null if a test has deleted the grid already, which `delete` accepts.
    delete grid;
}

void GridTest::open(FlipPageModel model, int count, int page)
{
    items.resize(count);
    std::iota(items.begin(), items.end(), 0);
    grid->setFlipPageModel(model);
    grid->reloadDataToPage(page);
    waitForRest();
    diary.clear();
    asked.clear();
}

void GridTest::waitForRest()
{
    // A drawn turn also needs the picture of the top page, which may come after the animation has
    // ended.
    const auto isPictured = [this] { return !isDrawnTurn(grid->flipPageModel()) || !grid->getTopImage().isNull(); };
    ASSERT_TRUE(waitUntil([&] { return !grid->isAnimation() && isPictured(); }));
    person::waitForRest();
}

QList<int> GridTest::shown()
{
    QList<View*> cells = grid->contentScrollView()->subviews();
    cells.removeIf([this](View* cell) {
        return !cell->isShowing() || !cell->frameInWindow().intersects(grid->scrollView()->frameInWindow());
    });
    std::ranges::sort(cells, {}, [](View* cell) { return std::pair(cell->y(), cell->x()); });
    QList<int> numbers;
    for (const View* cell : cells)
        numbers.append(cell->tag);
    return numbers;
}

void GridTest::note(const QString& what, const QList<int>& numbers)
{
    diary.append(what);
    for (const int number : numbers)
        diary.last() += QString(" %1").arg(number);
}

GridViewCell* GridTest::gridViewCellAtIndex(GridView&, int index)
{
    asked.append(index);
    GridViewCell* cell = grid->dequeueReusableCellWithIdentifier("item");
    if (!cell)
        cell = new GridViewCell("item");
    cell->tag = items[index];
    return cell;
}
