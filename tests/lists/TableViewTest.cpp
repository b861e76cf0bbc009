/*
 * A table view is driven by touch, wheel and keys while the fixture, as its delegate, supplies the
 * rows from plain lists. The tests change those lists first and then tell the table what changed,
 * since it reads counts, heights and texts back from them. Results are read as positions relative
 * to the table's top edge, as the texts of chosen rows, and as the set of distinct cells handed
 * out. Pull headers attached to the table get its scroll events through the same delegate. A
 * drop-down list is tested at the end in a bare window.
 */
#include "kit/widgets/KLDropDown.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "testui/WindowTest.h"
#include "ui/controls/Label.h"

using namespace std::chrono_literals;
using namespace person;

namespace {

struct Section {
    QString title;
    QStringList rows;
};

QStringList numbered(const QString& prefix, int count)
{
    QStringList rows;
    for (int row = 0; row < count; ++row)
        rows.append(prefix + QString::number(row));
    return rows;
}

// Heights and special cells are looked up by a row's text, not its index, so they stay with the
// row when others are inserted or deleted above it.
class Table : public WindowTest, protected TableViewDelegate {
protected:
    Table() : table(blankView()->add<TableView>(static_cast<TableViewDelegate*>(this)))
    {
        // The table is 440 high, which is ten rows of the default height of 44.
        table->setFrame(0, 40, 320, 440);
    }

    void fill(QList<Section> given)
    {
        sections = std::move(given);
        table->reloadData();
        waitForRest();
    }
    QString& text(IndexPath path) { return sections[path.section].rows[path.row]; }
    double offset() const { return table->contentOffset().y(); }
    /// From the table's top edge.
    double topOf(const QString& name) const { return waitFor(name)->frameInWindow().top() - table->y(); }

    int numberOfSections(TableView&) override { return sections.size(); }
    int numberOfRows(TableView&, int section) override { return sections[section].rows.size(); }
    double heightForRow(TableView&, IndexPath path) override { return heights.value(text(path), 44); }
    QString titleForHeader(TableView&, int section) override { return sections[section].title; }
    QStringList sectionIndexTitles(TableView&) override { return letters; }
    TableViewCell* cellForRow(TableView& view, IndexPath path) override
    {
        // A cell kept for this text goes before a recycled one. Every cell handed out enters a
        // set, so its size counts distinct cells however often they are reused.
        TableViewCell* cell = kept.value(text(path), nullptr);
        cell = cell ? cell : view.dequeue();
        cell->textLabel()->setText(text(path));
        cells.insert(cell);
        return cell;
    }
    void didSelectRow(TableView&, IndexPath path) override { chosen.append(text(path)); }
    bool canDeleteRow(TableView&, IndexPath path) override { return text(path) != "fixed"; }
    void commitDelete(TableView& view, IndexPath path) override
    {
        // The data must shrink before the table is told. Deleting a section's last row removes the
        // section as well, so the table finds one section fewer when it asks again.
        sections[path.section].rows.removeAt(path.row);
        if (sections[path.section].rows.isEmpty())
            sections.removeAt(path.section);
        view.deleteRow(path);
    }
    void scrollViewDidScroll(ScrollView&) override
    {
        for (auto* pull : pulls)
            pull->refreshScrollViewDidScroll();
    }
    void scrollViewDidEndDragging(ScrollView&, bool) override
    {
        for (auto* pull : pulls)
            pull->refreshScrollViewDidEndDragging();
    }

