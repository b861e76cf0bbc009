#include "WordBookScreenTest.h"

#include "KLWordBookManager/ReviewSettings.h"
#include "core/Clock.h"
#include "core/UserDefaults.h"
#include "kit/Routes.h"
#include "standin/protocols/LoginService.h"
#include "standin/protocols/WordBookService.h"
#include "testsupport/FullDisk.h"
#include "ui/controls/Control.h"
#include "ui/lists/TableView.h"

using namespace person;
using namespace std::chrono_literals;
using standin::Fault;
using standin::WordBookService;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

const QString kSyncPath = QStringLiteral("/wordbook/api");
const QString kAccount = standin::LoginService::kDemoAccount;

class List : public WordBookScreenTest {
protected:
    static bool isEnabled(const QString& name) { return !waitFor(name)->accessibleState().disabled; }

    QSet<QString> planned()
    {
        return answerOf<QSet<QString>>([&](auto done) { book.wordsInReviewPlan(Owner::app(), done); });
    }

    // Puts the word into the account without any request from the app, as if another device had
    // saved it. Tags are written in one string, each with a semicolon before it.
    void putOnServer(const QString& word, const QString& tags = {})
    {
        server.with<WordBookService>([&](auto& service) {
            service.put(kAccount, word,
                        WordBookService::Word{.trans = "n. 云端", .tags = tags, .added = 1'700'000'000});
        });
    }
};

} // namespace

TEST_F(List, StartsEmptyAndOffersTheSyncOnceToWhoHasAnAccount)
{
    const QString hint = "请下拉同步您的单词本数据";
    // The fixture marks the tab as used before launch, and with that mark the hint would not come.
    UserDefaults::standard().remove("notFirstUseWordBook");
    openTab();
    waitFor("所有单词(0)");
    EXPECT_FALSE(sees(hint));
    takePicture("wordbook-empty");
    for (const char* button : {"排序", "播放", "隐藏", "更多"})
        EXPECT_FALSE(isEnabled(button)) << button;

    tap("设置");
    keep({"apple"});
    openTab();
    EXPECT_TRUE(rowsBecome({"apple"}));
    // Having words is not enough for the hint; it also needs an account. It then shows once and
    // stays away after the tab has been left.
    EXPECT_FALSE(sees(hint));

    tap("设置");
    logIn();
    tap("单词本");
    waitFor(hint);
    tap("设置");
    EXPECT_FALSE(sees(hint));
    openTab();
    EXPECT_FALSE(sees(hint));
}

TEST_F(List, SortsSearchesAndOpensTheWordInTheWholeList)
{
    Clock::set(QDateTime({2024, 3, 1}, {12, 0}));
    keep({"apply", "本子"});
    Clock::advance(24h);
    keep({"map", "Apple"});
    openTab();
    // Letter case does not matter in this order: Apple comes before apply although it was kept
    // later.
    EXPECT_TRUE(rowsBecome({"Apple", "apply", "map", "本子"}));
    EXPECT_TRUE(sees("n. 关于Apple vt. 第二行"));

    tap("排序");
    // By date, the word kept last comes first, also within a day: Apple was kept after map, and 本子
    // after apply.
    EXPECT_TRUE(rowsBecome({"Apple", "map", "本子", "apply"}));
    EXPECT_TRUE(sees("2024-03-02"));
    takePicture("wordbook-by-date");
    tap("隐藏");
    waitUntilGone("n. 关于Apple vt. 第二行");
    takePicture("wordbook-hidden");

    press(Qt::Key_F, Qt::ControlModifier);
    type("AP");
    // The search ignores case and matches only the start of a word, so map is left out although it
    // contains the letters.
    EXPECT_TRUE(rowsBecome({"Apple", "apply"}));
    tap("apply");
    // The card opens at the word's place in the whole list by date, not among the two words found,
    // so the card before it is 本子.
    waitFor("4/4");
    waitFor("[ˈapply]");
    EXPECT_FALSE(isEnabled("后一个"));
    tap("前一个");
    waitFor("3/4");
    EXPECT_FALSE(sees("发音")) << "the voice speaks no Chinese";
    tap("返回");
    tap("清除");
    EXPECT_TRUE(rowsBecome({"Apple", "map", "本子", "apply"}));
}

TEST_F(List, ALongListIsWholeInTheLastOrderAskedForAndKeepsItsPlace)
{
    QStringList words;
    for (int number = 100; number < 400; ++number)
        words.append(QChar('a' + number % 26) + QString::number(number));
    keep(words);
    openTab();
    // Three changes of order before any answer has come.
    for (int count = 0; count < 3; ++count)
        static_cast<Control*>(waitFor("排序"))->activate();
    waitForRest();
    auto* table = find<TableView>();
    ASSERT_EQ(table->numberOfSections(), 1);
    EXPECT_EQ(table->numberOfRows(), 300);
    // An odd number of changes ends in the order by date, with j399, the last word kept, on top.
    // In alphabetical order a104 would be first.
    EXPECT_EQ(rows().first(), words.last());

    table->scrollToRow({0, 200});
    waitForRest();
    const QStringList before = rows();
    tap(before[2]);
    waitFor("单词释义");
    // Makes the list load again on return, so the same rows in sight show that the position
    // survives a reload and not merely a return.
    book.setWordBookIsChanged(true);
    tap("返回");
    waitForRest();
    EXPECT_EQ(rows(), before);
}

TEST_F(List, DeletesOnlyWordsThatWereOnShow)
{
    keep({"apple", "apply", "apron", "map"});
    openTab();
    press(Qt::Key_F, Qt::ControlModifier);
    type("ap");
    tap("更多");
    waitForRest();
    takePicture("wordbook-menu");
    tap("删除单词");
    // Ticks the three words found; the next tap takes apron out again. map is hidden by the search
    // and must not be ticked.
    tap("全选");
    tap("apron");
    EXPECT_THAT(tickedRows(), ElementsAre("apple", "apply"));
    takePicture("wordbook-delete");

    tap("删除所选单词");
    waitFor("确定要删除单词？");
    press(Qt::Key_Escape);
    waitUntilGone("确定要删除单词？");
    {
        // Writes fail only while this object lives. The block ends before the second attempt,
        // which starts from the same ticks because a failed deletion keeps them.
        const FullDisk full;
        tap("删除所选单词");
        tap("删除");
        waitFor("删除失败");
    }
    EXPECT_THAT(tickedRows(), ElementsAre("apple", "apply"));

    tap("删除所选单词");
    tap("删除");
    waitFor("所有单词(2)");
    tap("清除");
    // Only after the search is cleared can it be seen that map was spared.
    EXPECT_TRUE(rowsBecome({"apron", "map"}));
    EXPECT_TRUE(isEnabled("排序"));
}

TEST_F(List, EditsTheReviewPlan)
{
    keep({"apple", "apply", "map", "zoo"});
    book.changeReviewPlan(Owner::app(), {"apple", "zoo"}, {});
    openTab();
    const auto edit = [] {
        tap("更多");
        tap("更改复习计划");
        waitFor("全选");
    };
    edit();
    // Editing starts with the words already planned ticked, so a tap on apple removes it and a tap
    // on map adds it.
    EXPECT_THAT(tickedRows(), ElementsAre("apple", "zoo"));
    tap("apple");
    tap("map");
    takePicture("wordbook-plan");
    tap("更新复习计划");
    // The message counts only what was added: map is new, zoo was already in the plan and the
    // removal of apple is not mentioned.
    waitFor("1个单词已加入复习计划，到时会提醒您");
    waitFor("排序");
    EXPECT_THAT(planned(), UnorderedElementsAre("map", "zoo"));

    edit();
    tap("全选");
    tap("设置");
    openTab();
    EXPECT_THAT(planned(), UnorderedElementsAre("map", "zoo")) << "leaving the tab commits nothing";

    press(Qt::Key_F, Qt::ControlModifier);
    type("apply");
    edit();
    tap("全选");
    tap("更新复习计划");
    waitFor("排序");
    // Selecting everything reached only apply, the one row found. The planned words outside the
    // search keep their place in the plan.
    EXPECT_THAT(planned(), UnorderedElementsAre("apply", "map", "zoo"));
}

TEST_F(List, APullAsksForALoginAndThenSyncs)
{
    keep({"mine"});
    const QString longTag = "考研英语历年真题里的高频词汇";
    putOnServer("theirs", ";考研;" + longTag);
    openTab();
    QString tip;
    // The login page is replaced to catch the text it is given. The real route is put back before
    // the local it writes to goes out of use.
    const auto logInRoute = std::exchange(routes().logIn, [&](ViewController&, const QString& given) { tip = given; });
    pull();
    ASSERT_TRUE(waitUntil([&] { return tip == "登录后实现单词本数据多端同步"; }));
    routes().logIn = logInRoute;

    logIn();
    // With the answer held, the sync stays under way long enough to see its message and the locked
    // buttons.
    server.fail(kSyncPath, Fault::Held);
    pull();
    ASSERT_TRUE(server.waitForRequests(kSyncPath));
    EXPECT_EQ(server.requests(kSyncPath)[0].query("requestNum"), "2000");
    waitFor("正在同步单词本...");
    takePicture("wordbook-syncing");
    EXPECT_FALSE(isEnabled("更多"));
    server.release();
    waitFor("同步完成");
    EXPECT_TRUE(rowsBecome({"mine", "theirs"}));
    // The sync works both ways: the list gained theirs, and the server gained mine.
    EXPECT_THAT(server.with<WordBookService>([](auto& service) { return service.words(kAccount).keys(); }),
                ElementsAre("mine", "theirs"));

    tap("所有单词(2)");
    waitFor("选择分类");
    waitForRest();
    takePicture("wordbook-tags");
    tap("考研");
    waitFor("考研(1)");
    EXPECT_TRUE(rowsBecome({"theirs"}));

    tap("考研(1)");
    tap(longTag);
    // The long tag is shortened in the title, but the count after it stays readable.
    waitForPart("…(1)");
    waitForRest();
    takePicture("wordbook-long-tag");
}

TEST_F(List, AFailedSyncLeavesAllWordsTheTipAndTheButtons)
{
    logIn();
    putOnServer("tagged", ";考研");
    ReviewSettings::setAddsAutomatically(true);
    keep({"due"});
    Clock::advance(5min);
    openTab();
    pull();
    waitFor("同步完成");
    tap("所有单词(2)");
    tap("考研");
    waitFor("考研(1)");

    server.fail(kSyncPath, Fault::ServerError);
    pull();
    waitFor("同步失败");
    // The failure also drops the chosen tag, so both words show again instead of the tagged one
    // alone.
    waitFor("所有单词(2)");
    waitFor("您有1个单词需要复习");
    EXPECT_TRUE(rowsBecome({"due", "tagged"}));
    EXPECT_TRUE(isEnabled("更多"));

    // A run that ends while another tab shows must not leave this one locked.
    server.heal();
    // Without this, the wait below would be met by requests from the earlier syncs before the new
    // one had reached the server.
    server.forgetRequests();
    server.fail(kSyncPath, Fault::Held);
    pull();
    ASSERT_TRUE(server.waitForRequests(kSyncPath));
    app->tabViewController().gotoTab(Tab::Settings);
    server.release();
    ASSERT_TRUE(waitUntil([&] { return !book.isSyncing(); }));
    openTab();
    EXPECT_TRUE(isEnabled("更多"));
    EXPECT_FALSE(sees("正在同步单词本..."));
}
