/*
 * Checks how the package and the links of a lesson are read, and then how the reader acts on them:
 * turning pages, explaining a failed load, counting reading time and leading to other screens or
 * out of the app. The reader's tests install a made-up lesson, open it and work through taps or
 * through script in the page. Some also replace the clock, the active window or callbacks of the
 * web view, so the order of their steps matters.
 */
#include "LessonTest.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "testui/SystemOpener.h"
#include "testui/WindowTest.h"
#include "ui/controls/Button.h"
#include "ui/controls/TextView.h"
#include "util/Notifications.h"

using namespace person;
using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

using Package = LessonTest;
using Reading = LessonTest;
using OnlineReading = OnlineLessonTest;

TEST_F(Package, NamesOnlyFilesInsideItsFolder)
{
    using enum LessonPackage::Problem;
    const QString container = "META-INF/container.xml";
    const QString list = "OEBPS/book.opf";
    // The spine's second entry has no idref and must not add a page. The first must keep its place
    // even if its file is refused, and then appears as an empty name.
    const auto package = [](const QByteArray& items, const QByteArray& doctype = {}) {
        return doctype + "<package><manifest>" + items +
               "</manifest><spine><itemref idref='a'/><itemref/></spine></package>";
    };
    // This file and the next really exist outside the lesson, so a case that names them cannot
    // pass merely because nothing was found.
    Files::write(folder() + "/../outside.opf", package("<item id='a' href='lesson/OEBPS/a.html'/>"));
    Files::write(folder() + "/../items.xml", "<item id='a' href='a.html'/>");
    const QByteArray entity = "<!DOCTYPE package [<!ENTITY e SYSTEM 'file://" + folder().toUtf8() + "/../items.xml'>]>";
    // Each case replaces one file of a good lesson. Of several items with one id the last with an
    // href counts. A path may leave OEBPS but not the lesson: ../b%20c.html becomes "b c.html",
    // while ../../outside.opf is refused, also with its dots written as %2E. Of two rootfiles the
    // last one counts, here a missing one.
    const struct {
        QString file;
        QByteArray content;
        LessonPackage::Problem problem;
        // Left out where the package cannot be read, so those cases also require that no page is
        // named.
        QStringList pages;
    } cases[] = {
        {list, package("<item id='a' href='x'/><item id='a' href='a.html'/><item id='a'/>"), None, {"OEBPS/a.html"}},
        {list, package("<item id='a' href='../b%20c.html'/>"), None, {"b c.html"}},
        {list, package("<item id='a' href='../../outside.opf'/>"), None, {""}},
        {list, package("<item id='a' href='%2E%2E/%2E%2E/outside.opf'/>"), None, {""}},
        {list, package("<opf:item id='a' href='a.html'/>"), None, {""}},
        {list, package("&e;", entity), None, {""}},
        {list, package("<item id='a' href='a.html'>"), Unreadable},
        {list, "<package><spine/></package>", Unreadable},
        {container, "<container/>", Unreadable},
        {container, "<c><rootfile full-path='OEBPS/book.opf'/>", Unreadable},
        {container, "<rootfile full-path='../outside.opf'/>", Unreadable},
        {container, "<c><rootfile full-path='OEBPS/book.opf'/><rootfile full-path='gone.opf'/></c>", NoPackageFile},
    };
    for (const auto& one : cases) {
        Content content = lessonOf({"a.html"});
        content[one.file] = one.content;
        install(content);
        const LessonPackage read = LessonPackage::read(folder());
        EXPECT_EQ(read.problem, one.problem) << one.content.toStdString();
        EXPECT_EQ(read.pages, one.pages) << one.content.toStdString();
    }
}

TEST(LessonLinks, AreToldApart)
{
    using enum LessonLink::Kind;
    // Scheme and host count together: feedback is known under carvile but not under dict. A word
    // is unescaped, and so is the path of a file, but query and fragment stay as written because
    // the page reads them itself. A speech link without a type is British.
    const std::pair<const char*, LessonLink> cases[] = {
        {"speech:apple", {SpeakBritish, "apple"}},
        {"speech:%E7%81%AF&type=1", {SpeakBritish, "灯"}},
        {"speech:apple&type=2", {SpeakAmerican, "apple"}},
        {"kldcit://carvile/navi_back", {Back}},
        {"kldict://carvile/query?q=give%20up", {Query, "give up"}},
        {"kldict://dict/query/?q=100%25", {Dictionary, "100%"}},
        {"kldict://carvile/feedback", {Feedback}},
        {"kldict://dict/feedback", {}},
        {"https://example.org/a", {Web, "https://example.org/a"}},
        {"https://example.org/undefined", {}},
        {"../b%20c.html?x=%26#end", {File, "../b c.html", "?x=%26#end"}},
        {"file:///etc/passwd", {}},
    };
    for (const auto& [text, link] : cases)
        EXPECT_TRUE(LessonLink::parse(text) == link) << text;
}

