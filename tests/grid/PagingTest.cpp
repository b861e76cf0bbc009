/*
 * Drives the scrolling models with synthetic drags and `setPage` calls, then compares the diary,
 * the visible items and the scroll offset. `Pages` turns the swipe and overscroll callbacks into
 * diary words, the same ones for both ends, so the page-turn entries and "before first" or "after
 * last" tell the ends apart. Most drags go through `dragBy`, and `waitForRest` has to come before
 * results that depend on a finished slide.
 */
#include "GridTest.h"

#include "ui/lists/ScrollView.h"
#include "ui/view/Animation.h"

using namespace testing;
using enum FlipPageModel;

namespace {

class Pages : public GridTest {
protected:
    void gridViewSwipe(GridView&, Swipe direction) override { note(direction == Swipe::Left ? "left" : "right"); }
    void startMovePageOverBeginOnGridView(GridView&) override { note("pull"); }
    // The cast drops the fraction, so a pull of 60.0 reads "by 60".
    void movePageOverBeginOnGridViewWithDistance(GridView&, double way) override { note("by", {int(way)}); }
    void endMovePageOverBeginOnGridView(GridView&) override { note("let go"); }
    void startMovePageOverEndOnGridView(GridView&) override { note("pull"); }
    void movePageOverEndOnGridViewWithDistance(GridView&, double way) override { note("by", {int(way)}); }
    void endMovePageOverEndOnGridView(GridView&) override { note("let go"); }

    /// Sideways from the middle, through each of the distances.
    static void dragBy(const QList<double>& ways)
    {
        // Each distance counts from x = 160, not from the point before: {25, 60, -1} visits 185,
        // 220 and 159, and lets go at 159.
        person::touchDown({160, 200});
        for (const double way : ways)
            person::touchMove({160 + way, 200});
        person::touchUp({160 + ways.last(), 200});
    }
};

} // namespace

TEST_F(Pages, EachModelAnswersADragInItsOwnWay)
{
    const struct {
        FlipPageModel model;
        bool horizontal;
        QStringList heard;
        double offset;
    } cases[] = {
        {Swipes, true, {"page 1 2", "rest"}, 640},           {Swipes, false, {"page 1 2", "rest"}, 920},
        {FlipPageModel(9), true, {"page 1 2", "rest"}, 640}, {Paging, true, {"page 1 2", "rest"}, 640},
        {Paging, false, {"page 1 2", "rest"}, 920},          {ReportedSwipes, true, {"left"}, 320},
        {FreeScrolling, true, {"rest"}, 320 + 272},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(int(each.model));
        grid->setExtendsHorizontal(each.horizontal);
        open(each.model, 5, 1);
        person::drag({300, 300}, each.horizontal ? QPointF(20, 300) : QPointF(300, 20));
        waitForRest();
        EXPECT_EQ(heard(), each.heard);
        // One coordinate is 0, so the sum of both is the offset along the pages: 2 × 320 = 640
        // sideways, 2 × 460 = 920 downwards. Free scrolling stops where it is let go, at 320 plus
        // the 280 dragged less the 8 that start a drag.
        EXPECT_NEAR(grid->scrollView()->contentOffset().manhattanLength(), each.offset, 0.01);
    }
}

TEST_F(Pages, AQuickSlideHasArrivedAtOnceAndKeepsTheOldCellUntilItEnds)
{
    mostReused = 0;
    grid->cacheCapacity = 0.9;
    grid->setResponseQuickly(true);
    open(ReportedSwipes, 30);
    View guest;
    guest.setParent(grid->superview());
    grid->getCellIndex(0)->addSubview(&guest);

    grid->setPage(1, true);
    EXPECT_EQ(grid->getCurPage(), 1);
    EXPECT_THAT(asked, ElementsAre(1));
    // Page 1 is current and its cell exists, but the cell has yet to slide into sight.
    EXPECT_THAT(shown(), ElementsAre(0));
    dragBy({-100});
    EXPECT_TRUE(waitUntil([&] {
        // Checked at each poll: the guest rides on cell 0, which must stay until cell 1 has
        // reached x = 0.
        EXPECT_EQ(guest.isShowing(), grid->getCellIndex(1)->frameInWindow().x() > 0);
        return !grid->isAnimation();
    }));
    EXPECT_THAT(heard(), ElementsAre("page 0 1", "rest"));

    asked.clear();
    // `getCurPage` moves on at once, so each press aims one page further: 1 + 20 = 21, with each
    // slide cut short still reporting its rest.
    for (int press = 0; press < 20; ++press)
        grid->setPage(grid->getCurPage() + 1, true);
    waitForRest();
    EXPECT_THAT(shown(), ElementsAre(21));
    EXPECT_THAT(asked, SizeIs(20));
    EXPECT_EQ(heard().count("rest"), 20);
}

