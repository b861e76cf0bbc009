/*
 * Web views are loaded with text, with files from a folder and with pages of a local test server,
 * and watched through the callbacks the fixture attaches. Questions go into a page as calls to its
 * script functions, and each blocks until an answer comes back. Tests that tap or read pixels
 * first wait until the page has been drawn, because loading and drawing go on outside the test's
 * own flow. Some tests put a second view over the first and point the fixture at it, so that later
 * questions go to the new one.
 */
#include "ui/web/WebView.h"
#include "core/CookieJar.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "testsupport/TestServer.h"
#include "testui/WindowTest.h"
#include "ui/lists/ScrollView.h"

#include <QClipboard>
#include <QGuiApplication>

#include <csignal>

using namespace std::chrono_literals;
using namespace person;

namespace {

// With the page's top at 50 and links 50 high, the middle of link n is at 75 + 50 * n in the
// window.
const QString kBlockLinks = "<style>body{margin:0} a{display:block;height:50px}</style>";

class Page : public WindowTest {
protected:
    Page() : ground(blankView()), page(makePage(ground)) {}

    // Every view made here reports into the same list of links and the same failure count,
    // whichever one the fixture currently points at.
    WebView* makePage(View* place, WebView::Scripts scripts = WebView::Scripts::On)
    {
        auto* view = place->add<WebView>(scripts);
        view->setFrame(0, 50, 320, 400);
        view->onLink = [this](const WebView::Link& link) { links.append(link.text); };
        view->onLoadFailed = [this] { ++failures; };
        return view;
    }
    // The answer is undefined when the function does not exist or the page is replaced before it
    // can reply.
    QJsonValue ask(const QString& function, const QJsonArray& arguments = {})
    {
        return answerOf<QJsonValue>([&](auto done) { page->call(Owner::app(), function, arguments, done); });
    }
    void waitForPicture()
    {
        answerOf<bool>([&](auto done) { page->whenDrawn(Owner::app(), [done] { done(true); }); });
    }
    void serve(const QString& path, const QString& html)
    {
        server.route(path, [html](const standin::Request&) { return standin::Reply::html(html); });
    }

