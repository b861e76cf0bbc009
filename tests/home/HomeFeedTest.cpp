/*
 * Runs a HomeFeed against a scripted server and checks what it lists, what it tells its delegate
 * and what the database keeps. The fixture is itself the delegate: callbacks fill the header ids,
 * the last notice and two counters, and the helpers wait for a counter to move before a test looks
 * at the results. Answers are scripted per day and picked by the date in the request, so a day has
 * to be scripted before the feed asks for it. The clock stands still at noon on kToday unless a
 * test advances it.
 */
#include "home/HomeFeed.h"

#include "Feeds.h"
#include "core/UserDefaults.h"
#include "database/BSDatabase.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "settings/DictSettings.h"
#include "testsupport/FullDisk.h"

using standin::Fault;
using Refresh = HomeFeed::Refresh;

namespace {

class Feed : public testing::Test, HomeFeedDelegate {
protected:
    void refresh(Refresh kind = Refresh::PullDown)
    {
        // Read before the call, so an end reported from inside feed.refresh() counts as well.
        const int before = refreshes;
        feed.refresh(kind);
        ASSERT_TRUE(waitUntil([&] { return refreshes > before; }));
    }
    // Also returns when the day comes from storage and no request goes out, because the feed
    // reports an end then too.
    void loadOlder()
    {
        const int before = loads;
        feed.loadOlder();
        ASSERT_TRUE(waitUntil([&] { return loads > before; }));
    }
    // Ids in list order, so one comparison covers content, order and duplicates. An empty feed
    // gives "".
    QString cards() const
    {
        QStringList ids;
        for (int index = 0; index < feed.count(); ++index)
            ids.append(feed.at(index).item_id);
        return ids.join(' ');
    }
    // Asks the database directly, which tells a card filed under the wrong day from one that is
    // merely not shown.
    static QString storedOn(const QString& day)
    {
        QStringList ids;
        for (const IndexDataItem& item : BSDatabase::sharedInstance().queryIndexItemsAtDate(day))
            ids.append(item.item_id);
        return ids.join(' ');
    }

    // Ids pile up until the feed sends a clear, so the last one is the latest find.
    void feedDidFindHeaderItem(const IndexDataItem& item) override { header.append(item.item_id); }
    void feedDidClear() override { header.clear(); }
    void feedDidEndRefreshing() override { ++refreshes; }
    void feedDidEndLoadingOlder() override { ++loads; }
    // Keeps its text until the next notice; a test that expects silence has to clear it first.
    void feedHasNotice(const QString& text) override { notice = text; }

    // Declaration order matters: the script needs the server, and its constructor stops the clock
    // and sets the routes before the feed exists. The feed comes last, so it is destroyed while
    // the members its callbacks write to are still alive.
    TestServer server;
    ScriptedFeed script{server};
    QStringList header;
    QString notice;
    int refreshes = 0;
    int loads = 0;
    HomeFeed feed{*this};
};

// The day is found inside a longer key, numbers and strings are interchangeable, and whatever is
// no entry is skipped. Of the four elements under the day three remain, and the entry under the
// bare "20240309" is not counted.
TEST(FeedFormat, ReadsWhatServersSendInAnyShape)
{
    const auto answer = FeedFormat::parseObjectFromJSON(R"({
        "day 2024-03-10": [
            {"id": 20240310001, "time": 20240310080000, "style": "adv_daily", "voice": "v", "url": "ad", "voice_size": 35,
             "image-mobile": null, "injectjs": 2, "version": "7"},
            "no entry",
            {"id": "gone", "style": "clear_by_id", "url": "u", "injectjs": "0"},
            {"id": "odd", "style": "Article", "time": "12345"}],
        "20240309": [{"id": "under no day"}],
        "top": [{"id": "plan", "style": "start"}, {"id": "pinned"}]})");
    ASSERT_TRUE(answer);
    ASSERT_EQ(answer->items.size(), 3);
    const IndexDataItem& daily = answer->items[0];
    // For an adv_daily entry "voice" becomes the target and "url" the advertisement; a null image
    // reads as an empty string.
    EXPECT_EQ((QStringList{daily.item_id, daily.target_url, daily.ad_url, daily.data_size, daily.img_url}),
              (QStringList{"20240310001", "v", "ad", "35", ""}));
    EXPECT_TRUE(daily.injectJS && daily.version == 7);
    // The time of day 08:00:00 is read as 80000 and complemented, so a later time weighs less:
    // ~90000u is below ~80000u.
    EXPECT_EQ(daily.sortWeight(), ~80000u);
    EXPECT_TRUE(answer->items[1].target_url.isEmpty() && !answer->items[1].injectJS);
    // Five digits are no usable time. The weight 3 matches the entry's place in the array,
    // counting the skipped "no entry".
    EXPECT_EQ(answer->items[2].sortWeight(), 3u);
    // The "start" entry is dropped from the pinned ones too.
    EXPECT_EQ(answer->top->size(), 1);
}

