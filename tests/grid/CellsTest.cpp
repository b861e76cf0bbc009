/*
 * Checks how the grid places, loads, prepares, reuses and edits its cells. The fixture is the
 * grid's data source: items is the model, asked records the indexes for which the grid requested a
 * cell, heard() gives the events it reported and shown() the items on view. A test changes items,
 * rows or columns first and then tells the grid, which compares what it is told with what the
 * source now holds. Comparing asked with shown() tells a cell that was merely moved from one that
 * was loaded again.
 */
#include "GridTest.h"

#include "core/NotificationCenter.h"
#include "grid/cells/GridLayout.h"
#include "ui/lists/ScrollView.h"
#include "ui/view/Animation.h"

#include <QRandomGenerator>

using namespace std::chrono_literals;
using namespace testing;
using enum FlipPageModel;

TEST(GridLayout, PlacesCellsInWholePoints)
{
    const QSizeF page(320, 460);
    // In the last case the margins leave 300 by 400 points. Two cells of ratio 2 and one gap make
    // five parts of 60, so a cell is 120 wide and the second starts at 10 + 120 + 60 = 190. The
    // ratio of 1e8 shrinks the gap to nothing and must not upset the rounding, even 20000 pages
    // out.
    const struct {
        GridLayout layout;
        int index;
        QRectF rect;
    } cases[] = {
        {{.pageSize = page}, 3, {960, 0, 319, 459}},
        {{.pageSize = page, .plotratioX = 1e8, .plotratioY = 1e8}, 20000, {6400000, 0, 320, 460}},
        {{.pageSize = page, .horizontal = false}, 2, {0, 920, 319, 459}},
        {{.pageSize = page, .colCount = 2, .plotratioX = 10}, 0, {14, 0, 139, 459}},
        {{.pageSize = page, .colCount = 2, .plotratioX = 10}, 3, {486, 0, 139, 459}},
        {{.pageSize = page, .colCount = 2, .plotratioX = 2, .margins = QMarginsF(10, 20, 10, 40)},
         1,
         {190, 20, 120, 400}},
    };
    for (const auto& [layout, index, rect] : cases)
        EXPECT_EQ(layout.cellRect(index), rect) << QDebug::toString(layout.cellRect(index));
}

using Cells = GridTest;

TEST_F(Cells, ShowNothingBeforeTheFirstReloadUnlessTheGridWasMadeWithItsFrame)
{
    items = {7};
    person::waitForRest();
    EXPECT_THAT(shown(), IsEmpty());

    View* screen = grid->superview();
    // The new grid is built and stored before the old one is deleted, and the parent was fetched
    // beforehand because it is reached through the old grid.
    delete std::exchange(grid, screen->add<GridView>(QRectF(0, 0, 320, 460)));
    grid->dataSource = this;
    person::waitForRest();
    EXPECT_THAT(shown(), ElementsAre(7));

    grid->dataSource = nullptr;
    // Without a data source the grid empties itself and still counts one page.
    grid->reloadDataToPage(3);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_EQ(grid->numberOfPages(), 1);
}

TEST_F(Cells, AReloadAsksOnlyForThePageThatItLandsOn)
{
    rows = columns = 2;
    open(Paging, 9);
    // Nine items at four a page fill three pages, so page 7 is drawn back to page 2, where item 8
    // stands alone. The pages passed over are not loaded.
    grid->reloadDataToPage(7);
    EXPECT_THAT(asked, ElementsAre(8));
    EXPECT_THAT(heard(), ElementsAre("page 0 2", "page 2 2", "rest"));
    EXPECT_EQ(grid->cellIndexAtPoint({10, 10}), 8);
    EXPECT_EQ(grid->cellIndexAtPoint({200, 10}), -1);
    EXPECT_EQ(grid->getCellIndex(9), nullptr);

    asked.clear();
    // The reload is merely noted here. The page may change before it is carried out, and then just
    // the new page is asked for.
    grid->reflushWithLoad(true, true);
    grid->setPage(1);
    EXPECT_THAT(asked, IsEmpty());
    grid->reflushIfNeeded();
    EXPECT_THAT(asked, ElementsAre(4, 5, 6, 7));
}

TEST_F(Cells, KeepTheirPageThroughChangesOfSizeAndAxis)
{
    open(Paging, 5, 3);
    grid->resize({200, 300});
    EXPECT_EQ(grid->getCellIndex(3)->frameInWindow(), QRectF(0, 0, 200, 300));
    // Page 3 stays in view when the axis turns: 3 × 300 = 900 down. The existing cells are laid
    // out anew, not requested again.
    grid->setExtendsHorizontal(false);
    EXPECT_EQ(grid->scrollView()->contentOffset(), QPointF(0, 900));
    EXPECT_THAT(asked, IsEmpty());

    grid->setAutoLayout(false);
    // With automatic layout off, the expected size counts instead of the grid's own: 100 less 10
    // on each side gives 80.
    grid->setExpectSize({100, 100});
    grid->setCenterContentInsets({10, 10, 10, 10});
    EXPECT_EQ(grid->getCellIndex(3)->frameInWindow(), QRectF(10, 10, 80, 80));
}

