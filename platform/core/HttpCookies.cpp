#include "core/HttpCookies.h"

#include "core/CookieJar.h"

#include <QNetworkCookieJar>

namespace {

/// Servers refuse a longer header, and cookies last: one bad answer would spoil every request from then on.
constexpr qsizetype kLongestHeader = 8000;

} // namespace

QByteArray HttpCookies::headerFor(const QUrl& url) const
{
    if (!enabled_)
        return {};
    QList<QNetworkCookie> cookies = CookieJar::shared().cookiesFor(url);
    QNetworkCookieJar heldJar;
    for (const auto& [cookie, from] : held_)
        heldJar.setCookiesFromUrl({cookie}, from);
    for (const QNetworkCookie& newer : heldJar.cookiesForUrl(url)) {
        cookies.removeIf([&](const QNetworkCookie& cookie) { return cookie.hasSameIdentifier(newer); });
        cookies.append(newer);
    }

    QByteArrayList pairs;
    for (const QNetworkCookie& cookie : cookies)
        pairs.append(cookie.toRawForm(QNetworkCookie::NameAndValueOnly));
    while (pairs.join("; ").size() > kLongestHeader)
        pairs.erase(std::ranges::max_element(pairs, {}, &QByteArray::size));
    return pairs.join("; ");
}

void HttpCookies::take(const QList<QNetworkCookie>& cookies, const QUrl& from)
{
    QList<QNetworkCookie> shared;
    for (const QNetworkCookie& cookie : cookies) {
        if (heldNames_.contains(cookie.name()))
            held_.emplace_back(cookie, from);
        else
            shared.append(cookie);
    }
    if (enabled_ && !shared.isEmpty())
        CookieJar::shared().setFromUrl(shared, from);
}
