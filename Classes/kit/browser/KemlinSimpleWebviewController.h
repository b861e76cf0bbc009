#pragma once

#include "kit/screens/BSBaseViewController.h"

#include <QElapsedTimer>
#include <QJsonObject>

class Button;
class ErrorView;
class KemlinCommandHost;
class ProgressView;
class WebView;

/// The in-app browser. Besides web pages it follows the app's own links: words, login, sharing and the store.
class KemlinSimpleWebviewController : public BSBaseViewController {
public:
    KemlinSimpleWebviewController();
    ~KemlinSimpleWebviewController() override;

    /// Before or after the browser is on screen. Only http and https are loaded.
    ///
    /// Once loaded, pages of the address's origin find `item` in `window.kemlinItem` and get the event "kemlinitem".
    /// It may say who the user is, so over plain HTTP only the app's own servers get it.
    void openURL(const QString& address, const QJsonObject& item = {});
    /// The id of the home feed's item whose page is opened next, or none for a plain link. How long that page takes to
    /// load, and where taps lead on from it, are then counted under the id.
    void setIndexItem(const QString& infoId);
    void setCanShare(bool canShare);
    /// Empties the page when the browser disappears.
    void setDoNotCache(bool doNotCache) { doNotCache_ = doNotCache; }
    /// When a page with exactly this address has loaded, the browser pops itself and then calls `loginInWebViewDone`.
    void setMagicUrl(const QString& address, Owner owner, std::function<void()> loginInWebViewDone);

    /// A page has loaded, or failed to, after this long.
    std::function<void(bool loaded, std::chrono::milliseconds took)> onPageEnded;

    WebView* simpleWebview();

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void scrollToTop() override;
    void viewDidDisappear(bool animated) override;

private:
    void buildToolbar();
    void saveToNotes();
    void watchPage();
    /// False when the page is none of the ticket partner's; otherwise it is loaded once its address is signed.
    bool signInToPartner();
    void load();
    void pageEnded(bool loaded);
    void handOverItem();
    void showPlace();
    void followLink(const QString& link, bool tapped);

    WebView* page_ = nullptr;
    ProgressView* progress_ = nullptr;
    ErrorView* error_ = nullptr;
    Button* back_ = nullptr;
    Button* forward_ = nullptr;
    Button* save_ = nullptr;
    std::unique_ptr<KemlinCommandHost> commands_;
    QUrl wanted_;
    QJsonObject item_;
    QUrl itemOrigin_;
    QString infoId_;
    bool timesLoad_ = false;
    QElapsedTimer loading_;
    QString magicUrl_;
    std::function<void()> loginInWebViewDone_;
    bool canShare_ = true;
    bool doNotCache_ = false;
    bool emptied_ = false;
    Lifetime signing_;
};