    TableView* table;
    QList<Section> sections;
    QStringList letters;
    QHash<QString, double> heights;
    QHash<QString, TableViewCell*> kept;
    QSet<TableViewCell*> cells;
    QStringList chosen;
    QList<RefreshTableHeaderView*> pulls;
};

TEST_F(Table, TenThousandRowsShareAScreenfulOfCells)
{
    fill({{{}, numbered("row", 10'000)}});
    // Row 9990 is the last that can reach the top edge, as the ten rows from there to the end just
    // fill the table.
    for (const int row : {3, 700, 9'990, 12}) {
        table->scrollToRow({0, row});
        EXPECT_EQ(topOf("row" + QString::number(row)), 0);
    }
    // Ten rows fit, and eleven show when the first is partly cut off, so 12 leaves room for one
    // spare.
    EXPECT_LE(cells.size(), 12);
    tap("row15");
    EXPECT_EQ(chosen, QStringList{"row15"});
}

TEST_F(Table, DragsFlicksAndTheWheelScrollWithoutChoosing)
{
    fill({{{}, numbered("row", 200)}});
    // The finger travels 208 points but the table scrolls 200: the first 8 go by before the
    // movement counts as a drag.
    drag({100, 400}, {100, 192});
    waitForRest();
    EXPECT_NEAR(offset(), 200, 1);

    drag({100, 400}, {100, 192}, 100ms, Hand::Finger);
    waitForRest();
    // The same drag done quickly would reach only 400 without momentum, so the list has to glide
    // on for at least 300 more.
    EXPECT_GT(offset(), 700);

    wheel({100, 200}, -1e5);
    EXPECT_EQ(offset(), 0);
    // Unlike the wheel, which stops dead at 0, a drag can pull the list past its edge; it springs
    // back once let go.
    drag({100, 100}, {100, 300});
    EXPECT_LT(offset(), -50);
    waitForRest();
    EXPECT_EQ(offset(), 0);
    EXPECT_TRUE(chosen.isEmpty());
}

TEST_F(Table, EveryRowEndsWithItsLineAtAnyScale)
{
    for (const QString& row : numbered("row", 12))
        heights[row] = 33;
    fill({{{}, numbered("row", 12)}});
    const QImage shot = picture();
    const double scale = shot.width() / Metric::screenWidth;
    for (const QString& row : numbered("row", 12)) {
        // Row edges can fall between pixels: at a scale of 1.5 the first row would end at (40 +
        // 33) * 1.5 = 109.5, which rounds to 110, so its line is expected in pixel row 109.
        const int end = qRound(waitFor(row)->frameInWindow().bottom() * scale);
        EXPECT_EQ(shot.pixelColor(200, end - 1), Color::separator) << row.toStdString();
    }
}

TEST_F(Table, ChangesAboveTheTopEdgeMoveNothingThatIsSeen)
{
    fill({{{}, numbered("row", 100)}});
    // The offset is 2210, so row50 is cut by 10 points and row52 starts at 52 * 44 - 2210 = 78.
    // Each change below alters the height above the edge, and the offset has to move by the same
    // amount to keep row52 there.
    table->setContentOffset({0, 50 * 44 + 10});
    const double before = topOf("row52");

    heights["row3"] = 500;
    table->reloadRow({0, 3});
    EXPECT_EQ(topOf("row52"), before);
    sections[0].rows.insert(0, "new");
    table->insertRows({0, 0});
    EXPECT_EQ(topOf("row52"), before);
    // Index 4 is row3, the one made 500 high, because the insertion at the top moved it down by
    // one.
    sections[0].rows.removeAt(4);
    table->deleteRow({0, 4});
    EXPECT_EQ(topOf("row52"), before);
    tap("row52");
    EXPECT_EQ(chosen, QStringList{"row52"});
}

TEST_F(Table, InsertedRowsFadeInAndEndInTheirPlaces)
{
    fill({{{}, {"a", "d"}}});
    sections[0].rows = {"a", "b", "c", "d"};
    table->insertRows({0, 1}, 2);
    // The row below the new ones starts from its old place, 44, and slides to 3 * 44 = 132.
    EXPECT_EQ(topOf("d"), 44);
    waitForRest();
    EXPECT_EQ(topOf("d"), 132);
    EXPECT_EQ(table->cellForRow({0, 2})->alpha(), 1);

    sections[0].rows += numbered("row", 1000);
    table->insertRows({0, 4}, 1000);
    waitFor("row1");
    // Of the thousand new rows only those in sight get a cell, so one far below has none.
    EXPECT_FALSE(table->cellForRow({0, 500}));
}

TEST_F(Table, ThousandsOfNewRowsNeedNoCellsButThoseInSightAndDisturbNoFinger)
{
    fill({{{}, {"a"}}});
    touchDown(waitFor("a")->frameInWindow().center());
    sections[0].rows += numbered("row", 5000);
    table->insertRows({0, 1}, 5000);
    // The rows arrive between touch and release, and the tap must still count as a choice of the
    // row under the finger.
    touchUp(waitFor("a")->frameInWindow().center());
    EXPECT_EQ(chosen, QStringList{"a"});
    waitForRest();
    EXPECT_LT(cells.size(), 30);
    EXPECT_EQ(topOf("row0"), 44);
}

TEST_F(Table, AScreensOwnCellStaysInTheWindowThroughScrollingAndReloads)
{
    QObject screen;
    auto* own = kept["row1"] = new TableViewCell;
    own->setParent(&screen);
    fill({{{}, numbered("row", 100)}});

    table->scrollToRow({0, 80});
    table->reloadData();
    waitForRest();
    // A cell the delegate holds on to stays in the window when its row is scrolled away, though
    // its text can no longer be seen.
    EXPECT_TRUE(own->isShowing());
    EXPECT_FALSE(sees("row1"));
    table->scrollToTop(false);
    waitForRest();
    EXPECT_EQ(table->cellForRow({0, 1}), own);
    EXPECT_EQ(topOf("row1"), 44);

    // The entry has to go before the cell is deleted, or the delegate would hand out a dangling
    // pointer at the next layout. The table then fills the row with an ordinary cell.
    kept.clear();
    delete own;
    table->setNeedsLayout();
    EXPECT_EQ(topOf("row1"), 44);
}

TEST_F(Table, HeadersStayUntilTheNextPushesThemOutAndLettersJump)
{
    letters = {"a", "b", "c"};
    fill({{"A", numbered("a", 20)}, {"B", numbered("b", 20)}, {"C", numbered("c", 20)}});
    table->setContentOffset({0, 300});
    EXPECT_EQ(topOf("A"), 0);
    // Headers are 24 high, so section A ends at 24 + 880 = 904 and this offset of 894 puts B's
    // header at 10. A's header is pushed up to end there, at 10 - 24 = -14.
    table->setContentOffset({0, 24 + 20 * 44 - 10});
    EXPECT_EQ(topOf("A"), -14);
    EXPECT_EQ(topOf("B"), 10);
    takePicture("table");

    // The middle of the index is the second of its three letters; 16 points lower is the third,
    // "c".
    tapAt(waitFor("索引")->frameInWindow().center() + QPointF(0, 16));
    EXPECT_EQ(topOf("C"), 0);
    table->scrollToRow({1, 5});
    // Scrolling to a row leaves room for the header that sticks above it.
    EXPECT_EQ(topOf("b5"), 24);
}

TEST_F(Table, ASwipeOffersToDeleteAndATapElsewhereTakesItBack)
{
    fill({{"A", {"fixed", "one", "two"}}, {"B", {"last"}}});
    const auto swipe = [](const QString& name) {
        const double y = waitFor(name)->frameInWindow().center().y();
        drag({250, y}, {120, y});
        waitForRest();
    };
    swipe("one");
    ASSERT_TRUE(sees("删除"));
    takePicture("table-delete");
    // While the delete button is out, a tap on another row only puts it away and chooses nothing.
    tap("two");
    waitUntilGone("删除");
    EXPECT_TRUE(chosen.isEmpty());

    swipe("fixed");
    EXPECT_FALSE(sees("删除"));
    swipe("one");
    tap("删除");
    waitUntilGone("one");
    waitForRest();
    EXPECT_EQ(topOf("two"), 24 + 44);

    // This is the section's only row, so its header has to vanish with it.
    swipe("last");
    tap("删除");
    waitUntilGone("B");
    EXPECT_EQ(table->numberOfSections(), 1);
}

TEST_F(Table, KeysReachChooseAndDeleteRows)
{
    fill({{{}, numbered("row", 30)}});
    for (int step = 0; step < 15; ++step)
        press(Qt::Key_Down);
    press(Qt::Key_Return);
    EXPECT_EQ(chosen, QStringList{"row14"});
    // The first press reaches row0 and the fifteenth row14. The table scrolls just far enough to
    // show it, as the lowest row at 440 - 44 = 396.
    EXPECT_EQ(topOf("row14"), 440 - 44);

    press(Qt::Key_Delete);
    press(Qt::Key_Escape);
    EXPECT_EQ(table->numberOfRows(), 30);
    // The first Return confirms the deletion; the second chooses the row that has moved up into
    // the gap, row15.
    press(Qt::Key_Delete);
    press(Qt::Key_Return);
    press(Qt::Key_Return);
    EXPECT_FALSE(sections[0].rows.contains("row14"));
    EXPECT_EQ(chosen.last(), "row15");
    waitForRest();
    press(Qt::Key_End);
    waitFor("row29");
}

TEST_F(Table, APullTriggersOnceAndHoldsTheListOpenUntilFinished)
{
    using Pull = RefreshTableHeaderView;
    fill({{{}, numbered("row", 20)}});
    pulls = {new Pull(table, Pull::Direction::Sync), new Pull(table, Pull::Direction::LoadMore)};
    int syncs = 0;
    int loads = 0;
    pulls[0]->onTriggerRefresh = [&] { ++syncs; };
    pulls[1]->onTriggerRefresh = [&] { ++loads; };

    drag({100, 100}, {100, 200});
    waitForRest();
    EXPECT_EQ(syncs, 0);
    // The second pull comes while the first is still loading and must not trigger again. The list
    // stays open by 65 points until it is told that loading has finished.
    for (int pull = 0; pull < 2; ++pull) {
        drag({100, 120}, {100, 320});
        waitForRest();
    }
    EXPECT_EQ(syncs, 1);
    EXPECT_EQ(offset(), -65);
    EXPECT_TRUE(sees("正在同步单词本..."));
    takePicture("table-pull");
    pulls[0]->refreshScrollViewDataSourceDidFinishedLoading();
    waitForRest();
    EXPECT_EQ(offset(), 0);

    // The wheel pulls only past the lower end, and only from rest there.
    wheel({100, 200}, -400);
    waitForRest();
    EXPECT_EQ(offset(), 0);
    EXPECT_EQ(syncs, 1);
    // Twenty rows end at an offset of 880 - 440 = 440, where the first turn stops. The second
    // follows without a pause and so counts as part of the same movement; only a turn begun after
    // that has ended pulls for more.
    wheel({100, 200}, 5000);
    wheel({100, 200}, 200);
    ASSERT_TRUE(waitUntil([&] { return !table->isDragging(); }));
    EXPECT_EQ(loads, 0);
    wheel({100, 200}, 200);
    waitFor("正在加载更多...");
    EXPECT_EQ(loads, 1);

    pulls[1]->refreshScrollViewDataSourceDidFinishedLoading();
    press(Qt::Key_PageUp);
    waitForRest();
    press(Qt::Key_End);
    waitForRest();
    EXPECT_EQ(loads, 1);
    // Coming to the end by key loaded nothing. Pressing on from there does, but three presses make
    // one load, since it is not reported finished in between.
    for (const Qt::Key key : {Qt::Key_End, Qt::Key_Down, Qt::Key_PageDown})
        press(key);
    EXPECT_EQ(loads, 2);
}

using DropDown = WindowTest;

TEST_F(DropDown, ChoosesByTapOrKeysAndHidesAtATapBesideIt)
{
    const QStringList items = {"中英互译", "中法互译", "中日互译", "中韩互译"};
    auto* list = blankView()->add<KLDropDown>(QRectF({16, 63}, KLDropDown::sizeFor(items)), items);
    QList<int> chosen;
    list->onSelect = [&](int index) { chosen.append(index); };
    // Setting the index by code does not report a choice: no 0 turns up in the list checked at the
    // end.
    list->setLastSelectdIndex(0);

    list->show();
    takePicture("drop-down");
    tap("中日互译");
    // Opened again while it is still fading, it must stay.
    list->show();
    waitForRest();
    // Two presses lead to index 1, so the keys start before the first item and not at the one
    // chosen last, which was 2.
    press(Qt::Key_Down);
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    list->show();
    waitForRest();
    tapAt({280, 400});
    waitUntilGone("中英互译");
    EXPECT_EQ(chosen, (QList{2, 1}));
    EXPECT_EQ(list->lastSelectdIndex(), 1);
}

} // namespace
