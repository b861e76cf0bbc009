/*
 * Passes each camera frame to the viewfinder and to the scanner, and shows the words that the
 * scanner reports in the result view. The result view calls back through its delegate methods to
 * lock, unlock, pronounce or open a result page. Three flags steer the camera: `isLocked_` and
 * `hasFailed_` keep it off when the app returns to the foreground, and `isJumpToWebDict_` keeps it
 * on when a result page covers the screen. A new appearance clears all three and starts scanning
 * afresh.
 */
#include "camera/KemlinOCRViewController.h"

#include "camera/Viewfinder.h"
#include "core/NotificationCenter.h"
#include "core/Percent.h"
#include "kit/Routes.h"
#include "lookup/DictServer.h"
#include "pronounce/WebMp3Player.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/controls/Button.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "util/Notifications.h"

namespace {

constexpr QPointF kPanelOrigin{22.5, Metric::statusBar + 144};

void logEvent(const QString& name)
{
    DictStatistics::logBasicEventWithType(EventType::Action, name);
}

} // namespace

KemlinOCRViewController::KemlinOCRViewController(std::shared_ptr<Recogniser> recogniser)
    : scanner_(std::move(recogniser))
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    setStatusBarStyle(StatusBarStyle::Light);
    camera_.onFrame = [this](const Camera::Frame& frame) { captureOutput(frame); };
    camera_.onFailed = [this] { cameraDidFail(); };
    scanner_.onWord = [this](const KLDictWord& entry) { showWord(entry); };
}

void KemlinOCRViewController::viewDidLoad()
{
    RunTimeStatBaseViewController::viewDidLoad();
    setTitle("摄像头查词");
    viewfinder_ = view()->add<Viewfinder>();
    viewfinder_->fillSuperview();
    view()
        ->add<Button>(Picture::named("icon_return"), "返回", [this] { goBack(); })
        ->setFrame(4, Metric::statusBar, Metric::touchTarget, Metric::touchTarget);
    ocrResultView_ = view()->add<OCRResultView>(static_cast<OCRResultViewDelegate&>(*this));
    ocrResultView_->setOrigin(kPanelOrigin);

    // Observed for as long as the screen lives, because the camera may be running under a result
    // page. The opposite observer, in `viewWillAppear`, lasts only while the screen is active.
    NotificationCenter::observe(this, Notifications::kWillEnterBackground, [this] { stopCamera(); });
}

void KemlinOCRViewController::viewWillAppear(bool animated)
{
    RunTimeStatBaseViewController::viewWillAppear(animated);
    // A visit must not begin with what the camera saw in the last one.
    if (!camera_.isRunning())
        viewfinder_->clear();
    isJumpToWebDict_ = false;
    // Without this, `showWord` would take the last visit's word for a repetition and leave the
    // emptied result view blank.
    curWord_.clear();
    ocrResultView_->reset();
    beginScanning();

    NotificationCenter::observe(whileActive(), Notifications::kWillEnterForeground, [this] {
        if (!isLocked_ && !hasFailed_)
            startCamera();
    });
}

void KemlinOCRViewController::viewWillDisappear(bool animated)
{
    RunTimeStatBaseViewController::viewWillDisappear(animated);
    if (!isJumpToWebDict_)
        stopCamera();
}

void KemlinOCRViewController::viewDidDisappear(bool animated)
{
    RunTimeStatBaseViewController::viewDidDisappear(animated);
    DictStatistics::logBasicTimingEventWithType(EventType::Other, duration(), "ocr_avg_time");
}

bool KemlinOCRViewController::goBack()
{
    // Nothing is counted unless the screen has really been left, so a refused or repeated call
    // leaves the statistics alone.
    if (!isActive() || !RunTimeStatBaseViewController::goBack())
        return false;
    StatManager& counters = StatManager::sharedInstance();
    isLocked_ ? counters.onOCRLockReturn() : counters.onOCRFreeReturn();
    logEvent(isLocked_ ? "ocr_lock_return" : "ocr_free_return");
    counters.onOCRClose();
    return true;
}

void KemlinOCRViewController::startCamera()
{
    camera_.start(viewfinder_->previewSize());
    // The camera may be started several times in a visit, but one request to stay awake is enough;
    // `stopCamera` gives it back.
    if (!awake_)
        awake_.emplace("摄像头查词");
}

void KemlinOCRViewController::stopCamera()
{
    camera_.stop();
    scanner_.cancel();
    awake_.reset();
}

void KemlinOCRViewController::beginScanning()
{
    isLocked_ = false;
    // Cleared before the start, so that a failure reported during it is not wiped out.
    hasFailed_ = false;
    startCamera();
    StatManager::sharedInstance().onOCRBegin();
    logEvent("ocr_begin");
}

void KemlinOCRViewController::captureOutput(const Camera::Frame& frame)
{
    // There are three cases: an active screen shows and scans the frame, one covered within an
    // active stack ignores it but lets the camera run, and any other stops the camera.
    if (isActive()) {
        viewfinder_->show(frame);
        scanner_.offer(frame.picture, viewfinder_->wordBoxIn(frame));
    } else if (!navigationController() || !navigationController()->isActive()) {
        // A covered screen is not told when its tab is left or its stack emptied.
        stopCamera();
    }
}

void KemlinOCRViewController::cameraDidFail()
{
    stopCamera();
    // Keeps the foreground observer from starting the camera again behind the alert.
    hasFailed_ = true;
    if (isActive()) {
        Alert::show(whileActive(), "相机已停用",
                    "摄像头查词需要使用您的设备相机功能。请在您的设备设置中允许Kemlin词典使用相机。",
                    {{"确定", Choice::Role::Default, [this] { goBack(); }}});
    }
}

void KemlinOCRViewController::showWord(const KLDictWord& entry)
{
    // Stores the new word and compares it with the one before. The scanner may report the same
    // word again and again, and only a change is counted and shown.
    if (std::exchange(curWord_, entry.word) == entry.word)
        return;
    StatManager::sharedInstance().onOCRFreeLocalExp();
    ocrResultView_->setWord(entry);
}

void KemlinOCRViewController::doPronounce(const QString& word)
{
    Toast::show("正在获取发音");
    // Encoded because a word may hold spaces or signs that have a meaning in an address.
    WebMp3Player::sharedInstance().playCounted(whileActive(),
                                               DictServer::url("/speech?audio=" + Percent::encode(word)));
}

void KemlinOCRViewController::lockOCR()
{
    isLocked_ = true;
    // Also cancels the scan under way, so that no late result replaces the locked word.
    stopCamera();
    StatManager::sharedInstance().onOCRPause();
    logEvent("ocr_pause");
    Toast::show("已锁定单词");
}

void KemlinOCRViewController::unlockOCR()
{
    beginScanning();
    Toast::show("已解锁单词");
}

void KemlinOCRViewController::queryWeb(const QString& word)
{
    // Set before the page opens, since `viewWillDisappear` reads it to leave the camera on. It
    // also swallows a second tap, until the screen appears again.
    if (std::exchange(isJumpToWebDict_, true))
        return;
    logEvent(isLocked_ ? "ocr_lock_detial" : "ocr_free_detial");
    routes().openSearch(*this, word);
}

void KemlinOCRViewController::changeOfWordBookFailed(bool adding)
{
    Toast::show(adding ? "添加到单词本失败" : "从单词本中移除失败");
}
