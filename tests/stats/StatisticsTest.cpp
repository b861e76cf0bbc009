/*
 * Checks how logged events reach the server: they go into logs.db, leave in batches on a count, a
 * new day or a delay, and are deleted there once delivered. The fixture numbers its events, so
 * loss, repetition and reordering show up. It sets a fixed clock, and its own database handle on
 * the same file lets a case count what is still waiting. Other cases cover events that are never
 * stored, timing, usage counters and the parameters common to requests.
 */
#include "core/Clock.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "settings/DictSettings.h"
#include "standin/protocols/EventLog.h"
#include "stats/ClientEventLogger.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "testsupport/TestServer.h"

#include <thread>

using namespace std::chrono_literals;
using standin::Fault;

namespace {

constexpr auto kPath = "/appapi/log";
// Events the logger adds by itself on the first upload of a day, on top of those a case logs.
constexpr int kDailyEvents = 5;

class StatisticsTest : public testing::Test {
protected:
    StatisticsTest()
    {
        Clock::setTimeZone(QTimeZone(8 * 3600));
        // 15:59 UTC is 23:59 in the zone set above, so two minutes more make it the next day, 29
        // February.
        Clock::set(QDateTime({2024, 2, 28}, {15, 59}, QTimeZone::utc()));
        UserDefaults::standard().set("kLastUpdateDate", "2024-02-28");
    }

    void log(int count)
    {
        for (int index = 0; index < count; ++index)
            logger->logEvent(ClientEvent(EventType::Action, QString::number(++logged)));
        settle();
    }

    QList<QJsonObject> received()
    {
        return server.with<standin::EventLog>([](auto& log) { return log.events(); });
    }

    /// That each logged event has arrived once, in order, and that none is left to arrive again.
    void expectAllDelivered()
    {
        ASSERT_TRUE(waitUntil([&] { return store.logsCount() == 0; }));
        int expected = 0;
        for (const auto& event : received()) {
            if (event.contains("action")) {
                EXPECT_EQ(event["action"].toString().toInt(), ++expected);
            }
        }
        EXPECT_EQ(expected, logged);
    }