TEST_F(Reading, PagesTurnByButtonsLinksAndScripts)
{
    Content content = lessonOf({"a.html", "b.html", "gone.html", "c.html"});
    content["OEBPS/a.html"] += "<a href='c.html?score=3&amp;name=a%26b#end'>last</a> <iframe src='b.html'></iframe>";
    content["OEBPS/c.html"] += "<script>found = location.search + location.hash</script>";
    // The page stays in the spine without its file, so turning to it has to show a message.
    content.remove("OEBPS/gone.html");
    install(content);
    open();
    // The frame has loaded b.html by now, yet the number below must still be 1: a page in a frame
    // is no turn of the page.
    waitInPage("frames[0].document.title === 'b.html'");
    EXPECT_TRUE(sees("1") && sees("第一课") && !sees("播放"));
    EXPECT_TRUE(waitFor("上一页")->accessibleState().disabled);
    tapInPage("a");
    waitInPage("document.title === 'c.html' && found === '?score=3&name=a%26b#end'");
    ask("location = 'c.html?again'");
    waitInPage("found === '?again'");
    // c.html is the fourth and last page, so going on from it must change nothing.
    reader().onPreviousOrNext(1);
    EXPECT_TRUE(sees("4"));

    // Goes from 4 back to 3, the missing page, and from there a second tap reaches b.html.
    tap("上一页");
    waitFor("这一页无法显示");
    takePicture("lesson-page-missing");
    tap("上一页");
    waitInPage("document.title === 'b.html'");
    EXPECT_FALSE(sees("这一页无法显示"));
    // A script that goes to a page of the lesson moves the page number too.
    ask("location = 'a.html'");
    waitFor("1");
    waitInPage("document.title === 'a.html'");
}

TEST_F(Reading, AFailedLoadSaysWhyAndLeavesWithoutReadingTime)
{
    const auto leaves = [&] { return waitUntil([] { return !sees("第一课"); }); };
    // Neither content has a container.xml: the first has no files, the second a stray page. Both
    // count as missing, and the screen leaves without a tap.
    for (const Content& content : {Content(), Content{{"OEBPS/a.html", "a"}}}) {
        install(content);
        open();
        waitFor("没有找到文件");
        waitFor("请重新下载");
        ASSERT_TRUE(leaves());
        // Sets the count back for the next round.
        EXPECT_EQ(std::exchange(missingReports, 0), 1);
    }
    // A lesson whose spine is empty can be read but has nothing to show. This is a failure of
    // another kind, and not reported as missing.
    install(lessonOf({}));
    open();
    waitFor("解析文件失败");
    ASSERT_TRUE(leaves());

    // Now the container names a package file that is gone. Here the message waits for a tap before
    // the screen leaves.
    Files::remove(folder() + "/OEBPS/book.opf");
    open();
    waitFor("资源不完整，请重新下载");
    tap("确定");
    ASSERT_TRUE(leaves());
    EXPECT_EQ(missingReports, 0);
    EXPECT_TRUE(events("show", "subbook").isEmpty());
}

TEST_F(Reading, TimeCountsOnlyWhileTheLessonIsInFront)
{
    // Sets the clock by hand, so that the durations come out exact.
    Clock::set(Clock::now());
    launch();
    QWindow other;
    activate(other);
    openPage("<a href='kldict://carvile/query?q=lamp'>word</a> <a href='kldict://dict/query?q=lamp'>leave</a> "
             "<a href='kldcit://carvile/navi_back'>back</a>");
    // Spends 100 seconds on the screen that the link opens, none of which may count, and comes
    // back to the lesson.
    const auto visit = [&](const QString& link) {
        tapInPage("a", link);
        waitUntilGone("第一课");
        waitForRest();
        Clock::advance(100s);
        tap("返回");
        waitFor("第一课");
    };
    // Adds 1 and 2 seconds in front, with 100 seconds behind the other window before each.
    for (const auto seconds : {1s, 2s}) {
        activate(other);
        Clock::advance(100s);
        activate(app->window());
        Clock::advance(seconds);
    }
    visit("word");
    Clock::advance(4s);
    visit("leave");
    Clock::advance(8s);
    tapInPage("a", "back");
    waitUntilGone("第一课");
    waitForRest();

    QList<int> durations;
    for (const QJsonObject& event : events("show", "subbook"))
        durations << event["duration"].toInt();
    // The first is 1 + 2 + 4 = 7 seconds: looking up a word pauses the count without ending it.
    // The link named leave ends that reading, and the 8 seconds after it make a second one.
    EXPECT_THAT(durations, ElementsAre(7000, 8000));
    EXPECT_EQ(events("other", "initTime").value(0)["des"], kId);
}

