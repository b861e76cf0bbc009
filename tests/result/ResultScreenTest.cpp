#include "Pages.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Files.h"
#include "core/Reachability.h"
#include "kit/Routes.h"
#include "kit/screens/BSBaseViewController.h"
#include "kit/screens/PhotoBrowser.h"
#include "lookup/KLDictQuerier.h"
#include "lookup/OfflineDictManager.h"
#include "pronounce/WebMp3Player.h"
#include "result/DictResultListView.h"
#include "result/DictResultWebView.h"
#include "result/EntryDrawing.h"
#include "result/KLWikiViewController.h"
#include "settings/DictSettings.h"
#include "standin/dictionary/Lexicon.h"
#include "testapp/AppTest.h"
#include "testapp/LoggedEvents.h"
#include "testsupport/FullDisk.h"
#include "ui/controls/Control.h"
#include "ui/controls/TextField.h"
#include "ui/desktop/OnScreenKeyboard.h"
#include "ui/lists/TableView.h"
#include "ui/screens/NavigationController.h"
#include "ui/view/private/Qml.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QDesktopServices>
#include <QGuiApplication>

using namespace person;
using standin::Fault;
using testing::ElementsAre;

namespace {

const QString kMainPage = "释义";
const QString kFullPage = "全文";
const QString kOffer = "点击此处查看全部解释";
const QString kRetry = "网络连接失败，点击重新获取更多解释";

QString headWord()
{
    for (const View* view : showingViews()) {
        if (view->accessibleRole() == QAccessible::Heading && view->isInside(Window::shared()->visibleScreen()->view()))
            return view->accessibleName();
    }
    return {};
}

void expectHeadWord(const QString& word)
{
    EXPECT_TRUE(waitUntil([&] { return headWord() == word; })) << headWord().toStdString();
}

void search(const QString& text)
{
    press(Qt::Key_F, Qt::ControlModifier);
    type(text + '\n');
}

/// The texts of the rows in sight, from the top.
QStringList rows()
{
    auto* table = find<TableView>();
    QStringList names;
    for (const IndexPath row : table->visibleRows())
        names.append(table->cellForRow(row)->accessibleName());
    return names;
}

/// Whether the result list has a row with a view of this name, in sight or not.
bool lists(const QString& name)
{
    auto* table = static_cast<TableView*>(waitFor("查词结果"));
    const QPointF offset = table->contentOffset();
    bool found = false;
    for (double top = 0; top < table->contentSize().height() && !found; top += 200) {
        table->setContentOffset({0, top});
        found = sees(name);
    }
    table->setContentOffset(offset);
    return found;
}

void waitUntilListed(const QString& name)
{
    ASSERT_TRUE(waitUntil([&] { return lists(name); })) << name.toStdString();
}

/// Rows out of sight have no place yet, so the list is scrolled until the view shows.
void tapInList(const QString& name)
{
    waitUntilListed(name);
    waitForRest();
    auto* table = static_cast<TableView*>(waitFor("查词结果"));
    for (double top = 0; !sees(name); top += 200)
        table->setContentOffset({0, top});
    tap(name);
}

class ResultScreen : public OnlineAppTest {
protected:
    /// The search screen with a word on it.
    void start(const QString& word, bool asksServer)
    {
        DictSettings::sharedInstance().isAutoWeb.set(asksServer);
        launch().open(word);
        pages::waitFor(kMainPage);
        waitForRest();
    }

