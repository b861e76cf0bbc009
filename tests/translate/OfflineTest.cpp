/*
 * Runs the translation tab and the bare translator on a pack for Chinese and English, with the
 * network cut or the server giving nothing. The tests lay the pack's archive where the app looks
 * for it, or download it through the guide, then read the page, the history and the usage
 * statistics. A kept archive is unpacked when a text needs it, so it may be swapped while the app
 * runs. The last test opens no window and asks the translator directly.
 */
#include "TranslationTab.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/Reachability.h"
#include "core/Zip.h"
#include "lookup/OfflineDictManager.h"
#include "offline/TransPack.h"
#include "translate/OfflineTranslator.h"
#include "translate/TransInputView.h"
#include "ui/controls/ProgressView.h"
#include "util/Notifications.h"

using namespace person;
using testing::ElementsAre;

namespace {

QByteArray soundPack()
{
    return Files::read(Paths::resources("../packs/ce.zip")).value();
}

/// A pack that was downloaded, and whose unpacked files have gone with the caches.
void keepArchive(const QByteArray& archive = soundPack())
{
    // A failed ASSERT leaves only this helper, not the test that called it: the failure is
    // recorded and the caller runs on.
    ASSERT_TRUE(Files::write(TransPack::archivePath("ce"), archive));
}

void goOffline()
{
    Reachability::force(Reachability::Status::None);
}

TEST_F(TranslationTab, TheGuideLeadsToThePackWhichTranslatesUntilItIsDeleted)
{
    openTab();
    tap(kGuide);
    // Holding the download keeps the progress view on the screen until it has been seen; a local
    // server could otherwise finish first.
    server.fail("/packs/", standin::Fault::Held);
    tap("中英离线翻译包");
    ASSERT_TRUE(waitUntil([] { return find<ProgressView>() != nullptr; }));
    server.release();
    ASSERT_TRUE(waitUntil([] { return !OfflineDictManager::sharedManager().transDataInfo().empty(); }));
    press(Qt::Key_Escape);
    tap("翻译");
    EXPECT_FALSE(sees(kGuide));

    goOffline();
    translate("I have three books.\n\nThis is my friend.");
    EXPECT_TRUE(pageSaying("朋友").contains("书"));
    takePicture("offline");
    translate("我喜欢我的猫。");
    pageSaying("cat");
    // The two texts above, one in each direction, each count as one offline use.
    EXPECT_EQ(logged("query_tran_use", "offline"), 2);
    EXPECT_TRUE(history().first().contains("cat"));

    // The pack covers Chinese and English alone, so offline this pair ends in the failure text.
    choosePair("中文 » 日语");
    translate("我喜欢我的猫。");
    pageSaying(kNoResult);

    choosePair("中文 » 英语");
    translate("我用 iPhone and MacBook");
    pageSaying("use");
    // The text outweighs the chosen pair: a Chinese sentence under English to Chinese still comes
    // out in English.
    choosePair("英语 » 中文");
    translate("我爱Python");
    pageSaying("I love Python");

    tap("设置");
    tap("离线词典");
    tap("中英离线翻译包");
    tap("删除");
    ASSERT_TRUE(waitUntil([] { return !OfflineTranslator::hasTransData(); }));
    press(Qt::Key_Escape);
    tap("翻译");
    translate("我喜欢我的猫。");
    pageSaying(kNoResult);
}

TEST_F(TranslationTab, TheGuideReturnsWithEveryClearingUntilItIsClosed)
{
    openTab();
    translate("cat");
    pageSaying("猫");
    tap("清除");
    takePicture("guide-over-bar");
    tap("关闭提示");
    tap("清空");
    EXPECT_FALSE(sees(kGuide));
}

TEST_F(TranslationTab, ThePackIsUnpackedAgainBesideOtherPairsAndABadOneIsAFailure)
{
    const QString neighbour = TransPack::dataDir() + "/j2c/j2c.ini";
    Files::write(neighbour, "kept");
    goOffline();
    openTab();

    // One archive is cut short, one has an entry that climbs out of its folder, and one lists a
    // file it does not contain while also trying to overwrite the neighbour.
    const QByteArray bad[] = {
        soundPack().left(100'000),
        Zip::pack({{"e2c/e2c.ini", "[files]\n"}, {"../escaped", "x"}}),
        Zip::pack({{"e2c/e2c.ini", "[files]\ne2c.bintrc.idx 5\n"}, {"j2c/j2c.ini", "replaced"}}),
    };
    int failures = 0;
    for (const QByteArray& archive : bad) {
        keepArchive(archive);
        translate("This is my cat.");
        ++failures;
        // The page already shows the failure text from the round before, so only the growing count
        // proves that this archive has been tried.
        ASSERT_TRUE(waitUntil([&] { return logged("translate_query", "error") == failures; }));
        pageSaying(kNoResult);
    }
    // Three failures of one text leave a single row, with nothing after the equals sign.
    EXPECT_THAT(history(), ElementsAre("0|This is my cat.="));
    EXPECT_FALSE(QFile::exists(TransPack::dataDir() + "/../escaped"));

    keepArchive();
    translate("This is my cat.");
    pageSaying("猫");
    EXPECT_EQ(Files::read(neighbour), "kept");
}

TEST_F(TranslationTab, OddTextsComeBackFromBothRoads)
{
    const std::pair<QString, QString> texts[] = {
        {"😀🎉👨‍👩‍👧", "🎉"},
        {"Привет مرحبا こんにちは my cat 한국어 is good, and so is the dog", "猫"},
        {"<script>alert(1)</script> <b>apple</b>", "<"},
        {QString("my\x01 book ") + QChar(0xD800) + " \t\r\n|||", "书"},
        {" \n ", kNoResult},
    };
    keepArchive();
    openTab();
    choosePair("英语 » 中文");
    for (const auto status : {Reachability::Status::WiFi, Reachability::Status::None}) {
        Reachability::force(status);
        for (const auto& [text, part] : texts) {
            translate(text);
            pageSaying(part);
        }
    }
    // Four of the five texts succeed on each road, 2 x 4 = 8; the blank one is never counted as a
    // success.
    EXPECT_EQ(logged("translate_query", "success"), 8);
}

TEST_F(TranslationTab, ALongTextShowsItsProgressAndCanBeStopped)
{
    QString text;
    // A sentence has 40 characters and its number, so the margin of 200 keeps the last one added
    // from passing the limit.
    for (int number = 0; text.size() < TransInputView::kLongestText - 200; ++number)
        text +=
            QString("如果他们明天不能到学校来看我们的朋友和老师我就要在家里读第%1本书然后去商店买东西。").arg(number);
    keepArchive();
    openTab();
    server.fail(kPath, standin::Fault::Held);
    // The server's answer is an empty translation, which sends the text on to the pack once the
    // held request is released.
    answerWith({});
    translate(text);
    waitFor("正在翻译…");
    server.release();
    waitForPart("正在离线翻译");
    const QPointF stop = waitFor("停止")->frameInWindow().center();
    takePicture("progress");
    tapAt(stop);
    EXPECT_TRUE(pageSaying("已停止").contains("school"));
    takePicture("stopped");
    // Stopping shows the part that is done, but the history keeps the text without it. Comparing
    // inside EXPECT_TRUE spares the log the whole text.
    EXPECT_TRUE(history() == QStringList{"0|" + text + '='});
    EXPECT_EQ(logged("translate_query"), 0);
}

Translation translateOffline(OfflineTranslator& translator, const QString& text)
{
    return answerOf<Translation>(
        [&](auto done) { translator.translate(Owner::app(), text, LanguagePair::at(0), [](int, int) {}, done); });
}

TEST(OfflineTranslator, LeavesAnAbandonedTextAndLetsGoOfARemovedPack)
{
    keepArchive();
    OfflineTranslator translator;
    Lifetime wanted;
    const std::clock_t start = std::clock();
    // Set by the first report of progress. If none ever came it would stay 0, and the time check
    // below would fail.
    std::clock_t firstHundredth = 0;
    const auto abandon = [&](int, int) {
        firstHundredth = std::clock() - start;
        wanted.endLifetime();
    };
    const auto endless = QString("The children walked to school with their friends every morning. ").repeated(100'000);
    // Once the owner's lifetime has ended, the final callback must not run at all, not even with a
    // failure.
    translator.translate(wanted, endless, LanguagePair::at(0), abandon, [](auto) { ADD_FAILURE(); });
    EXPECT_EQ(translateOffline(translator, "cat").text, "猫");
    // The clock counts processor time. Finishing the abandoned text first would cost many times
    // what passed before its first report.
    EXPECT_LT(std::clock() - start, 3 * firstHundredth);

    // The archive has to go as well as the unpacked files, since a kept archive would be unpacked
    // again. The notification then makes the translator drop the pack it has already used.
    Files::remove(TransPack::archivePath("ce"));
    TransPack::remove("ce");
    NotificationCenter::post(Notifications::kOfflineDictsChanged);
    EXPECT_EQ(translateOffline(translator, "cat").status, Translation::Status::Failed);
}

} // namespace
