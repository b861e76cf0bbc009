#include "KLWordBookManager/KLWordBook.h"
#include "LessonTest.h"
#include "database/BSDatabase.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "settings/Servers.h"

using namespace person;
using namespace std::chrono_literals;

namespace {

/// Notes each answer in `heard`.
const QByteArray kListener = R"(<script>
    heard = []
    for (const name of ['isWordInNote', 'finishAddNote', 'finishDeleteNote', 'finishQueryWord', 'finishGetDeviceInfo',
                        'finishGetBookValueWithKey', 'queryWordsWithPositionFinished'])
        window[name] = (...values) => heard.push(values)
</script>)";

// Reads the database directly, so an effect can be checked whatever page shows by then.
QString stored(const QString& key)
{
    return BSDatabase::sharedInstance().getBookValueWithKey(key);
}

// A link that stores what the tests read back as "yes". The key's Base64 goes in unescaped, so
// pick a key whose Base64 has no slash: a slash would split it into two arguments.
QString storeLink(const QByteArray& key)
{
    return "rarurudi://BSPageCommands.storeCloudBookData/" + key.toBase64() + "/eWVz";
}

using Commands = LessonTest;
using OnlineCommands = OnlineLessonTest;

TEST(CommandLinks, KeepEmptyAndEscapedArguments)
{
    const auto read = [](const QString& rest) { return InvokedUrlCommand::newFromUrl("rarurudi://" + rest); };
    EXPECT_EQ(read("A.b/")->arguments, QStringList{""});
    // The split at the slashes comes before the escapes are undone, so %2F stays inside its
    // argument. Two slashes in a row hold an empty argument, a plus stays a plus, and a slash that
    // ends the link adds nothing.
    EXPECT_EQ(read("A.b/a%2Fb//c+/")->arguments, (QStringList{"a/b", "", "c+"}));
    // With a query behind it the last slash does count, and leaves a second, empty argument.
    EXPECT_EQ(read("A.b/a/?x=1=2&y=")->arguments, (QStringList{"a", ""}));
    // The later x replaces the earlier one, and of 1=2 just the 1 is kept.
    EXPECT_EQ(read("A.b/?x=0&x=1=2&y=")->options, (QHash<QString, QString>{{"x", "1"}, {"y", ""}}));
    // No dot, one dot too many and a broken escape each give no command at all.
    EXPECT_FALSE(read("noDot/x") || read("A.b.c/") || read("A.b/%zz"));
}

TEST_F(Commands, TextsComeBackAsTheyWent)
{
    const QString nasty = "\");alert('灯')\\\n</script>\u2028???";
    openPage(kListener + "<script>firstId = dictIos.bookId</script>");
    // firstId was taken while the page's own script first ran, so dictIos has to be filled in
    // before that.
    EXPECT_EQ(ask("[firstId, 'bookInfo' in dictIos]"), (QJsonArray{kId, false}));
    // Becomes a global of the page, which the argument scripts below can name.
    ask("nasty = " + Json::write(nasty));
    command("getCloudBookValueWithKey", "b(nasty)");
    // The odd case is deliberate: the next answer shows that the name is matched without regard to
    // it.
    command("STORECLOUDBOOKDATA", "b(nasty), b(nasty)");
    command("getCloudBookValueWithKey", "b(nasty)");
    // An answer holds the value and then the key: an empty value before the store, the text itself
    // after it.
    EXPECT_EQ(ask("heard.splice(0)"), (QJsonArray{QJsonArray{"", nasty}, QJsonArray{nasty, nasty}}));

    command("storeCloudBookData", "b(nasty), b('')");
    EXPECT_EQ(stored(nasty), "");

    // The first is written as a link that does not escape the slashes of its Base64.
    ASSERT_TRUE(ask("b('?'.repeat(6)).includes('/')").toBool());
    // Six question marks are Pz8/Pz8/ in Base64, so the split passes Pz8, Pz8 and an empty text.
    // The answer below has the whole word again, so the pieces must have been joined with their
    // slashes.
    command("queryWord", "...b('?'.repeat(6)).split('/')");
    command("queryWord", "b('light')");
    EXPECT_EQ(ask("JSON.parse(heard.shift()[0])"), (QJsonObject{{"word", "??????"}}));
    // The raw text is kept in `entry`, because adding to the word book takes it as it came.
    const QJsonValue light = ask("JSON.parse(entry = heard.shift()[0])");
    EXPECT_TRUE(light["translation"].toString().contains('\n') && light["phonetic"].isString());

    send("addWordToWordBook", "b(entry)");
    waitFor("添加到单词本成功");
    EXPECT_TRUE(KLWordBook::sharedInstance().hasWord("light"));
    command("wordInWordBook", "b('light')");
    send("deleteWordInWordBook", "b('light')");
    waitFor("从单词本删除成功");
    command("wordInWordBook", "b('light')");
    // Four answers are left, in the order of the commands: the entry with true for the addition,
    // then light with true for the lookup, true for the deletion and false for the last lookup.
    EXPECT_EQ(ask("heard.shift().join() === entry + ',true' && heard.splice(0).join(' ')"),
              "light,true light,true light,false");

    command("getDeviceInfo");
    const QJsonObject device = ask("JSON.parse(heard[0][0])").toObject();
    EXPECT_TRUE(device.size() == 9 && device["isLoginUser"] == "false");
    command("logForCloudbookInnerAction", "b(JSON.stringify({ bookId: 'x', actionName: 'quiz', actionValue: 3 }))");
    // The number 3 sent by the page is logged as text.
    EXPECT_EQ(events("bookinner", "quiz").value(0)["actionValue"], "3");
}

