#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "pronounce/WebMp3Player.h"
#include "testapp/AppTest.h"
#include "testapp/LoggedEvents.h"
#include "ui/controls/Control.h"
#include "ui/controls/MapView.h"
#include "util/Notifications.h"

using namespace person;
using standin::Fault;

namespace {

const QString kInfo = "/mvoice?method=getInfo";
const QString kVoice = "/mvoice?method=getVoice";
const QString kVote = "/mvoice?method=updateVote";
const QString kBubble = "播放发音";

class WorldVoices : public OnlineAppTest {
protected:
    // Launches on the first call only, so a test can set up the server beforehand and open several
    // words in a row.
    void open(const QString& word)
    {
        if (!app)
            launch();
        routes().openGlobalPronunciation(*app->window().visibleScreen(), word);
    }

    /// London and Paris share a pin on the whole world, and one speaker is nowhere.
    void recordFour()
    {
        // The headword has a space, an accent and an ampersand, so it reaches the server whole
        // only if it is escaped in the query.
        server.route(kInfo, [](const standin::Request&) {
            return standin::Reply{.body = R"({"attributes": {"source": "French", "total": 4, "headword": "café & co"},
              "items": [{"lang": "French", "lang-zh": "法语", "headword": "café & co", "voices": [
                {"id": 1, "voiceId": 11, "sex": "f", "location": "48.9,2.3", "country": "France", "country_zh": "法国", "votes": 21},
                {"id": 2, "voiceId": 12, "sex": "m", "location": "", "country": "Belgium", "country_zh": "比利时", "votes": 6}]},
              {"lang": "English", "lang-zh": "英语", "headword": "café & co", "voices": [
                {"id": 3, "voiceId": 13, "location": "51.5,-0.1", "country": "United Kingdom", "country_zh": "英国", "votes": 2},
                {"id": 4, "voiceId": 14, "location": "40.7,-74", "country": "United States", "country_zh": "美国", "votes": 3}]}]})"};
        });
        open("café & co");
        waitFor("该词汇来自于法语");
    }

    // Every row repeats the same labels, and the smallest top edge picks the first row. The wait
    // comes first because std::ranges::min must not be given an empty list.
    static View* topmost(const QString& name)
    {
        waitFor(name);
        return std::ranges::min(findAll(name), {}, [](View* view) { return view->frameInWindow().top(); });
    }

    // Nothing sets this back, so it can vouch for one sound per test.
    bool played = false;
    Lifetime listening;
    void SetUp() override
    {
        NotificationCenter::observe(listening, Notifications::kPlayMp3Success, [this] { played = true; });
    }
};

} // namespace

TEST_F(WorldVoices, FromAResultPageToAVoiceAVoteAndTheMap)
{
    // Set before the launch, so that no upload succeeds while the events compared at the end are
    // gathering.
    server.fail(kEventUploads, Fault::ServerError);
    launch();
    routes().lookUp("tomato");
    tap("全球发音");
    waitForPart("个用户贡献了发音");
    EXPECT_EQ(server.requests(kInfo).size(), 1);

    tap(topmost("发音"));
    waitFor("正在发音");
    EXPECT_TRUE(waitUntil([&] { return played; }));
    waitUntilGone("正在发音");

    // Reads the votes of the uppermost row: "21票" loses its last character and becomes 21. It
    // waits for rest first, since rows that are still moving could be compared at passing
    // positions.
    const auto firstCount = [] {
        waitForRest();
        QList<View*> counts = showingViews();
        counts.removeIf([](View* view) { return !view->accessibleName().endsWith("票"); });
        return std::ranges::min(counts, {}, [](View* view) { return view->frameInWindow().top(); })
            ->accessibleName()
            .chopped(1)
            .toInt();
    };
    const int before = firstCount();
    tap(topmost("展开"));
    tap("认同");
    waitFor("提交成功");
    EXPECT_EQ(firstCount(), before + 1);
    takePicture("voices");

    tap("在地图上查看");
    waitFor(kBubble);
    // The message would otherwise still be in the picture.
    waitUntilGone("提交成功");
    waitForRest();
    takePicture("voices-map");
    tap("全部语言");
    waitForRest();
    takePicture("voices-map-menu");
    tap("其他");
    EXPECT_TRUE(waitUntil([] { return find<MapView>()->zoomLevel() == 4; }));
    waitForRest();
    takePicture("voices-map-near");
    // The first step leads from the map to the list, the second to the result page, where the
    // button is tapped again.
    tap("返回");
    tap("返回");
    tap("全球发音");
    waitForPart("个用户贡献了发音");
    EXPECT_EQ(firstCount(), before + 1) << "the server keeps the vote";
    QStringList events = loggedEvents("phonetic_");
    // The result page's own, whenever its button comes into sight.
    events.removeAll("phonetic_show");
    // The time is logged when a screen is left, hence three times: the list gives way to the map,
    // the map closes, the list closes.
    EXPECT_THAT(events, testing::ElementsAre("phonetic_click", "phonetic_icon_click", "phonetic_unfold_click",
                                             "phonetic_list_endorse_click", "phonetic_list_switch_click",
                                             "phonetic_function_time", "phonetic_map_language_filter",
                                             "phonetic_function_time", "phonetic_function_time", "phonetic_click"));
}

