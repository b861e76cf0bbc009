#pragma once

#include "readerchrome/util/CommonViewController.h"

#include <QUrl>

class Button;
class ImageView;
class Spinner;
class StateView;
class WebView;

/// The reader's small browser, in the reader's skin. It rises over a screen; its button, Escape or a pull down closes.
class CustomWebViewController : public CommonViewController {
public:
    /// `context` may be null. An address of the app store shows nothing.
    static void showInContext(ViewController* context, const QUrl& url);
    static void showInContext(ViewController* context, const QString& urlString)
    {
        showInContext(context, QUrl(urlString));
    }

    explicit CustomWebViewController(QUrl url);

    void closeViewAnimated(bool animated);
    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;

private:
    void buildTopBar();
    void watchPage();
    void addPullToClose();
    void reload();
    void pageEnded(bool loaded);
    void showHistory();
    void closeIfSentToAppStore();
    void moreButtonPressed();

    const QUrl url_;
    /// Where the page has gone since, or has tried to.
    QUrl wanted_;
    bool isViewAppeared_ = false;
    bool isSentToAppStore_ = false;

    View* sheet_ = nullptr;
    WebView* webView_ = nullptr;
    ImageView* centerLogoView_ = nullptr;
    StateView* failure_ = nullptr;
    Spinner* indicatorView_ = nullptr;
    Button* backButton_ = nullptr;
    Button* forwardButton_ = nullptr;
};
