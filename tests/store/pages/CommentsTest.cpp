#include "StorePagesTest.h"
#include "standin/protocols/CommentService.h"
#include "store/comments/BSCommentViewController.h"
#include "store/item/BSBookDetialViewController.h"
#include "ui/lists/TableView.h"

using namespace person;
using standin::Fault;

namespace {

class Comments : public StorePagesTest {
protected:
    static QJsonArray numbered(int count)
    {
        QJsonArray comments;
        for (int id = 1; id <= count; ++id)
            comments.append(QJsonObject{{"id", QString::number(id)}, {"content", QString("remark %1").arg(id)}});
        return comments;
    }

    void openComments(const QString& id)
    {
        openItem(id);
        tap("评论");
    }

    // Lists the start ids in the order they were sent. The first page is asked for with an empty
    // one, later pages with the id of the last comment received.
    QStringList startIds() const
    {
        QStringList ids;
        for (const standin::Request& request : server.requests(kComments))
            ids.append(request.query("startId"));
        return ids;
    }

    static int rows() { return find<TableView>()->numberOfRows(); }
};

TEST_F(Comments, EachPageIsAskedForOnceWhenItsPlaceComesIntoSight)
{
    server.with<standin::CommentService>([](auto& service) { service.commentsOn("3002") = numbered(14); });
    openComments("3002");
    waitFor("remark 1");
    EXPECT_EQ(startIds(), QStringList{""});

    // While the second page is held back, its place comes into sight three times, and only one
    // request may result.
    server.fail(kComments, Fault::Held);
    for (int visit = 0; visit < 3; ++visit) {
        press(Qt::Key_Home);
        waitForRest();
        scrollToEnd();
    }
    server.release();
    // One row besides the comments, two pages of six, and a last row that stands for the rest.
    // With all 14 there, that last row is gone.
    ASSERT_TRUE(waitUntil([] { return rows() == 1 + 12 + 1; }));

    server.fail(kComments, Fault::Empty, {.times = 1});
    scrollToEnd();
    tap("加载失败，点击重试");
    ASSERT_TRUE(waitUntil([] { return rows() == 1 + 14; }));
    // The 12 appears twice because the first answer was empty and the retry repeats it.
    EXPECT_EQ(startIds(), (QStringList{"", "6", "12", "12"}));
}

TEST_F(Comments, AServerThatSendsTooMuchAndAlwaysTheSameIsNotFollowed)
{
    // Each request gets the same 500 comments. Six are taken from the first answer; the second,
    // asked from 6, brings nothing new, so the paging ends.
    answer(kComments, numbered(500));
    openComments("3002");
    waitFor("remark 1");
    scrollToEnd();
    EXPECT_TRUE(waitUntil([] { return rows() == 1 + 6; }));
    EXPECT_EQ(startIds(), (QStringList{"", "6"}));
}

TEST_F(Comments, WritingNeedsALoginAndForAPricedItemThePurchase)
{
    openComments("3001");
    waitFor("回复");
    takeFinishedPicture("item-comments");
    tap("写评论");
    waitFor("登录后可以进行评论");
    logIn();
    back();
    tap("写评论");
    waitFor("购买资源后可评论，是否前往购买？");
    tap("购买");
    EXPECT_EQ(waitForPayPage().path(), "/chongzhi/index.html");
}

TEST_F(Comments, ACommentArrivesAsItWasTypedAndSurvivesAFailure)
{
    // Put into a query unescaped, this text would be cut at the # or would name another item by
    // its last part.
    const QString text = "Q&A: 1+1=2 #好 100%&itemId=1001";
    logIn();
    openComments("3002");
    waitFor("回复");
    tap("写评论");
    ASSERT_TRUE(arrivesOn<BSCommentViewController>());
    server.forgetRequests();
    tap("发送");
    waitFor("评论不能为空");
    EXPECT_TRUE(server.requests(kComments).isEmpty());
    type(text);
    tap("3 星");
    takeFinishedPicture("comment");

    server.fail(kComments, Fault::ServerError, {.times = 1});
    tap("发送");
    waitFor("评论失败");

    // After a dropped connection the comment may already be there, so the next press asks first,
    // and cancelling sends nothing.
    server.fail(kComments, Fault::Dropping, {.times = 1});
    tap("发送");
    waitForPart("可能已经发出");
    server.forgetRequests();
    tap("发送");
    tap("取消");
    waitForRest();
    EXPECT_TRUE(server.requests(kComments).isEmpty());

    // The resend is confirmed and the button pressed once more while the answer is held. The text
    // must still appear only once.
    server.fail(kComments, Fault::Held);
    tap("发送");
    tap("重新发送");
    tap("发送");
    ASSERT_TRUE(server.waitForRequests(kComments));
    server.release();
    ASSERT_TRUE(arrivesOn<BSBookDetialViewController>());
    waitFor(text);
    EXPECT_EQ(findAll(text).size(), 1);
    const standin::Request sent = server.requests(kComments).first();
    EXPECT_EQ(sent.query("score"), "3");
    EXPECT_EQ(sent.query("fromName"), kUser);
}

TEST_F(Comments, AnAnswerNamesWhomItAnswers)
{
    server.with<standin::CommentService>([](auto& service) {
        service.commentsOn("3002") = {QJsonObject{{"id", "77"}, {"from", QJsonObject{{"name", "abcdef@example.org"}}}}};
    });
    logIn();
    openComments("3002");
    tap("回复");
    ASSERT_TRUE(arrivesOn<BSCommentViewController>());
    type("yes");
    server.forgetRequests();
    tap("发送");
    // The name is an address, so it is shown masked: of abcdef the letters d and e become stars,
    // and the domain is left out.
    waitFor("@abc**f  yes");
    const standin::Request sent = server.requests(kComments).first();
    EXPECT_EQ(sent.query("toId"), "77");
    EXPECT_FALSE(sent.rawQuery.contains("score="));
}

} // namespace
