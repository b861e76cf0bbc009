#pragma once

#include "camera/OCRResultView.h"
#include "camera/recognition/WordScanner.h"
#include "kit/screens/RunTimeStatBaseViewController.h"
#include "media/Camera.h"
#include "ui/desktop/KeepAwake.h"
#include "ui/screens/Toast.h"

class Viewfinder;

/// Shows what the camera sees, and the meanings of the word that it is aimed at.
///
/// The camera runs while the screen shows unlocked, and goes on under a result page that was opened from it.
class KemlinOCRViewController : public RunTimeStatBaseViewController, private OCRResultViewDelegate {
public:
    explicit KemlinOCRViewController(std::shared_ptr<Recogniser> recogniser);

    bool isCameraRunning() const { return camera_.isRunning(); }

    bool allowsSwipeBack() const override { return false; }
    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidDisappear(bool animated) override;

private:
    void startCamera();
    void stopCamera();
    void beginScanning();
    void captureOutput(const Camera::Frame& frame);
    void cameraDidFail();
    void showWord(const KLDictWord& entry);

    void doPronounce(const QString& word) override;
    void lockOCR() override;
    void unlockOCR() override;
    void queryWeb(const QString& word) override;
    void addWordToWordBookSucess() override { Toast::show("成功添加到单词本"); }
    void deleteWordFromWordBookSucess() override { Toast::show("成功从单词本删除"); }
    void changeOfWordBookFailed(bool adding) override;

    Camera camera_;
    WordScanner scanner_;
    std::optional<KeepAwake> awake_;
    Viewfinder* viewfinder_ = nullptr;
    OCRResultView* ocrResultView_ = nullptr;
    QString curWord_;
    bool isLocked_ = false;
    bool hasFailed_ = false;
    bool isJumpToWebDict_ = false;
};
