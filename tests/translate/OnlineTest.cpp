#include "TranslationTab.h"
#include "core/Reachability.h"
#include "database/KLDictHistory.h"
#include "kit/Routes.h"
#include "settings/AccountServers.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "translate/TransInputView.h"
#include "ui/controls/TextView.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace person;
using standin::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

QClipboard& clipboard()
{
    return *QGuiApplication::clipboard();
}

TEST_F(TranslationTab, ATypedTextIsTranslatedKeptAndShownAgainWithoutTheServer)
{
    const QString text = "I like this book. Thank you very much.";
    openTab();
    takePicture("first-use");
    EXPECT_FALSE(sees("清空"));
    type(text);
    takePicture("typing");
    // More than one view carries this label, so the first is picked by hand.
    tap(findAll("翻译").first());
    waitUntilGone("清空");
    // The first line is the heading of the page; the translation begins after it, and must equal
    // what the history stores.
    const QString translation = pageSaying("谢").section('\n', 1);
    EXPECT_TRUE(translation.contains("书")) << translation.toStdString();
    EXPECT_FALSE(sees(kGuide));
    takePicture("result");
    EXPECT_THAT(history(), ElementsAre("0|" + text + '=' + translation));
    EXPECT_EQ(logged("translate_query", "success"), 1);

    tap("清除");
    EXPECT_TRUE(box().isEditing());
    EXPECT_EQ(box().text(), "");
    tap(text);
    EXPECT_EQ(box().text(), text);
    pageSaying(translation);
    // Still one request: tapping the row showed the stored translation without asking the server
    // again.
    EXPECT_EQ(server.requests(kPath).size(), 1);
}

TEST_F(TranslationTab, TheRequestTravelsOverTlsWithItsTextEscaped)
{
    // The setting takes the address without its scheme, so the part before "://" is cut off.
    Servers::setAddress(Server::Translation, server.secureAddress().section("://", 1));
    DictSettings::sharedInstance().authUserId.set("a&b@example.org");
    AccountServers::note("a&b@example.org");
    openTab();
    translate("a=b&c+~ 100%\n好");
    ASSERT_TRUE(server.waitForRequests(kPath));
    const standin::Request request = server.requests(kPath).first();
    EXPECT_TRUE(request.secure());
    // Everything with a meaning in a form is escaped: "=" is %3D, "&" is %26, "+" is %2B, a space
    // is %20 rather than "+", the line break is %0A, and 好 is its three UTF-8 bytes.
    EXPECT_EQ(request.body, "i=a%3Db%26c%2B%7E%20100%25%0A%E5%A5%BD");
    EXPECT_EQ(request.header("Content-Type"), "application/x-www-form-urlencoded;");
    // The "&" in the name must not end the parameter; the server has to read it back whole.
    EXPECT_EQ(request.query("userid"), "a&b@example.org");
    EXPECT_EQ(request.query("imei"), StatManager::sharedInstance().macID);
}

TEST_F(TranslationTab, EveryPairOfTheListReachesTheServer)
{
    const struct {
        QString label, type, text, translation;
    } pairs[] = {
        {"英语 » 中文", "EN2ZH_CN", "I eat an apple.", "苹果"},
        {"中文 » 英语", "ZH_CN2EN", "我吃苹果。", "apple"},
        {"日语 » 中文", "JA2ZH_CN", "私と友達", "我和朋友"},
        {"中文 » 日语", "ZH_CN2JA", "你好，朋友", "こんにちは，友達"},
        {"韩语 » 中文", "KR2ZH_CN", "감사합니다, 친구!", "谢谢，朋友！"},
        {"中文 » 韩语", "ZH_CN2KR", "猫和书", "고양이 그리고 책"},
        {"法语 » 中文", "FR2ZH_CN", "École et chat", "学校和猫"},
        {"中文 » 法语", "ZH_CN2FR", "谢谢，朋友！", "merci, ami!"},
        {"语言自动检测", "AUTO", "Bonjour, ami.", "你好，朋友。"},
    };
    openTab();
    for (const auto& pair : pairs) {
        choosePair(pair.label);
        EXPECT_TRUE(sees(pair.label));
        translate(pair.text);
        pageSaying(pair.translation);
        EXPECT_EQ(server.requests(kPath).last().query("type"), pair.type);
    }
    // The newest row belongs to automatic detection, so the French one is second. The number
    // before the bar is the pair: 8 here, 6 for Chinese to Korean, 0 for automatic detection.
    EXPECT_EQ(history().at(1), "8|谢谢，朋友！=merci, ami!");

    // Both the chosen pair and the history must outlive a restart.
    choosePair("中文 » 英语");
    quit();
    openTab();
    waitFor("猫和书");
    takePicture("history");
    tap("中文 » 英语");
    waitFor("语言自动检测");
    takePicture("pairs");
}