    TestServer server;
    View* ground;
    WebView* page;
    QStringList links;
    int failures = 0;
};

TEST_F(Page, ShowsATextOfAnySizeAndTheLaterOfTwoLoadsWins)
{
    int finished = 0;
    page->onLoadFinished = [&] { ++finished; };
    page->loadHtml("<body style='margin:0;height:900px'>");
    // Empty means that no answer came at all, which has to be told apart from an answer that is
    // undefined.
    std::optional<QJsonValue> abandoned;
    page->call(Owner::app(), "String", {1}, [&](const QJsonValue& value) { abandoned = value; });
    // The text is 1.5 million characters of three UTF-8 bytes each, about 4.5 million bytes, and
    // names a charset it is not in. Reading back its last two characters shows that it arrived
    // whole and was decoded correctly.
    page->loadHtml("<meta charset=gbk><body style='margin:0;height:123px;background:#ff0000'><p hidden>" +
                   QString(1'500'000, u'词') +
                   "</p><script>tail = () => document.querySelector('p').textContent.slice(-2)</script>");

    EXPECT_EQ(ask("tail").toString(), "词词");
    EXPECT_EQ(page->contentHeight(), 123);
    EXPECT_EQ(finished, 1);
    EXPECT_TRUE(abandoned && abandoned->isUndefined());
    waitForPicture();
    const QImage shot = picture();
    // A quarter of the way down the 568 point window is 142, inside the red body, which reaches
    // from 50 to 173.
    EXPECT_EQ(shot.pixelColor(shot.width() / 2, shot.height() / 4), QColor(Qt::red));
}

TEST_F(Page, ArgumentsTravelAsDataAndReportsComeByThemselves)
{
    QJsonValue told;
    page->onMessage = [&](const QString& name, const QJsonValue& value) { told = QJsonArray{name, value}; };
    page->loadHtml(R"(<body style='margin:0'><script>
        echo = value => value
        grow = height => { document.body.style.height = height + 'px'; host.tell('grown', {height}) }
    </script>)");
    // Pasted into a script as it is, this text would end the string, the call or the script
    // element, and would run grow. It has to come back unchanged instead.
    const QJsonObject hostile{{"text", "\"'); grow(1); // </script>\\ \u2028\n"}};
    EXPECT_EQ(ask("echo", {hostile}), QJsonValue(hostile));
    // Only the name of a function is accepted. Run as an expression, this would call grow first,
    // and its report would show up in the check below.
    EXPECT_TRUE(ask("grow(5), echo").isUndefined());
    EXPECT_TRUE(ask("missing").isUndefined());
    EXPECT_TRUE(told.isNull());

    // The page changes its height after loading, and the view has to follow without being asked.
    page->call(Owner::app(), "grow", {250});
    EXPECT_TRUE(waitUntil([&] { return page->contentHeight() == 250; }));
    EXPECT_EQ(told, QJsonValue(QJsonArray{"grown", QJsonObject{{"height", 250}}}));
}

TEST_F(Page, AnOwnPageReachesItsFolderAndNothingElse)
{
    const QString folder = Paths::temporary("pages");
    Files::write(folder + "/inside.js", "seen.push('inside')");
    Files::write(Paths::temporary("secret.js"), "seen.push('secret')");
    QFile::link(Paths::temporary("secret.js"), folder + "/link.js");
    // The page tries to leave its folder by an escaped parent path, by a link inside the folder
    // and by a file address. Each script that runs adds its name, so only "inside" may appear.
    Files::write(folder + "/index.html",
                 "<!doctype html><script>seen = []; report = () => [seen.join(), origin]</script>"
                 "<script src=inside.js></script><script src=..%2fsecret.js></script>"
                 "<script src=link.js></script><script src=file://" +
                     Paths::temporary("secret.js").toUtf8() + "></script>");
    page->loadFile(folder, "index.html");
    const QJsonValue report = ask("report");
    EXPECT_EQ(report[0].toString(), "inside");

    // A page from the web asks for a script under the origin the own page had. The result is an
    // empty list followed by the type of host, so "undefined" means that the script did not run
    // and that web pages get no host object.
    serve("/thief", "<script>seen = []; report = () => seen.join() + typeof host</script><script src=" +
                        report[1].toString() + "/inside.js></script>");
    page->loadUrl(server.url("/thief"));
    EXPECT_EQ(ask("report").toString(), "undefined");

    page->loadFile(folder, "missing.html");
    EXPECT_TRUE(waitUntil([&] { return failures == 1; }));
    page->loadUrl(QUrl::fromLocalFile(Paths::temporary("secret.js")));
    EXPECT_TRUE(waitUntil([&] { return failures == 2; }));
}

TEST_F(Page, GoesFromFolderToFolderAndLoadsAgainInEach)
{
    page->addScript("where = () => document.title");
    for (const QString name : {"a", "b"})
        Files::write(Paths::temporary(name) + "/index.html", "<!doctype html><title>" + name.toUtf8() + "</title>");
    // The order covers a change of folder in both directions as well as repeated loads of the same
    // one. The title proves that each answer comes from the page just loaded.
    for (const QString name : {"a", "b", "b", "b", "a", "a", "b", "a"}) {
        page->loadFile(Paths::temporary(name), "index.html");
        ASSERT_EQ(ask("where").toString(), name);
        waitForPicture();
    }
}

TEST_F(Page, APageThatTheEngineDropsIsAskedForAgain)
{
    page->loadHtml("<script>which = () => 'first'</script>");
    EXPECT_EQ(ask("which").toString(), "first");
    page->loadHtml("<script>which = () => 'second'</script>");
    // Stops the engine's own view in the middle of the second load, behind the back of the view
    // around it, which then has to start that load again.
    QMetaObject::invokeMethod(page->childItems().constFirst(), "stop");
    EXPECT_EQ(ask("which").toString(), "second");
}

TEST_F(Page, LinksArriveAsWrittenAndThePageStays)
{
    // These would change if they were passed through a URL parser: the spaces, the bare percent
    // sign and the capitals must all survive.
    const QStringList written = {"link:Hello 世界 100%", "unheard://Host/A", "http://Example.org/a b"};
    QString html = kBlockLinks + "<script>go = to => { location = to }</script>";
    for (const QString& link : written)
        html += "<a href='" + link + "'></a>";
    page->loadHtml(html);
    waitForPicture();
    for (int index = 0; index < written.size(); ++index) {
        // Each tap needs the page to be still in place, so it also checks that the previous link
        // did not lead away.
        tapAt({100, 75.0 + 50 * index});
        ASSERT_TRUE(waitUntil([&] { return links.size() > index; }));
    }
    EXPECT_EQ(links, written);

    ask("go", {"kldict://Class.method/A%2FB"});
    ASSERT_TRUE(waitUntil([&] { return links.size() == 4; }));
    // A link followed by script must keep its escaped slash; turned into a plain one, it would
    // split the last part in two.
    EXPECT_THAT(links.last().toStdString(), testing::EndsWith("/A%2FB"));
    // A dotted path to a function is allowed. There is no eighth link, so the page answers null,
    // which is not the same as undefined.
    EXPECT_EQ(ask("document.links.item", {7}), QJsonValue());
    EXPECT_EQ(failures, 0);
}

TEST_F(Page, WithScriptsOffOnlyOursRun)
{
    page = makePage(ground, WebView::Scripts::Off);
    page->addScript("title = () => document.title");
    // The page's own script would change the title to "ran", while the added function still works
    // and reads the title as written.
    page->loadHtml("<title>calm</title><script>document.title = 'ran'</script>");
    EXPECT_EQ(ask("title").toString(), "calm");
}

TEST_F(Page, WithScriptsOffATextReachesAllOfItsFolderFromItsBaseAndNeverTheWeb)
{
    const QString folder = Paths::temporary("book");
    Files::write(folder + "/text/own.css", "body { margin: 0; height: 100px }");
    Files::write(folder + "/styles/shared.css", "body { padding-top: 23px }");
    // Asks for the same address as a style sheet and as a picture, so both kinds of request are
    // covered.
    const QString outside = QString("<link rel=stylesheet href=%1><img hidden src=%1>").arg(server.address() + "/spy");
    Files::write(folder + "/file.html", outside.toUtf8());
    serve("/spy", {});

    page = makePage(ground, WebView::Scripts::Off);
    // The text counts as lying in the folder's "text" directory, so one sheet is beside it and the
    // other a level up, still within the folder. Both have to apply to give 100 + 23 = 123.
    page->loadHtml("<link rel=stylesheet href=own.css><link rel=stylesheet href=../styles/shared.css>" + outside,
                   folder, "text");
    waitForPicture();
    EXPECT_EQ(page->contentHeight(), 123);
    page->loadFile(folder, "file.html");
    waitForPicture();
    EXPECT_THAT(server.requests("/spy"), testing::IsEmpty());

    // The counter-check: with scripts on, the same file does reach the server, so the silence
    // before was not due to a broken address.
    page = makePage(ground);
    page->loadFile(folder, "file.html");
    EXPECT_TRUE(server.waitForRequests("/spy"));
}

TEST_F(Page, FollowsTheWebWhereAllowedAndTellsFailureFromSuccess)
{
    serve("/first", "<title>first</title>" + kBlockLinks + "<a href=/refused>a</a><a href=/moved target=_blank>b</a>");
    serve("/second", "<title>second</title>");
    server.route("/moved", [](const standin::Request&) { return standin::Reply::redirect("/second"); });
    int refused = 0;
    // Counts only the refused address: there the increment gives a number above zero, which the
    // negation turns into false. Any other path is let through without touching the counter.
    page->shouldLoad = [&](const QUrl& url, bool) { return url.path() != "/refused" || !++refused; };
    page->loadHtml({});
    waitForPicture();
    page->loadUrl(server.url("/first"));
    waitForPicture();
    // The text loaded before must leave no entry in the history.
    EXPECT_FALSE(page->canGoBack());

    tapAt({100, 75});
    ASSERT_TRUE(waitUntil([&] { return refused == 1; }));
    // This link asks for a new window and is redirected, yet it has to open in the same view and
    // leave a way back.
    tapAt({100, 125});
    ASSERT_TRUE(waitUntil([&] { return page->isLoaded() && page->title() == "second"; }));
    ASSERT_TRUE(page->canGoBack());
    page->goBack();
    ASSERT_TRUE(waitUntil([&] { return page->isLoaded() && page->title() == "first"; }));
    EXPECT_TRUE(page->canGoForward());
    EXPECT_TRUE(server.requests("/refused").isEmpty());
    EXPECT_EQ(failures, 0);

    server.fail("/second", standin::Fault::Dropping);
    page->loadUrl(server.url("/second"));
    ASSERT_TRUE(waitUntil([&] { return failures == 1; }));
    server.heal();
    // After a failure, reloading must repeat the address that failed and not the page shown before
    // it.
    page->reload();
    EXPECT_TRUE(waitUntil([&] { return page->isLoaded() && page->title() == "second"; }));
}

TEST_F(Page, SharesCookiesWithRequestsBothWays)
{
    const QUrl url = server.url("/cookies");
    // The pairs are sorted so that the comparison does not depend on the order in which the jar
    // returns them.
    const auto inJar = [&] {
        QStringList pairs;
        for (const QNetworkCookie& cookie : CookieJar::shared().cookiesFor(url))
            pairs.append(cookie.name() + '=' + cookie.value());
        pairs.sort();
        return pairs.join("; ");
    };
    // Cookies reach the page some time after the jar has changed, so the page is asked again and
    // again, each time waiting for its answer, up to a fixed number of tries.
    const auto inPage = [&](const QString& expected) {
        for (int attempt = 0; attempt < 2000; ++attempt) {
            if (ask("get").toString() == expected)
                return true;
        }
        return false;
    };
    serve("/cookies", "<script>set = text => { document.cookie = text }; get = () => document.cookie</script>");
    CookieJar::shared().setFromUrl({QNetworkCookie("session", "1")}, url);
    page->loadUrl(url);
    ASSERT_TRUE(inPage("session=1"));

    // Two changes in quick succession must arrive in order, leaving the later value.
    for (const char* value : {"2", "3"})
        CookieJar::shared().setFromUrl({QNetworkCookie("session", value)}, url);
    ASSERT_TRUE(inPage("session=3"));
    ask("set", {"theme=dark"});
    ask("set", {"theme=light"});
    EXPECT_TRUE(waitUntil([&] { return inJar() == "session=3; theme=light"; })) << inJar().toStdString();
    // An age of zero is how a page deletes a cookie, and the jar has to drop it too.
    ask("set", {"theme=; max-age=0"});
    EXPECT_TRUE(waitUntil([&] { return inJar() == "session=3"; }));

    CookieJar::shared().removeIf([](const QNetworkCookie&) { return true; });
    EXPECT_TRUE(inPage(""));
    EXPECT_EQ(inJar(), "");
}

TEST_F(Page, InsideAListItLeavesDragsWheelAndKeysToTheList)
{
    auto* list = ground->add<ScrollView>();
    list->fillSuperview();
    list->setContentSize({0, 2000});
    page = makePage(list->content());
    page->scrollEnabled = false;
    page->loadHtml("<body style=margin:0><a href=link:x style='display:block;height:900px'></a>");
    waitForPicture();

    // Of the 58 points 8 are used up before the drag takes hold, so the list moves by 50.
    drag({100, 300}, {100, 242}, 400ms, Hand::Finger);
    waitForRest();
    EXPECT_NEAR(list->contentOffset().y(), 50, 1);
    tapAt({100, 200});
    ASSERT_TRUE(waitUntil([&] { return !links.isEmpty(); }));
    press(Qt::Key_Down);
    waitForRest();
    wheel({100, 200}, 30);
    // The drag gave 50, the Down key adds 44 and the wheel 30, all of it to the list, although the
    // page is taller than its frame.
    EXPECT_NEAR(list->contentOffset().y(), 50 + 44 + 30, 1);
    // A round trip through the page gives a link set off by the drag, key or wheel time to arrive
    // before the links are counted.
    ask("String");
    EXPECT_EQ(links.size(), 1);
    EXPECT_EQ(page->scrollOffset(), 0);
}

TEST_F(Page, AloneItScrollsByDragAndWheel)
{
    page->loadHtml("<body style='height:3000px'>");
    waitForPicture();
    drag({100, 400}, {100, 292}, 400ms, Hand::Finger);
    EXPECT_TRUE(waitUntil([&] { return std::abs(page->scrollOffset() - 100) <= 1; })) << page->scrollOffset();
    wheel({100, 200}, 120);
    // The drag of 108 points scrolled 100, and the wheel adds its 120.
    EXPECT_TRUE(waitUntil([&] { return std::abs(page->scrollOffset() - 220) <= 2; })) << page->scrollOffset();
}

TEST_F(Page, TheRightButtonCopiesASelectionAndPastesIntoAField)
{
    page->loadHtml("<p>灯塔</p><input><script>field = document.querySelector('input'); typed = () => field.value;"
                   "mark = () => getSelection().selectAllChildren(document.querySelector('p'))</script>");
    waitForPicture();
    ask("mark");
    ASSERT_TRUE(page->secondaryClick({100, 200}));
    waitFor("复制");
    // Nothing that can be edited has the focus yet, so pasting is not offered.
    EXPECT_FALSE(sees("粘贴"));
    tap("复制");
    ASSERT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text().trimmed() == "灯塔"; }));

    ask("field.focus");
    page->secondaryClick({100, 200});
    tap("粘贴");
    EXPECT_TRUE(waitUntil([&] { return ask("typed").toString().trimmed() == "灯塔"; }));
}