TEST_F(Feed, ARefreshAddsRewritesAndDeletesAndRemembersWhatWasViewed)
{
    script.answer(kToday, {entry("early", "article", {{"time", "070000"}}), entry("sentence", "daily"),
                           entry("slide", "2ndframe"), entry("late", "article", {{"time", "090000"}}),
                           entry("doomed", "book", {{"time", "080000"}})});
    refresh();
    EXPECT_EQ(cards(), "late doomed early");
    EXPECT_EQ(header, (QStringList{"sentence", "slide"}));
    // Five counts the two header items along with the three cards.
    EXPECT_EQ(notice, "加载了5条信息");

    feed.markViewed("late");
    // "early" is missing from this answer but stays listed: only an explicit clear_by_id removes a
    // card. The rewritten "late" takes the new summary and keeps its viewed mark.
    script.answer(kToday, {entry("late", "article", {{"time", "090000"}, {"summary", "改过了"}}),
                           entry("doomed", "clear_by_id")});
    refresh();
    EXPECT_EQ(cards(), "late early");
    EXPECT_TRUE(feed.at(0).isViewed);
    EXPECT_EQ(feed.at(0).cn_desc, "改过了");
    EXPECT_EQ(notice, "没有新信息，已经是最新的了");

    // The clear order also takes "new", which came before it in the same answer.
    script.answer(kToday, {entry("new"), entry("order", "clear")});
    refresh();
    EXPECT_EQ(cards(), "");
    EXPECT_TRUE(header.isEmpty());
    EXPECT_EQ(BSDatabase::sharedInstance().getMostRecentlyDataTime(), "");
}

TEST_F(Feed, AnErrorOrAnUnreadableBodyIsAFailureNotAnAnswer)
{
    script.answer(kToday, {entry("card")});
    for (const Fault fault : {Fault::ServerError, Fault::Refusing, Fault::Empty, Fault::Nonsense, Fault::Broken}) {
        server.fail("/infoline", fault);
        refresh();
        EXPECT_EQ(notice, "首页更新失败,请稍后重试") << static_cast<int>(fault);
    }
    server.heal();
    // The result is not needed; the call makes sure the database has been used before the disk
    // fills up.
    BSDatabase::sharedInstance().isDataExists(kToday);
    {
        // The answer itself is good here, but one that cannot be stored counts as a failure as
        // well.
        const FullDisk full;
        refresh();
        EXPECT_EQ(notice, "首页更新失败,请稍后重试");
    }
    EXPECT_FALSE(RefreshTableHeaderView::lastRefresh.isSet());

    notice.clear();
    // An automatic refresh that succeeds sets the refresh time without a notice. The stopped clock
    // allows an exact comparison.
    refresh(Refresh::Auto);
    EXPECT_EQ(cards(), "card");
    EXPECT_EQ(notice, "");
    EXPECT_EQ(RefreshTableHeaderView::lastRefresh(), Clock::now());
}