TEST_F(TranslationTab, ALateReplyIsStoredWithItsOwnTextAndPairButNotShown)
{
    openTab();
    choosePair("中文 » 法语");
    // Only the first request is held, so the second text overtakes it and its reply comes first.
    server.fail(kPath, Fault::Held, {.times = 1});
    translate("猫");
    waitFor("正在翻译…");
    takePicture("waiting");
    choosePair("中文 » 韩语");
    translate("书");
    pageSaying("책");
    tap(&box());
    type("本");

    server.release();
    ASSERT_TRUE(waitUntil([] { return history().size() == 2; }));
    // The late reply is stored under pair 8, with which it was asked, though pair 6 is now chosen.
    // It stands first because it was stored last.
    EXPECT_THAT(history(), ElementsAre("8|猫=chat", "6|书=책"));
    tap("复制译文");
    EXPECT_EQ(clipboard().text(), "책");

    server.fail(kPath, Fault::Held);
    translate("水");
    // The third request must have reached the server before the text is cleared; otherwise there
    // would be no late reply to test.
    ASSERT_TRUE(server.waitForRequests(kPath, 3));
    tap("清除");
    server.release();
    ASSERT_TRUE(waitUntil([] { return history().size() == 3; }));
    // The reply is stored, but the cleared tab goes on showing the history instead of jumping to a
    // page.
    EXPECT_TRUE(sees("翻译历史"));
}

TEST_F(TranslationTab, EveryFailureSaysSoAndCanBeTriedAgainFromTheHistory)
{
    openTab();
    translate("Thank you very much.");
    pageSaying("谢");
    const QStringList before = history();

    int failures = 0;
    for (const Fault fault : {Fault::Broken, Fault::Empty, Fault::Nonsense, Fault::ServerError, Fault::Dropping}) {
        server.fail(kPath, fault);
        translate("Thank you very much.");
        ++failures;
        // All five failures look alike on the page, so the count tells when the current one has
        // arrived.
        ASSERT_TRUE(waitUntil([&] { return logged("translate_query", "error") == failures; }));
        pageSaying(kNoResult);
    }
    // A failure must not wipe out the translation that the same text already has.
    EXPECT_EQ(history(), before);
    takePicture("failure-page");
    for (const char* button : {"朗读译文", "复制译文", "全屏", "分享"})
        EXPECT_TRUE(waitFor(button)->accessibleState().disabled) << button;

    // The last fault still holds, so this new text is kept without a translation. Tapping its row
    // after the server has healed asks again.
    translate("Where is my cat?");
    ASSERT_TRUE(waitUntil([] { return history().first() == "0|Where is my cat?="; }));
    server.heal();
    tap("清除");
    tap("Where is my cat?");
    pageSaying("猫");

    tap("清除");
    // The row's place is read once and then dragged from, so the list must have stopped moving.
    waitForRest();
    const QPointF row = waitFor("Where is my cat?")->frameInWindow().center();
    drag(row + QPointF(80, 0), row - QPointF(60, 0));
    tap("删除");
    EXPECT_EQ(history(), before);
}

