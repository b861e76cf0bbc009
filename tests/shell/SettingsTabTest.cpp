/*
 * Drives the settings tab through taps and typing, then compares what a person sees with what
 * DictSettings, Servers, the disk and the test server hold. The offline cases cover switches, the
 * server address and clearing the cache. The online ones page through the message centre, where
 * the next page is asked for by a startId that depends on the page before.
 */
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "testapp/AppTest.h"
#include "ui/view/ImageCache.h"
#include "util/Notifications.h"

namespace {

using SettingsTab = AppTest;
using OnlineSettingsTab = OnlineAppTest;

TEST_F(SettingsTab, SwitchesAndTheServerAreKept)
{
    launch();
    person::tap("设置");
    person::takePicture("settings");
    person::tap("自动联网查词");
    person::tap("首页自动更新");
    EXPECT_TRUE(DictSettings::sharedInstance().isAutoWeb());
    EXPECT_FALSE(DictSettings::sharedInstance().autoUpdateHomepage());

    person::tap("服务器");
    person::tap("服务器地址");
    person::type("ftp://files.invalid\n");
    person::waitFor("这不是有效的网址");
    person::takePicture("settings-server");
    EXPECT_FALSE(Servers::isConfigured());
    person::tap("清除");
    person::type("dict.invalid\n");
    person::waitFor("已保存 https://dict.invalid");
    person::takePicture("settings-server-saved");
    person::waitFor("dict.invalid");
    EXPECT_EQ(Servers::address(Server::Translation), "https://dict.invalid");
    person::takePicture("settings-end");

    person::tap("关于");
    person::waitForRest();
    person::takePicture("settings-about");
    person::longPress(person::waitFor("图标")->frameInWindow().center());
    person::waitFor("云图书、信息流、广告测试模式 : 开");
}

TEST_F(SettingsTab, ClearingTheCacheAsksFirstAndSparesEverythingElse)
{
    const QString picture = ImageCache::pathFor("https://pictures.invalid/a.jpg");
    const QString book = Paths::documents("book.txt");
    // Two files of 2 MB: one where the picture cache keeps it, one among the documents, which
    // clearing must not touch.
    for (const QString& path : {picture, book})
        ASSERT_TRUE(Files::write(path, QByteArray(2'000'000, 'x')));
    launch();
    person::tap("设置");
    person::tap("清除缓存");
    person::takePicture("settings-clear");
    person::tap("取消");
    EXPECT_TRUE(QFile::exists(picture));
    person::tap("清除缓存");
    person::tap("清除");
    person::waitFor("0.0 MB");
    EXPECT_FALSE(QFile::exists(picture));
    EXPECT_TRUE(QFile::exists(book));
}

TEST_F(OnlineSettingsTab, MessagesComeAfterARetryAndPageBack)
{
    // The first request gets nonsense, so the page must offer 重新加载, and the retry is answered
    // properly.
    server.fail("/carvile/act?m=msg", standin::Fault::Nonsense, {.times = 1});
    launch();
    person::tap("设置");
    person::tap("消息中心");
    person::tap("重新加载");
    person::waitForPart("第 24 周");
    person::takePicture("messages");
    person::tap("更早的消息");
    person::waitForPart("第 4 周");
    EXPECT_EQ(server.requests("/carvile/act?m=msg").last().query("startId"), "5");
}

TEST_F(OnlineSettingsTab, OfAFloodOfMessagesOnlyThePageThatWasAskedForShows)
{
    server.route("/carvile/act?m=msg", [](const auto&) {
        QJsonArray messages;
        // The server sends 200 messages whatever is asked. The second request must carry startId
        // 20, so the first page took ids 1 to 20 and dropped the remaining 180.
        for (int id = 1; id <= 200; ++id)
            messages.append(QJsonObject{{"id", id}});
        return standin::Reply::json(QJsonObject{{"messages", messages}});
    });
    launch();
    person::tap("设置");
    person::tap("消息中心");
    person::tap("更早的消息");
    ASSERT_TRUE(server.waitForRequests("/carvile/act?m=msg", 2));
    EXPECT_EQ(server.requests("/carvile/act?m=msg").last().query("startId"), "20");
}

} // namespace