TEST_F(Feed, PinnedCardsSurviveNullsAnswersWithoutThemAndAFullDisk)
{
    const QJsonObject pinned =
        entry("pinned", "article", {{"image-mobile", QJsonValue()}, {"more", QJsonArray{1, QJsonValue()}}});
    script.answer(kToday, {entry("card")}, {{"top", QJsonArray{pinned}}});
    refresh();
    EXPECT_EQ(cards(), "pinned card");
    // No "top" at all leaves the pinned card alone, while the empty array further down removes it.
    script.answer(kToday, {entry("card")});
    refresh();
    EXPECT_EQ(cards(), "pinned card");

    // "other" cannot be stored, so the pinned card it would replace has to stay.
    script.answer(kToday, {}, {{"top", QJsonArray{entry("other")}}});
    {
        const FullDisk full;
        refresh();
    }
    EXPECT_EQ(cards(), "pinned card");
    script.answer(kToday, {}, {{"top", QJsonArray()}});
    refresh();
    EXPECT_EQ(cards(), "card");
}

TEST_F(Feed, ADayThatFailedIsAskedForAgainAndAStoredOneIsNot)
{
    script.answer(kToday, {entry("today")});
    // In an older day the clear order does not wipe the list, and the slide does not turn up among
    // the cards.
    script.answer(kYesterday, {entry("yesterday"), entry("order", "clear"), entry("slide", "3rdframe")});
    refresh();
    // Only the first older request fails, so the second loadOlder() asks for 2024-03-09 again.
    server.fail("/infoline", Fault::ServerError, {.times = 1});
    loadOlder();
    loadOlder();
    EXPECT_EQ(cards(), "today yesterday");
    // The next two days have no cards, yet each call moves one day further back.
    loadOlder();
    loadOlder();
    // A refresh starts the list again at today; yesterday then comes from storage, which is why no
    // request follows the last pulldown.
    refresh();
    loadOlder();
    EXPECT_EQ(cards(), "today yesterday");
    EXPECT_EQ(script.requests(), (QStringList{"pulldown 2024-03-10", "pullup 2024-03-09", "pullup 2024-03-09",
                                              "pullup 2024-03-08", "pullup 2024-03-07", "pulldown 2024-03-10"}));
}

TEST_F(Feed, OfTwoSentencesTheHeaderHasOneAndTheListTheOther)
{
    const QJsonObject early = entry("early", "daily", {{"time", "070000"}});
    const QJsonObject late = entry("late", "daily", {{"time", "090000"}});
    // The cases share one feed. On a pull-down the first sentence of the answer wins, whatever its
    // time. The background case repeats the first answer, but the header stays with "late" from
    // the case before.
    const std::tuple<Refresh, QJsonArray, QString, QString> cases[] = {
        {Refresh::PullDown, {early, late}, "early", "late"},
        {Refresh::PullDown, {late, early}, "late", "early"},
        {Refresh::Background, {early, late}, "late", "early"},
    };
    for (const auto& [kind, entries, inHeader, inList] : cases) {
        script.answer(kToday, entries);
        refresh(kind);
        EXPECT_EQ(header.last(), inHeader);
        EXPECT_EQ(cards(), inList);
        EXPECT_EQ(BSDatabase::sharedInstance().getMostRecentlyIndexItem()->item_id, inHeader) << "at the next launch";
    }
}

TEST_F(Feed, APushedItemDoesNotStandForItsWholeDay)
{
    script.answer(kToday, {entry("today")});
    script.answer(kYesterday, {entry("pushed"), entry("other")});
    refresh();
    // Stores one item of a day that was never fetched. The day must still be asked for, and
    // "pushed" must not be listed twice.
    feed.addPushed({.item_id = "pushed", .date = kYesterday, .type = IndexDataItem::Type::Article});
    loadOlder();
    EXPECT_EQ(cards(), "pushed today other");

    feed.addPushed({.item_id = "late", .date = kYesterday, .type = IndexDataItem::Type::Article});
    // After the refresh the pushed items stand within their own day instead of in front.
    refresh();
    loadOlder();
    EXPECT_EQ(cards(), "today pushed other late");
    EXPECT_EQ(script.requests().count("pullup " + kYesterday), 1);
}

