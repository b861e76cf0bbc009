#include "auth/SessionCookies.h"

#include "core/CookieJar.h"
#include "core/UserDefaults.h"
#include "settings/Servers.h"

namespace {

struct Kind {
    const char* name;
    const char* keyPrefix;

    QString key(const char* part) const { return QString(keyPrefix) + '_' + part; }
};

constexpr Kind kKinds[] = {{"DICT_SESS", "kDictSess"}, {"DICT_LOGIN", "kDictLogin"}};

bool isOfSession(const QNetworkCookie& cookie)
{
    return std::ranges::any_of(kKinds, [&](const Kind& kind) { return cookie.name() == kind.name; });
}

QUrl serviceUrl()
{
    return Servers::url(Server::Login, "/login/acc/");
}

/// By address, not by name alone: any web page may set a cookie of the same name for its own host.
std::optional<QNetworkCookie> inStore(const Kind& kind)
{
    for (const auto& cookie : CookieJar::shared().cookiesFor(serviceUrl())) {
        if (cookie.name() == kind.name && !cookie.value().isEmpty())
            return cookie;
    }
    return std::nullopt;
}

void saveCopy(const Kind& kind, const QNetworkCookie& cookie)
{
    auto& defaults = UserDefaults::standard();
    defaults.set(kind.key("domain"), cookie.domain());
    defaults.set(kind.key("path"), cookie.path());
    defaults.set(kind.key("secure"), cookie.isSecure());
    defaults.set(kind.key("httponly"), cookie.isHttpOnly());
    defaults.set(kind.key("value"), QString::fromLatin1(cookie.value()));
}

QNetworkCookie savedCopy(const Kind& kind)
{
    const auto& defaults = UserDefaults::standard();
    QNetworkCookie cookie(kind.name, defaults.text(kind.key("value")).toLatin1());
    cookie.setDomain(defaults.text(kind.key("domain")));
    cookie.setPath(defaults.text(kind.key("path")));
    cookie.setSecure(defaults.flag(kind.key("secure")));
    cookie.setHttpOnly(defaults.flag(kind.key("httponly")));
    return cookie;
}

} // namespace

void SessionCookies::accept(const Http::Response& response)
{
    // Qt hands over several Set-Cookie headers as the lines of one.
    for (const QByteArray& line : response.header("Set-Cookie").split('\n'))
        CookieJar::shared().setFromUrl(QNetworkCookie::parseCookies(line), serviceUrl());

    for (const Kind& kind : kKinds) {
        auto cookie = inStore(kind);
        if (!cookie)
            continue;
        // Unless plain HTTP has been asked for, no link to it can draw the session into the open.
        if (Servers::address(Server::Dictionary).startsWith("https:")) {
            cookie->setSecure(true);
            CookieJar::shared().insert(*cookie);
        }
        saveCopy(kind, *cookie);
    }
}

void SessionCookies::restore()
{
    CookieJar::shared().removeIf(isOfSession);
    if (std::ranges::any_of(kKinds, [](const Kind& kind) { return savedCopy(kind).value().isEmpty(); }))
        return;
    for (const Kind& kind : kKinds)
        CookieJar::shared().insert(savedCopy(kind));
}

void SessionCookies::clear()
{
    CookieJar::shared().removeIf(isOfSession);
    for (const Kind& kind : kKinds) {
        for (const char* part : {"value", "domain", "path", "secure", "httponly"})
            UserDefaults::standard().remove(kind.key(part));
    }
}

Http::Headers SessionCookies::asHeaders()
{
    Http::Headers headers;
    for (const Kind& kind : kKinds) {
        const auto cookie = inStore(kind);
        if (!cookie)
            return {};
        headers.append({cookie->name(), cookie->value()});
    }
    return headers;
}