TEST_F(Cells, ComeFromTheFormerLayoutInsideAnAnimation)
{
    open(Paging, 8);
    columns = 2;
    Animation::run(grid, Motion::move, [this] {
        grid->setNeedsLayout();
        grid->layoutIfNeeded();
    });
    // Inside the animation the cell still stands where one column had put it, at the start of page
    // 1. It ends in the second column of page 0.
    EXPECT_EQ(grid->getCellIndex(1)->x(), 320);
    waitForRest();
    EXPECT_EQ(grid->getCellIndex(1)->x(), 160);
}

TEST_F(Cells, ArePreparedOutwardsInABand)
{
    // Preparation may run on a timer, so the band is waited for rather than read at once.
    const auto heldAfter = [this](int page, const QList<int>& wanted) {
        grid->setPage(page);
        EXPECT_TRUE(waitUntil([&] { return grid->indexsForCacheCells() == wanted; }))
            << QDebug::toString(grid->indexsForCacheCells());
    };
    open(Paging, 20);
    for (const bool atOnce : {true, false}) {
        grid->prepareCellsSync = atOnce;
        grid->cacheSingle = false;
        grid->cacheCapacity = 5;
        asked.clear();
        heldAfter(10, {8, 9, 10, 11, 12});
        // The page on view comes first, then its neighbours by distance, the lower one before the
        // higher.
        EXPECT_THAT(asked, ElementsAre(10, 9, 11, 8, 12));
        grid->cacheCapacity = 3;
        // At an end the band shifts inwards instead of shrinking, so its capacity stays in use.
        heldAfter(19, {17, 18, 19});
        // From here the band lies on one side, in the direction of the last move: coming from 19,
        // page 5 brings 3 and 4; going on to 6 brings 7 and 8.
        grid->cacheSingle = true;
        heldAfter(5, {3, 4, 5});
        heldAfter(6, {6, 7, 8});
        heldAfter(0, {0, 1, 2});
    }

    grid->releaseCacheQueueNoDisplayWhenMemoryWarning = true;
    NotificationCenter::post(GridView::kMemoryWarning);
    // The warning leaves only the cell on view.
    EXPECT_THAT(grid->indexsForCacheCells(), ElementsAre(0));
}

TEST_F(Cells, StopBeingPreparedAtOnce)
{
    grid->prepareCellsSync = false;
    // With an hour between two cells, no second one can be prepared before the stop, however slow
    // the run.
    grid->intervalForPrepareCell = 1h;
    columns = 2;
    // Page 1 holds cells 2 and 3. One cell a page is exempt from preparation, so 3 is the first to
    // be asked for.
    grid->noCacheCountForPage = 1;
    open(Paging, 20);
    grid->cacheCapacity = 5;
    grid->startPrepareCells();
    ASSERT_TRUE(waitUntil([this] { return !asked.isEmpty(); }));
    grid->stopPrepareCells();
    EXPECT_THAT(asked, ElementsAre(3));
}

TEST_F(Cells, WaitInQueuesAndComeBackAsTheyWere)
{
    rows = 6;
    open(FreeScrolling, 30);
    grid->setExtendsHorizontal(false);
    GridViewCell* first = grid->getCellIndex(0);
    grid->reloadCellAtIndexs({5});
    EXPECT_THAT(asked, ElementsAre(5));

    // Without a data source nobody dequeues.
    grid->dataSource = nullptr;
    grid->scrollView()->setContentOffset({0, 460});
    EXPECT_EQ(grid->reuseCount(), 4);
    // A cell waiting in the queue still answers for its index until it is handed out.
    EXPECT_EQ(grid->getCellIndex(0), first);
    // Reloading an index whose cell is waiting makes that cell the next one to be reused.
    grid->reloadCellAtIndexs({2});
    GridViewCell* reused = grid->dequeueReusableCellWithIdentifier("item");
    EXPECT_EQ(reused->tag, 2);
    EXPECT_EQ(grid->getCellIndex(2), nullptr);
    EXPECT_EQ(grid->dequeueReusableCellWithIdentifier("other"), nullptr);
}

