#pragma once

#include <QString>
#include <QUrl>

#include <functional>

class ViewController;

struct ShareItem {
    QString title;
    QString text;
    QString url;
    QString imageUrl;
    QString topic;
};

/// The ways from a screen to those that it may not include. The shell fills them in.
///
/// An empty route leads to something that this build does not have: its entry is left out, or says so.
/// `from` is the screen on whose stack the new one is pushed.
struct Routes {
    /// A word's own result page.
    std::function<void(ViewController& from, const QString& word)> openWord;
    /// The dictionary tab with the word looked up, as if it had been typed there.
    std::function<void(const QString& word)> lookUp;
    /// An item of the home feed, by its id.
    std::function<void(const QString& infoId)> openFeedItem;
    /// `tip` says why logging in is worth it.
    std::function<void(ViewController& from, const QString& tip)> logIn;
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
    std::function<void(ViewController& from)> openSurvey;
    std::function<void(ViewController& from)> checkForUpdate;
    std::function<void(ViewController& from)> openSavedNotes;
    std::function<void(ViewController& from)> openPurchaseLog;
    /// A "kldict://carvile/…" link, or one to a book.
    std::function<void(ViewController& from, const QUrl& link)> openStoreLink;
};

Routes& routes();

/// Shares through the route; without one, copies the text and says so.
void shareOrCopy(ViewController& from, const ShareItem& item);
/// Opens the link in the store; without one, says so.
void openStoreLink(ViewController& from, const QUrl& link);