TEST_F(WorldVoices, AVoteIsSentOnceAndCountedOnlyWhenTheServerHas)
{
    recordFour();
    EXPECT_EQ(server.requests(kInfo).last().query("word"), "café & co");
    tap(topmost("展开"));
    server.route(kVote, [](const standin::Request&) { return standin::Reply{.status = 204}; });
    // The fault answers the first vote, which must leave the count at 21.
    server.fail(kVote, Fault::ServerError, {.times = 1});
    tap("认同");
    waitFor("网路不稳定，请稍后再试");
    EXPECT_TRUE(sees("21票"));

    // While this vote is unanswered a second tap must not send another. The wait for two requests
    // includes the one that failed.
    server.fail(kVote, Fault::Held);
    tap("认同");
    tap("认同");
    ASSERT_TRUE(server.waitForRequests(kVote, 2));
    server.release();
    waitFor("22票");
    EXPECT_FALSE(static_cast<Control*>(waitFor("认同"))->isEnabled());
    tap("反对");
    ASSERT_TRUE(waitUntil([] { return sees("反对") && !static_cast<Control*>(findAll("反对")[0])->isEnabled(); }));

    QStringList votes;
    for (const standin::Request& vote : server.requests(kVote))
        votes.append(
            QStringList{vote.query("word"), vote.query("lang"), vote.query("id"), vote.query("type")}.join('|'));
    // Three taps to agree and one to oppose make three requests: the failed one, the one that was
    // held, and the opposing vote with type -1.
    EXPECT_THAT(votes, testing::ElementsAre("café & co|French|1|1", "café & co|French|1|1", "café & co|French|1|-1"));

    ShareItem shared;
    routes().share = [&](ViewController&, const ShareItem& item) { shared = item; };
    tap("分享");
    // The shared address names the sound by its voiceId, 11, whereas the votes above name the
    // recording by its id, 1.
    EXPECT_TRUE(shared.text.startsWith("原来法国人是这么念café & co的！" + server.address() + kVoice + "&id=11 Kemlin"))
        << shared.text.toStdString();
}

TEST_F(WorldVoices, AFailureCanBeRetriedAndNoRecordingsAreSaidToBeNone)
{
    // A lost connection and an unreadable reply must lead to the same page with its retry button.
    for (const Fault fault : {Fault::Dropping, Fault::Nonsense}) {
        server.fail(kInfo, fault);
        open("apple");
        waitFor("全球发音加载失败");
        server.heal();
        tap("重新加载");
        waitForPart("个用户贡献了发音");
        tap("返回");
    }
    open("xqzzv");
    waitFor("还没有人贡献这个词的发音");
    // Without recordings there is nothing to put on a map.
    EXPECT_FALSE(static_cast<Control*>(waitFor("在地图上查看"))->isEnabled());
}

