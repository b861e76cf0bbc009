#include "AdFixture.h"
#include "ads/client/AdPictures.h"
#include "ads/client/AdServer.h"
#include "ads/client/AdSettings.h"
#include "ads/client/KLAdLogManager.h"
#include "ads/client/PreferenceManager.h"
#include "adsready/DictAdsController.h"
#include "core/Clock.h"
#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "core/Reachability.h"
#include "settings/DictSettings.h"
#include "stats/StatManager.h"
#include "util/AppInfo.h"
#include "util/DictUtils.h"

#include <QBuffer>

using namespace std::chrono_literals;
using standin::Fault;
using standin::Reply;

namespace {

class AdClient : public AdFixture {
protected:
    AdClient()
    {
        Clock::setTimeZone(QTimeZone(8 * 3600));
        // Ten minutes before midnight, so that a short advance changes the date.
        Clock::set(Clock::parse("2024-03-10 23:50", "yyyy-MM-dd HH:mm"));
    }

    void answerListsWith(const QByteArray& json)
    {
        server.route(kAdPath, [json](const standin::Request&) { return Reply{.body = json}; });
    }

    void logImpression(const QString& entity) { logs.logAndSentWithEntity(entity, "440", "pic", "newAd"); }

    QStringList logFiles()
    {
        settle();
        return QDir(Paths::documents("adsLog")).entryList(QDir::Files);
    }

