#include "KLWordBookManager/KLWordBook.h"
#include "camera/KemlinOCRViewController.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "media/private/GoneCameras.h"
#include "standin/BookPage.h"
#include "stats/StatManager.h"
#include "testapp/AppTest.h"
#include "testapp/LoggedEvents.h"
#include "testpage/PrintedPage.h"
#include "testsupport/FullDisk.h"

#include <QSaveFile>

using namespace person;

namespace {

const QString kPanel = "详细释义";

bool isRecogniserLoaded()
{
    QFile maps("/proc/self/maps");
    return maps.open(QIODevice::ReadOnly) && maps.readAll().contains("libtesseract");
}

class CameraScreen : public OnlineAppTest {
protected:
    CameraScreen() { qputenv("KEMLIN_CAMERA", QFile::encodeName(picture)); }

    void hold(const QImage& frame) const
    {
        QSaveFile file(picture);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && frame.save(&file, "png") && file.commit());
    }
    void aimAt(const QString& word) const { hold(PrintedPage::aimedAt(word).photograph()); }

    void open()
    {
        if (!app)
            launch();
        tap("摄像头查词");
        waitFor("取景框");
        screen = dynamic_cast<KemlinOCRViewController*>(app->window().visibleScreen());
    }
    void openOn(const QString& word)
    {
        aimAt(word);
        open();
        waitFor(word);
    }

    const QString picture = Paths::temporary("camera.png");
    KemlinOCRViewController* screen = nullptr;
};

} // namespace

TEST_F(CameraScreen, ShowsTheAimedWordToHearToKeepAndToOpen)
{
    launch();
    waitForRest();
    takePicture("camera-home");
    EXPECT_FALSE(isRecogniserLoaded());
    openOn("remarkable");
    EXPECT_TRUE(isRecogniserLoaded());
    waitForPart("显著");
    waitForRest();
    takePicture("camera");

    tap("发音");
    waitFor("正在获取发音");
    ASSERT_TRUE(server.waitForRequests("/speech"));
    EXPECT_EQ(server.requests("/speech").last().query("audio"), "remarkable");

    tap("添加到单词本");
    waitFor("成功添加到单词本");
    EXPECT_TRUE(KLWordBook::sharedInstance().hasWord("remarkable"));
    tap("从单词本删除");
    waitFor("成功从单词本删除");
    EXPECT_FALSE(KLWordBook::sharedInstance().hasWord("remarkable"));

    aimAt("journey");
    waitFor("journey");
    server.fail("/speech", standin::Fault::ServerError);
    tap("发音");
    waitFor("发音失败");

    tap(kPanel);
    waitUntilGone("取景框");
    EXPECT_TRUE(screen->isCameraRunning());
    press(Qt::Key_Escape);
    // The same word again.
    waitFor(kPanel);
}

TEST_F(CameraScreen, DoesNotSaySavedWhenTheDiskIsFull)
{
    openOn("remarkable");
    const FullDisk full;
    tap("添加到单词本");
    waitFor("添加到单词本失败");
    EXPECT_TRUE(sees("添加到单词本"));
}

TEST_F(CameraScreen, LockHoldsTheWordUntilUnlockedOrLeft)
{
    server.fail(kEventUploads, standin::Fault::ServerError);
    openOn("remarkable");
    tap("锁定");
    EXPECT_FALSE(screen->isCameraRunning());
    app->didEnterBackground();
    app->willEnterForeground();
    EXPECT_FALSE(screen->isCameraRunning());
    aimAt("journey");
    takePicture("camera-locked");
    tap("解锁");
    waitFor("journey");

    tap("锁定");
    tap("返回");
    waitUntilGone("取景框");
    open();
    waitFor("journey");
    EXPECT_TRUE(sees("锁定"));

    const StatsParams counted = StatManager::sharedInstance().statsParams();
    EXPECT_EQ(std::tuple(counted.nOCROpen, counted.nOCRBegin, counted.nOCRPause), std::tuple(2, 3, 2));
    EXPECT_EQ(std::tuple(counted.nOCRLockReturn, counted.nOCRFreeReturn, counted.nOCRClose), std::tuple(1, 0, 1));
    EXPECT_THAT(loggedEvents("ocr_"),
                testing::ElementsAre("ocr_open", "ocr_begin", "ocr_pause", "ocr_begin", "ocr_pause", "ocr_lock_return",
                                     "ocr_avg_time", "ocr_open", "ocr_begin"));
}

