#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "feedback/AppUpdateInfoManager.h"
#include "feedback/RatingPrompt.h"
#include "kit/Routes.h"
#include "standin/protocols/MobileSiteService.h"
#include "stats/StatManager.h"
#include "testapp/AppTest.h"
#include "testui/SystemOpener.h"
#include "ui/controls/Control.h"
#include "util/Notifications.h"

using namespace std::chrono_literals;
using namespace person;
using standin::Fault;

namespace {

const QString kThanks = "感谢您的反馈，我们会认真考虑并采纳。";
const QString kFailure = "网络异常，请稍后再试";
// Kept apart from kFailure because the opinion may have arrived, which matters before it is sent
// again.
const QString kUnanswered = "没有收到服务器的回应，可能已经发出";

// Waits for the button to appear first. The cast is unchecked, so whatever bears this label has to
// be a Control.
bool canSubmit()
{
    return static_cast<Control*>(waitFor("提交"))->isEnabled();
}

class Feedback : public OnlineAppTest {
protected:
    // Launches the app at the first call only, so faults that must meet the launch are set before
    // it.
    void open(const QString& row)
    {
        if (!app)
            launch();
        tap("设置");
        tap(row);
        waitForRest();
    }

    void announceUpdate()
    {
        server.with<standin::MobileSiteService>([](auto& site) { site.hasUpdate = true; });
    }

    // Reads the latest request, so at least one must have reached /feedback.
    Percent::Fields sentForm() { return Percent::parseQuery(server.requests("/feedback").last().body); }