TEST_F(Pages, AShortDragTurnsAQuickGridUnlessItIsTakenBack)
{
    grid->setResponseQuickly(true);
    // The first 8 points only tell a drag from a tap.
    const std::pair<QList<double>, int> cases[] = {
        {{-14}, 1}, {{-15}, 2}, {{15}, 0}, {{-38, -32}, 1}, {{-38, -32, -38}, 2}, {{-38, -36, -34, -32}, 1},
    };
    // From page 1, 14 points are too few and 15 turn. Going back from -38 to -32 takes the turn
    // back, in one move or in three of 2 points, while returning to -38 renews it.
    for (const auto& [ways, page] : cases) {
        open(Paging, 5, 1);
        dragBy(ways);
        waitForRest();
        EXPECT_THAT(shown(), ElementsAre(page)) << QDebug::toString(ways);
        EXPECT_EQ(heard().count("rest"), 1);
    }
}

TEST_F(Pages, ASwipeBeyondTheEndBouncesWhereItMay)
{
    open(Swipes, 2, 1);
    const View* cell = grid->getCellIndex(1);
    dragBy({-60});
    waitForRest();
    EXPECT_EQ(cell->frameInWindow().x(), 0);
    EXPECT_THAT(heard(), ElementsAre("after last", "pull", "let go"));

    dragBy({-60});
    EXPECT_FALSE(Animation::isIdle());
    waitForRest();
    grid->setCanBounce(false);
    dragBy({-60});
    // Without the bounce nothing is left to animate once the finger is up.
    EXPECT_TRUE(Animation::isIdle());
}

TEST_F(Pages, SwipesMayWaitForTheNeighbours)
{
    grid->gestureEscapeEnable = true;
    open(EagerSwipes, 5);
    dragBy({-60});
    dragBy({-60});
    waitForRest();
    // The second swipe came while the first was still sliding and was dropped; below, with the
    // flag off, both count and lead from 1 to 3.
    EXPECT_EQ(grid->getCurPage(), 1);

    grid->gestureEscapeEnable = false;
    dragBy({-60});
    dragBy({-60});
    waitForRest();
    EXPECT_EQ(grid->getCurPage(), 3);
}

TEST_F(Pages, APullBeforeTheFirstPageIsReported)
{
    open(Paging, 2);
    dragBy({19});
    waitForRest();
    EXPECT_THAT(heard(), ElementsAre("rest"));
    dragBy({25, 60, -1});
    waitForRest();
    EXPECT_THAT(heard(), ElementsAre("before first", "pull", "by 60", "let go", "rest"));
}

TEST_F(Pages, TheScrollIndicatorLiesAlongThePages)
{
    open(Paging, 4, 3);
    grid->setShowsScrollIndicator(true);
    const auto indicator = [this] {
        grid->scrollView()->flashScrollIndicators();
        const View* bar = grid->scrollView()->subviews().last();
        return QRect(bar->position().toPoint(), bar->size().toSize());
    };
    // The bar keeps 2 points from the edges, so its track is 316 long and a quarter of it is 79;
    // page 3 starts at 2 + 3 × 79 = 239. Downwards the track is 456, the bar 114 and its start 2 +
    // 3 × 114 = 344.
    EXPECT_EQ(indicator(), QRect(239, 455, 79, 3));
    grid->setExtendsHorizontal(false);
    EXPECT_EQ(indicator(), QRect(315, 344, 3, 114));
}