TEST_F(TranslationTab, MarkupInATranslationIsTextAndItsWordsLeadToTheirEntries)
{
    const QString markup = R"(<img src="/spy"><a href='x' onclick="1">%1 &amp;</a></main><script>1</script>)";
    // Escaping turns the markup into plain text inside the XML. Parsed once, it is the markup
    // again, and the page must show it letter by letter, with its own "&amp;" and "%1" untouched.
    answerWith("I don't like A &amp; B, l’école, my friend. " + markup.toHtmlEscaped());
    openTab();
    translate("随便什么话");
    EXPECT_EQ(pageSaying("friend"), "译文\nI don't like A & B, l’école, my friend. " + markup);
    EXPECT_EQ(askPage("document.querySelectorAll('img, script, a:not([href^=link])').length"), 0);
    // Adds an inline script that would change the title. The answer false means that the page
    // refuses such scripts, although askPage itself can still evaluate.
    const QString runsScripts = R"(
        document.head.appendChild(document.createElement('script')).text = 'document.title = "ran"';
        document.title == "ran")";
    EXPECT_EQ(askPage(runsScripts), false);
    EXPECT_TRUE(history().first().contains("don't"));

    tapLink("friend.");
    waitFor("friend");
    pageSaying("朋友");
    press(Qt::Key_Escape);
    QStringList opened;
    // From here the words are collected instead of opened, so that several links can be tapped on
    // one page.
    routes().openWord = [&](ViewController&, const QString& word) { opened.append(word); };
    tapLink("don't");
    tapLink("l’école,");
    ASSERT_TRUE(waitUntil([&] { return opened.size() == 2; }));
    // The curly apostrophe becomes a straight one and the comma is dropped, while the apostrophe
    // inside the word stays.
    EXPECT_THAT(opened, ElementsAre("don't", "l'école"));

    tap("全屏");
    waitFor("全屏译文");
    EXPECT_EQ(pageSaying("friend"), "I don't like A & B, l’école, my friend. " + markup);
    EXPECT_EQ(askPage(runsScripts), false);
}

TEST_F(TranslationTab, ASingleWordGetsTheDictionarysMeaningsToo)
{
    openTab();
    QString opened;
    routes().openWord = [&](ViewController&, const QString& word) { opened = word; };
    translate("wander");
    pageSaying("更多翻译");
    EXPECT_EQ(askPage("document.querySelectorAll('section a').length"), 0);
    takePicture("word-english");

    // Without network or pack the translation fails, yet the dictionary's meanings are still shown
    // below the failure text.
    Reachability::force(Reachability::Status::None);
    translate("学习");
    pageSaying(kNoResult);
    takePicture("word-chinese");
    tapLink("to study");
    ASSERT_TRUE(waitUntil([&] { return !opened.isEmpty(); }));
    // The link reads "to study", but the entry to open is the bare verb.
    EXPECT_EQ(opened, "study");

    Reachability::force(Reachability::Status::WiFi);
    choosePair("中文 » 日语");
    translate("学习");
    // With a Japanese pair the page holds the heading and the translation alone, without meanings.
    EXPECT_EQ(pageSaying("学ぶ"), "译文\n学ぶ");
}

TEST_F(TranslationTab, TheButtonsWorkOnTheTranslationThatIsShown)
{
    openTab();
    choosePair("中文 » 法语");
    EXPECT_FALSE(sees("粘贴并翻译"));
    clipboard().setText("你好，朋友！");
    takePicture("paste");
    tap("粘贴并翻译");
    pageSaying("bonjour, ami!");
    // A new pair and an unfinished text must not affect the buttons, which go on serving the
    // French result.
    choosePair("中文 » 韩语");
    tap(&box());
    type("还没有翻译");
    takePicture("typing-over-result");

    tap("复制译文");
    EXPECT_EQ(clipboard().text(), "bonjour, ami!");
    tap("分享");
    EXPECT_EQ(clipboard().text(), "原文:你好，朋友！ 译文:bonjour, ami! 来自@Kemlin词典");

    tap("全屏");
    waitFor("全屏译文");
    pageSaying("bonjour");
    takePicture("full-screen");
    type("x");
    // Keys pressed in full screen must not reach the box behind it.
    EXPECT_FALSE(box().text().contains('x'));
    tap("退出全屏");
    waitUntilGone("全屏译文");
    tap("全屏");
    press(Qt::Key_Escape);
    waitUntilGone("全屏译文");

    Reachability::force(Reachability::Status::None);
    tap("朗读译文");
    waitFor("网络不给力，无法为您发音");
    Reachability::force(Reachability::Status::WiFi);
    // The place is taken from the view before it is tapped, as the second tap comes while the
    // first is still being served. Both together may count as one use.
    View* speak = waitFor("朗读译文");
    tap(speak);
    tapAt(speak->frameInWindow().center());
    waitFor("正在发音");
    waitUntilGone("正在发音");
    ASSERT_TRUE(server.waitForRequests("/dictvoice"));
    EXPECT_EQ(logged("tts"), 1);
    EXPECT_EQ(server.requests("/dictvoice").first().query("audio"), "bonjour, ami!");
    // The language is that of the shown translation, French, not of the Korean pair chosen since.
    EXPECT_EQ(server.requests("/dictvoice").first().query("le"), "fr");
}

