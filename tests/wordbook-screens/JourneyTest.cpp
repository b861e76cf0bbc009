/*
 * Saves words in two running copies of the app that share one server and account, and checks that
 * additions and deletions reach both. The test program starts itself again for the second copy,
 * and an environment variable tells the child which role to play and how to reach the parent's
 * server. The parent uploads two words before starting the child, waits for it to end, and only
 * then pulls the child's changes. Both copies go through the same helpers for saving and logging
 * in.
 */
#include "WordBookScreenTest.h"

#include "core/Database.h"
#include "core/Paths.h"
#include "core/UserDefaults.h"
#include "settings/Servers.h"
#include "standin/protocols/LoginService.h"

#include <QCoreApplication>
#include <QProcess>

using namespace person;

namespace {

/// Set for a second instance of the app: the first one's two server addresses and its certificate, a line each.
constexpr auto kSharedServer = "WORDBOOK_TEST_SERVER";

class Journey : public WordBookScreenTest {
protected:
    void saveFromResultPage(const QString& word)
    {
        UserDefaults::standard().set("notFirstAddWord", true);
        // The message from an earlier save could still be showing, and the wait after the tap
        // would then succeed before this word was saved.
        waitUntilGone("已添加到单词本");
        app->open(word);
        tap("加入单词本");
        waitFor("已添加到单词本");
        // The file is read through a connection of its own, so the count shows what was stored,
        // not what the app holds in memory.
        Database file(Paths::documents("wordbookPro.db"), {}, Database::Prepare());
        EXPECT_EQ(file.value("SELECT count(*) FROM WORDBOOK WHERE WORD = ?", {word}), 1);
    }

    static void logInByAPull()
    {
        pull();
        tap("用户名");
        type(standin::LoginService::kDemoAccount);
        press(Qt::Key_Return);
        type(standin::LoginService::kDemoPassword);
        press(Qt::Key_Return);
        // Waiting for the time of a sync shows that the pull went on to sync after the login, not
        // merely that the login succeeded.
        ASSERT_TRUE(waitUntil([] { return KLWordBook::sharedInstance().lastSyncTime() > 0; }));
    }

    void beTheSecondInstance(const QString& shared)
    {
        Servers::setAddress(Server::Dictionary, shared.section('\n', 0, 0));
        Servers::setAddress(Server::Login, shared.section('\n', 1, 1));
        // The certificate spans several lines, so everything from the third line on belongs to it.
        Http::trustAlso(shared.section('\n', 2).toLatin1());
        saveFromResultPage("学习");
        openTab();
        logInByAPull();
        // Two of these words were saved only by the parent, so their rows show that the first sync
        // brought them down.
        ASSERT_TRUE(rowsBecome({"abundant", "glimpse", "学习"}));
        for (const char* step : {"更多", "删除单词", "abundant", "删除所选单词", "删除"})
            tap(step);
        waitFor("所有单词(2)");
        pull();
        ASSERT_TRUE(waitUntil([&] { return book.lastSyncNum() == 2 && !book.isSyncing(); }));
        EXPECT_TRUE(rowsBecome({"glimpse", "学习"}));
    }

    /// Runs this same case in another process, with a container of its own.
    void runTheSecondInstance()
    {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert(kSharedServer,
                           server.address() + '\n' + server.secureAddress() + '\n' + server.certificate());
        QProcess second;
        second.setProcessEnvironment(environment);
        second.setProcessChannelMode(QProcess::ForwardedChannels);
        // The filter names the running case alone. The variable set above makes the child take the
        // other branch, so it does not start a third process.
        second.start(QCoreApplication::applicationFilePath(),
                     {QString("--gtest_filter=%1.%2").arg(test->test_suite_name(), test->name())});
        // This thread blocks while the child syncs, so the server has to answer without this
        // thread's event loop.
        ASSERT_TRUE(second.waitForFinished(100'000));
        ASSERT_EQ(second.exitStatus(), QProcess::NormalExit);
        ASSERT_EQ(second.exitCode(), 0);
    }
};

} // namespace

TEST_F(Journey, WordsSavedInTwoInstancesEndUpInBoth)
{
    if (qEnvironmentVariableIsSet(kSharedServer))
        return beTheSecondInstance(qEnvironmentVariable(kSharedServer));

    saveFromResultPage("glimpse");
    openTab();
    EXPECT_TRUE(rowsBecome({"glimpse"}));
    saveFromResultPage("abundant");
    openTab();
    EXPECT_TRUE(rowsBecome({"abundant", "glimpse"}));
    logInByAPull();

    // A fatal failure inside the helper only leaves the helper; this wrapper ends the case as
    // well.
    ASSERT_NO_FATAL_FAILURE(runTheSecondInstance());

    pull();
    // One pull brings both changes of the child: abundant is gone and 学习 has arrived.
    EXPECT_TRUE(rowsBecome({"glimpse", "学习"}));
    waitForRest();
    takePicture("wordbook-real");
    tap("glimpse");
    // These words were saved from the result page, so the cards are recognised by a part of the
    // looked-up definition, not by the fixture's made-up one.
    waitForPart("一瞥");
    waitForRest();
    takePicture("card-real");
    tap("后一个");
    waitForPart("to learn");
    takePicture("card-chinese");
}
