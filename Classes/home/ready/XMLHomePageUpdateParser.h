#pragma once

#include "core/Lifetime.h"

#include <QUrl>

/// Keeps a home page that the server publishes as HTML up to date, in Documents/homepage. A small XML document names
/// the newest version and where its page is; both are taken from the dictionary server only. Main thread.
///
/// Nothing calls it yet: the app has no screen for such a page.
class XMLHomePageUpdateParser {
public:
    enum class Outcome { UpToDate, Updated, Failed };
    using Done = std::function<void(Outcome)>;

    static QString pagePath();
    /// Of the stored page.
    static QString curVersion();

    /// Takes the place of an update that is under way. A failure leaves the page and its version as they were.
    void parseXMLFileAtURL(const QUrl& url, Done updateDone);
    /// The last update has found the page current, or made it so.
    bool isUpdateDone() const { return isUpdateDone_; }

    /// For WebView::shouldLoad: tapped links go to the system's browser, if it takes them.
    static bool shouldStartLoadWithRequest(const QUrl& url, bool tapped);

private:
    void fetch(const QUrl& url, std::function<void(const QByteArray&)> then);
    void downloadFile(const QUrl& url, const QString& onlineVersion);
    void finish(Outcome outcome);

    Done updateDone_;
    bool isUpdateDone_ = false;
    Lifetime update_;
};
