/*
 * Tests the screen that lists a category's books: loading page by page, retrying after failures, a
 * long introduction, odd answers, and the button of each row. Each test opens the list through the
 * fixture, moves it by touch, and compares its rows with what the server was asked. Failures are
 * set on the server before the step that is to run into them.
 */
#include "ShopTest.h"
#include "core/Json.h"
#include "kit/Routes.h"
#include "store/list/BSBookListViewController.h"
#include "store/list/BooksCell.h"
#include "ui/controls/Button.h"

using namespace person;
using standin::Fault;
using testing::ElementsAre;

namespace {

class ItemList : public ShopTest {
protected:
    void open(const QString& category)
    {
        launch();
        list = makeScreen<BSBookListViewController>(BookListing{category, "商城"});
        front().navigationController()->push(list);
    }

    void TearDown() override
    {
        // The fixture's own hold on the screen goes first, or the screen would outlive the base
        // class's teardown.
        list.reset();
        ShopTest::TearDown();
    }

    int rows() const { return list->tableView()->numberOfRows(); }

    void pullUp()
    {
        // Starts from the very end of the list, so that the 250 points of drag pull beyond the
        // last row, which is what asks for the next page.
        waitForRest();
        list->tableView()->setContentOffset(list->tableView()->maximumOffset());
        drag({160, 500}, {160, 250});
    }

    // Scrolls to each row and lays it out before asking for its cell. The list stays at the row it
    // found, so the button can be tapped straight away. The tests look the button up anew each
    // time instead of keeping the pointer.
    Button* buttonOf(const QString& title)
    {
        for (int row = 0; row < rows(); ++row) {
            list->tableView()->scrollToRow({0, row}, TableView::ScrollPosition::Nearest);
            list->tableView()->layoutIfNeeded();
            auto* cell = static_cast<BooksCell*>(list->tableView()->cellForRow({0, row}));
            if (cell->accessibleName() == title)
                return cell->btnAction;
        }
        throw std::runtime_error("no row " + title.toStdString());
    }

    // Gives the offsets in the order they were asked for, repeats included, so a retried page
    // shows twice.
    QList<int> starts() const
    {
        QList<int> asked;
        for (const standin::Request& request : server.requests(kApi))
            asked.append(Json::parse(request.query("m").toUtf8())[0][1]["start"].toInt());
        return asked;
    }

    std::shared_ptr<BSBookListViewController> list;
};

TEST_F(ItemList, PagesThroughFailuresToItsEnd)
{
    server.fail(kApi, Fault::Nonsense, {.times = 1});
    open("21");
    tap("重新加载");
    ASSERT_TRUE(waitUntil([&] { return rows() == 20; }));
    waitForRest();
    takePicture("list");

    server.fail(kApi, Fault::Broken, {.times = 1});
    pullUp();
    waitFor("没有加载出来，点击重试");
    waitForRest();
    takePicture("list-retry");
    tap("没有加载出来，点击重试");
    ASSERT_TRUE(waitUntil([&] { return rows() == 23; }));
    pullUp();
    ASSERT_TRUE(server.waitForRequests(kApi, 5));
    waitUntilGone("正在加载更多...");
    pullUp();
    waitForRest();
    // The first page failed and was asked for again (0, 0), and so was the second (20, 20). The
    // request from 23 brought no more rows, and the last pull up sent nothing.
    EXPECT_THAT(starts(), ElementsAre(0, 0, 20, 20, 23));
}

TEST_F(ItemList, AnEditorsLongTextCanBeReadToItsEnd)
{
    launch();
    // Forty line breaks and a last word make at least 41 lines, so a text that is cut off anywhere
    // before its end cannot be higher than 40 lines.
    const QString words = QString("每个句子都值得再读一遍。\n").repeated(40) + "完";
    front().navigationController()->push(
        makeScreen<BSBookListViewController>(BookListing{"21", "编辑的话", words, server.url("/banner").toString()}));
    waitForRest();
    takePicture("list-long-text");
    const View* text = waitFor(words);
    EXPECT_GT(text->height(), 40 * Type::caption.lineHeight);
    // The first book follows it.
    EXPECT_GT(text->superview()->height(), text->frame().bottom());
}

TEST_F(ItemList, TakesNoMoreThanItAskedForAndNothingWithoutAnId)
{
    server.with<standin::StoreService>([](standin::StoreService& shop) {
        shop.addMethod("listlibs", [](const standin::Request&, const QJsonObject&) {
            // Two entries that are no usable book, a bare number and the id "..", come before 500
            // good ones.
            QJsonArray children{5, QJsonObject{{"lib_info", QJsonObject{{"id", ".."}}}}};
            for (int id = 0; id < 500; ++id)
                children.append(QJsonObject{{"lib_info", QJsonObject{{"id", id}}}});
            return QJsonObject{{"children", children}};
        });
    });
    open({});
    ASSERT_TRUE(waitUntil([&] { return rows() > 0; }));
    // A page is 20 entries. The first 20 hold the two unusable ones, which leaves 18 rows.
    EXPECT_EQ(rows(), 18);
    EXPECT_FALSE(server.requests(kApi).last().query("m").contains("domain"));
}

TEST_F(ItemList, ButtonsFollowPriceKindAndDownload)
{
    open({});
    ASSERT_TRUE(waitUntil([&] { return rows() == 20; }));
    pullUp();
    ASSERT_TRUE(waitUntil([&] { return rows() > 20; }));
    waitForRest();
    for (const auto& [title, button] :
         {std::pair("灯塔看守人", "6.00"), std::pair("夜车", "免费"), std::pair("基础词汇21天", "9.00"),
          std::pair("白鲸连载", "详情"), std::pair("每日英语", "详情")})
        EXPECT_EQ(buttonOf(title)->title(), button);

    // The package is held back until `release`, so the row stays in its downloading state for as
    // long as the checks need.
    server.fail(kPackages, Fault::Held);
    list->download(*BookRecords::bookInfoByID("3005"));
    ASSERT_TRUE(waitUntil([&] { return buttonOf("夜车")->title() == "正在下载"; }));
    tap(buttonOf("夜车"));
    // A tap during the download must not lead to another screen.
    EXPECT_EQ(&front(), list.get());
    ASSERT_TRUE(server.waitForRequests(kPackages));
    server.release();
    ASSERT_TRUE(waitUntil([&] { return buttonOf("夜车")->title() == "打开"; }));
    QString opened;
    routes().openBook = [&](ViewController&, const QString& id) { opened = id; };
    list->openBook(*BookRecords::bookInfoByID("3005"));
    EXPECT_TRUE(waitUntil([&] { return opened == "3005"; }));
    tap(buttonOf("夜车"));
    waitFor("阅读");
}

} // namespace
