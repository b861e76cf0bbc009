#include "core/Http.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinCommandHost.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "kit/browser/Links.h"
#include "settings/Servers.h"
#include "testsupport/TestServer.h"
#include "testui/WindowTest.h"
#include "ui/web/WebView.h"

using testing::ElementsAre;

namespace {

QStringList heard;

class Recorder : public KemlinCommand {
public:
    using KemlinCommand::KemlinCommand;

    bool perform(const InvokedUrlCommand& command, Done done) override
    {
        heard << command.methodName.toLower() + ':' + command.arguments.join('|');
        done();
        return true;
    }
};

class Browser : public WindowTest {
protected:
    void SetUp() override
    {
        KemlinCommandHost::registerClass<Recorder>("Recorder");
        routes().openSearch = [](ViewController&, const QString& word) { heard << "word:" + word; };
        show(makeScreen<BSBaseViewController>())->push(browser, false);
    }

    /// A page that is all one link.
    static void serve(standin::StandIn& host, const QString& path, const QString& title, const QString& link)
    {
        host.route(path, [=](const standin::Request&) {
            return standin::Reply::html(
                QString("<title>%1</title><a href='%2' style='position:fixed; inset:0'>%1</a>").arg(title, link));
        });
    }

    void tapPage(const QString& title)
    {
        person::waitFor(title);
        ASSERT_TRUE(waitUntil([&] { return browser->simpleWebview()->isLoaded(); }));
        bool drawn = false;
        browser->simpleWebview()->whenDrawn(browser.get(), [&] { drawn = true; });
        ASSERT_TRUE(waitUntil([&] { return drawn; }));
        person::tapAt({160, 300});
    }

    TestServer server;
    std::shared_ptr<KemlinSimpleWebviewController> browser = makeScreen<KemlinSimpleWebviewController>();
};

TEST_F(Browser, RetriesAFailedPageThenFollowsWebAndWordLinks)
{
    serve(server, "/one", "第一页", "/two");
    serve(server, "/two", "第二页", "dictapi://%E7%81%AF%E5%A1%94");
    server.fail("/one", standin::Fault::Dropping);
    browser->openURL(server.address() + "/one");
    person::waitFor("Sorry,页面加载失败");
    person::takePicture("browser-failed");
    server.heal();
    person::tap("重新加载");
    tapPage("第一页");
    tapPage("第二页");
    ASSERT_TRUE(waitUntil([] { return !heard.isEmpty(); }));
    EXPECT_THAT(heard, ElementsAre("word:灯塔"));
    person::tap("后退");
    person::waitFor("第一页");
}

TEST_F(Browser, ALinkThatFailedIsWhatIsTriedAgainAndLeadsToABook)
{
    routes().openStoreLink = [](ViewController&, const QUrl& link) { heard << link.toString(); };
    serve(server, "/one", "第一页", "/two");
    serve(server, "/two", "第二页", "kldict://book?id=2001");
    browser->openURL(server.address() + "/one");
    server.fail("/two", standin::Fault::Dropping);
    tapPage("第一页");
    person::waitFor("Sorry,页面加载失败");
    person::tap("后退");
    tapPage("第一页");
    person::waitFor("Sorry,页面加载失败");
    server.heal();
    person::tap("重新加载");
    tapPage("第二页");
    ASSERT_TRUE(waitUntil([] { return !heard.isEmpty(); }));
    EXPECT_THAT(heard, ElementsAre("kldict://book?id=2001"));
}

TEST_F(Browser, ALinkToAFileFailsInsteadOfLoadingForEver)
{
    serve(server, "/one", "第一页", "/timetable.pdf");
    server.route("/timetable.pdf",
                 [](const standin::Request&) { return standin::Reply{.type = "application/pdf", .body = "%PDF-1.4"}; });
    browser->openURL(server.address() + "/one");
    tapPage("第一页");
    person::waitFor("Sorry,页面加载失败");
    person::tap("后退");
    person::waitFor("第一页");
}

TEST_F(Browser, RunsPageCommandsOnlyForTheStore)
{
    standin::StandIn stranger;
    Servers::setAddress(Server::Ads, stranger.address());
    serve(stranger, "/page", "陌生", "rarurudi://Recorder.steal/x");
    serve(server, "/page", "自家", "rarurudi://Recorder.play/a%2Fb//c/");
    int links = 0;
    WebView* page = browser->simpleWebview();
    page->onLink = [&links, follow = page->onLink](const WebView::Link& link) { follow(link), ++links; };

    browser->openURL(stranger.address() + "/page");
    tapPage("陌生");
    ASSERT_TRUE(waitUntil([&] { return links == 1; }));
    browser->openURL(server.address() + "/page");
    tapPage("自家");
    ASSERT_TRUE(waitUntil([&] { return !heard.isEmpty(); }));
    EXPECT_THAT(heard, ElementsAre("play:a/b||c"));
}

TEST_F(Browser, AForeignPageOrFrameOpensScreensOnlyByATap)
{
    routes().logIn = [](ViewController&, const QString&) { heard << "login"; };
    int links = 0;
    const auto open = [&](standin::StandIn& host, const QString& html, int count) {
        host.route("/page", [html](const auto&) { return standin::Reply::html("<title>页</title>" + html); });
        NavigationController* stack = browser->navigationController();
        browser->simpleWebview()->onLink = {};
        stack->popToRoot(false);
        stack->push(browser = makeScreen<KemlinSimpleWebviewController>(), false);
        WebView* page = browser->simpleWebview();
        page->onLink = [&links, follow = page->onLink](const WebView::Link& link) { follow(link), ++links; };
        links = 0;
        browser->openURL(host.address() + "/page");
        ASSERT_TRUE(waitUntil([&] { return links >= count; }));
    };
    const QString pushy = "<a id=a href='login:' style='position:fixed; inset:0'></a><script>let n = 0;"
                          "setInterval(() => ++n % 2 ? a.click() : location = 'dictapi://trap', 50)</script>";
    standin::StandIn stranger;
    open(stranger, pushy, 4);
    stranger.route("/frame", [&](const auto&) { return standin::Reply::html(pushy); });
    open(server, "<iframe src='" + stranger.address() + "/frame'></iframe>", 4);
    EXPECT_THAT(heard, testing::IsEmpty());

    open(server, "<script>onload = () => setTimeout(() => location = 'dictapi://own')</script>", 1);
    // One tap is good for one screen.
    open(stranger,
         "<p style='position:fixed; inset:0' onclick=\"setInterval(() => location = 'login:', 50)\">Log in</p>"
         "<script>onload = () => setTimeout(() => location = 'dictapi://ready')</script>",
         1);
    tapPage("页");
    ASSERT_TRUE(waitUntil([&] { return links >= 4; }));
    EXPECT_THAT(heard, ElementsAre("word:own", "login"));
}

TEST_F(Browser, TrustsAnAddedCertificateOnlyForItsOwnHost)
{
    serve(server, "/page", "自家", "#");
    browser->openURL(server.secureAddress().replace("127.0.0.1", "localhost") + "/page");
    person::waitFor("Sorry,页面加载失败");
    EXPECT_TRUE(server.requests("/page").isEmpty());
    browser->openURL(server.secureAddress() + "/page");
    person::waitFor("自家");
}

TEST_F(Browser, NeitherLoadsNorHandsOnAnythingButTheWeb)
{
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "smb://host/share", "/bin/sh", "http:"})
        EXPECT_FALSE(Http::isWebAddress(QUrl(address)) || Links::openInSafari(address)) << address;
    browser->openURL("file:///etc/passwd");
    person::waitFor("Sorry,页面加载失败");
}

} // namespace
