#include "ui/web/private/CookieMirror.h"

#include "core/CookieJar.h"

#include <QWebEngineCookieStore>

namespace {

QByteArray identity(const QNetworkCookie& cookie)
{
    return cookie.name() + '\n' + cookie.domain().toUtf8() + '\n' + cookie.path().toUtf8();
}

QUrl originOf(const QNetworkCookie& cookie)
{
    QUrl origin;
    origin.setScheme("https");
    origin.setHost(cookie.domain().startsWith('.') ? cookie.domain().mid(1) : cookie.domain());
    origin.setPath(cookie.path());
    return origin;
}

} // namespace

CookieMirror::CookieMirror(QWebEngineCookieStore& pages) : pages_(pages)
{
    connect(&pages, &QWebEngineCookieStore::cookieAdded, this, &CookieMirror::pagesAdded);
    connect(&pages, &QWebEngineCookieStore::cookieRemoved, this, &CookieMirror::pagesRemoved);
    CookieJar::shared().observe(lifetime_,
                                [this](const QNetworkCookie& cookie, CookieJar::Change) { sendToPages(cookie); });
    for (const QNetworkCookie& cookie : CookieJar::shared().all())
        sendToPages(cookie);
}

// Changes are told late, so what counts is what the jar holds now.
void CookieMirror::sendToPages(const QNetworkCookie& changed)
{
    const QByteArray id = identity(changed);
    const QList<QNetworkCookie> all = CookieJar::shared().all();
    const auto current = std::ranges::find(all, id, identity);
    if (current == all.end()) {
        if (mirrored_.remove(id))
            pages_.deleteCookie(changed, originOf(changed));
        return;
    }
    if (mirrored_.contains(id) && mirrored_[id] == *current)
        return;
    mirrored_[id] = *current;
    echoes_[id].append(current->value());
    QNetworkCookie sent = *current;
    // With its domain named, a cookie of one host would go to the hosts below that one too.
    if (!sent.domain().startsWith('.'))
        sent.setDomain({});
    pages_.setCookie(sent, originOf(*current));
}

void CookieMirror::pagesAdded(const QNetworkCookie& cookie)
{
    const QByteArray id = identity(cookie);
    QByteArrayList& echoes = echoes_[id];
    if (const auto echo = echoes.indexOf(cookie.value()); echo >= 0)
        return echoes.remove(0, echo + 1);
    echoes.clear();
    mirrored_[id] = cookie;
    CookieJar::shared().insert(cookie);
}

void CookieMirror::pagesRemoved(const QNetworkCookie& cookie)
{
    // Replacing a cookie reports its removal first.
    const QByteArray id = identity(cookie);
    if (echoes_.value(id).isEmpty() && mirrored_.remove(id))
        CookieJar::shared().remove(cookie);
}