TEST_F(TranslationTab, EnglishIsSpokenAsEnglishAndAMissingServerIsNamed)
{
    // Put straight into the history with automatic detection, so the language of the voice has to
    // come from the English text.
    KLDictHistory::sharedInstance().addTrans("早上好", "Good morning", 0);
    openTab();
    tap("早上好");
    tap("朗读译文");
    ASSERT_TRUE(server.waitForRequests("/dictvoice"));
    EXPECT_EQ(server.requests("/dictvoice").first().query("le"), "eng");
    waitUntilGone("正在发音");

    Servers::setAddress(Server::Dictionary, {});
    tap("朗读译文");
    waitFor("还没有设置服务器，暂时无法发音");
    translate("Good evening to you");
    EXPECT_TRUE(pageSaying(kNoResult).contains("需要服务器"));
    takePicture("no-server");
}

TEST_F(TranslationTab, TypingOverATranslationBeginsTheNextText)
{
    openTab();
    translate("I like my cat.");
    pageSaying("猫");
    tapAt({250, 420});
    type("My dog");
    // The new letters replace the old text instead of being added to it.
    EXPECT_EQ(box().text(), "My dog");
}

TEST_F(TranslationTab, ALongTranslationScrollsInFullScreen)
{
    answerWith(QString("The ferry leaves at seven. ").repeated(40));
    openTab();
    translate("渡轮七点开船。");
    pageSaying("ferry");
    tap("全屏");
    waitFor("全屏译文");
    pageSaying("ferry");
    waitForPicture();
    drag({160, 400}, {160, 160}, std::chrono::milliseconds(400), Hand::Finger);
    ASSERT_TRUE(waitUntil([] { return askPage("scrollY").toDouble() > 160; }));
    // The wheel moves what is drawn, and a script answers a frame before that.
    waitForPicture();
    wheel({160, 300}, -300);
    EXPECT_TRUE(waitUntil([] { return askPage("scrollY").toDouble() == 0; }));
}

TEST_F(TranslationTab, AMegabyteIsRefusedHoweverItArrives)
{
    // Seven characters 150,000 times make 1,050,000. They arrive by the paste button, from the
    // history and by pasting into the box.
    const QString huge = QString("长 long ").repeated(150'000);
    const QString refusal = "文本太长，一次最多翻译 20000 字";
    KLDictHistory::sharedInstance().addTrans(huge, huge, 0);
    openTab();

    clipboard().setText(huge);
    tap("粘贴并翻译");
    waitFor(refusal);
    takePicture("too-long");
    tap(waitForPart("长 long"));
    translate(huge);
    // These 10,000 lines have just 20,000 characters, so it is the limit on lines that refuses
    // them.
    translate(QString("a\n").repeated(10'000));
    waitFor("文本太长，一次最多翻译 1000 行");
    EXPECT_EQ(box().text(), "");
    settle();
    EXPECT_THAT(server.requests(kPath), IsEmpty());

    // A text of exactly the greatest length is still accepted, but one more letter typed into it
    // is not.
    const QString longest = huge.left(TransInputView::kLongestText);
    answerWith("好");
    translate(longest);
    pageSaying("好");
    tap(&box());
    type("x");
    EXPECT_TRUE(box().text() == longest);
}

} // namespace
