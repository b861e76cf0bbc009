#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "lookup/OfflineDictManager.h"
#include "notices/DesktopNotifier.h"
#include "offline/OfflineDictStore.h"
#include "settings/DictSettings.h"
#include "standin/protocols/PackService.h"
#include "testapp/AppTest.h"
#include "ui/controls/ProgressView.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace testing;
using namespace person;
using standin::Fault;

namespace {

const QString kEnglish = "kldict.pro.ee";

bool englishAnswers()
{
    return OfflineDictManager::sharedManager().queryWord("run").contains("ee");
}

void openScreen()
{
    tap("设置");
    tap("离线词典");
}

using OfflineScreen = OnlineAppTest;
using WithoutServer = AppTest;

} // namespace

TEST_F(OfflineScreen, ADictionaryIsDownloadedSwitchedUpdatedAndDeleted)
{
    launch();
    openScreen();
    tap("下载英英释义");
    waitFor("使用英英释义");
    EXPECT_TRUE(englishAnswers());
    tap("使用英英释义");
    EXPECT_FALSE(englishAnswers());
    tap("英英释义");
    waitForRest();
    takePicture("offline-actions");
    tap("启用");
    ASSERT_TRUE(waitUntil(englishAnswers));

    // The server moves to version 2 after version 1 was installed, so the check finds something
    // newer. It runs on the shared store because the open screen has to show the result.
    server.with<standin::PackService>([](auto& service) { service.pack(kEnglish).version = 2; });
    OfflineDictStore::sharedInstance().checkForUpdates();
    waitFor("更新英英释义");
    takePicture("offline-update");
    tap("更新英英释义");
    waitFor("使用英英释义");
    EXPECT_EQ(OfflineDictManager::sharedManager().record(kEnglish)->version, 2);

    tap("删除英英释义");
    tap("删除");
    waitFor("下载英英释义");
    EXPECT_FALSE(englishAnswers());
    EXPECT_FALSE(QFile::exists(OfflineDictManager::sharedManager().folder() + "/ee.kld"));
}

TEST_F(OfflineScreen, TheTranslationPackInstallsWithProgress)
{
    server.fail("/packs/", Fault::Trickling, {.delay = std::chrono::seconds(5)});
    launch();
    openScreen();
    QSet<QString> amounts;
    // Declared after amounts and so destroyed before it: the observer tied to this lifetime must
    // not outlast the set it fills.
    Lifetime watching;
    NotificationCenter::observe(watching, OfflineDictStore::kProgress, [&] {
        if (const auto* bar = find<ProgressView>())
            amounts.insert(bar->accessibleValue());
    });
    tap("下载中英离线翻译包");
    // The set drops repeated values, so three entries mean the bar really moved.
    ASSERT_TRUE(waitUntil([&] { return amounts.size() >= 3; }));
    takePicture("offline");
    ASSERT_TRUE(waitUntil([] { return !OfflineDictManager::sharedManager().transDataInfo().empty(); }));
    EXPECT_TRUE(TransPack::isUnpacked("ce"));
}

TEST_F(OfflineScreen, ADownloadCanBePausedRetriedAndCancelled)
{
    // One bad reply brings up the retry label; the tap on it then gets the real list.
    server.fail("/appapi/dblist", Fault::Nonsense, {.times = 1});
    server.fail("/packs/", Fault::Hanging);
    launch();
    openScreen();
    tap("未能获取词典列表，点击重试");
    tap("下载英英释义");
    waitFor("暂停英英释义");
    // The pause label stands for a running download, so finding it again while the app is in the
    // background shows that the download was not stopped.
    app->didEnterBackground();
    settle();
    waitFor("暂停英英释义");
    app->didBecomeActive();
    tap("暂停英英释义");

    server.fail("/packs/", Fault::Broken);
    tap("继续英英释义");
    waitFor("重试英英释义");
    takePicture("offline-failed");
    tap("取消英英释义");
    waitFor("下载英英释义");
    const QDir downloads(OfflineDictManager::sharedManager().folder() + "/Downloads");
    EXPECT_THAT(downloads.entryList({"ee.*"}), IsEmpty());
}

TEST_F(OfflineScreen, ALostFileIsNoticedAndCanBeRepaired)
{
    launch();
    openScreen();
    tap("下载英英释义");
    waitFor("使用英英释义");
    // The file is removed while the screen is closed, so the loss has to be noticed on the next
    // visit.
    press(Qt::Key_Escape);
    ASSERT_TRUE(Files::remove(OfflineDictManager::sharedManager().folder() + "/ee.kld"));

    tap("离线词典");
    waitForPart("英英释义已损坏");
    tap("确定");
    waitForRest();
    takePicture("offline-damaged");
    tap("修复英英释义");
    waitFor("使用英英释义");
    EXPECT_TRUE(englishAnswers());
    EXPECT_FALSE(DictSettings::sharedInstance().abTest().isEmpty());
}

TEST_F(WithoutServer, TheScreenShowsTheBuiltInDictionaryAndSaysWhatIsMissing)
{
    launch();
    openScreen();
    waitFor("简明英汉汉英词典");
    waitForPart("设置服务器地址后");
    waitForRest();
    takePicture("offline-no-server");
}

TEST_F(WithoutServer, WordsCopiedElsewhereAreAnnouncedOnlyWhenWanted)
{
    QList<DesktopNotice> notices;
    DesktopNotifier::setPresenter([&](const DesktopNotice& notice) { notices.append(notice); });
    const auto copy = [](const QString& text) {
        QGuiApplication::clipboard()->setText(text);
        settle();
    };
    launch();
    app->didResignActive();
    copy("off");
    app->didBecomeActive();
    tap("设置");
    tap("复制查词");
    copy("foreground");

    app->didResignActive();
    // Four copies, one notice: "foreground" was already copied while the app was active,
    // "hunter2!x" is no word, and the second “Wander,” repeats the first. Quotes, comma and
    // capital are gone from the title, which is "wander".
    for (const char* text : {"foreground", "hunter2!x", "“Wander,”", "“Wander,”"})
        copy(text);
    ASSERT_TRUE(waitUntil([&] { return !notices.isEmpty(); }));
    ASSERT_EQ(notices.size(), 1);
    EXPECT_EQ(notices.first().title, "wander");
    EXPECT_TRUE(notices.first().body.startsWith("vi. 游荡"));

    QString opened;
    routes().lookUp = [&](const QString& word) { opened = word; };
    DesktopNotifier::click(notices.first());
    EXPECT_EQ(opened, "wander");
    // The presenter refers to the local list, so it is taken out before the list goes.
    DesktopNotifier::setPresenter({});
}