TEST_F(Commands, NoBadOneStallsTheQueueOrHasAnEffect)
{
    openPage(kListener);
    // `command` throws if the end of a command is not reported, so a bad name that blocked the
    // queue would fail here.
    for (const char* name : {"finishGetDeviceInfo", "clearCaches", "showAudioPlayer/?x=1&y=", "a.b"})
        command(name, "'x'");
    // Neither argument yields text: taken as Base64, both give bytes that are not valid UTF-8.
    for (const char* name : {"storeCloudBookData", "queryWord", "addWordToWordBook", "openBook", "wordInWordBook"}) {
        command(name, "'abc'");
        command(name, "'/w=='");
    }
    waitFor("页面的指令有误");
    EXPECT_EQ(ask("heard.length"), 0);
    // The play button would show if showAudioPlayer had been obeyed in spite of what follows its
    // name.
    EXPECT_FALSE(sees("播放"));
}

TEST_F(Commands, AFloodFromAPagesFirstScriptIsAnsweredInOrder)
{
    // The thousand commands are sent in one go while the page is still being read. The listener
    // stands before them, so that its callbacks exist when the first answer comes.
    openPage(kListener + R"(<script>
        for (let i = 0; i < 1000; ++i) Kemlin.exec('BSPageCommands.wordInWordBook', Kemlin.base64('w' + i))
    </script>)");
    waitInPage("heard.length === 1000");
    EXPECT_TRUE(ask("heard.every(([word], i) => word === 'w' + i)").toBool());
}

TEST_F(Commands, ThoseSentWithATurnOfThePageAreNotLost)
{
    // The handler sends three commands and then the link leaves the page at once. The last key is
    // the one checked below, as it is the likeliest to be lost.
    openPage(R"html(<a href='b.html' onclick="for (const key of ['one', 'two', 'three'])
        Kemlin.exec('BSPageCommands.storeCloudBookData', btoa(key), btoa('yes'))">on</a>)html");
    tapInPage("a");
    waitInPage("document.title === 'text/b.html'");
    EXPECT_EQ(stored("three"), "yes");
}

TEST_F(OnlineCommands, AServersReplyIsDataOrNothing)
{
    openPage(kListener);
    // Takes its answer out of `heard` again, so the next call waits for a new one instead of
    // finding the old.
    const auto phrase = [&] {
        command("queryWordsWithPosition", "b(JSON.stringify({ words: 'Tom & I never give up.', pos: '15' }))");
        waitInPage("heard.length");
        return ask("heard.pop()[0]");
    };
    EXPECT_EQ(phrase()["phrase"], "give up");
    // The first body would run as script if it were pasted into a call; the second is good JSON
    // under an error status. Both have to reach the page as an empty object.
    for (const standin::Reply& reply : {standin::Reply{.body = "{});hacked = true;({}"},
                                        standin::Reply{.status = 500, .body = R"({"phrase": "no"})"}}) {
        server.route("/jsonresult", [reply](auto&) { return reply; });
        EXPECT_EQ(phrase(), QJsonObject());
    }
    EXPECT_EQ(ask("'hacked' in window"), false);
}