    void answerWith(const QJsonObject& answer)
    {
        server.route("/jsonapi", [answer](const standin::Request&) { return standin::Reply::json(answer); });
    }
};

class OfflineResultScreen : public AppTest {};

/// What the main dictionary's card shows above the place of notices, in squares of eight points: in smaller ones, the
/// smooth edges of the letters would matter.
QImage cardPicture()
{
    QRectF frame = waitFor(kMainPage)->frameInWindow();
    frame.setHeight(std::min(frame.height(), 240.0));
    const double scale = Metric::scale();
    const QImage card = picture().copy(QRectF(frame.topLeft() * scale, frame.size() * scale).toAlignedRect());
    return card.scaled((frame.size() / 8).toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

/// Letters that lie between two pixels make a difference of up to 8.
constexpr int kSlight = 10;

/// In the colour and the square in which they differ most.
int difference(const QImage& drawing, const QImage& page)
{
    int most = 0;
    for (int y = 0; y < page.height(); ++y) {
        for (int x = 0; x < page.width(); ++x) {
            const QColor drawn = drawing.pixelColor(x, y);
            const QColor wanted = page.pixelColor(x, y);
            most = std::max({most, std::abs(drawn.red() - wanted.red()), std::abs(drawn.green() - wanted.green()),
                             std::abs(drawn.blue() - wanted.blue())});
        }
    }
    return most;
}

} // namespace

TEST_F(ResultScreen, ALateAnswerNeverLandsInAnotherWordsPage)
{
    server.fail("/jsonapi", Fault::Held, {.times = 1});
    start("apple", true);
    ASSERT_TRUE(server.waitForRequests("/jsonapi"));
    pages::waitForText(kMainPage, "苹果");
    waitFor("正在从云端加载更多解释...");

    search("wander");
    pages::waitForText(kMainPage, "along the harbour");
    server.release();
    // This answer comes after the held one, whose pictures and phrases would be here by now.
    answerOf<DictAnswer>([](auto done) { KLDictQuerier::sharedInstance().getJsonWikiOfWord(Owner::app(), "a", done); });
    waitForRest();
    expectHeadWord("wander");
    EXPECT_FALSE(pages::text(kMainPage).contains("苹果"));
    EXPECT_FALSE(pages::text("词组短语内容").contains("apple"));
    EXPECT_FALSE(lists("图片词典"));

    // The server has cut the phrases short, so "more" asks it; the full entry is at hand.
    EXPECT_EQ(pages::evaluate(pages::waitFor("词组短语内容"), "document.links.length"), 5);
    server.forgetRequests();
    tapInList("更多词组短语");
    EXPECT_GT(pages::evaluate(pages::waitFor(kFullPage), "document.links.length").toInt(), 5);
    press(Qt::Key_Escape);
    tapInList("查看完整释义");
    pages::waitForText(kFullPage, "蜿蜒");
    waitFor("英汉详解 wander");
    EXPECT_EQ(server.requests("/jsonapi").size(), 1);
    press(Qt::Key_Escape);

    pages::tap("词组短语内容", "a[href='link:wander%20about']");
    waitFor("单词释义");
    expectHeadWord("wander about");
    pages::waitForText(kMainPage, "漫步");
    press(Qt::Key_Escape);
    waitForRest();
    EXPECT_TRUE(pages::text(kMainPage).contains("along the harbour"));

    tap("清除");
    waitFor("apple");
    EXPECT_THAT(rows(), ElementsAre("wander about", "wander", "apple"));
    const double y = waitFor("wander")->frameInWindow().center().y();
    drag({280, y}, {120, y});
    tap("删除");
    waitForRest();
    tap("apple");
    pages::waitForText(kMainPage, "苹果");
    tap("清除");
    waitFor("apple");
    EXPECT_THAT(rows(), ElementsAre("apple", "wander about"));
}

TEST_F(ResultScreen, FoldingIsRememberedAndTheIndexJumps)
{
    start("wander", true);
    tapInList("词组短语");
    search("run");
    pages::waitForText("网络释义内容", "跑");
    EXPECT_TRUE(lists("词组短语"));
    EXPECT_FALSE(lists("词组短语内容"));

    // Its page has yet to draw this word, so the row's height changes on the way.
    tap("词典目录");
    tap("词组短语");
    pages::waitForText("词组短语内容", "run");
    waitForRest();
    EXPECT_NEAR(waitFor("词组短语")->frameInWindow().top(), waitFor("查词结果")->frameInWindow().top(), 0.5);

    tapInList("全部折叠");
    for (const QString name : {"词组短语", "网络释义", "英英释义"})
        EXPECT_TRUE(lists(name) && !lists(name + "内容")) << name.toStdString();
    EXPECT_TRUE(lists(kMainPage));
    tapInList("全部展开");
    pages::waitForText("词形变化内容", "ran");
}

TEST_F(ResultScreen, ABadServerLeavesTheLocalResultAndARetry)
{
    start("hello", false);
    EXPECT_TRUE(server.requests("/jsonapi").isEmpty());
    for (const Fault fault : {Fault::Broken, Fault::Empty, Fault::Nonsense, Fault::ServerError, Fault::Dropping}) {
        SCOPED_TRACE(int(fault));
        search("cat");
        server.fail("/jsonapi", fault);
        tapInList(kOffer);
        waitUntilListed(kRetry);
        EXPECT_TRUE(pages::text(kMainPage).contains("猫"));
    }

    search("qqqzz");
    tap(kOffer);
    waitFor(kRetry);
    waitFor("本地词典未收录");
    expectHeadWord({});
    EXPECT_FALSE(sees("未找到相应释义"));
    server.heal();
    tap(kRetry);
    waitFor("未找到相应释义");
    EXPECT_FALSE(sees(kRetry));

    search("aple");
    tap(kOffer);
    tap("apple");
    pages::waitForText(kMainPage, "苹果");
    EXPECT_FALSE(lists("您要查找的是不是"));
}

TEST_F(ResultScreen, OtherLanguagesShowTheirOwnWordWhateverTheServerDoes)
{
    start("hello", false);
    tap("中英");
    tap("中法互译");
    waitFor("中法");
    waitFor("未找到相应释义");

    server.fail("/jsonapi", Fault::ServerError);
    search("merci");
    waitFor(kRetry);
    expectHeadWord("merci");
    server.heal();

    Reachability::force(Reachability::Status::None);
    search("bonjour");
    expectHeadWord("bonjour");
    waitFor(kRetry);
    EXPECT_FALSE(sees("加入单词本"));
    Reachability::force(Reachability::Status::WiFi);
    tap(kRetry);
    pages::waitForText(kMainPage, "你好");

    // What the page has made of the server's entry is what the wordbook keeps.
    tap("加入单词本");
    waitFor("从单词本移除");
    const auto saved = answerOf<WordGroups>(
        [](auto done) { KLWordBook::sharedInstance().wordListWithCategory(Owner::app(), {}, done); });
    EXPECT_THAT(saved.at(0).words.at(0).intp.toStdString(), testing::MatchesRegex(R"(\[b[^]]+\]\\n.*你好.*)"));
}

TEST_F(ResultScreen, AnotherLanguageLooksUpTheWordOnTheScreenAndNotWhatIsHalfTyped)
{
    start("hello", false);
    type("mer");
    tap("中英");
    tap("中法互译");
    ASSERT_TRUE(server.waitForRequests("/jsonapi"));
    tap("清除");
    type("bon");
    tap("中法");
    tap("中日互译");
    type("jour\n");
    ASSERT_TRUE(server.waitForRequests("/jsonapi", 2));
    EXPECT_EQ(server.requests("/jsonapi")[0].query("q") + ' ' + server.requests("/jsonapi")[1].query("q"),
              "hello bonjour");
}

TEST_F(ResultScreen, TheServerTranslatesASentence)
{
    start("hello", true);
    search("I like my cat.");
    pages::waitForText(kMainPage, "猫");
    expectHeadWord("I like my cat.");
}

TEST_F(ResultScreen, HostileWordsDoNoHarm)
{
    start("hello", true);
    const QString words[] = {QString(10'000, 'x'), "\"');alert(1)//\u2028<img src=x>", "a&le=fr#%41 100%", "😀 'é'"};
    for (const QString& word : words) {
        server.forgetRequests();
        app->open(word);
        waitFor("未找到相应释义");
        const auto request = server.requests("/jsonapi").value(0);
        EXPECT_TRUE(request.query("q") == word || word.size() > 1000) << request.query("q").toStdString();
        EXPECT_EQ(request.query("le"), "eng");
        settle();
        EXPECT_EQ(KLDictHistory::sharedInstance().getDictHistory().front().displayWord.left(100), word.left(100));
    }

    tap("清除");
    waitFor("hello");
    type("  a😀b ");
    auto* field = find<TextField>();
    EXPECT_EQ(field->text(), "ab ");
    QGuiApplication::clipboard()->setText("   ");
    press(Qt::Key_A, Qt::ControlModifier);
    press(Qt::Key_V, Qt::ControlModifier);
    press(Qt::Key_Return);
    EXPECT_TRUE(field->isEditing());
    waitFor("hello");
    search("cat");
    pages::waitForText(kMainPage, "猫");
}

TEST_F(ResultScreen, TheServersTextIsDrawnAsText)
{
    const QString trap = "</script><img src=x onerror=window.hit=1>\"');window.hit=1//";
    const QJsonObject entry{{"trs", QJsonObject{{"pos", trap}, {"senses", QJsonObject{{"gloss", trap + "\u2028."}}}}}};
    answerWith({{"ec", QJsonObject{{"word", QJsonArray{entry}}}},
                {"phrs", QJsonObject{{"phrs", QJsonArray{7, QJsonValue(), QJsonObject{{"word", trap}}}}}},
                {"ee", QJsonObject{{"surprise", QJsonArray{trap, QJsonObject{{"deep", true}}}}}},
                {"pic_dict", QJsonObject{{"pic", QJsonArray{QJsonObject{{"image", "file:///etc/passwd"}}}}}}});
    start("hello", true);
    for (const QString name : {"释义", "词组短语内容", "英英释义内容"}) {
        pages::waitForText(name, trap);
        EXPECT_EQ(pages::evaluate(pages::waitFor(name), "document.images.length + (window.hit ?? 0)"), 0);
    }
    EXPECT_EQ(pages::evaluate(pages::waitFor("图片词典内容"), "document.images.length"), 0);

    // Whatever stands where a dictionary expects something else, the page answers.
    const QString everyShape = R"(
        [null, 5, 'text', [], {}, [[{}]], [null, 1], '\ud800'].flatMap(junk => [...dictionaries].map(([id, {keys}]) => {
            const inner = new Proxy({}, {get: (_, key) => typeof key == 'string' ? junk : undefined})
            return [junk, inner, [inner]].every(value => [false, true].every(full =>
                render(id, Object.fromEntries(keys.map(key => [key, value])), full, 0).height >= 0))
        })).every(Boolean))";
    EXPECT_EQ(pages::evaluate(pages::waitFor(kMainPage), everyShape), true);
}

TEST_F(ResultScreen, WebLinksAndPicturesOpenElsewhereAndThePageSurvives)
{
    const std::unique_ptr<QQuickItem> browser(
        Qml::create("import QtQuick; Item { property url opened; function open(address: url) { opened = address } }"));
    QDesktopServices::setUrlHandler("https", browser.get(), "open");
    const auto picture = [&](int n) {
        return QJsonObject{{"image", server.address() + "/dictpic?n=" + QString::number(n)}};
    };
    answerWith({{"ee", QJsonObject{{"source", "https://example.org/hello"}}},
                {"pic_dict", QJsonObject{{"pic", QJsonArray{QJsonObject(), picture(1), picture(2), picture(3)}}}}});
    start("hello", true);

    pages::tap("英英释义内容", "a");
    EXPECT_TRUE(waitUntil([&] { return browser->property("opened") == QUrl("https://example.org/hello"); }));
    QDesktopServices::unsetUrlHandler("https");
    EXPECT_TRUE(pages::text("英英释义内容").contains("source"));

    pages::tap("图片词典内容", "a:last-child");
    PhotoBrowser* photos = nullptr;
    ASSERT_TRUE(waitUntil([&] { return (photos = dynamic_cast<PhotoBrowser*>(app->window().visibleScreen())); }));
    EXPECT_EQ(photos->currentIndex(), 1);
    press(Qt::Key_Escape);
    waitForRest();

    // As after a crash of the pages' process.
    for (const QPointer<QObject>& view : pages::webViews())
        static_cast<WebView*>(view.get())->reload();
    pages::waitForText(kMainPage, "喂");
}

TEST_F(ResultScreen, SectionsThatJoinAboveDoNotMoveWhatIsBeingRead)
{
    OfflineDictManager& packs = OfflineDictManager::sharedManager();
    for (const auto& [product, file] : {std::pair{"kldict.pro.21dict", "ec21.kld"}, {"kldict.pro.ee", "ee.kld"}}) {
        const QByteArray pack = Files::read(standin::Lexicon::packPath(file)).value();
        const OfflineDictRecord record{.productId = product, .name = file, .file = file, .size = pack.size()};
        ASSERT_TRUE(Files::write(packs.pathOf(record), pack) && packs.add(record));
    }
    server.fail("/jsonapi", Fault::Held);
    start("run", true);
    pages::waitFor("英汉详解内容");
    pages::waitFor("英英释义内容");
    auto* table = static_cast<TableView*>(waitFor("查词结果"));
    table->scrollToRow({0, 1});
    const double top = waitFor("英汉详解")->frameInWindow().top();
    ASSERT_NEAR(top, table->frameInWindow().top(), 0.5);

    server.release();
    pages::waitFor("词组短语内容");
    pages::waitFor("网络释义内容");
    waitForRest();
    EXPECT_NEAR(waitFor("英汉详解")->frameInWindow().top(), top, 0.5);
}

TEST_F(ResultScreen, TheBookmarkFollowsTheWordbooksAnswer)
{
    start("hello", false);
    KLWordBook& wordbook = KLWordBook::sharedInstance();
    {
        const FullDisk full;
        tap("加入单词本");
        waitFor("添加到单词本失败");
    }
    EXPECT_TRUE(sees("加入单词本"));
    EXPECT_FALSE(wordbook.hasWord("hello"));

    tap("加入单词本");
    waitFor("添加至单词本成功!");
    press(Qt::Key_Escape);
    EXPECT_TRUE(wordbook.hasWord("hello"));
    tap("从单词本移除");
    waitFor("已从单词本中移除");
    EXPECT_FALSE(wordbook.hasWord("hello"));
    tap("加入单词本");
    waitFor("已添加到单词本");
}

TEST_F(ResultScreen, TheTipAfterTheFirstSavedWordGivesWayToTheNextWord)
{
    start("hello", false);
    tap("加入单词本");
    waitFor("添加至单词本成功!");
    type("river");
    EXPECT_FALSE(sees("添加至单词本成功!"));
    EXPECT_EQ(find<TextField>()->text(), "river");
}

TEST_F(ResultScreen, TheSpeakerOverlayGoesWithItsScreen)
{
    start("wander", true);
    pages::waitForText(kMainPage, "along the harbour");
    server.fail("/dictvoice", Fault::Nonsense, {.times = 1});
    tap(waitForPart("美 ["));
    waitFor("发音失败");
    EXPECT_EQ(server.requests("/dictvoice").value(0).query("type"), "2");
    waitUntilGone("正在发音");

    pages::tap(kMainPage, ".speaker");
    ASSERT_TRUE(waitUntil([] { return WebMp3Player::sharedInstance().isPlaying(); }));
    EXPECT_TRUE(server.requests("/dictvoice").last().query("audio").startsWith("We wandered along"));
    // Another sound breaks in.
    pages::tap(kMainPage, "li + li .speaker");
    ASSERT_TRUE(waitUntil([&] { return server.requests("/dictvoice").last().query("audio").startsWith("Her mind"); }));
    waitFor("正在发音");
    app->tabViewController().gotoTab(Tab::Settings);
    EXPECT_FALSE(sees("正在发音") || WebMp3Player::sharedInstance().isBusy());
}

TEST_F(ResultScreen, GlobalPronunciationBelongsToItsWordAndOpensOnce)
{
    const QString button = "全球发音";
    QStringList opened;

    // People have recorded the first word, but the answer comes when the second is on the screen.
    server.fail("/mvoice", Fault::Held, {.times = 1});
    start("apple", true);
    routes().openGlobalPronunciation = [&](ViewController& from, const QString& word) {
        opened.append(word);
        from.navigationController()->push(makeScreen<BSBaseViewController>());
    };
    ASSERT_TRUE(server.waitForRequests("/mvoice"));
    server.fail("/jsonapi", Fault::ServerError);
    search("R&D");
    ASSERT_TRUE(server.waitForRequests("/mvoice", 2));
    EXPECT_EQ(server.requests("/mvoice").last().query("word"), "R&D");
    pages::waitFor(kMainPage);
    waitUntilListed(kRetry);
    server.release();
    answerOf<bool>([](auto done) { KLDictQuerier::sharedInstance().checkHasGlobalPronounce(Owner::app(), "a", done); });
    waitForRest();
    expectHeadWord("R&D");
    EXPECT_FALSE(sees(button));

    search("apple");
    auto* control = static_cast<Control*>(waitFor(button));
    tap(control);
    // A second press that is already on its way when the first has opened the screen.
    control->onTap();
    EXPECT_THAT(opened, ElementsAre("apple"));
    waitForRest();
    press(Qt::Key_Escape);
    tap(button);
    EXPECT_EQ(opened.size(), 2);
}

TEST_F(ResultScreen, TheEncyclopediaRetriesLeadsOnAndIsRemembered)
{
    start("hello", false);
    press(Qt::Key_F, Qt::ControlModifier);
    type("apple");
    EXPECT_THAT(rows().first(2), ElementsAre("apple", "百科搜索"));
    server.fail("/jsonapi", Fault::ServerError, {.times = 1});
    press(Qt::Key_Down);
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    tap("重新加载");
    pages::waitForText(kFullPage, "苹果");
    waitFor("百科:apple");

    // A page that a link has opened retries its own request.
    server.fail("/jsonapi", Fault::Empty, {.times = 1});
    pages::tap(kFullPage, "a[href$=wikisearch]");
    tap("重新加载");
    pages::waitForText(kFullPage, "apple sauce");
    EXPECT_EQ(server.requests("/jsonapi").last().query("dicts"), "baike_relative");
    pages::tap(kFullPage, "a[href='app:bk:apple%20sauce']");
    waitFor("百科:apple sauce");
    pages::waitForText(kFullPage, "苹果酱");

    app->open("cat");
    tap("清除");
    waitFor("hello");
    EXPECT_THAT(rows(), ElementsAre("cat", "百科搜索", "百科搜索", "hello"));
    answerWith({{"input", "b"}});
    tap("使用在线百科搜索“apple”");
    waitFor("没有百科结果");

    answerOf<DictAnswer>(
        [](auto done) { KLDictQuerier::sharedInstance().getJsonWikiListOfWord(Owner::app(), "AT&T", done); });
    EXPECT_EQ(server.requests("/jsonapi").last().query("q"), "AT&T");
}

TEST_F(ResultScreen, EventsCountOnlyTheRoadsThatTheyAreNamedFor)
{
    server.fail(kEventUploads, Fault::Refusing);
    start("hello", false);
    ASSERT_TRUE(waitUntil([&] { return logged("definition_load").size() == 1; }));
    const auto shown = logged("infoline_shown");
    const auto header = std::ranges::find(shown, "header", [](const QJsonObject& event) { return event["update"]; });
    ASSERT_NE(header, shown.end());
    EXPECT_THAT(header->keys(), ElementsAre("date", "infoid", "show", "style", "tag", "update"));

    // The first suggestion is at hand already, and needs no query.
    press(Qt::Key_F, Qt::ControlModifier);
    type("apple");
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    ASSERT_TRUE(waitUntil([&] { return logged("definition_load").size() == 2; }));
    EXPECT_EQ(logged("query_local_dict_use").size(), 1);

    DictSettings::sharedInstance().queryLanguage.set(QueryLanguage::French);
    search("bonjour");
    pages::waitForText(kMainPage, "你好");
    waitForRest();
    EXPECT_EQ(logged("definition_load").size(), 2);

    KLWikiViewController::search(*app->window().visibleScreen(), "apple");
    const DictResultWebView* entry = pages::waitFor(kFullPage);
    pages::tap(kFullPage, "a[href$=wikisearch]");
    // The entry holds the same link as the list that is about to cover it.
    ASSERT_TRUE(waitUntil([&] { return pages::waitFor(kFullPage) != entry; }));
    pages::tap(kFullPage, "a[href='app:bk:apple%20sauce']");
    waitFor("百科:apple sauce");
    EXPECT_EQ(logged("wiki_query").size(), 0);

    for (int screen = 0; screen < 3; ++screen)
        press(Qt::Key_Escape), waitForRest();
    find<DictResultListView>()->onLink("baike_relative", "app:bk:apple");
    EXPECT_EQ(logged("wiki_query").size(), 1);
}

TEST_F(ResultScreen, CoveredAndClosedScreensGiveTheirPagesBack)
{
    start("hello", true);
    const auto gone = [](const QList<QPointer<QObject>>& views) {
        return !views.isEmpty() && waitUntil([&] { return std::ranges::all_of(views, &QPointer<QObject>::isNull); });
    };
    std::vector<QList<QPointer<QObject>>> made;
    for (const QString word : {"wander", "run", "apple"}) {
        routes().openWord(*app->window().visibleScreen(), word);
        pages::waitForText("词组短语内容", word);
        made.push_back(pages::webViews());
        waitForRest();
    }
    EXPECT_TRUE(gone(made[0]));

    press(Qt::Key_Escape);
    EXPECT_TRUE(gone(made[2]));
    press(Qt::Key_Escape);
    EXPECT_TRUE(gone(made[1]));
    pages::waitForText("词组短语内容", "wander");
    pages::waitForText(kMainPage, "along the harbour");
}

TEST_F(OfflineResultScreen, WorksWithoutAServer)
{
    launch().open("學習");
    expectHeadWord("学习");
    pages::waitForText(kMainPage, "to study");
    EXPECT_FALSE(sees(kOffer) || sees(kRetry));
    tap(waitForPart("xué"));
    waitForPart("离线语音包");

    search("went");
    pages::tap(kMainPage, ".lemma");
    expectHeadWord("go");
    press(Qt::Key_Escape);
    waitForRest();
    type("qqqzz\n");
    waitFor("未找到相应释义");
    EXPECT_EQ(find<TextField>()->text(), "qqqzz");

    // Cancelling leaves nothing of the word for the next visit.
    tap("取消");
    tap("在此输入要翻译的文本");
    waitFor("搜索框");
    type("cat\n");
    EXPECT_FALSE(sees("未找到相应释义"));
    pages::waitForText(kMainPage, "猫");
}

TEST_F(OfflineResultScreen, TheMeaningIsThereWhileTheWebEngineStartsAndStaysInItsPlace)
{
    app = std::make_unique<KemlinDictAppDelegate>();
    app->didFinishLaunching();
    app->open("record");
    // On a display, a picture from before has not the window's scale.
    ASSERT_TRUE(waitUntil([this] { return app->window().isExposed() && find<EntryDrawing>(); }));
    const auto* card = find<DictResultWebView>();
    const QRectF frame = card->frameInWindow();
    const QImage drawing = cardPicture();
    EXPECT_FALSE(card->isDrawn());

    pages::waitForText(kMainPage, "记录");
    EXPECT_EQ(find<EntryDrawing>(), nullptr);
    waitForRest();
    EXPECT_EQ(card->frameInWindow(), frame);
    EXPECT_TRUE(waitUntil([&] { return difference(drawing, cardPicture()) < kSlight; }));

    // From now on a page is there at once.
    search("cat");
    EXPECT_EQ(find<EntryDrawing>(), nullptr);
}

TEST_F(OfflineResultScreen, EntriesOfAllKindsAreDrawnAsTheirPagesShowThem)
{
    launch();
    for (const QString word : {"run", "went", "us", "national", "Mr", "lose face", "学习", "行", "打", "felt", "书"}) {
        SCOPED_TRACE(word.toStdString());
        search(word);
        DictResultWebView* card = pages::waitFor(kMainPage);
        waitForRest();
        const KLDictWord entry = KLDictQuerier::sharedInstance().definitionOfText(word).value();
        auto* drawing = card->add<EntryDrawing>(entry.toJson()[entry.dictionaryId()], card->width());
        drawing->setBackgroundColor(Color::card);
        EXPECT_EQ(drawing->height(), card->height());
        // On a busy machine a page that has grown shows its first lines for a moment before the others.
        const auto looksLikeItsPage = [drawing] {
            drawing->setHidden(true);
            const QImage page = cardPicture();
            drawing->setHidden(false);
            return difference(cardPicture(), page) < kSlight;
        };
        EXPECT_TRUE(waitUntil(looksLikeItsPage));
        takePicture("drawn " + word);
        delete drawing;
    }
}

TEST_F(OfflineResultScreen, AMisspeltWordLeadsToTheRightOne)
{
    launch();
    type("recieve");
    waitFor("receive");
    EXPECT_FALSE(sees("百科搜索"));
    press(Qt::Key_Return);
    waitFor("未找到相应释义");
    expectHeadWord({});
    tap("receive");
    pages::waitForText(kMainPage, "收到");

    search("“Gave up,”");
    expectHeadWord("give up");
    waitFor("英式发音");
}

TEST_F(OfflineResultScreen, KeysReachTheSearchBarFromAnywhere)
{
    launch();
    QGuiApplication::clipboard()->setText("cat");
    press(Qt::Key_V, Qt::ControlModifier);
    press(Qt::Key_Return);
    pages::waitForText(kMainPage, "猫");
    auto* field = find<TextField>();

    pages::tap(kMainPage, ".gloss");
    type("ser");
    wheel({160, 300}, 100);
    type("e");
    field->endEditing();
    type("ne");
    EXPECT_EQ(field->text(), "serene");

    EXPECT_FALSE(sees("收起键盘"));
    OnScreenKeyboard::force(true);
    tap("清空");
    type("dog");
    tap("收起键盘");
    EXPECT_FALSE(field->isEditing());
    tap("dog");
    pages::waitForText(kMainPage, "狗");
    press(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(field->text(), "cat");
}

TEST_F(OfflineResultScreen, OtherScreensOpenAWordUnderASearchBar)
{
    launch().tabViewController().gotoTab(Tab::WordBook);
    routes().openSearch(*app->window().visibleScreen(), "cat");
    expectHeadWord("cat");
    waitForRest();
    type("dog\n");
    expectHeadWord("dog");
    tap("取消");
    waitFor("所有单词(0)");
    EXPECT_FALSE(sees("请下拉同步您的单词本数据"));
}
