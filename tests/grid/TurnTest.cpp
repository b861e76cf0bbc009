/*
 * Tests the drawn page turns by what is seen: pages carry distinct hues, and pictures of the
 * window are sampled to learn which item shows where. Cells start grey and take their hue from a
 * posted task, so a picture taken too early is caught as a page without an item. The diary shows
 * how often the page changed and the grid came to rest, and `picturesAsked` and `withheld` let a
 * test count or delay the snapshots. The last test drives the renderer directly, without the
 * grid's turning logic.
 */
#include "GridTest.h"

#include "grid/turn/EAGLView.h"

#include <QRandomGenerator>

using namespace testing;
using enum FlipPageModel;

namespace {

constexpr QPointF kMark(15, 15);

/// Pages of a hue each, with a white mark at the top left. Like web pages, they are grey until they have drawn.
class Turns : public GridTest {
protected:
    // `gridViewCellAtIndex` adds a mark to each cell it gets, so a reused one would collect
    // several.
    Turns() { mostReused = 0; }

    // Items 0 to 5 get hues of their own, 0 to 300; item 6 looks like item 0 again.
    static int hueOf(int item) { return item * 60 % 360; }

    GridViewCell* gridViewCellAtIndex(GridView& view, int index) override
    {
        GridViewCell* cell = GridTest::gridViewCellAtIndex(view, index);
        cell->setBackgroundColor(Qt::gray);
        View* mark = cell->add();
        mark->setFrame(0, 0, 30, 30);
        mark->setBackgroundColor(Qt::white);
        MainQueue::post(cell, [cell] { cell->setBackgroundColor(QColor::fromHsv(hueOf(cell->tag), 200, 200)); });
        return cell;
    }

    void snapshotGridView(GridView&, std::function<void(QImage)> answer) override
    {
        ++picturesAsked;
        if (answersAtOnce)
            answer({});
        else
            withheld = answer;
    }

    static QColor colorAt(const QImage& picture, QPointF point)
    {
        // Points become pixels here, as pictures have the resolution of the screen.
        return picture.pixelColor((point * Metric::scale()).toPoint());
    }

    /// The item whose page shows at the point, however shaded; -1 for grey and white.
    int itemAt(const QImage& picture, QPointF point) const
    {
        const QColor color = colorAt(picture, point);
        // Shading changes the brightness but hardly the hue, and low saturation marks grey and
        // white.
        for (int item = 0; item < 6 && color.hsvSaturation() > 60; ++item) {
            // `remainder` measures the short way round the colour circle: hue 350 is 10 from item
            // 0, not 350. Hues are 60 apart, so 30 reaches halfway to the next.
            if (std::abs(std::remainder(color.hsvHue() - hueOf(item), 360)) <= 30)
                return item;
        }
        return -1;
    }

    /// Until the turn has ended, every frame shows nothing but these two pages, upright.
    void watchTurn(int from, int to)
    {
        // The checks sit inside the condition, so they run for each picture polled and not just
        // for the final one.
        EXPECT_TRUE(waitUntil([&] {
            const QImage frame = person::picture();
            QSet<int> seen;
            // Starting at y = 60 keeps the samples clear of the white mark, which ends at 30.
            for (double y = 60; y < 460; y += 45) {
                for (double x = 5; x < 320; x += 31)
                    seen.insert(itemAt(frame, {x, y}));
            }
            EXPECT_THAT(seen.values(), Each(AnyOf(from, to)));
            // The mark would show at the bottom left if a page were upside down, and at the bottom
            // right if it were turned by 180 degrees.
            for (const QPointF wrong : {QPointF(15, 445), QPointF(305, 445)})
                EXPECT_NE(colorAt(frame, wrong), QColor(Qt::white));
            return !grid->isAnimation();
        }));
        waitForRest();
    }

    void pull(const QList<QPointF>& way)
    {
        person::touchDown(way.first());
        for (const QPointF point : way.mid(1))
            person::touchMove(point);
    }

    // 0 also stands for a renderer that is absent or hidden, so it means that no turn is in sight.
    double progress() const
    {
        return grid->flipView() && grid->flipView()->isShowing() ? grid->flipView()->progress() : 0;
    }

    bool answersAtOnce = true;
    int picturesAsked = 0;
    std::function<void(QImage)> withheld;
};

} // namespace