TEST_F(Cells, FollowAnyRunOfEdits)
{
    rows = columns = 3;
    grid->cacheCapacity = 3;
    open(Paging, 30);
    QRandomGenerator random(7);
    for (int edit = 0; edit < 300; ++edit) {
        const bool animated = edit % 10 == 0;
        const int one = random.bounded(int(items.size()));
        const int other = random.bounded(int(items.size()));
        // Indexes run from high to low, so that removing one does not shift the other. Inserting
        // walks them backwards, from low to high, so that each one holds for the finished list.
        const QList<int> both = one == other ? QList{one} : QList{std::max(one, other), std::min(one, other)};
        // With fewer than four items the edit is an insertion. An edit removes two at most, so the
        // list never runs empty and the random bounds stay above zero.
        switch (items.size() < 4 ? 0 : random.bounded(4)) {
        case 0:
            for (auto index = both.crbegin(); index != both.crend(); ++index)
                items.insert(*index, 100 + 2 * edit + int(index - both.crbegin()));
            grid->insertCellAtIndexs(both, animated);
            break;
        case 1:
            for (const int index : both)
                items.removeAt(index);
            grid->deleteCellAtIndexs(both, animated);
            break;
        case 2:
            items.move(one, other);
            grid->moveCellFromIndex(one, other, animated);
            break;
        default: grid->setPage(one / 9);
        }
        if (animated)
            waitForRest();
        ASSERT_EQ(shown(), items.mid(9 * grid->getCurPage(), 9)) << "after edit " << edit;
    }
}

TEST_F(Cells, DeletingTheLastPageGoesToTheOneBefore)
{
    open(Paging, 5, 4);
    items.removeLast();
    grid->deleteCellAtIndexs({4});
    EXPECT_THAT(heard(), ElementsAre("page 4 3"));
    EXPECT_THAT(shown(), ElementsAre(3));
}

TEST_F(Cells, AnEditThatDoesNotAddUpReloadsInPlace)
{
    open(Paging, 5, 2);
    // One insertion into five items should give six, but the source has four. The grid trusts the
    // source and reloads page 2.
    items = {10, 11, 12, 13};
    grid->insertCellAtIndexs({0});
    EXPECT_THAT(shown(), ElementsAre(12));
    items = {20, 21};
    // The repeated index is one deletion, not two, so four items less one do not match the two
    // that are left. Page 2 is gone and the last page is shown.
    grid->deleteCellAtIndexs({1, 1});
    EXPECT_THAT(shown(), ElementsAre(21));
    // Index 2 lies beyond the two items, so the move changes nothing on view.
    grid->moveCellFromIndex(1, 2);
    EXPECT_THAT(shown(), ElementsAre(21));
}

namespace {

class Framed : public GridTest {
protected:
    View* sideViewInGridView(GridView&, Side side) override { return sides[side] = new View; }
    // The expected frames show the order of the sides: left 10, right 20, top 30, bottom 40.
    double thicknessOfSideViewInGridView(GridView&, Side side) override { return 10 * (int(side) + 1); }
    // The bottom left corner is given to the right side, which does not touch it. The grid then
    // lets the bottom view have it: that view starts at 0, and the left one ends at 420.
    Side viewToFillCornerInGridView(GridView&, Qt::Corner corner) override
    {
        return corner == Qt::TopLeftCorner ? Side::Left : Side::Right;
    }
    // Cells of 100 points stand 200 apart, so four of them take 800.
    QRectF rectAtIndex(GridView&, int index) override { return {200.0 * index, 0, 100, 100}; }
    QSizeF contentSize(GridView&, QSizeF page) override { return {200.0 * items.size(), page.height()}; }

    std::map<Side, View*> sides;
};

} // namespace

TEST_F(Framed, SideViewsShareTheCornersAndTheDelegateMayPlaceTheCells)
{
    grid->customLayout = true;
    open(Paging, 4);
    grid->reloadData();
    // Four sides and the scroll view: the second load replaces the side views instead of adding to
    // them.
    EXPECT_EQ(grid->subviews().size(), 5);
    EXPECT_EQ(sides[Side::Top]->frame(), QRectF(10, 0, 290, 30));
    EXPECT_EQ(sides[Side::Bottom]->frame(), QRectF(0, 420, 300, 40));
    EXPECT_EQ(sides[Side::Left]->frame(), QRectF(0, 0, 10, 420));
    EXPECT_EQ(sides[Side::Right]->frame(), QRectF(300, 0, 20, 460));
    EXPECT_EQ(grid->scrollView()->frame(), QRectF(10, 30, 290, 390));

    // Paging rounds the delegate's 800 points up to three whole pages of 290. Page 1 covers 290 to
    // 580 and so shows cells 1 and 2, which start at 200 and 400.
    EXPECT_EQ(grid->scrollView()->contentSize().width(), 3 * 290);
    grid->setPage(1);
    EXPECT_THAT(shown(), ElementsAre(1, 2));
    grid->setFlipPageModel(FreeScrolling);
    grid->reloadData();
    EXPECT_EQ(grid->scrollView()->contentSize().width(), 800);
}
