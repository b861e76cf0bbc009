#include "StorePagesTest.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "query/IndexQueryInputView.h"
#include "settings/Servers.h"
#include "store/accounts/BSVerifiedAccountViewController.h"
#include "store/catalogue/BSCategoriesViewController.h"
#include "store/catalogue/BSSearchViewController.h"
#include "store/item/BSBookDetialViewController.h"
#include "store/list/BSBookListViewController.h"
#include "storeready/BSBookCategoryViewController.h"

using namespace person;
using standin::Fault;

namespace {

class Catalogue : public StorePagesTest {
protected:
    // Collects the offsets in the order they were sent and keeps repeats, so a retry shows up as
    // the same number twice.
    QList<int> startsOf(const QString& category) const
    {
        QList<int> starts;
        for (const QJsonObject& call : callsOf("listlibs")) {
            if (call["domain"] == category)
                starts.append(call["start"].toInt());
        }
        return starts;
    }
};

TEST_F(Catalogue, LeadsToListsItemsAccountsAndWebPages)
{
    push<BSCategoriesViewController>();
    waitFor("灯塔看守人");
    waitFor("编辑精选");
    takeFinishedPicture("catalogue");
    EXPECT_TRUE(startsOf("7").isEmpty()) << "a row out of sight asks for nothing";

    tap("编辑精选");
    waitFor("商城-编辑精选");
    back();
    tap("难书怎么读");
    EXPECT_TRUE(arrivesOn<KemlinSimpleWebviewController>());
    top().goBack();
    tap("双语阅读");
    waitFor("商城-双语阅读");
    back();
    tap("双语晨读");
    EXPECT_TRUE(arrivesOn<BSBookDetialViewController>());
    back();

    wheel({160, 400}, 2000);
    waitFor("每日英语");
    takeFinishedPicture("catalogue-end");
    tap("每日英语");
    EXPECT_TRUE(arrivesOn<BSVerifiedAccountViewController>());
}

TEST_F(Catalogue, AStripGrowsAsItIsScrolledAndRecoversFromAFailure)
{
    push<BSCategoriesViewController>();
    // The height of the row is noted while it is in sight, because the sideways drags below need a
    // point on it.
    const double y = waitFor("灯塔看守人")->frameInWindow().center().y();
    waitFor("Moby-Dick");
    waitFor("编辑精选");
    EXPECT_EQ(startsOf("3"), QList{0});

    server.fail(kApi, Fault::Broken, {.times = 1});
    drag({310, y}, {10, y});
    tap("点击重试");
    waitFor("读书的方法");
    drag({310, y}, {10, y});
    waitForRest();
    // The first page starts at 0. The first drag asks from 6 and fails, and the retry asks from 6
    // again. The last drag finds the strip complete and asks for nothing.
    EXPECT_EQ(startsOf("3"), (QList{0, 6, 6}));
}

TEST_F(Catalogue, SaysWhyItIsShut)
{
    server.fail(kApi, Fault::Dropping);
    push<BSCategoriesViewController>();
    waitFor("连接失败");
    // An answer that arrives but cannot be used has another message than a lost connection. Each
    // round also shows that a reload may fail again and still leave the button there.
    for (const Fault fault : {Fault::Empty, Fault::Nonsense}) {
        server.fail(kApi, fault);
        tap("重新加载");
        waitFor("内容没有加载出来");
    }
    server.heal();
    tap("重新加载");
    waitFor("编辑精选");
    back();

    Servers::setAddress(Server::Dictionary, {});
    push<BSCategoriesViewController>();
    waitFor("书城需要连接服务器");
}

TEST_F(Catalogue, ThePlainListOfCategoriesSuggestsItems)
{
    push<BSBookCategoryViewController>();
    waitFor("灯塔看守人");
    takeFinishedPicture("categories-plain");
    tap("灯塔看守人");
    EXPECT_TRUE(arrivesOn<BSBookDetialViewController>());
    back();
    tap("英文名著");
    EXPECT_TRUE(arrivesOn<BSBookListViewController>());
    // One call in all, although the page was left for an item and returned to in between.
    EXPECT_EQ(callsOf("top").size(), 1);
}

class Search : public StorePagesTest {
protected:
    static constexpr auto kSuggest = "/carvile/act?m=suggest";