TEST_F(CameraScreen, RunsOnlyWhileSomebodyLooks)
{
    openOn("remarkable");
    app->didEnterBackground();
    EXPECT_FALSE(screen->isCameraRunning());
    app->willEnterForeground();
    EXPECT_TRUE(screen->isCameraRunning());

    app->tabViewController().gotoTab(Tab::Settings);
    EXPECT_FALSE(screen->isCameraRunning());
    app->tabViewController().gotoTab(Tab::Dictionary);
    if (!screen->isActive())
        open();

    tap(kPanel);
    waitUntilGone("取景框");
    screen->navigationController()->popToRoot();
    EXPECT_TRUE(waitUntil([&] { return !screen->isCameraRunning(); }));

    open();
    press(Qt::Key_Escape);
    EXPECT_FALSE(screen->isCameraRunning());
}

TEST_F(CameraScreen, SurvivesOddFramesAndSaysWhenTheCameraHasGone)
{
    aimAt("remarkable");
    Camera camera;
    QSize seen;
    camera.onFrame = [&](const Camera::Frame& frame) { seen = frame.picture.size(); };
    camera.start({320, 568});
    open();
    for (const QSize size : {QSize(1, 1), QSize(3000, 2), QSize(2, 3000), QSize(3000, 2000)}) {
        QImage frame(size, QImage::Format_Mono);
        frame.fill(0);
        hold(frame);
        EXPECT_TRUE(waitUntil([&] { return seen == size; }));
    }
    camera.stop();
    // An upright camera, which shows all of what a wide one shows the middle of.
    hold(PrintedPage::aimedAt("village.")
             .photograph()
             .copy(437, 0, 405, 720)
             .scaledToHeight(1920, Qt::SmoothTransformation));
    waitFor("village");

    QFile::remove(picture);
    waitFor("相机已停用");
    app->didEnterBackground();
    app->willEnterForeground();
    EXPECT_FALSE(screen->isCameraRunning()) << "it would fail again, and put a second alert over the first";
    tap("确定");
    waitUntilGone("取景框");
    EXPECT_FALSE(screen->isCameraRunning());
}

TEST_F(CameraScreen, WithoutACameraItSaysSoOrShowsTheStandInsPage)
{
    qunsetenv("KEMLIN_CAMERA");
    qunsetenv("KEMLIN_SPARE_CAMERA");
    if (Camera::isPresent())
        GTEST_SKIP() << "this machine has a camera";
    launch();
    tap("摄像头查词");
    waitForPart("没有找到摄像头");
    tap("确定");
    EXPECT_FALSE(isRecogniserLoaded());

    const QString page = Paths::temporary("page.svg");
    ASSERT_TRUE(Files::write(page, standin::drawBookPage()));
    qputenv("KEMLIN_SPARE_CAMERA", QFile::encodeName(page));
    open();
    waitFor(kPanel);
    takePicture("camera-standin");
}

TEST(Cameras, OneThatIsPulledOutTakesItsTwinAlong)
{
    GoneCameras gone;
    gone.update({{"0", "Integrated"}, {"1", "Webcam"}, {"2", "Integrated"}, {"3", "Webcam"}});
    gone.update({{"0", "Integrated"}, {"2", "Integrated"}, {"3", "Webcam"}});
    gone.update({{"0", "Integrated"}, {"2", "Integrated"}, {"3", "Webcam"}, {"4", "Webcam"}});
    for (const auto& [id, isGone] : {std::pair("0", false), {"2", false}, {"3", true}, {"4", false}})
        EXPECT_EQ(gone.contains(id), isGone) << id;
}
