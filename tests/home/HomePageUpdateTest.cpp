/*
 * Checks how a version document leads to a home page being fetched and kept, and which links a
 * page may follow itself. One updater serves a whole test, so an outcome depends on the version
 * and page that earlier updates left behind.
 */
#include "core/Files.h"
#include "homeready/XMLHomePageUpdateParser.h"
#include "settings/Servers.h"
#include "testsupport/TestServer.h"
#include "testui/SystemOpener.h"

namespace {

using Updater = XMLHomePageUpdateParser;
using Outcome = Updater::Outcome;
using standin::Reply;

class HomePageUpdate : public testing::Test {
protected:
    // The white space around the version and the empty note have to be ignored: curVersion() is
    // expected to be plain "1".
    static QString announcing(const QString& version, const QUrl& page)
    {
        return "<home><version>\n " + version + " </version><note/><url>" + page.toString() + "</url></home>";
    }

    // Serves the document under a fixed path, replacing the one before, and waits for the outcome.
    Outcome update(const QString& document)
    {
        server.route("/version.xml", [document](const auto&) { return Reply::xml(document.toUtf8()); });
        return answerOf<Outcome>([&](auto done) { updater.parseXMLFileAtURL(server.url("/version.xml"), done); });
    }

    TestServer server;
    Updater updater;
};

} // namespace

TEST_F(HomePageUpdate, ANewVersionIsFetchedOnceAndOnlyFromTheOwnServer)
{
    server.route("/one", [](const auto&) { return Reply::html("one"); });
    EXPECT_EQ(update(announcing("1", server.url("/one"))), Outcome::Updated);
    EXPECT_EQ(update(announcing("1", server.url("/one"))), Outcome::UpToDate);
    EXPECT_EQ(server.requests("/one").size(), 1);
    EXPECT_TRUE(updater.isUpdateDone());

    standin::StandIn stranger;
    // Even a server that the settings know, here the one for ads, may not supply the page.
    ASSERT_TRUE(Servers::setAddress(Server::Ads, stranger.address()));
    stranger.route("/two", [](const auto&) { return Reply::html("two"); });
    server.route("/two", [](const auto&) { return Reply::html("two"); });
    server.route("/away", [to = stranger.address()](const auto&) { return Reply::redirect(to + "/two"); });
    // A foreign page, a redirect to one, a missing page, a local file, a document cut off inside
    // its closing tag and one without a version.
    for (const QString& document :
         {announcing("2", stranger.url("/two")), announcing("2", server.url("/away")),
          announcing("2", server.url("/missing")), announcing("2", QUrl::fromLocalFile(Updater::pagePath())),
          announcing("2", server.url("/two")).chopped(3), QString("<home/>")})
        EXPECT_EQ(update(document), Outcome::Failed) << document;
    EXPECT_FALSE(updater.isUpdateDone());
    // No request at all means the redirect was refused before it was followed.
    EXPECT_TRUE(stranger.requests().isEmpty());
    EXPECT_EQ(Files::read(Updater::pagePath()), "one");
    EXPECT_EQ(Updater::curVersion(), "1");

    // Version 2 can still succeed, because the failed attempts did not record it.
    EXPECT_EQ(update(announcing("2", server.url("/two"))), Outcome::Updated);
    EXPECT_EQ(Files::read(Updater::pagePath()), "two");
}

TEST_F(HomePageUpdate, TappedWebLinksGoToTheSystem)
{
    const SystemOpener system;
    // The second argument tells a tap from a load by the page itself. Only the tapped web address
    // is refused here and handed to the system.
    EXPECT_FALSE(Updater::shouldStartLoadWithRequest(QUrl("https://a.example/1"), true));
    EXPECT_TRUE(Updater::shouldStartLoadWithRequest(QUrl("https://a.example/2"), false));
    EXPECT_TRUE(Updater::shouldStartLoadWithRequest(QUrl("about:blank"), true));
    EXPECT_THAT(system.opened(), testing::ElementsAre("https://a.example/1"));
}