TEST_F(OnlineReading, LinksSpeakAndLeadOut)
{
    const SystemOpener system;
    server.route("/more", [](auto&) { return standin::Reply::html("<title>More</title><a href='/out'>out</a>"); });
    openPage("<a href='speech:lamp&type=2'>speak</a> <a href='https://example.org/a'>web</a> "
             "<a href='kldict://carvile/feedback'>form</a>");
    tapInPage("a", "speak");
    ASSERT_TRUE(server.waitForRequests("/dictvoice"));
    EXPECT_EQ(server.requests("/dictvoice").first().query("type"), "2");
    // A link inside a frame has to speak as well, so a second page is put beside the first.
    Files::write(folder() + "/OEBPS/text/frame.html", "<a href='speech:lamp'>speak</a>");
    ask("frame = document.createElement('iframe'), frame.src = 'frame.html', document.body.append(frame)");
    // Until the frame has loaded, links[0] is missing and the condition throws, which counts as
    // not yet. click() returns undefined, so the condition holds after the first click and there
    // is no second.
    waitInPage("frame.contentDocument.links[0].click() === undefined");
    ASSERT_TRUE(server.waitForRequests("/dictvoice", 2));
    server.fail("/dictvoice", standin::Fault::ServerError);
    tapInPage("a", "speak");
    waitFor("发音失败");
    tapInPage("a", "form");
    waitUntilGone("第一课");
    tap("返回");
    tapInPage("a", "web");
    ASSERT_TRUE(waitUntil([&] { return !system.opened().isEmpty(); }));

    // A page may send the reader to the server by script and be shown there, but a link tapped on
    // that page opens outside and leaves the page standing.
    ask("location = '" + server.address() + "/more'");
    waitInPage("document.title === 'More'");
    tapInPage("a");
    ASSERT_TRUE(waitUntil([&] { return system.opened().size() == 2; }));
    EXPECT_THAT(system.opened(), ElementsAre("https://example.org/a", server.address() + "/out"));
    EXPECT_EQ(ask("document.title"), "More");
}

TEST_F(OnlineReading, AForeignPageOpensAScreenOnlyWhenItIsTapped)
{
    standin::StandIn foreign;
    foreign.route("/page", [](auto&) {
        return standin::Reply::html("<a id='link' href='kldict://dict/query?q=lantern'>lantern</a>");
    });
    openPage({});
    ask("location = '" + foreign.address() + "/page'");
    waitInPage("location.pathname === '/page' && document.links.length");
    int tries = 0;
    WebView* page = reader().webview();
    // Kept for comparison, since reader() would throw once another screen is in front.
    const ViewController* lesson = &reader();
    page->onLink = [&tries, take = page->onLink](const WebView::Link& link) { take(link), ++tries; };

    // Two attempts without a tap, one by a click from script and one by a change of location.
    // Waiting for both counts makes sure they were handled before the screen is checked.
    ask("link.click(), location = 'kldict://carvile/feedback'");
    ASSERT_TRUE(waitUntil([&] { return tries == 2; }));
    ASSERT_EQ(&front(), lesson);
    tapInPage("a");
    EXPECT_TRUE(waitUntil([&] { return &front() != lesson; }));
}

TEST_F(OnlineReading, TheWebViewReportsGesturesAndLoadsATypedAddress)
{
    QList<QPointF> taps;
    double gained = 0;
    openPage("<body style='height: 500px' onclick='clicked = true'>");
    BSWebView& page = *reader().webview();
    page.tappedAt = [&](QPointF point) { taps << point; };
    page.scaleWith = [&](double factor) { gained += factor - 1; };
    waitForRest();
    waitUntilDrawn();
    tapAt(page.mapToScene({100, 200}));
    waitInPage("clicked");
    // The point is reported in the page's coordinates, not in those of the window.
    EXPECT_THAT(taps, ElementsAre(QPointF(100, 200)));
    pinch({160, 300}, 100, 150);
    pinch({160, 300}, 100, 150);
    // Each pinch widens 100 to 150, a gain of 0.5, so two give 1. Reported as many small factors
    // the sum is lower, towards 2 × ln 1.5, about 0.81, which the tolerance admits.
    EXPECT_NEAR(gained, 1, 0.2);
    // The callbacks refer to locals of this test, so they are taken off before those go.
    page.tappedAt = nullptr;
    page.scaleWith = nullptr;

    server.route("/typed", [](auto&) { return standin::Reply::html("<title>Typed</title>"); });
    EXPECT_FALSE(sees("Go"));
    // The address bar and its button are not in sight, so they are worked directly instead of by
    // taps.
    page.addressBar()->setText(server.address() + "/typed");
    page.goBtn()->activate();
    waitInPage("document.title === 'Typed'");
}

} // namespace
