#pragma once

#include "kit/Routes.h"
#include "kit/browser/KemlinCommandHost.h"
#include "kit/screens/BSBaseViewController.h"
#include "lesson/BSMp3PlayerView.h"
#include "lesson/LessonLink.h"
#include "lesson/ReadingTime.h"
#include "storecore/lesson/LessonPackage.h"
#include "ui/screens/Toast.h"

class BSWebView;
class LessonBar;
class StateView;

/// A lesson from the store, one web page at a time. The pages drive the audio bar and ask for words through links and
/// page commands: see docs/lessons.md.
class EpubReaderViewController : public BSBaseViewController,
                                 private KemlinCommandDelegate,
                                 private BSMp3PlayerViewDelegate {
public:
    static void open(ViewController& from, const StoreLesson& lesson);

    /// `preController` opens the item that a page may ask for next.
    EpubReaderViewController(StoreLesson lesson, std::weak_ptr<BSBaseViewController> preController);

    BSWebView* webview() const { return webview_; }
    BSMp3PlayerView* mp3Player() const { return mp3Player_; }

    /// One page on, or with -1 back, if there is one.
    void onPreviousOrNext(int step);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void willRelease() override;
    void registerNotifications() override;
    void scrollToTop() override;

private:
    void watchPage();
    void loadPackage();
    void showPackage(LessonPackage package);
    void resumeReading();
    void reportProblem();
    void leaveAfterMessage();
    void loadPage(const QString& file, const QString& rest = {});
    void finishTurn();
    void followLink(const LessonLink& link, bool tapped);
    void pronounce(const LessonLink& link);
    void openNextBook();

    // For the pages' commands
    void showMp3Player() override;
    void dismissMp3Player() override;
    void playMp3() override;
    void pauseMp3() override;
    void playAtTimeId(int timeId) override;
    void playAudioAtTime(double seconds) override;
    void setCaption(const QString& json) override;
    void setAudioPath(const QString& path) override;
    void updateAudioState() override;
    void openBook(const QString& bookId) override;
    void addToWordBookSucess() override { Toast::show("添加到单词本成功"); }
    void removeFromWordBookSucess() override { Toast::show("从单词本删除成功"); }
    void commandFailed(const QString& reason) override;

    // For the audio bar
    void gotoCaption(int id) override;
    void endAudio() override;
    void audioStateChanged() override { updateAudioState(); }
    void audioFailed() override { commandFailed("音频无法播放"); }

    const StoreLesson lesson_;
    const std::weak_ptr<BSBaseViewController> preController_;
    LessonBar* bar_ = nullptr;
    BSWebView* webview_ = nullptr;
    StateView* failure_ = nullptr;
    BSMp3PlayerView* mp3Player_ = nullptr;
    std::unique_ptr<KemlinCommandHost> commands_;

    bool loadStarted_ = false;
    bool hasAppeared_ = false;
    LessonPackage package_;
    int pageNumber_ = 0;
    /// The lesson's file that is shown, or was before a page from the web. It need not be one of the numbered pages.
    QString pagesPath_;
    bool pageHasCommands_ = false;
    std::function<void()> pendingTurn_;
    int lastCaptionId_ = -1;
    QString bookToOpen_;
    ReadingTime readingTime_;
    /// The page has opened another screen, after which the reading goes on.
    bool isInteruptted_ = false;
};