TEST_F(Turns, ThePageFollowsTheFingerAndTurnsOrFallsBack)
{
    open(BookCurl, 5, 1);
    pull({{300, 300}, {290, 300}, {160, 300}});
    // The finger travels from 320 to -320 for a whole turn, and 160 of 640 is 0.25, which a double
    // holds exactly.
    ASSERT_TRUE(waitUntil([this] { return progress() == 0.25; }));
    const QImage held = person::picture();
    EXPECT_EQ(itemAt(held, {50, 300}), 1);
    EXPECT_EQ(itemAt(held, {300, 300}), 2);
    person::touchUp({160, 300});
    watchTurn(1, 2);
    EXPECT_THAT(heard(), ElementsAre("page 1 2", "rest"));
    EXPECT_EQ(itemAt(person::picture(), {50, 300}), 2);
    EXPECT_TRUE(grid->flipView()->isHidden());

    // The last move goes back from 200 to 230, so the release lets the page fall back.
    pull({{300, 400}, {290, 395}, {200, 340}, {230, 350}});
    ASSERT_TRUE(waitUntil([this] { return progress() > 0.1; }));
    // Without OpenGL the page slides, and takes its mark along.
    const bool slides = window.rendererInterface()->graphicsApi() == QSGRendererInterface::Software;
    EXPECT_EQ(colorAt(person::picture(), kMark) == Qt::white, !slides);
    person::touchUp({230, 350});
    watchTurn(2, 3);
    // The page counts as changed from the start of the turn, so falling back notes a second change
    // before the single rest.
    EXPECT_THAT(heard(), ElementsAre("page 2 3", "page 3 2", "rest"));
    EXPECT_THAT(shown(), ElementsAre(2));
}

TEST_F(Turns, GoingBackUsesThePictureThatIsThere)
{
    open(BookCurl, 5, 1);
    grid->setPage(2, true);
    EXPECT_EQ(grid->getCurPage(), 2);
    watchTurn(1, 2);
    picturesAsked = 0;
    person::drag({100, 300}, {200, 300});
    watchTurn(2, 1);
    EXPECT_EQ(picturesAsked, 0);
    EXPECT_THAT(heard(), ElementsAre("page 1 2", "rest", "page 2 1", "rest"));

    // Page 1 has a stored picture by now. If the reload kept it, the next turn would show item 1,
    // which `watchTurn` rejects.
    items[1] = 5;
    grid->reloadCellAtIndexs({1});
    waitForRest();
    grid->setPage(0, true);
    watchTurn(5, 0);
}

TEST_F(Turns, AReleaseWaitsForThePictures)
{
    open(BookCurl, 5);
    answersAtOnce = false;
    // Pictures asked for from here on are held back, so the finger is up before the grid has them.
    grid->reflushFlipView();
    pull({{300, 300}, {290, 300}, {160, 300}});
    person::touchUp({160, 300});
    // The requests come one after another: the page on top first, then the next, which is current
    // by then. Until both are answered the page may hardly move.
    for (const int page : {0, 1}) {
        ASSERT_TRUE(waitUntil([this] { return bool(withheld); }));
        EXPECT_EQ(grid->getCurPage(), page);
        EXPECT_LT(progress(), 0.05);
        // `withheld` is emptied before the call, so a new request made from within the answer is
        // not overwritten.
        std::exchange(withheld, {})({});
    }
    watchTurn(0, 1);
    EXPECT_THAT(heard(), ElementsAre("page 0 1", "rest"));

    // A page that never says that it has drawn is reached all the same.
    grid->setPage(2, true);
    // `waitForRest` would hang here, because it also waits for a top picture and this one is never
    // answered.
    ASSERT_TRUE(waitUntil([this] { return !grid->isAnimation(); }));
    EXPECT_THAT(heard(), ElementsAre("page 1 2", "rest"));
    EXPECT_TRUE(grid->getTopImage().isNull());
}

TEST_F(Turns, TheEndsHoldAndAreReportedOnce)
{
    for (const FlipPageModel model : {BookCurl, FlatFlip}) {
        open(model, 1);
        person::drag({300, 300}, {100, 300});
        waitForRest();
        EXPECT_THAT(heard(), ElementsAre("after last", "rest"));
        person::drag({270, 300}, {315, 300});
        waitForRest();
        EXPECT_THAT(heard(), Contains("before first").Times(1));
        // A turn that has no page to go to asks for no cell either.
        EXPECT_THAT(asked, IsEmpty());
    }
}