    // The log is emptied only after the page has come to rest; otherwise a late request of the
    // opening could be counted by a test.
    void SetUp() override
    {
        StorePagesTest::SetUp();
        push<BSCategoriesViewController>();
        tap("搜索");
        waitFor("大家都在找");
        waitForRest();
        server.forgetRequests();
    }

    // Selects and deletes the old text before typing, so an empty text leaves the field empty.
    static void replaceText(const QString& text)
    {
        tapAt({100, 42});
        press(Qt::Key_A, Qt::ControlModifier);
        press(Qt::Key_Backspace);
        type(text);
    }
};

TEST_F(Search, AHotWordOrATypedOneListsItsItems)
{
    takeFinishedPicture("search-hot");
    tap("灯塔看守人");
    waitFor("6.00");

    replaceText("核心词汇");
    press(Qt::Key_Return);
    waitFor("免费");
    takeFinishedPicture("search-results");
    tap("4.00");
    EXPECT_TRUE(arrivesOn<BSBookDetialViewController>());
    back();

    replaceText("[\"R&D\"] a+b=#1");
    press(Qt::Key_Return);
    waitFor("没有您要搜索的结果");
    // Brackets and quotes are dropped from the typed text, while &, +, = and # must reach the
    // server as part of the word and not as query syntax.
    EXPECT_EQ(callsOf("search").last(), (QJsonObject{{"q", "R&D a+b=#1"}, {"start", "0"}, {"len", "10"}}));

    replaceText({});
    waitFor("大家都在找");
    tap("取消");
    EXPECT_TRUE(arrivesOn<BSCategoriesViewController>());
}

TEST_F(Search, TheNextWordTakesThePlaceOfTheLast)
{
    const auto* bar = find<IndexQueryInputView>();
    tap("灯塔看守人");
    waitFor("6.00");
    waitForRest();
    // The field still holds the tapped word. Typing has to replace it, not add to it, and so does
    // typing after Ctrl+F.
    type("moby");
    EXPECT_EQ(bar->text(), "moby");
    press(Qt::Key_F, Qt::ControlModifier);
    type("dick");
    EXPECT_EQ(bar->text(), "dick");
}

TEST_F(Search, ASuggestionOpensItsItemAndOneWithoutAnyLeavesNoTrace)
{
    // The 5 is not an object; the entries on both sides of it must still appear.
    answer(kSuggest, QJsonArray{QJsonObject{{"title", "夜车"}}, 5, QJsonObject{{"title", "sold out"}}});
    type("a&b");
    waitFor("sold out");
    ASSERT_EQ(server.requests(kSuggest).size(), 1);
    EXPECT_EQ(server.requests(kSuggest).first().query("q"), "a&b");
    tap("夜车");
    EXPECT_TRUE(arrivesOn<BSBookDetialViewController>());
    back();

    tap("sold out");
    waitFor("没有您要搜索的结果");
    // The same word that opened an item as a suggestion now has to give a list. If the fruitless
    // suggestion before it were still waiting to open something, this search would jump to the
    // item.
    replaceText("夜车");
    press(Qt::Key_Return);
    waitFor("免费");
    EXPECT_TRUE(arrivesOn<BSSearchViewController>());
}

TEST_F(Search, AFailedSearchCanBeTriedAgain)
{
    // The set-up has already loaded the hot words, so the page is left and opened again with the
    // fault in place.
    tap("取消");
    server.fail(kSuggest, Fault::Dropping);
    tap("搜索");
    waitFor("连接失败");
    waitForRest();
    takeFinishedPicture("search-failed");
    // Typing hides the error, and clearing the field brings it back, since the hot words have
    // still not been loaded.
    type("a");
    waitUntilGone("连接失败");
    replaceText({});
    waitFor("连接失败");
    server.heal();
    tap("重新加载");
    waitFor("大家都在找");

    server.fail(kApi, Fault::ServerError);
    type("夜车");
    press(Qt::Key_Return);
    waitFor("连接失败");
    server.heal();
    tap("重新加载");
    waitFor("免费");
}

} // namespace