    KLAdLogManager& logs = KLAdLogManager::sharedInstance();
};

TEST_F(AdClient, OnlyTheListsGoToTheTestHost)
{
    const StatManager& device = StatManager::sharedInstance();
    const QString client = "req=" + AppInfo::keyfrom() + "&uid=" + device.macID + "&syndid=55";
    const auto urlOf = [&](const QString& query) {
        return server.url("/imp/request.s?" + query + device.commonParam());
    };
    EXPECT_EQ(AdServer::bootAdUrl(), urlOf(client + "&memberid=420&strategy=preAd&width=640&height=1136"));
    EXPECT_EQ(AdServer::bannerAdUrl(), urlOf(client + "&memberid=440&strategy=newAd&width=640&height=1136"));
    // 320.7 is cut to 320 and then doubled to 640; doubling first would give 641.
    EXPECT_EQ(device.getBootAdsUrlString({320.7, 480}), urlOf(client + "&memberid=420&width=640&height=960"));

    qputenv("KEMLIN_SERVER_ADS_TEST", "test.invalid");
    // The test host is set together with the debug mode, and changes the address of the lists but
    // not that of the impression log.
    DictSettings::sharedInstance().debugMode.set(true);
    EXPECT_EQ(AdServer::bannerAdUrl().host(), "test.invalid");
    EXPECT_EQ(AdServer::logAdUrl(), urlOf("op=ms&" + client));
}

TEST_F(AdClient, AdsOutliveARestartTakeTurnsAndEnd)
{
    offer({.banners = true, .bootAd = true});
    check();
    const KLAd boot = manager.getBootAd().value().ad;
    manager.startAdsManager();
    manager.stopTimer();

    // The ad stays for 3 s on its first two showings of the day and for 1 s on the third.
    for (const auto interval : {3s, 3s, 1s})
        EXPECT_EQ(manager.getBootAd().value().interval, interval);
    // Leads from 23:50 to 00:50 of the next day, where the count of showings begins anew.
    Clock::advance(1h);
    const auto nextDay = manager.getBootAd().value();
    EXPECT_EQ(nextDay.interval, 3s);
    EXPECT_EQ(nextDay.ad, boot);
    // The start itself does not yet belong to the ad's run.
    EXPECT_FALSE(boot.isAvailableAtDate(boot.startTime));

    const KLAd first = manager.getBannerAd().value();
    // The banners take turns: first another one, then the first again.
    EXPECT_NE(manager.getBannerAd(), first);
    EXPECT_EQ(manager.getBannerAd(), first);

    Clock::advance(62 * 24h);
    EXPECT_FALSE(manager.getBootAd());
    EXPECT_FALSE(manager.getBannerAd());
    settle();
    // Ads that have ended leave the saved list too, not only the choice.
    EXPECT_EQ(PropertyList::read(Paths::documents("banner.ads")), QVariantList());
}

TEST_F(AdClient, AdsAndTheirImpressionsBelongToTheServerThatGaveThem)
{
    offer({.banners = true, .bootAd = true});
    check();
    // Without a network the impression has to wait in a file.
    Reachability::force(Reachability::Status::None);
    logImpression("a");
    ASSERT_FALSE(logFiles().isEmpty());

    // Points the app at a server, replays the start, and tells whether both a boot ad and a banner
    // are left.
    const auto follow = [this](const char* adServer) {
        qputenv("KEMLIN_SERVER_ADS", adServer);
        logs.followServer();
        manager.startAdsManager();
        manager.stopTimer();
        return manager.getBootAd() && manager.getBannerAd();
    };
    EXPECT_TRUE(follow(""));
    EXPECT_FALSE(logFiles().isEmpty());
    // Another host drops the ads and the waiting impressions together, so no server is told of ads
    // it did not give.
    EXPECT_FALSE(follow("other.invalid"));
    EXPECT_TRUE(logFiles().isEmpty());
}

TEST_F(AdClient, ABadReplyKeepsTheListsAndAGoodOneReplacesThem)
{
    offer({.banners = true, .bootAd = true});
    check();
    // A valid empty array but for its size, 1 MiB of spaces and two brackets. Were it accepted, it
    // would empty the lists.
    const QByteArray oversized = "[" + QByteArray(1 << 20, ' ') + "]";
    for (const QByteArray& reply :
         QByteArrayList{"", "<html>", "{}", "[7]", R"([{"bannerType": "kemlin", "ads": 1}])", oversized}) {
        answerListsWith(reply);
        check();
        EXPECT_TRUE(manager.getBootAd() && manager.getBannerAd()) << reply.left(40).constData();
    }

    // Good replies without banners of the service's own: each sets the source and takes the former
    // banners away.
    const std::pair<QByteArray, BannerSource> others[] = {
        {R"([{"bannerType": "net4", "ads": [{}]}])", BannerSource::Network4},
        {R"([{"reappearTime": "60"}])", BannerSource::None}};
    for (const auto& [reply, source] : others) {
        answerListsWith(reply);
        check();
        EXPECT_EQ(AdSettings::adType(), source);
        EXPECT_FALSE(manager.getBannerAd());
    }
    // The number arrives as the string "60" in the last reply.
    EXPECT_EQ(AdSettings::adReappearInteval(), 60);
    // An empty array is a good reply, unlike the bad ones above, so it clears the saved list.
    answerListsWith("[]");
    check();
    EXPECT_EQ(PropertyList::read(Paths::documents("boot.ads")), QVariantList());
}

TEST_F(AdClient, OnAMobileNetworkItChecksHourlyAndFetchesOnlyPicturesThatAreNeededSoon)
{
    Reachability::force(Reachability::Status::Cellular);
    QJsonArray ads;
    // One ad starts in a day and the other in two; on a mobile network only the picture of the
    // first is fetched.
    for (const auto& [picture, day] : {std::pair{"sea", 1}, {"tea", 2}}) {
        const qint64 start = Clock::now().addDays(day).toMSecsSinceEpoch();
        ads.append(QJsonObject{{"mimeSrc", server.address() + "/feed/pictures/" + picture + ".png"},
                               {"startTime", QString::number(start)},
                               {"endTime", QString::number(start + 1000)}});
    }
    answerListsWith(Json::write(QJsonArray{QJsonObject{{"ads", ads}}}).toUtf8());
    check();
    ASSERT_EQ(server.requests("/feed/pictures/").size(), 1);
    EXPECT_EQ(server.requests("/feed/pictures/sea.png").size(), 1);

    // At 3539 s the lists must not be asked for again, at 3540 s they must, so the hourly check
    // comes due a minute early.
    Clock::advance(3539s);
    manager.timerFired();
    // A request that had been sent would have arrived before this one.
    answerOf<Http::Response>([&](auto done) { Http::get(Owner::app(), server.url("/ads/shown"), done); });
    Clock::advance(1s);
    check();
    // Two checks of two lists each; a request at 3539 s would raise the number.
    EXPECT_EQ(server.requests(kAdPath).size(), 4);
}

TEST_F(AdClient, WhatIsNoPictureOrTooLargeIsNotKeptAndIsTriedAgain)
{
    QBuffer huge;
    // Small in bytes but 5000 pixels wide, so only its dimensions can rule it out.
    QImage(5000, 1, QImage::Format_Mono).save(&huge, "png");
    offer({.bootAd = true});
    const QString path = "/feed/pictures/ad-boot.png";
    // An SVG, a bare PNG signature, the overly wide picture and 5 MiB of no picture at all.
    for (const QByteArray& body : QByteArrayList{"<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>",
                                                 "\x89PNG\r\n\x1a\n", huge.data(), QByteArray(5 << 20, 'x')}) {
        server.route(path, [body](const standin::Request&) { return Reply{.body = body}; });
        check();
        EXPECT_TRUE(QDir(DictUtils::getImagePath()).entryList(QDir::Files).isEmpty());
    }
    EXPECT_FALSE(manager.getBootAd());
    // More requests than bodies show that a refused picture is asked for again.
    EXPECT_TRUE(server.waitForRequests(path, 5));
}

TEST_F(AdClient, OldPicturesGoUnlessTheirAdRunsAndNothingOutsideTheFolderDoes)
{
    // Today is 10 March. A picture that came six days ago stays, one of eight days goes unless its
    // ad still runs today, and one without a date goes whatever its end. The last entry names a
    // file outside the picture folder, which must survive although it is listed.
    const struct {
        QString path, came, ends;
        bool stays;
    } cases[] = {
        {DictUtils::getImagePath() + "/recent.jpg", "2024-03-04", "", true},
        {DictUtils::getImagePath() + "/ended.jpg", "2024-03-02", "2024-03-08", false},
        {DictUtils::getImagePath() + "/running.jpg", "2024-03-02", "2024-03-10", true},
        {DictUtils::getImagePath() + "/undated.jpg", "", "2024-03-11", false},
        {Paths::documents("wordbookPro.db"), "", "", true},
    };
    QVariantMap list;
    for (const auto& each : cases) {
        ASSERT_TRUE(Files::write(each.path, "x"));
        list[each.path] = QVariantMap{{"d", each.came}, {"e", each.ends}};
    }
    ASSERT_TRUE(PropertyList::write(Paths::documents("imglist.dat"), list));
    AdPictures::clearOverdueDownloadedImage();
    settle();
    for (const auto& each : cases)
        EXPECT_EQ(QFile::exists(each.path), each.stays) << qPrintable(each.path);
    // Three files stay but two entries do: the one that points outside the folder is dropped
    // without touching its file.
    EXPECT_EQ(PropertyList::read(Paths::documents("imglist.dat")).toMap().size(), 2);
}

TEST_F(AdClient, ImpressionsOfAFailedOrRunningUploadAreReportedOnce)
{
    server.fail(kAdPath, Fault::ServerError, {.times = 1});
    logImpression("a");
    ASSERT_TRUE(waitUntil([&] { return !logFiles().isEmpty(); }));
    // The failed request may already have been counted, so the later number is taken relative to
    // this one.
    const int before = impressions("a");

    // Holds the second upload open, so that what is logged next falls into a running one and has
    // to wait for another.
    server.fail(kAdPath, Fault::Held);
    logImpression("a");
    ASSERT_TRUE(server.waitForRequests(kAdPath, 2));
    logImpression("a");
    logImpression("b");
    logImpression("");
    server.release();
    ASSERT_TRUE(waitUntil([&] { return impressions("b") == 1 && logFiles().isEmpty(); }));
    // The one kept in the file, the one in the held upload and the one logged during it.
    EXPECT_EQ(impressions("a") - before, 3);
    // In the last upload b comes second. Its time is 23:50 on 10 March at UTC+8, in milliseconds.
    EXPECT_EQ(Json::parse(server.requests(kAdPath).last().body)[1],
              Json::parse(R"({"entity": "b", "advType": "pic", "memberid": "440", "strategy": "newAd",
                              "imprTime": ["1710085800000"]})"));
}

TEST_F(AdClient, ImpressionsWaitOverMidnightAndARestartButNoLonger)
{
    Reachability::force(Reachability::Status::None);
    logImpression("too old");
    Clock::advance(24h);
    logImpression("a");
    // Moves from 23:50 on the 11th to 00:10 on the 12th, so the two impressions of a lie in the
    // files of two days, while that of the 10th is gone.
    Clock::advance(20min);
    logImpression("a");
    EXPECT_EQ(logFiles(), (QStringList{"20240311", "20240312"}));

    // Reads the files again, as a restart would.
    logs.loadLogs();
    Reachability::force(Reachability::Status::WiFi);
    // A new impression with the network back sends the waiting ones along, which makes three.
    logImpression("a");
    ASSERT_TRUE(waitUntil([&] { return logFiles().isEmpty(); }));
    EXPECT_EQ(impressions("a"), 3);
    EXPECT_EQ(impressions("too old"), 0);
}

TEST_F(AdClient, TheSlotSwitchesComeBackAsTheyWereSaved)
{
    PreferenceManager saved;
    saved.load();
    EXPECT_TRUE(saved.hasDictNetPicAds);
    saved.hasHomePageTxtAds = false;
    saved.saveAds();
    // A second object, so its values can only come from what was saved or from the defaults.
    PreferenceManager loaded;
    loaded.load();
    EXPECT_TRUE(!loaded.hasHomePageTxtAds && loaded.hasDictLocalTxtAds && loaded.hasDictNetPicAds);
}

TEST_F(AdClient, ATextAdIsFetchedOnceAnHour)
{
    const Lifetime test;
    int arrivals = 0;
    NotificationCenter::observe(test, DictAdsController::kLoadAdsSuccess, [&] { ++arrivals; });
    DictAdsController ads(3);
    EXPECT_EQ(ads.requestAds(2), "");
    // Asked again while the first fetch is under way, which must not start another.
    ads.requestAds(2);
    ASSERT_TRUE(waitUntil([&] { return arrivals == 1; }));
    EXPECT_TRUE(ads.requestAds(2).startsWith("云图书"));

    // A day later and an hour earlier: day and hour add up to the same.
    Clock::advance(23h);
    // The old text is still given out while the new one is fetched.
    EXPECT_TRUE(ads.requestAds(5).startsWith("云图书"));
    ASSERT_TRUE(waitUntil([&] { return arrivals == 2; }));
    // Four calls led to two fetches, one for each hour in which an ad was asked for.
    ASSERT_EQ(server.requests("/dp/ads").size(), 2);
    // The position comes from the constructor, the dictionary number from the call.
    EXPECT_EQ(server.requests("/dp/ads").last().rawQuery, "adPos=3&type=text&dictNum=5");
}

} // namespace