TEST_F(Turns, AFlatPageSwingsAboutTheMiddle)
{
    open(FlatFlip, 5, 1);
    pull({{20, 300}, {30, 300}, {33, 300}, {100, 300}, {200, 300}});
    ASSERT_TRUE(waitUntil([this] { return progress() > 0.6; }));
    EXPECT_EQ(itemAt(person::picture(), {50, 300}), 0);
    EXPECT_EQ(itemAt(person::picture(), {310, 300}), 1);
    person::touchUp({200, 300});
    waitForRest();
    // This drag begins 40 from the middle at x = 160, too near the spine, and leaves nothing in
    // the diary.
    person::drag({200, 300}, {20, 300});
    EXPECT_THAT(heard(), ElementsAre("page 1 0", "rest"));
}

TEST_F(Turns, AWidePageCurlsAsTwoColumns)
{
    grid->resize({320, 200});
    open(BookCurl, 5, 1);
    pull({{10, 100}, {20, 100}, {120, 100}});
    // Wider than high, the page has its spine in the middle, so the finger crosses 320 for a whole
    // turn: 120 / 320 = 0.375.
    ASSERT_TRUE(waitUntil([this] { return progress() == 0.375; }));
    EXPECT_EQ(itemAt(person::picture(), {5, 100}), 0);
    EXPECT_EQ(itemAt(person::picture(), {300, 100}), 1);
    person::touchUp({120, 100});
    waitForRest();
    grid->setPage(3, true);
    waitForRest();
    grid->setPage(2, true);
    waitForRest();
    // A jump from 0 to 3 is a single turn with one change and one rest.
    EXPECT_THAT(heard(), ElementsAre("page 1 0", "rest", "page 0 3", "rest", "page 3 2", "rest"));
}

TEST_F(Turns, QuickPressesTurnAsManyPages)
{
    open(BookCurl, 50);
    for (int press = 0; press < 20; ++press) {
        grid->setPage(grid->getCurPage() + 1, true);
        // Every third press waits until its turn is visible, so the next one cuts into a moving
        // page; the others follow before anything need have been drawn.
        if (press % 3 == 0) {
            ASSERT_TRUE(waitUntil([this] { return progress() > 0.1 || !grid->isAnimation(); }));
        }
    }
    waitForRest();
    EXPECT_THAT(shown(), ElementsAre(20));
    EXPECT_EQ(heard().count("rest"), 20);
}

TEST_F(Turns, PagesMayBeInsertedUnderAHeldPage)
{
    open(BookCurl, 3, 1);
    // Going back from 160 to 200 decides that the release will return to item 1.
    pull({{300, 300}, {290, 300}, {160, 300}, {200, 300}});
    items.prepend(5);
    grid->insertCellAtIndexs({0});
    // With an item inserted in front, item 2 is at index 3. That is the page the finger is turning
    // to, so the call leaves the turn alone.
    grid->setPage(3);
    ASSERT_TRUE(waitUntil([this] { return progress() > 0.1; }));
    EXPECT_EQ(itemAt(person::picture(), {315, 300}), 2);
    person::touchUp({200, 300});
    watchTurn(1, 2);
    EXPECT_THAT(shown(), ElementsAre(1));
}

TEST_F(Turns, AnyPointerPathEndsOnceAndOnTheRightPage)
{
    // The fixed seed gives the same paths on each run, so a failure can be repeated.
    QRandomGenerator random(3);
    const auto anywhere = [&] { return QPointF(random.bounded(-400, 720), random.bounded(-400, 900)); };
    for (const FlipPageModel model : {BookCurl, FlatFlip}) {
        // 40 pans from page 100 stay between 60 and 140, so neither end of the 200 pages can
        // refuse a turn.
        open(model, 200, 100);
        constexpr int kPans = 40;
        for (int pan = 0; pan < kPans; ++pan) {
            const QPointF start(random.bounded(2) ? 300 : 20, random.bounded(460));
            const int step = random.bounded(3) ? 1 : -1;
            // Ten points sideways start the pan and set its direction before the wild moves begin.
            pull({start, start - QPointF(10 * step, 0)});
            for (int move = random.bounded(6); move > 0; --move) {
                // Now and then the finger lands exactly on the page's edge, at the height where it
                // started.
                person::touchMove(move == 3 ? QPointF(320, start.y()) : anywhere());
                QCoreApplication::processEvents();
            }
            random.bounded(8) ? person::touchUp(anywhere()) : window.cancelTouch();
            // Half of the pans wait for the release to take effect; the others are followed at
            // once by the next touch.
            if (random.bounded(2)) {
                ASSERT_TRUE(waitUntil(
                    [this] { return !grid->isAnimation() || (grid->flipView() && grid->flipView()->isAnimating()); }));
            }
        }
        waitForRest();

        // Each turn leaves its page for a neighbour, perhaps returns, and rests.
        const QStringList turns = heard().join(',').split("rest");
        // The text is split at each "rest", so 40 rests give 41 pieces, the last of them empty.
        EXPECT_THAT(turns, SizeIs(kPans + 1));
        int page = 100;
        for (const QString& turn : turns) {
            const QStringList moves = turn.split(',', Qt::SkipEmptyParts);
            const int now = moves.isEmpty() ? page : moves.last().section(' ', 2).toInt();
            // One change leads to a neighbour, and two lead there and back: "page 100 101, page
            // 101 100" has an even count and a distance of 0.
            EXPECT_EQ(std::abs(now - page), moves.size() % 2) << turn;
            page = now;
        }
        EXPECT_THAT(shown(), ElementsAre(page));
        EXPECT_TRUE(grid->flipView()->isHidden());
    }
}

