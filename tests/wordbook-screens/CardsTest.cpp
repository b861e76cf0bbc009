/*
 * Plays a person reviewing and browsing word cards in the launched app, finding everything by the
 * text on screen. Words are saved through the fixture, the clock is moved by hand until they fall
 * due, and the counts shown by the tab, the cards and the desktop notices are compared with what
 * the plan should hold. Calls that make the app active or inactive stand for leaving and
 * returning, and these lead it to count the due words again. The order of keeping words and moving
 * the clock therefore decides every expected number.
 */
#include "WordBookScreenTest.h"

#include "KLWordBookManager/ReviewSettings.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "core/UserDefaults.h"
#include "kit/Routes.h"
#include "notices/DesktopNotifier.h"
#include "pronounce/WebMp3Player.h"
#include "ui/screens/NavigationController.h"

using namespace person;
using namespace std::chrono_literals;

namespace {

class Cards : public WordBookScreenTest {
protected:
    // A word first falls due five minutes after it joins the plan, so words passed here are due on
    // return, while words kept afterwards are not.
    void keepDue(const QStringList& words)
    {
        ReviewSettings::setAddsAutomatically(true);
        keep(words);
        Clock::advance(5min);
    }
};

} // namespace

TEST_F(Cards, AReviewGoesOnUntilEveryWordIsRemembered)
{
    keepDue({"abundant", "candid", "glimpse", "the quick brown fox jumps"});
    // Kept after the clock moved, so these two join the plan but are not yet due: the tab says 4,
    // not 6.
    keep({"Zoo", "本子"});
    openTab();
    waitFor("您有4个单词需要复习");
    takePicture("wordbook");
    tap("您有4个单词需要复习");
    waitFor("还剩4个单词");
    waitForRest();
    EXPECT_FALSE(sees("n. 关于abundant\nvt. 第二行"));
    takePicture("card-asking");
    tap("显示释义");
    waitUntilGone("显示释义");
    EXPECT_TRUE(sees("n. 关于abundant\nvt. 第二行"));
    takePicture("card");

    const auto answer = [](const QString& button, const QString& next) {
        tap(button);
        waitFor(next);
    };
    // A forgotten word goes to the back of the queue and still counts as left. Forgetting abundant
    // leaves 4, remembering candid leaves 3, and glimpse, once forgotten, comes round again behind
    // abundant.
    answer("没记住", "candid");
    answer("记住了", "glimpse");
    // A plain titled page replaces the real search, so the case can check which word was handed
    // over and that closing the page leaves the review at 3.
    routes().openSearch = [](ViewController& from, const QString& word) {
        const auto page = makeScreen<ViewController>();
        page->setTitle("about " + word);
        from.navigationController()->push(page);
    };
    tap("查看词典释义");
    waitFor("about glimpse");
    waitForRest();
    press(Qt::Key_Escape);
    waitFor("还剩3个单词");
    answer("没记住", "the quick brown fox jumps");
    takePicture("card-long");
    answer("记住了", "abundant");

    // Leaving in mid-review loses no answers: candid and the long phrase are done, abundant and
    // glimpse remain.
    tap("返回");
    tap("您有2个单词需要复习");
    waitFor("abundant");
    waitForRest();
    // The first Return shows the definition, the second answers that the word was remembered. Had
    // it counted as forgotten, abundant would come back after glimpse and the review would not be
    // complete.
    press(Qt::Key_Return);
    waitFor("n. 关于abundant\nvt. 第二行");
    press(Qt::Key_Return);
    waitFor("glimpse");
    answer("记住了", "复习完成");
    takePicture("card-done");
    tap("返回");
    waitFor("排序");
    waitForRest();
    EXPECT_EQ(everythingSeen().filter("需要复习").size(), 0);

    // By now the four reviewed words are due for their next stage and the two later ones for their
    // first, which makes 6.
    Clock::advance(30min);
    app->didResignActive();
    waitFor("您有6个单词需要复习");
}

TEST_F(Cards, PlayByThemselvesAndPauseAtTheEnd)
{
    UserDefaults::standard().set("card_view_interval", 3);
    keep({"apple", "pear"});
    openTab();
    tap("播放");
    waitFor("1/2");
    waitFor("2/2");
    takePicture("card-playing");
    waitFor("暂停播放单词");
    waitForRest();
    takePicture("card-paused");
    EXPECT_TRUE(sees("2/2"));
    EXPECT_TRUE(waitFor("后一个")->accessibleState().disabled);

    tap("隐藏");
    waitFor("n. 关于pear\nvt. 第二行");
    tap("循环");
    tap("后一个");
    waitFor("1/2");
    // With wrapping switched off again, a random step from 1/2 has only one other card to go to,
    // so 2/2 is certain.
    tap("循环");
    tap("随机");
    tap("前一个");
    waitFor("2/2");

    tap("播放");
    // The controls disappear during play, and a tap on the card has to bring them back before
    // pause can be reached.
    waitUntilGone("间隔");
    tapAt({160, 400});
    tap("暂停");
    waitFor("暂停播放单词");

    // Holding the answer keeps the player busy for as long as the case needs. Showing the
    // definition must not stop the voice, but moving to another word must.
    server.fail("/dictvoice", standin::Fault::Held);
    tap("发音");
    ASSERT_TRUE(server.waitForRequests("/dictvoice"));
    EXPECT_EQ(server.requests("/dictvoice")[0].query("type"), "1");
    tap("显示");
    EXPECT_TRUE(WebMp3Player::sharedInstance().isBusy());
    tap("前一个");
    EXPECT_FALSE(WebMp3Player::sharedInstance().isBusy()) << "it would be heard under another word";
    server.release();
}