TEST_F(OnlineCommands, OnlyTheMainFrameOfTheStoresPagesIsHeard)
{
    standin::StandIn ads;
    // The second host is one of the app's own servers too, so the test shows that being known is
    // not enough.
    Servers::setAddress(Server::Ads, ads.address());
    const auto serve = [](standin::StandIn& host, const QString& path, const QString& html) {
        host.route(path, [html](auto&) { return standin::Reply::html(html); });
    };
    // The frame tries its command first and sends its message afterwards, so `framed` means that
    // the attempt lies behind.
    const QString sender = "<script>onload = () => { location = '%1'; %2 }</script>";
    serve(ads, "/frame", sender.arg(storeLink("frame"), "setTimeout(() => parent.postMessage('', '*'))"));
    serve(server, "/page",
          "<script>onmessage = () => framed = true</script><iframe src='" + ads.address() + "/frame'>");
    serve(ads, "/page", "<title>Ad</title>");
    openPage({});

    ask("location = '" + server.address() + "/page'");
    waitInPage("framed");
    command("storeCloudBookData", "b('store'), b('yes')");
    ask("location = '" + ads.address() + "/page'");
    waitInPage("document.title === 'Ad'");
    // It goes on trying while a page of the lesson is to take its place.
    int tries = 0;
    WebView* page = reader().webview();
    // The capture copies the reader's handler before the assignment replaces it. The count goes up
    // after that handler returns, so a counted try has been dealt with.
    page->onLink = [&tries, take = page->onLink](const WebView::Link& link) { take(link), ++tries; };
    ask("setInterval(() => location = '" + storeLink("ad") + "', 20)");
    ASSERT_TRUE(waitUntil([&] { return tries > 0; }));
    reader().onPreviousOrNext(1);
    tries = 0;
    // Waits for three more tries or for the new page, whichever comes first, since the ad's timer
    // dies with its page.
    ASSERT_TRUE(waitUntil([&] { return tries > 2 || page->isLoaded(); }));
    settle();
    EXPECT_EQ((QStringList{stored("store"), stored("frame"), stored("ad")}), (QStringList{"yes", "", ""}));
}

TEST_F(OnlineCommands, ATappedFrameCannotSpeakThroughThePageAroundIt)
{
    standin::StandIn ads;
    ads.route("/onward", [](auto&) { return standin::Reply::redirect(storeLink("frame")); });
    openPage({});
    int tries = 0;
    WebView* page = reader().webview();
    page->onLink = [&tries, take = page->onLink](const WebView::Link& link) { take(link), ++tries; };
    // Without the reader's say over what loads, it cannot be this that stops the tricks below.
    page->shouldLoad = {};

    int round = 0;
    // The address /onward is resolved against the frame that sets it, so the ads host answers with
    // the redirect.
    for (const char* trick : {"top.location = link.href", "link.click()", "top.location = '/onward'"}) {
        SCOPED_TRACE(trick);
        const QString path = "/page" + QString::number(++round);
        // The handler removes itself before it acts. So neither the repeated taps below nor the
        // click that link.click() raises can cause a second try.
        const QString frame = QString("<a id='link' href='%1' target='_top'></a>"
                                      "<script>onclick = () => { onclick = null; %2 }</script>")
                                  .arg(storeLink("frame"), trick);
        const QString around = "<iframe src='" + ads.address() + path + "'></iframe>";
        ads.route(path, [frame](auto&) { return standin::Reply::html(frame); });
        server.route(path, [around](auto&) { return standin::Reply::html(around); });
        page->loadUrl(QUrl(server.address() + path));
        ASSERT_TRUE(waitUntil([&] { return page->isLoaded(); }));
        // The engine learns late where a frame of another process lies, and until then a tap misses it.
        ASSERT_TRUE(waitUntil([&] {
            person::tapAt(page->mapToScene({50, 50}));
            return waitUntil([&] { return tries == round; }, 500ms);
        }));
        // Commands run in their order.
        ask("location = '" + storeLink(path.toUtf8().mid(1)) + "'");
        // The key differs in each round (page1, page2, page3), so an earlier store cannot end this
        // wait. Once it is there, the frame's command sent before it has had its turn.
        ASSERT_TRUE(waitUntil([&] { return stored(path.mid(1)) == "yes"; }));
        // Takes back the try of the page's own command. In round 1 the count goes to 1 with the
        // trick, to 2 with the store and back to 1, so that round 2 can wait for 2.
        --tries;
        ASSERT_EQ(stored("frame"), "");
    }

    // The same redirect is obeyed when the page itself goes there and its own host answers.
    server.route("/onward", [](auto&) { return standin::Reply::redirect(storeLink("server")); });
    ask("location = '/onward'");
    EXPECT_TRUE(waitUntil([] { return stored("server") == "yes"; }));
}

TEST_F(OnlineCommands, TheBrowserOffersThemWithoutSound)
{
    // The page brings its own Kemlin and does not set queue.ready itself, so a stored value proves
    // that this was set from outside. `sent` limits the setter to one link. The playAudio that
    // follows finds no lesson player here.
    server.route("/page", [](auto&) {
        return standin::Reply::html(QString(R"(<script>
            Kemlin = { queue: { set ready(_) { if (!this.sent) { this.sent = true; location = '%1' } } } }
            onload = () => setTimeout(() => location = 'rarurudi://BSPageCommands.playAudio/1')
        </script>)")
                                        .arg(storeLink("browser")));
    });
    launch();
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    front().navigationController()->push(browser);
    browser->openURL(server.address() + "/page");
    EXPECT_TRUE(waitUntil([] { return stored("browser") == "yes"; }));
}

} // namespace