TEST_F(Turns, WhatCutsInEndsTheTurnOnce)
{
    const std::pair<std::function<void()>, int> cases[] = {
        {[this] { grid->finishAnimation(); }, 1},
        {[this] { grid->resize({320, 459}); }, 1},
        {[this] { grid->setFlipPageModel(Paging); }, 1},
        {[this] { grid->reloadDataToPage(4); }, 4},
    };
    for (const auto& [cutIn, page] : cases) {
        open(BookCurl, 5, 1);
        pull({{300, 300}, {290, 300}, {160, 300}});
        // The page is still held when the cut comes. It must vanish at once, and the release that
        // follows may not report a second rest.
        cutIn();
        EXPECT_EQ(progress(), 0);
        person::touchUp({160, 300});
        waitForRest();
        EXPECT_THAT(shown(), ElementsAre(page));
        EXPECT_EQ(heard().count("rest"), 1);
    }

    const View* screen = grid->superview();
    grid->setPage(3, true);
    ASSERT_TRUE(waitUntil([this] { return grid->flipView()->isAnimating(); }));
    // The grid dies in mid-turn, so the change to page 3 is noted but no rest. The picture
    // afterwards draws a frame without it, and its view must be gone from the window too.
    delete std::exchange(grid, nullptr);
    person::picture();
    EXPECT_THAT(screen->subviews(), IsEmpty());
    EXPECT_THAT(heard(), ElementsAre("page 4 3"));
}

TEST_F(Turns, AReloadMayBePlayedOverAnyModel)
{
    open(Paging, 6);
    for (int type = 0; type <= int(PageAnimation::CurlForward); ++type) {
        SCOPED_TRACE(type);
        const int page = (type + 1) % 6;
        grid->reloadDataWithPageAnimation(PageAnimation(type), type + 2, page);
        // Type 0 swaps the pages without animation, yet it reports its rest like the others.
        EXPECT_EQ(grid->isAnimation(), type != 0);
        waitForRest();
        EXPECT_EQ(itemAt(person::picture(), {100, 100}), page);
        EXPECT_EQ(heard().count("rest"), 1);
        EXPECT_EQ(grid->flipView(), nullptr);
    }
}

TEST_F(Turns, TheRendererReportsEachSettleOnceBeforeItHides)
{
    struct Listener : EAGLViewProtocol {
        // Notes whether the view was still visible during the call, since it has to report before
        // it hides.
        void EAGLViewDidFlipFinish(EAGLView& view, FlipDirection way) override { ends.append({way, !view.isHidden()}); }
        QList<std::pair<FlipDirection, bool>> ends;
    } listener;
    auto* view = grid->add<EAGLView>();
    view->fillSuperview();
    view->eaglDelegate = &listener;
    view->setPagePass(9);
    // The number of passing pages is capped at 7, and it is back to 1 once the turn is over.
    EXPECT_EQ(view->pagePass(), 7);
    view->flipToRota(FlipOrientation::FlipU2DPhysics, 0);
    view->finishFlip();
    // Cancelling after finishing must not add a second report to the first.
    view->cancelFlip();
    ASSERT_TRUE(waitUntil([&] { return view->isHidden(); }));
    view->stopAnimation();
    EXPECT_EQ(view->pagePass(), 1);

    view->setHidden(false);
    view->flipBookWithFinger(FlipOrientation::BookL2RTop, {50, 50}, true);
    view->finishFlip();
    // Deleting the view during its second settle still leaves exactly one report; `listener`
    // outlives the view, so the pointer to it stays valid.
    delete view;
    EXPECT_THAT(listener.ends, ElementsAre(Pair(FlipDirection::U2D, true), Pair(FlipDirection::L2R, true)));
}