TEST_F(WorldVoices, AVoiceIsFetchedOnceEndsWithItsScreenAndSaysWhenItFails)
{
    recordFour();
    // Takes a way to find the speaker, not the view itself, so that it is looked up anew before
    // each tap.
    const auto press = [&](auto speaker) {
        server.fail(kVoice, Fault::ServerError, {.times = 1});
        tap(speaker());
        waitFor("发音失败");
        waitUntilGone("发音失败");
        waitUntilGone("正在发音");
        server.fail(kVoice, Fault::Held);
        const auto before = server.requests(kVoice).size();
        tap(speaker());
        ASSERT_TRUE(server.waitForRequests(kVoice, before + 1));
        // The message goes away although the server has not answered. The third tap must then find
        // the player still busy and send nothing more.
        waitUntilGone("正在发音");
        tap(speaker());
        EXPECT_TRUE(WebMp3Player::sharedInstance().isBusy());
        EXPECT_EQ(server.requests(kVoice).size(), before + 1);
    };
    press([] { return topmost("发音"); });
    tap("在地图上查看");
    // The voice is still held by the server at this point, so the player can be idle only because
    // its screen was left. The release has to come after this check.
    EXPECT_FALSE(WebMp3Player::sharedInstance().isBusy());
    server.release();
    press([] { return waitFor(kBubble); });
    tap("返回");
    EXPECT_FALSE(WebMp3Player::sharedInstance().isBusy());
    server.release();
}

TEST_F(WorldVoices, GroupsPartOnZoomingAndTheBubbleStaysWithItsPin)
{
    recordFour();
    EXPECT_TRUE(sees("男　比利时"));
    tap("在地图上查看");
    waitFor("女  法国");
    // London and Paris stand under one pin marked 2, so the British label is hidden. The Belgian
    // voice has no location and appears in the list alone.
    waitFor("2");
    EXPECT_FALSE(sees("英国的发音"));
    EXPECT_FALSE(sees("比利时的发音"));

    tap("美国的发音");
    waitFor("男  美国");
    server.fail(kVoice, Fault::Held);
    tap(kBubble);
    waitFor("正在发音...");
    ASSERT_TRUE(server.waitForRequests(kVoice));
    // The American recording has id 4 but voiceId 14, and the sound is asked for by the latter.
    EXPECT_EQ(server.requests(kVoice).last().query("id"), "14");
    tapAt({160, 480});
    waitUntilGone(kBubble);

    tap("法国的发音");
    // Taken before zooming, with the wheel turned at this very point, so it can serve as the mark
    // the drag is measured from.
    const QPointF paris = find<MapView>()->mapToScene(find<MapView>()->pointFor({48.9, 2.3}));
    wheel(paris, -600);
    waitFor("英国的发音");
    EXPECT_FALSE(sees("2"));
    drag({200, 480}, {180, 420});
    waitForRest();
    const QRectF pin = waitFor("法国的发音")->frameInWindow(), bubble = waitFor(kBubble)->frameInWindow();
    // The drag goes 60 up. Asking for at least 30 proves the move without depending on the exact
    // size of the pin.
    EXPECT_LT(pin.bottom(), paris.y() - 30);
    EXPECT_NEAR(bubble.center().x(), pin.center().x(), 1);
    EXPECT_NEAR(bubble.bottom(), pin.top(), 6);
}

TEST_F(WorldVoices, OneFilterHoldsAtATimeEvenWhenItLeavesNoPin)
{
    recordFour();
    tap("在地图上查看");
    waitFor(kBubble);
    MapView* map = find<MapView>();
    tap("全部得票");
    // The votes are 21, 6, 2 and 3, so this range holds none of them.
    tap("10 ~ 14票");
    waitUntilGone("法国的发音");
    map->setRegion({48, 0}, 1.5);
    // Moving the map from code is no gesture, so the end of the zoom is announced by hand. The
    // pins may be grouped anew here, and the filter must still keep them away.
    map->onZoomEnded();
    waitForRest();
    EXPECT_FALSE(sees("法国的发音"));

    tap("全部语言");
    tap("英语");
    waitFor("男  英国");
    EXPECT_TRUE(waitUntil([&] { return map->zoomLevel() == 4; }));
    waitForRest();
    // Choosing a language puts the vote menu back to all votes; with both filters in force the
    // British voice, with 2 votes, could not show.
    EXPECT_TRUE(sees("全部得票"));
    EXPECT_FALSE(sees("法国的发音"));

    // Several views can be named after the language. The lowest is the menu button, which now
    // carries the choice; the next tap lifts the filter and brings France back.
    tap(std::ranges::max(findAll("英语"), {}, [](View* view) { return view->frameInWindow().top(); }));
    tap("全部语言");
    waitFor("女  法国");
}

TEST_F(WorldVoices, TheSoundOfAShakeIsPackaged)
{
    // Needs neither a launch nor a word: the notice observed in SetUp tells whether the sound was
    // found and played.
    KemlinDictAppDelegate::playShakeSound();
    EXPECT_TRUE(waitUntil([&] { return played; }));
}