TEST_F(Page, ComesBackAfterItsProcessHasDied)
{
    int finished = 0;
    page->onLoadFinished = [&] { ++finished; };
    page->loadHtml("<script>alive = () => true</script>");
    waitForPicture();
    const auto process = page->childItems().first()->property("renderProcessPid").toLongLong();
    // Signalling process 0 would hit the test's own process group and 1 the system's first
    // process, so neither may get through to the kill below.
    ASSERT_GT(process, 1);
    kill(static_cast<pid_t>(process), SIGKILL);
    // The first finish is the original load; the second is the view loading the text again by
    // itself.
    ASSERT_TRUE(waitUntil([&] { return finished == 2; }));
    EXPECT_TRUE(ask("alive").toBool());
}

TEST_F(Page, NothingIsHeardFromPagesReleasedWhileTheyLoad)
{
    bool heard = false;
    WebView::warmUp();
    for (int round = 0; round < 8; ++round) {
        WebView* doomed = makePage(ground);
        // The page sends a message every millisecond, so some are likely to be on their way when
        // the view is released.
        doomed->loadHtml("<script>setInterval(() => host.tell('tick'), 1)</script>");
        page->loadHtml({});
        ask("String");
        // The handlers are attached just before the release, so whatever they hear came during or
        // after it. The open call must stay unanswered too, unlike one whose page is merely
        // replaced.
        doomed->onMessage = [&](const QString&, const QJsonValue&) { heard = true; };
        doomed->call(Owner::app(), "String", {}, [&](const QJsonValue&) { heard = true; });
        // Odd rounds dispose of the view and even ones delete it, so both ways of letting go are
        // covered.
        round % 2 ? doomed->dispose() : delete doomed;
    }
    // Waits on the page that remains, so that stray messages have time to show up before the flag
    // is read.
    waitForPicture();
    EXPECT_FALSE(heard);
}

} // namespace
