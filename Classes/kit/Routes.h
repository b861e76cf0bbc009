#pragma once

#include "core/Lifetime.h"
#include "kit/ShareItem.h"

#include <QString>
#include <QUrl>

#include <functional>

class ViewController;
class WebView;

/// What an outside service's app has granted for a login.
struct OutsideLogin {
    enum class Service { QQ, Sina };

    Service service;
    QString token;
    /// QQ only.
    QString openId;
};
using LoginDelegate = std::function<void(const OutsideLogin&)>;

/// A downloaded package of the store that is no e-book: pages with sound, in the item's folder.
struct StoreLesson {
    QString bookId;
    QString title;
    /// Tells the store that the files have gone. Main thread.
    std::function<void()> bookMissing;
};

/// The ways from a screen to those that it may not include. The shell fills them in.
///
/// An empty route leads to something that this build does not have: its entry is left out, or says so.
/// `from` is the screen on whose stack the new one is pushed.
struct Routes {
    /// A word's own result page.
    std::function<void(ViewController& from, const QString& word)> openWord;
    /// The same under a search bar, from which other words can be looked up.
    std::function<void(ViewController& from, const QString& word)> openSearch;
    /// The dictionary tab with the word looked up, as if it had been typed there.
    std::function<void(const QString& word)> lookUp;
    /// An item of the home feed, by its id.
    std::function<void(const QString& infoId)> openFeedItem;
    /// A link of one of the app's own schemes, as if the desktop had handed it over. True when it was understood.
    std::function<bool(const QString& link)> openOwnLink;
    /// `tip` says why logging in is worth it.
    std::function<void(ViewController& from, const QString& tip)> logIn;
    /// Asks the service's own app. False when there is none; `granted` is not called unless the person agrees there.
    std::function<bool(Owner, OutsideLogin::Service, LoginDelegate granted)> logInThroughApp;
    /// Has a page of the ticket partner know who is logged in. False for any other address, which gets no answer.
    std::function<bool(Owner, const QString& address, std::function<void(const QString&)> done)> signPartnerLink;
    /// The account of whoever is logged in.
    std::function<void(ViewController& from)> openAccount;
    /// The wordbook's tab.
    std::function<void()> openWordBook;
    std::function<void()> openOfflineDictionaries;
    std::function<void(ViewController& from)> openMessageCenter;

    std::function<void(ViewController& from, const ShareItem& item)> share;
    std::function<void(ViewController& from)> openCamera;
    std::function<void(ViewController& from, const QString& word)> openGlobalPronunciation;
    std::function<void(ViewController& from)> openFeedback;
    /// The same form over the whole window, for a screen that is on no stack.
    std::function<void(ViewController& from)> presentFeedback;
    std::function<void(ViewController& from)> openSurvey;
    std::function<void(ViewController& from)> checkForUpdate;
    std::function<void()> refreshBannerAd;
    std::function<void(ViewController& from)> openSavedNotes;
    /// Hands the page's article to the note app. `done` comes unless `from` has gone.
    std::function<void(ViewController& from, WebView& page, std::function<void()> done)> saveToNotes;
    std::function<void(ViewController& from)> openPurchaseLog;
    /// A "kldict://carvile/…" link, or one to a book.
    std::function<void(ViewController& from, const QUrl& link)> openStoreLink;
    /// An e-book of the library, in the reader.
    std::function<void(ViewController& from, const QString& bookId)> openBook;
    /// The store's page for a book of the library.
    std::function<void(ViewController& from, const QString& bookId)> openBookDetails;
    /// Fetches a newer edition of such a book, or says `ifNone`.
    std::function<void(ViewController& from, const QString& bookId, const QString& ifNone)> updateBook;
    std::function<void(ViewController& from, const StoreLesson& lesson)> openLesson;
};

Routes& routes();

/// Shares through the route; without one, copies the text and says so.
void shareOrCopy(ViewController& from, const ShareItem& item);
void copyInsteadOfSharing(const ShareItem& item);
/// Opens the link in the store; without one, says so.
void openStoreLink(ViewController& from, const QUrl& link);
/// For a link that a server has named: a web address goes to the system's browser, and one of the app's own where it
/// leads. False for anything else, which could start a program or open a file.
bool openOutsideLink(const QString& link);
