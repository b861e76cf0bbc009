/*
 * Drives the search screen inside a book the way a reader would, while the fixture acts as its
 * delegate, supplying the book and noting what was picked or cancelled. One screen object is
 * presented repeatedly, so its hits and keyword can be checked across presentations. Results
 * arrive later on the main loop, so a test waits for the line with the count or lets the loop
 * settle before it looks.
 */
#include "BookTest.h"

#include "readerchrome/search/NRBookSearchController.h"
#include "testsupport/TestServer.h"
#include "ui/controls/TextField.h"

namespace {

class Search : public BookTest, public NRBookSearchDelegate {
protected:
    void SetUp() override
    {
        open(novel());
        blankView();
        present();
    }

    void present()
    {
        window.present(search, true);
        waitForRest();
    }

    /// Without giving the main loop a turn.
    static void ask(const QString& keyword)
    {
        find<TextField>()->setText(keyword);
        find<TextField>()->onReturn();
    }

    NRBookInfo* bookInfoForBookSearchController(NRBookSearchController&) override
    {
        ++searches;
        return book.get();
    }
    void bookSearchControllerSearchResultSelected(NRBookSearchController&, const BookSearchResult& hit) override
    {
        heard.append(hit.title);
    }
    void bookSearchControllerCancelled(NRBookSearchController&) override { heard.append("cancelled"); }

    // Tells a fresh search from kept hits merely shown again, since the screen asks for the book
    // when it searches.
    int searches = 0;
    std::shared_ptr<NRBookSearchController> search = makeScreen<NRBookSearchController>(*this);
};

TEST_F(Search, ListsTheHitsInReadingOrderAndKeepsThemUntilCancelled)
{
    type("灯塔");
    press(Qt::Key_Return);
    waitFor("当前共找到30个结果");
    // Hit n must carry the title of chapter n, which checks the order too.
    for (int number = 1; const BookSearchResult& hit : search->resultArray())
        EXPECT_EQ(hit.title, QString("第%1章 上岛").arg(number++));
    takePicture("search");
    tap("...天快黑的时候我才看见灯塔2，它比信里写的要矮一些。...");
    waitUntilGone("取消");

    turnToNight();
    present();
    tap("书内搜索");
    takePicture("search-night");
    EXPECT_EQ(searches, 1);
    search->reloadData();
    EXPECT_EQ(searches, 2);

    tap("取消");
    waitUntilGone("取消");
    EXPECT_THAT(heard, ElementsAre("第2章 上岛", "cancelled"));
    present();
    EXPECT_THAT(search->resultArray(), IsEmpty());
    EXPECT_EQ(find<TextField>()->text(), "");
    EXPECT_FALSE(sees("当前共找到30个结果"));
}

TEST_F(Search, ANewSearchEndsTheFormerAndAStoppedOneEndsNoLaterOne)
{
    ask("马达");
    // The first search has had no turn to answer yet, so its 3000 hits must not turn up among
    // these 2.
    ask("灯塔3");
    waitFor("当前共找到2个结果");

    ask("马达");
    search->stopSearch();
    settle();
    EXPECT_THAT(search->resultArray(), IsEmpty());
    ask("马达");
    waitFor("当前共找到3000个结果");

    ask("，");
    // Exactly 3000 hits still show a plain count; beyond that the list is cut and the message says
    // so.
    waitFor("结果太多，只列出前3000个");
    EXPECT_EQ(search->resultArray().size(), 3000u);

    ask("鲸");
    waitFor("当前共找到0个结果");

    // The worker has a copy of what it walks, and its answers go nowhere.
    ask("马达");
    window.dismissAll();
    book.reset();
    search.reset();
    settle();
}

TEST_F(Search, TheWebButtonOpensTheBrowserOnTheKeyword)
{
    TestServer server;
    tap("网络搜索");
    // With an empty field the button opens nothing.
    EXPECT_EQ(window.visibleScreen(), search.get());
    find<TextField>()->setText("R&D");
    tap("网络搜索");
    ASSERT_TRUE(server.waitForRequests("/html/search.atom"));
    EXPECT_EQ(server.requests("/html/search.atom").first().query("search"), "R&D");
}

} // namespace