    SystemOpener opener;
};

using WithoutServer = AppTest;

TEST_F(WithoutServer, NoRowLeadsNowhere)
{
    launch();
    tap("设置");
    // Scrolls to the end of the list, so that a row is not taken for absent merely because it lies
    // below the edge.
    wheel({160, 300}, 2000);
    waitFor("关于");
    for (const char* row : {"意见反馈", "满意度调查", "检查更新"})
        EXPECT_FALSE(sees(row)) << row;
    // Even when the form is presented directly, past the missing row, it has to say that no server
    // is set.
    routes().presentFeedback(*app->window().visibleScreen());
    waitForPart("还没有设置服务器");

    tap("服务器");
    waitForRest();
    // The rows appear as soon as an address is entered, without a new launch.
    type("dict.invalid\n");
    waitFor("意见反馈");
}

TEST_F(Feedback, AnOpinionThatFailsKeepsItsTextWhateverElseIsAnswered)
{
    const Lifetime test;
    QStringList notices;
    for (const QString& name : {Notifications::kFeedbackSuccess, Notifications::kFeedbackFailure}) {
        // The update check posts notifications of the same names, and the sender tells them apart.
        NotificationCenter::observe(test, name, [&](const Notification& notice) {
            notices.append(notice.userInfo["sender"].toString() + ' ' + notice.name);
        });
    }
    open("意见反馈");
    // Blanks and line breaks alone are no opinion. The blank that stays after the Backspace is
    // trimmed from the comment that is sent.
    type(" \n");
    EXPECT_FALSE(canSubmit());
    takePicture("feedback-empty");
    press(Qt::Key_Backspace);
    type("希望能有夜间模式");
    tap("联系方式");
    type("12345\n小林");
    takePicture("feedback");

    server.fail("/feedback", Fault::Held);
    server.route("/feedback", [](const standin::Request&) { return standin::Reply{.status = 500}; });
    tap("提交");
    waitFor("正在提交，请稍候...");
    press(Qt::Key_Escape);
    // While the opinion is held, the update check succeeds and posts FeedbackSuccess. The form
    // must not take that for its own answer and thank the user.
    EXPECT_TRUE(answerOf<std::optional<AppUpdateInfo>>(
        [](auto done) { AppUpdateInfoManager::sharedInstance().checkAppUpdate(Owner::app(), done); }));
    EXPECT_FALSE(sees(kThanks));
    // The request must be at the server before release(), or there would be no answer to let go.
    ASSERT_TRUE(server.waitForRequests("/feedback"));
    server.release();
    waitFor(kFailure);
    EXPECT_TRUE(notices.contains("AppUpdateInfoEvent FeedbackSuccess"));
    EXPECT_EQ(notices.filter("FeedbackEvent"), QStringList{"FeedbackEvent FeedbackFailure"});

    server.route("/feedback", [](const standin::Request&) { return standin::Reply(); });
    // Nothing is typed again: the failure has left both fields filled.
    tap("提交");
    waitFor(kThanks);
    waitFor("检查更新");
    // The common parameters are appended with their own ampersand, so the address reads
    // "/feedback?&" followed by them, in refer too.
    const QString query = '&' + StatManager::sharedInstance().commonParam();
    EXPECT_EQ(server.requests("/feedback").last().rawQuery, query);
    EXPECT_EQ(sentForm(), (Percent::Fields{{"reporter", "小林"},
                                           {"email", "12345 "},
                                           {"comment", "希望能有夜间模式"},
                                           {"refer", server.address() + "/feedback?" + query},
                                           {"prodtype", "dict.client"},
                                           {"isSubmited", "true"}}));
}

TEST_F(Feedback, APresentedFormIsGivenBackAfterAWhileAndStillHearsItsAnswer)
{
    launch();
    routes().presentFeedback(*app->window().visibleScreen());
    tap("返回");
    waitUntilGone("提交");

    routes().presentFeedback(*app->window().visibleScreen());
    tap("意见或建议");
    type("good");
    server.fail("/feedback", Fault::Held);
    // Control and Return submit like the button. The form stays until the late answer arrives and
    // closes after the thanks.
    press(Qt::Key_Return, Qt::ControlModifier);
    waitFor(kUnanswered);
    server.release();
    waitFor(kThanks);
    waitUntilGone("提交");
    // Without contact details the reporter field is left out, while email is sent empty.
    EXPECT_EQ(sentForm().first(2), (Percent::Fields{{"email", ""}, {"comment", "good"}}));
}

TEST_F(Feedback, ALateAnswerDropsNothingThatWasTypedSince)
{
    open("意见反馈");
    type("good");
    server.fail("/feedback", Fault::Held);
    tap("提交");
    waitFor(kUnanswered);
    tap("意见或建议");
    type(", but slow");
    server.release();
    waitFor(kThanks);
    waitForRest();
    // The answer belongs to the shorter text, so the thanks must neither close the form nor clear
    // it.
    EXPECT_EQ(waitFor("意见或建议")->accessibleValue(), "good, but slow");
    // The first opinion has been answered by now, so this one goes out without a question.
    tap("提交");
    waitFor("检查更新");
    EXPECT_EQ(server.requests("/feedback").last().form("comment"), "good, but slow");
}

TEST_F(Feedback, AnOpinionThatMayHaveArrivedGoesOutAgainOnlyWhenThatIsWanted)
{
    open("意见反馈");
    type("good");
    server.fail("/feedback", Fault::Unanswered, {.times = 1});
    tap("提交");
    waitFor(kUnanswered);
    takePicture("feedback-unanswered");
    tap("提交");
    waitFor("意见可能已经发出");
    takePicture("feedback-again");
    tap("取消");
    waitForRest();
    // Cancelling sends nothing; the one request is the first.
    EXPECT_EQ(server.requests("/feedback").size(), 1);
    // What fails now says nothing of the first one.
    server.fail("/feedback", Fault::ServerError, {.times = 1});
    tap("提交");
    tap("重新发送");
    waitFor(kFailure);
    tap("提交");
    tap("重新发送");
    waitFor(kThanks);
}

TEST_F(Feedback, TheSurveysScoreGoesAlongWithAnOpinion)
{
    server.fail("/requestlog", Fault::Refusing, {.times = 1});
    open("满意度调查");
    EXPECT_FALSE(canSubmit());
    // Zero is a score, not the lack of one: it enables the button and is sent as nps=0.
    tap("0分（绝对不会）");
    tap("提交");
    waitFor(kFailure);
    EXPECT_EQ(server.requests("/requestlog").last().query("nps"), "0");
    waitUntilGone(kFailure);

    tap("满意度调查");
    tap("10分（非常愿意）");
    // The later choice replaces the 10.
    tap("7");
    takePicture("survey");
    tap("提交");
    waitFor("谢谢参与调查！");
    EXPECT_TRUE(server.requests("/requestlog").last().rawQuery.startsWith("c=MOBILE_DICT_NPS&nps=7&&client=mobile"));
    tap("提意见");
    tap("意见或建议");
    type("good");
    tap("提交");
    waitFor(kThanks);
    // The score travels as a line of its own before the text.
    EXPECT_EQ(server.requests("/feedback").last().form("comment"), "nps=7\ngood");
}

TEST_F(Feedback, TheUpdateCheckSaysWhatItFoundAndOpensOnlyTheWeb)
{
    server.fail("/softupdate", Fault::Nonsense, {.times = 1});
    open("检查更新");
    waitFor(kFailure);
    // An unreadable answer does not count as a check, so the next one stays due.
    EXPECT_TRUE(AppUpdateInfoManager::sharedInstance().needCheckAppUpdate());
    tap("检查更新");
    waitFor("当前版本为最新");
    EXPECT_TRUE(server.requests("/softupdate").last().rawQuery.startsWith("keyfrom="));
    waitUntilGone("当前版本为最新");

    announceUpdate();
    tap("检查更新");
    waitFor("5.2.0");
    tap("立即更新");
    takePicture("update");
    EXPECT_EQ(opener.opened(), QStringList{"https://example.org/kemlin/download"});

    server.route("/softupdate", [](const standin::Request&) {
        // The address is not a web address, so the button reports an error and the opener's list
        // stays at one entry.
        return standin::Reply::xml("<a><latestversion>6</latestversion><downloadurl>file:///bin/sh</downloadurl></a>");
    });
    tap("返回");
    tap("检查更新");
    tap("立即更新");
    waitFor("无法打开下载地址");
    EXPECT_EQ(opener.opened().size(), 1);

    // That answer was a fragment, so the one before it is what a new run finds.
    settle();
    // A second manager stands for a new start of the app: it reads what the first one stored, and
    // a day must pass before it wants to check again.
    AppUpdateInfoManager nextRun;
    EXPECT_EQ(nextRun.info().latestversion, "5.2.0");
    EXPECT_FALSE(nextRun.isAppUpdated());
    EXPECT_FALSE(nextRun.needCheckAppUpdate());
    Clock::advance(24h);
    EXPECT_TRUE(nextRun.needCheckAppUpdate());
}

TEST(UpdateAnswer, IsReadAtAnyDepthAndItsNoteIsSetInLines)
{
    const auto info =
        AppUpdateInfoParser::parse("<a><latestversion>5</latestversion><b><latestversion> 5.1.3 </latestversion>x</b>"
                                   "<release_note>Faster lookup&lt;br/&gt; New skin </release_note></a>");
    ASSERT_TRUE(info);
    EXPECT_EQ(info->latestversion, "5.1.3");
    EXPECT_FALSE(info->isNewer());
    EXPECT_EQ(info->release_note, "更新内容：\nFaster lookup\nNew skin\n");
    // The last one holds a complete version, but its outer element is not closed, so nothing is
    // taken from it.
    for (const char* broken : {"", "{}", "<a><latestversion>6</latestversion>"})
        EXPECT_FALSE(AppUpdateInfoParser::parse(broken)) << broken;
}

TEST_F(Feedback, TheCheckAfterLaunchWaitsUntilItInterruptsNothing)
{
    announceUpdate();
    launch();
    // Typing puts the app out of rest before the answer to the launch check is in.
    type("hel");
    // Without this wait, the missing prompt could just mean that no answer had come yet.
    ASSERT_TRUE(waitUntil([] { return AppUpdateInfoManager::sharedInstance().info().isNewer(); }));
    EXPECT_FALSE(app->tabViewController().isAtRest());
    EXPECT_FALSE(sees("发现新版本"));
    press(Qt::Key_Escape);
    waitFor("发现新版本");
}

TEST_F(Feedback, ARatingIsAskedForOnceAndOnlyWhenThereIsAPlaceForIt)
{
    launch();
    const RatingPrompt prompt;
    // The 49 events fall short on their own; looking up a word below supplies what is missing.
    for (int event = 0; event < 49; ++event)
        NotificationCenter::post(Notifications::kSignificantEvent);
    qputenv("KEMLIN_RATING_ADDRESS", "https://example.org/rate");
    EXPECT_FALSE(prompt.isDue());
    type("hello");
    waitForRest();
    tapAt({160, 85});
    EXPECT_TRUE(prompt.isDue());
    // Enough events do not make the prompt due without an address to send the user to.
    qunsetenv("KEMLIN_RATING_ADDRESS");
    EXPECT_FALSE(prompt.isDue());
    qputenv("KEMLIN_RATING_ADDRESS", "https://example.org/rate");

    tap("设置");
    waitFor("去评分");
    waitForRest();
    takePicture("rating");
    tap("去评分");
    EXPECT_TRUE(waitUntil([&] { return opener.opened().size() == 1; }));
    // Following the prompt settles it, though the address and the events are still there.
    EXPECT_FALSE(prompt.isDue());
}

} // namespace
