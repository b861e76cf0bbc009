/*
 * Plays taps, long presses and cell drags on a grid of 24 items, three pages of eight, and reads
 * the touch callbacks from the diary. `hold` presses until the grid has recognised a long press,
 * after which moves drag the cell if `canDragging` is set. The fixture refuses touches on index 7
 * and moves to index 0, and it repeats each accepted move in `items`, so cells and data can be
 * compared afterwards.
 */
#include "GridTest.h"

using namespace testing;

namespace {

/// Two rows of four cells, each 80 wide and 230 high.
class Touches : public GridTest {
protected:
    Touches()
    {
        rows = 2;
        columns = 4;
        open(FlipPageModel::Paging, 24);
    }

    // The centre of a cell: index 5 is column 1 of row 1, so (40 + 80, 115 + 230) = (120, 345).
    static QPointF place(int index) { return {40.0 + 80 * (index % 4), 115.0 + 230 * (index / 4)}; }
    void hold(QPointF point)
    {
        person::touchDown(point);
        // A cell that refuses touches never notes "held", so for index 7 the wait ends when `pt`
        // takes on the point.
        ASSERT_TRUE(waitUntil([&] { return diary.join(' ').contains("held") || grid->pt() == point; }));
    }

    bool gridViewSupportTouchAtIndex(GridView&, int index) override { return index != 7; }
    void gridViewTouchDownCellAtIndex(GridView&, int index, QPointF) override { note("down", {index}); }
    void gridViewTouchEndedCellAtIndex(GridView&, int index) override { note("up", {index}); }
    void gridViewTouchCancelCellAtIndex(GridView&, int index) override { note("cancel", {index}); }
    void gridViewDidClickCellAtIndex(GridView&, int index) override { note("click", {index}); }
    void gridViewTapGestuse(GridView&, const Gesture&, int index) override { note("double", {index}); }
    void gridViewLongPressBeginAtIndex(GridView&, int index, QPointF) override { note("held", {index}); }
    void gridViewLongPressEndAtIndex(GridView&, int index, QPointF) override { note("dropped", {index}); }
    bool gridViewShouldCellMoveFromIndex(GridView&, int, int to) override { return to != 0; }
    void gridViewCellMoveFromIndex(GridView&, int from, int to) override { items.move(from, to); }
};

} // namespace

TEST_F(Touches, AClickEndsOnTheCellWhereItBegan)
{
    person::tapAt(place(3), 2);
    EXPECT_THAT(heard(), ElementsAre("down 3", "click 3", "up 3", "double 3"));
    // Four points are too short for a drag, but they cross the border at x = 80, and leaving the
    // cell cancels the touch.
    person::touchDown({78, 100});
    person::touchUp({82, 100});
    EXPECT_THAT(heard(), ElementsAre("down 0", "cancel 0"));
    person::tapAt(place(7));
    EXPECT_THAT(heard(), ElementsAre("down -1"));
    person::drag(place(3), place(2));
    EXPECT_THAT(heard(), ElementsAre("down 3", "cancel 3"));
}

TEST_F(Touches, ALongPressNeitherClicksNorScrolls)
{
    hold(place(3));
    person::touchMove(place(0));
    person::touchUp(place(3));
    EXPECT_THAT(heard(), ElementsAre("down 3", "held 3", "dropped 3"));
    hold(place(7));
    EXPECT_EQ(grid->pt(), place(7));
}

TEST_F(Touches, ADraggedCellTakesThePlacesThatItMay)
{
    grid->canDragging = true;
    hold(place(2));
    person::touchMove(place(5) + QPointF(8, 0));
    // Item 2 has moved to index 5 by now, yet its cell stays centred under the finger and not in
    // its slot.
    EXPECT_EQ(grid->getCellIndex(5)->frameInWindow().center(), place(5) + QPointF(8, 0));
    person::touchMove(place(0));
    person::touchUp(place(0));
    waitForRest();
    // Going from 2 to 5 shifts items 3, 4 and 5 one place forward. Place 0 is refused, so the cell
    // drops where it last was allowed, at 5.
    EXPECT_THAT(shown(), ElementsAre(0, 1, 3, 4, 5, 2, 6, 7));
    EXPECT_EQ(shown(), items.first(8));
    EXPECT_THAT(heard(), ElementsAre("down 2", "held 2", "dropped 5"));
}

TEST_F(Touches, ACellHeldAtTheEdgeTravelsToTheLastPage)
{
    grid->canDragging = true;
    hold(place(1));
    // x = 300, close enough to the right edge at 320 for the pages to move on while the finger
    // stands still.
    const QPointF edge = place(3) + QPointF(20, 0);
    person::touchMove(edge);
    ASSERT_TRUE(waitUntil([this] { return grid->getCurPage() == 2; }));
    // The held cell keeps index 1 while the pages pass beneath it.
    EXPECT_EQ(grid->getCellIndex(1)->frameInWindow().center(), edge);
    person::touchMove(place(1));
    person::touchUp(place(1));
    waitForRest();
    // Place 1 on page 2 is index 16 + 1 = 17. Taking item 1 out moves item 17 to index 16, so it
    // comes before item 1.
    EXPECT_THAT(shown(), ElementsAre(17, 1, 18, 19, 20, 21, 22, 23));
}

TEST_F(Touches, ACellThatIsDeletedUnderTheFingerIsLetGo)
{
    grid->canDragging = true;
    hold(place(1));
    person::touchMove(place(3) + QPointF(20, 0));
    // The data shrinks before the grid is told, so a count or cell asked for during the call
    // already fits.
    items.removeAt(1);
    grid->deleteCellAtIndexs({1});
    person::touchMove(place(5));
    person::touchUp(place(5));
    waitForRest();
    EXPECT_EQ(shown(), items.first(8));
}