    TestServer server;
    KLDatabase store{Paths::documents("logs.db")};
    // An hour's delay keeps the timer out of a case unless it emplaces a logger with a shorter
    // one; resetting the optional is how a case ends a run.
    std::optional<ClientEventLogger> logger{std::in_place, 1h};
    int logged = 0;
};

TEST_F(StatisticsTest, TheSixteenthEventOrTheFirstOfADayStartsAnUpload)
{
    // Fifteen events stay in the store and the sixteenth sends them all: 16 logged and 5 daily
    // ones make 21 received.
    log(15);
    EXPECT_EQ(store.logsCount(), 15);
    log(1);
    expectAllDelivered();
    EXPECT_EQ(received().size(), 16 + kDailyEvents);
    EXPECT_EQ(received().last(),
              QJsonObject({{"other", "user_login"}, {"type", "none"}, {"date", "2024-02-28 23:59:00"}}));

    log(16);
    expectAllDelivered();
    EXPECT_EQ(received().size(), 32 + kDailyEvents);

    // The clock passes midnight, so a single event is enough, and the daily ones come again: 33 +
    // 10 = 43.
    Clock::advance(2min);
    log(1);
    expectAllDelivered();
    EXPECT_EQ(received().size(), 33 + 2 * kDailyEvents);
    EXPECT_EQ(server.requests(kPath).size(), 3);
}

TEST_F(StatisticsTest, ALoneEventLeavesAfterAWhileAndSoDoesOneThatCameDuringTheUpload)
{
    logger.emplace(10ms);
    // The upload of the first event is held open while 20 more arrive; though that is past the
    // limit of sixteen, they must wait and leave together in one second request.
    server.fail(kPath, Fault::Held);
    log(1);
    ASSERT_TRUE(server.waitForRequests(kPath));
    log(20);
    server.release();
    expectAllDelivered();
    EXPECT_EQ(server.requests(kPath).size(), 2);
}

TEST_F(StatisticsTest, EventsWaitThroughBeingOfflineFailuresAndRestarts)
{
    // Offline, thirty events are well past the limit but only pile up. Once the network is back a
    // new event may start an attempt, and two failed ones must delete nothing.
    Reachability::force(Reachability::Status::None);
    log(30);
    Reachability::force(Reachability::Status::WiFi);
    server.fail(kPath, Fault::ServerError);
    ASSERT_TRUE(waitUntil([&] {
        log(1);
        return server.requests(kPath).size() >= 2;
    }));
    EXPECT_EQ(store.logsCount(), logged + kDailyEvents);

    // A server of its own, so that a request of the former run cannot slip through as it heals.
    logger.reset();
    settle();
    TestServer healthy;
    logger.emplace(1h);
    log(1);
    ASSERT_TRUE(waitUntil([&] { return store.logsCount() == 0; }));
    EXPECT_EQ(healthy.with<standin::EventLog>([](auto& log) { return log.events().size(); }), logged + kDailyEvents);
}

TEST_F(StatisticsTest, AnInstantEventIsSentAtOnceAndNeverStored)
{
    // The whole batch is compared as text below: keys in alphabetical order, the tag as a string,
    // the & and = of the title intact.
    DictStatistics::logFeedUpdateEvent(EventType::Show, "feed", {.infoId = "7", .tag = 101, .title = "a&b=c"}, "auto",
                                       DictStatistics::Road::Instant);
    ASSERT_TRUE(server.waitForRequests(kPath));
    EXPECT_EQ(server.requests().first().rawQuery, StatManager::sharedInstance().commonParam() + "&method=batchLog");
    EXPECT_EQ(
        server.requests().first().form("onlineLog"),
        R"([{"date":"2024-02-28 23:59:00","infoid":"7","show":"feed","tag":"101","title":"a&b=c","update":"auto"}])");
    EXPECT_EQ(store.logsCount(), 0);
}

TEST_F(StatisticsTest, TimesAreWholeMillisecondsOfAnyLength)
{
    Reachability::force(Reachability::Status::None);
    // Seconds become whole milliseconds by truncation, 1.2345 to 1234, and a negative time becomes
    // 0.
    DictStatistics::logBasicTimingEventWithType(EventType::Other, 1.2345, "cut");
    DictStatistics::logBasicTimingEventWithType(EventType::Other, -1, "negative");
    // A second begin replaces the first, so the two ends below leave only the long event in the
    // log.
    DictStatistics::beginTimingEvent("dropped");
    DictStatistics::beginTimingEvent("long");
    auto& counters = StatManager::sharedInstance();
    // 30 days are 2'592'000'000 ms, more than a 32-bit int can hold (2'147'483'647).
    Clock::advance(30 * 24h);
    DictStatistics::endTimingEvent();
    DictStatistics::endTimingEvent();
    settle();

    QJsonObject durations;
    for (const auto& log : store.logs())
        durations[log.content["other"].toString()] = log.content["duration"];
    EXPECT_EQ(durations, QJsonObject({{"cut", 1234}, {"negative", 0}, {"long", 2'592'000'000LL}}));
    counters.onRunDuration();
    EXPECT_EQ(counters.statsParams().nRunDuration, 2'592'000'000LL);
    EXPECT_EQ(counters.onPronunciationLoadDuration(), 0) << "never started";
}

TEST_F(StatisticsTest, AnEventThatIsNotCachableIsSentAtOnceOrNotAtAll)
{
    // The third argument marks it as not cachable, so logEvent leaves no trace in the store; only
    // the item event is counted.
    const ClientEvent event(EventType::Show, "a&b c", false);
    logger->logEvent(event);
    DictStatistics::logBasicEventWithInfoId(EventType::Show, "item", "7");
    settle();
    ASSERT_EQ(store.logsCount(), 1);
    EXPECT_EQ(store.logs()[0].content["infoid"], "7");

    // Entries put in with false are kept apart: logsCount() goes on reporting 1 and
    // logsCount(false) has its own 1.
    ASSERT_TRUE(store.insertLog(event.content(), false));
    store.testLogs();
    EXPECT_EQ(store.logsCount(), 1);
    EXPECT_EQ(store.logsCount(false), 1);
    EXPECT_EQ(store.logs(false).at(0).content, event.content());

    logger->postNow(event);
    ASSERT_TRUE(server.waitForRequests(kPath));
    EXPECT_EQ(server.requests(kPath).first().rawQuery, "show=a%26b%20c&date=2024-02-28%2023%3A59%3A00&category=iphone" +
                                                           StatManager::sharedInstance().commonParam());
}

TEST_F(StatisticsTest, AResetKeepsOnlyTheLatestDurations)
{
    UsageCounters counters;
    counters.onPage2Show();
    counters.onQueryStartTime();
    counters.onQueryEndTime();
    counters.onCommitTime();
    counters.onClickCorvaneApp(1057, false);
    // 1049 and 1058 lie outside the known ids and must change no counter; INT_MIN would overflow
    // an int if a positive offset were subtracted from it.
    for (const int unknown : {1049, 1058, INT_MIN})
        counters.onClickCorvaneApp(unknown, true);
    Clock::advance(250ms);
    counters.onStartAppDuration();
    StatsParams counted{.nPage2Show = 1, .nStartAppDuration = 250};
    counted.corvaneApps.back().appStore = 1;
    EXPECT_EQ(counters.statsParams(), counted);

    counters.resetAllStats();
    // 1709135940 is 15:59:00 UTC on 28 February 2024 in seconds. The page count and the click are
    // gone, the 250 ms of the start remain.
    EXPECT_EQ(counters.statsParams(), (StatsParams{.nCommitTime = 1709135940, .nStartAppDuration = 250}));
}

TEST(Statistics, KnownHardwareGetsItsModelName)
{
    // iPhone1,23 begins with the known iPhone1,2 yet comes back unchanged, so the match has to be
    // exact.
    for (const auto& [hardware, model] : {std::pair{"iPhone1,2", "iPhone3G"},
                                          {"iPhone1,23", "iPhone1,23"},
                                          {"iPhone4,1", "iPhone4S"},
                                          {"iPad1,1", "iPad"},
                                          {"x86_64", "x86_64"}})
        EXPECT_EQ(StatManager::version2platform(hardware), model);
}

TEST(Statistics, TheCameraLookupNeedsACameraAndAFitDevice)
{
    EXPECT_TRUE(StatManager::sharedInstance().OCRSupported(true));
    EXPECT_FALSE(StatManager::sharedInstance().OCRSupported(false));
    EXPECT_TRUE(StatManager::isFitForOCR("10.1.2", "iPad"));
    EXPECT_FALSE(StatManager::isFitForOCR("3.2", "iPad") || StatManager::isFitForOCR("6.0", "iPodTouch4G"));
}

TEST(Statistics, WithoutAServerTheStoreKeepsOnlyTheNewestEventsOfAllThreads)
{
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([] {
            for (int index = 0; index < 260; ++index) {
                // The last query of each thread is a million characters long; the file must stay
                // below 200'000 bytes all the same.
                DictStatistics::logBasicQueryEvent(QString(index == 259 ? 1'000'000 : 5, 'q'), "query");
                StatManager::sharedInstance().onQueryTimes();
            }
        });
    }
    // Destroying a jthread joins it, so the event logged next really is the newest, with the id 4
    // * 260 + 1 = 1041.
    threads.clear();
    DictStatistics::logBasicEventWithType(EventType::Action, "last");
    settle();

    const auto logs = KLDatabase(Paths::documents("logs.db")).logs();
    ASSERT_EQ(logs.size(), KLDatabase::kMostLogs);
    EXPECT_EQ(logs.back().id, 1041);
    EXPECT_EQ(logs.back().content["action"], "last");
    EXPECT_LT(Files::size(Paths::documents("logs.db")), 200'000);
    EXPECT_EQ(StatManager::sharedInstance().statsParams().nQueryTimes, 1040);
}

TEST(Statistics, OnlyTheFileItselfSaysThatItIsOutdated)
{
    const QString path = Paths::documents("logs.db");
    ASSERT_TRUE(KLDatabase(path).insertLog({{"action", "waiting"}}));
    // A version in the settings must not empty the store; the user_version inside the file does,
    // as the 7 below shows.
    UserDefaults::standard().set("database_version", 0);
    EXPECT_EQ(KLDatabase(path).logsCount(), 1);

    Database(path, {}, QString("PRAGMA user_version = 7")).open();
    EXPECT_EQ(KLDatabase(path).logsCount(), 0);
    EXPECT_TRUE(KLDatabase(path).insertLog({{"action", "fresh"}}));
}

TEST(Statistics, CommonValuesKeepTheirOrderWhateverANameHolds)
{
    const auto& manager = StatManager::sharedInstance();
    EXPECT_THAT(manager.commonParam().toStdString(),
                testing::MatchesRegex(R"(&client=mobile&keyfrom=zlexa\.5\.1\.3\.[a-z]+&imei=[0-9a-f]{32}&model=[^&]+)"
                                      R"(&deviceid=[0-9a-f]{32}&mid=7\.0&username=\(null\)&vendor=AppStore)"
                                      R"(&abtest=\(null\)&userid=&idfa=[-0-9A-F]{36})"));
    // Space, &, = and # are escaped while @ stays, so a name cannot add a userid of its own.
    DictSettings::sharedInstance().setLastLoginUser("a b&userid=1#@c");
    EXPECT_TRUE(manager.commonParam().contains("&username=a%20b%26userid%3D1%23@c&vendor="));

    UserDefaults::standard().synchronize();
    const QString identity = UserDefaults(Paths::preferences("defaults.plist"), {}).text("default_key_device_identity");
    EXPECT_TRUE(manager.commonParam().endsWith("&idfa=" + identity));
}

} // namespace
