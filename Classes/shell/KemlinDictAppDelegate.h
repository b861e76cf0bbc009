#pragma once

#include "shell/Feature.h"
#include "shell/KemlinDictTabViewController.h"
#include "ui/screens/Window.h"

/// The app's life from launch to termination, and the door for what comes from outside.
///
/// It is active while its window is the active one, and in the background while that is minimised or closed.
class KemlinDictAppDelegate {
public:
    KemlinDictAppDelegate();
    ~KemlinDictAppDelegate();

    /// Builds the first screen and shows the window.
    void didFinishLaunching();
    /// Each of these four first takes the step that must come before it, and does nothing a second time.
    void didResignActive();
    void didBecomeActive();
    void didEnterBackground();
    void willEnterForeground();
    /// Saves everything, and waits a little for the writes that are under way.
    void willTerminate();

    /// What was given on a command line: a link of the app's own, or else a word to look up.
    void open(const QString& argument);
    /// True when the link was recognised.
    bool handleOpenURL(const QString& link);
    /// A desktop notice was clicked. See `Foreground` for the token.
    void openNotice(const QVariantMap& userInfo, const QByteArray& token = {});
    void bringToFront(const QByteArray& token = {});
    static void playShakeSound();

    Window& window() { return *window_; }
    KemlinDictTabViewController& tabViewController() { return *tabs_; }
    bool hasAppeared() const { return appeared_; }
    bool isActive() const { return active_; }
    bool isInBackground() const { return inBackground_; }

private:
    void watchWindow();
    void followWindow();
    void didAppear();
    void reportDamage();
    void mentionMissingServer();
    void tellFeatures(void (Feature::*step)());

    std::unique_ptr<Window> window_;
    std::shared_ptr<KemlinDictTabViewController> tabs_;
    std::vector<std::unique_ptr<Feature>> features_;
    bool appeared_ = false;
    bool active_ = true;
    bool inBackground_ = false;
    Timer whileAway_;
    QDate today_;
    /// What the standing alert names.
    QStringList damaged_;
    Lifetime damageAlert_;
    Lifetime lifetime_;
};