TEST_F(Cards, AWholeBookAsADefinitionDoesNotStopTheApp)
{
    const QString book = QString("n. 一个词的很长的解释，没有人会在卡片上读完\n").repeated(4000);
    ASSERT_TRUE(answerOf<bool>([&](auto done) { this->book.addWord(Owner::app(), "apple", {}, book, done); }));
    openTab();
    tap("播放");
    // The awaited text runs across a line break, so it is found only where at least two lines of
    // the definition are laid out.
    const View* definition = waitForPart("卡片上读完\nn. ");
    EXPECT_GT(definition->height(), 1000);
    // 4000 lines within 5000 units would leave 1.25 units a line, so this bound holds only if the
    // text is cut.
    EXPECT_LT(definition->height(), 5000);
}

TEST_F(Cards, TheReminderComesWhenWordsFallDueAndOpensTheReview)
{
    QList<DesktopNotice> notices;
    DesktopNotifier::setPresenter([&](const DesktopNotice& notice) { notices.append(notice); });
    Clock::set(QDateTime({2024, 3, 1}, {12, 0}));
    ReviewSettings::setAddsAutomatically(true);
    keep({"apple", "pear"});
    Clock::advance(2min);
    keep({"plum"});
    // It is now 12:04:59, one second before apple and pear fall due, so even a forced check must
    // find nothing.
    Clock::advance(3min - 1s);
    app->didResignActive();
    settle();
    EXPECT_TRUE(notices.isEmpty());
    Clock::advance(1s);
    ASSERT_TRUE(waitUntil([&] { return !notices.isEmpty(); }));
    EXPECT_EQ(notices[0].body, "您有2个单词需要复习");

    // Another check may be the first to find the next one, as after the machine has slept.
    Clock::advance(2min);
    NotificationCenter::post(WordBookNotification::kSyncDone);
    ASSERT_TRUE(waitUntil([&] { return notices.size() == 2; }));
    // A notice gives the whole number due, not just the new arrivals: apple and pear are still
    // unreviewed when plum joins them at 12:07.
    EXPECT_EQ(notices[1].body, "您有3个单词需要复习");

    // Two of them are reviewed on another device.
    for (const QString word : {"apple", "pear"})
        ASSERT_TRUE(answerOf<bool>([&](auto done) { KLWordBook::sharedInstance().delWord(Owner::app(), word, done); }));
    keep({"fig"});
    // Only plum is due at this check. A notice about the smaller number would be the third and
    // would fail the text compared below.
    NotificationCenter::post(WordBookNotification::kSyncDone);
    settle();
    Clock::advance(5min);
    ASSERT_TRUE(waitUntil([&] { return notices.size() == 3; }));
    EXPECT_EQ(notices[2].body, "您有2个单词需要复习");

    app->didBecomeActive();
    waitFor("2");
    takePicture("wordbook-badge");
    // The first notice was about apple and pear, which are gone. Clicking it opens the review as
    // it stands now, with plum and fig.
    DesktopNotifier::click(notices[0]);
    waitFor("还剩2个单词");
}

TEST_F(Cards, TheSettingsDecideWhatJoinsThePlan)
{
    tap("设置");
    tap("单词本设置");
    tap("新单词自动加入复习计划");
    tap("10个");
    waitForRest();
    takePicture("wordbook-settings");
    tap("返回");
    waitFor("每天复习 10 个");

    // Twelve words against a quota of ten: two have to wait.
    keep(QString("a b c d e f g h i j k l").split(' '));
    Clock::advance(5min);
    openTab();
    waitFor("您有10个单词需要复习");
}

TEST_F(Cards, WaitingWordsJoinThePlanOnANewDayOrAfterTheBackgroundButNotAtAMereReturn)
{
    // Each call moves the clock five minutes, so words that joined just before are due when
    // counted. Nothing is reviewed here, so the counts add up.
    const auto dueSoon = [this] {
        settle();
        Clock::advance(5min);
        return answerOf<QList<WordEntry>>([this](auto done) { book.getNeedRemWords(Owner::app(), done); }).size();
    };
    const auto leaveAndReturn = [this] {
        app->didResignActive();
        app->didBecomeActive();
    };
    Clock::set(QDateTime({2024, 3, 1}, {12, 0}));
    // The clock has just jumped to another day. Returning once before any word waits keeps that
    // change of day from affecting the later steps.
    leaveAndReturn();
    ReviewSettings::setDailyQuota(1);
    keepDue({"apple", "pear", "plum", "fig", "date"});

    // One of five words joined under the quota of 1. Raising it to 2 leaves room for one more that
    // day, taken only after the background; the next day admits two more, giving 4 with one still
    // waiting.
    ReviewSettings::setDailyQuota(2);
    leaveAndReturn();
    EXPECT_EQ(dueSoon(), 1);
    app->didEnterBackground();
    app->didBecomeActive();
    EXPECT_EQ(dueSoon(), 2);
    Clock::advance(24h);
    leaveAndReturn();
    EXPECT_EQ(dueSoon(), 4);
}
