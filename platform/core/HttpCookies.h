#pragma once

#include "core/Http.h"

/// The cookies of one request along its redirects: those of the shared jar, and those that are held for the caller.
class HttpCookies {
public:
    explicit HttpCookies(const Http::Request& request) : enabled_(request.cookies), heldNames_(request.holdsCookies) {}

    /// The value of the header "Cookie"; empty for none.
    QByteArray headerFor(const QUrl& url) const;
    void take(const QList<QNetworkCookie>& cookies, const QUrl& from);

    const QList<std::pair<QNetworkCookie, QUrl>>& held() const { return held_; }

private:
    const bool enabled_;
    const QByteArrayList heldNames_;
    QList<std::pair<QNetworkCookie, QUrl>> held_;
};
