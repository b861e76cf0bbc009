#pragma once

#include "core/Lifetime.h"

#include <QHash>
#include <QNetworkCookie>
#include <QObject>

class QWebEngineCookieStore;

/// Keeps the cookies of pages and those of the shared CookieJar the same, both ways. Only the jar saves them.
class CookieMirror : public QObject {
public:
    explicit CookieMirror(QWebEngineCookieStore& pages);

private:
    void sendToPages(const QNetworkCookie& changed);
    void pagesAdded(const QNetworkCookie& cookie);
    void pagesRemoved(const QNetworkCookie& cookie);

    QWebEngineCookieStore& pages_;
    /// What the pages have, or will have once they have heard everything.
    QHash<QByteArray, QNetworkCookie> mirrored_;
    /// The values sent and not yet reported back. Taken for news, they would bring back what was replaced since.
    QHash<QByteArray, QByteArrayList> echoes_;
    Lifetime lifetime_;
};
