#pragma once

#include "ads/animation/AdWebViewShowStrategy.h"
#include "ui/screens/ViewController.h"

class AnimationPage;

/// The animation ad, which plays over the whole window for five seconds, once a day, when
/// Notifications::kStartAnimation is posted. A page that has just been fetched waits for the next launch. Until one is
/// due, this has no views.
class KLADWebViewController : public ViewController {
public:
    KLADWebViewController();

    /// Asked when the page is ready. False lets this launch go by: the person has begun to do something.
    std::function<bool()> isWelcome;

    /// Takes the plan from an answer of the home feed, and fetches its page if that is new.
    void setStrategyWithJsonString(const QByteArray& feedAnswer);

    /// The number in the event that tells how long it was watched.
    static int watchedSeconds(std::chrono::milliseconds time);

    void alertMsg(const QString& text);

    bool goBack() override;

protected:
    void viewDidLoad() override;
    bool keyPressed(const QKeyEvent& key) override;

private:
    void downloadAndSaveHtml(const QUrl& url);
    void startLoadAndPlayHTMLAnimation();
    void mountHtml(const QString& html);
    void play();
    void closeByButton(const QString& event, const QString& notification);
    void quitAndPostNotification(const QString& name, const QVariantMap& userInfo = {});

    AnimationPage* webView_ = nullptr;
    /// From the start of the play until the overlay closes, in milliseconds since 1970.
    std::optional<qint64> adStartDate_;
    Lifetime download_;
    Lifetime showing_;
};