TEST_F(Feed, AHugeAnswerIsCutToWhatAScreenCanHold)
{
    QJsonArray entries{entry("sentence", "daily", {{"summary", QString(200'000, 'x')}})};
    for (int number = 0; number < 2000; ++number)
        entries.append(entry(QString::number(number)));
    script.answer(kToday, entries);
    refresh();
    // The bounds leave the exact limit open: enough cards to scroll, far fewer than the 2000 sent.
    EXPECT_THAT(feed.count(), testing::AllOf(testing::Gt(50), testing::Le(200)));
    EXPECT_LE(BSDatabase::sharedInstance().getMostRecentlyIndexItem()->cn_desc.size(), 2000);
}

TEST_F(Feed, ALateAnswerIsFiledUnderTheDayThatWasAskedFor)
{
    script.answer(kToday, {entry("today")});
    script.answer(kYesterday, {entry("yesterday")});
    script.answer("2024-03-08", {entry("before"), entry("today")});
    refresh();
    loadOlder();
    server.fail("/infoline", Fault::Held, {.times = 1});
    // Called directly, as the helper would wait for an end that cannot come before release().
    feed.loadOlder();
    ASSERT_TRUE(server.waitForRequests("/infoline", 3));
    refresh();
    server.release();
    // The first load ended normally; the second is the held one, overtaken by the refresh. Its
    // cards must not join the restarted list.
    ASSERT_TRUE(waitUntil([&] { return loads == 2; }));
    EXPECT_EQ(cards(), "today");
    EXPECT_EQ(storedOn(kToday), "today");
    // Both days are now in storage. "today" is also in the answer for 2024-03-08 but is listed
    // just once.
    loadOlder();
    loadOlder();
    EXPECT_EQ(cards(), "today yesterday before");

    // Midnight passes while today's cards are on their way.
    server.fail("/infoline", Fault::Held, {.times = 1});
    const int before = refreshes;
    feed.refresh(Refresh::Background);
    ASSERT_TRUE(server.waitForRequests("/infoline", 5));
    // The clock now says 2024-03-11, but the answer belongs to the day in its request.
    Clock::advance(std::chrono::hours(24));
    server.release();
    ASSERT_TRUE(waitUntil([&] { return refreshes > before; }));
    EXPECT_EQ(storedOn(kToday), "today");
}

TEST_F(Feed, TheAppCardTakesItsPlaceOnceAndOutlastsAFailedList)
{
    script.answer(kToday, {entry("a"), entry("b")});
    // Replaces the app list with one app and its position, then refreshes.
    const auto offer = [&](const QString& name, int position) {
        server.route("/appapi/applist", [=](const standin::Request&) {
            return standin::Reply::json(QJsonObject{{"data", QJsonArray{QJsonObject{{"packageName", name}}}},
                                                    {"positions", QJsonArray{position}}});
        });
        refresh();
    };
    offer("first", 1);
    // The app list is a request of its own and may arrive after the refresh has ended, hence the
    // wait.
    EXPECT_TRUE(waitUntil([&] { return cards() == "a first b"; }));
    // Position 9 is past the end, so the card goes last, and it replaces "first" instead of
    // joining it.
    offer("second", 9);
    EXPECT_TRUE(waitUntil([&] { return cards() == "a b second"; }));
    server.fail("/appapi/applist", Fault::Nonsense);
    refresh();
    ASSERT_TRUE(server.waitForRequests("/appapi/applist", 3));
    // Another round gives the unreadable list time to arrive before the cards are compared.
    refresh();
    EXPECT_EQ(cards(), "a b second");
}

TEST_F(Feed, WithAutomaticUpdatesOffOnlyAnEmptyFeedAsks)
{
    DictSettings::sharedInstance().autoUpdateHomepage.set(false);
    script.answer(kToday, {entry("card")});
    // The second call comes while the first is still waiting for its answer and must not send
    // another request.
    for (int appearance = 0; appearance < 2; ++appearance)
        feed.loadIfEmpty();
    ASSERT_TRUE(waitUntil([&] { return cards() == "card"; }));
    feed.loadIfEmpty();
    EXPECT_EQ(script.requests(), QStringList{"first 2024-03-10"});
}

} // namespace
