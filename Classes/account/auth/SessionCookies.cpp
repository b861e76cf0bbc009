/*
 * Moves the two session cookies between three places: an answer of the account service, the shared
 * cookie store and the settings. Accepting an answer fills the store and then the saved copies;
 * restoring goes from the copies back to the store. The table of kinds drives all of it, so names,
 * setting keys and loops stay in step.
 */
#include "auth/SessionCookies.h"

#include "core/CookieJar.h"
#include "core/Setting.h"
#include "settings/Servers.h"

namespace {

struct Kind {
    const char* name;
    const char* keyPrefix;

    // Joins prefix and part into the key of a setting, such as kDictSess_domain.
    template <class T = QString>
    Setting<T> part(const char* part) const
    {
        return Setting<T>(QString(keyPrefix) + '_' + part);
    }
};

constexpr Kind kKinds[] = {{"DICT_SESS", "kDictSess"}, {"DICT_LOGIN", "kDictLogin"}};

// Goes by name alone, so removal takes in a cookie of that name from whatever host.
bool isOfSession(const QNetworkCookie& cookie)
{
    return SessionCookies::names().contains(cookie.name());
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
    kind.part("domain").set(cookie.domain());
    kind.part("path").set(cookie.path());
    kind.part<bool>("secure").set(cookie.isSecure());
    kind.part<bool>("httponly").set(cookie.isHttpOnly());
    kind.part("value").set(QString::fromLatin1(cookie.value()));
}

QNetworkCookie savedCopy(const Kind& kind)
{
    QNetworkCookie cookie(kind.name, kind.part("value")().toLatin1());
    cookie.setDomain(kind.part("domain")());
    cookie.setPath(kind.part("path")());
    cookie.setSecure(kind.part<bool>("secure")());
    cookie.setHttpOnly(kind.part<bool>("httponly")());
    return cookie;
}

} // namespace

QByteArrayList SessionCookies::names()
{
    QByteArrayList names;
    std::ranges::transform(kKinds, std::back_inserter(names), &Kind::name);
    return names;
}

void SessionCookies::accept(const Http::Response& response)
{
    // The held cookies must enter the store first, each under the address it came from, because
    // the loop below looks them up there by the service's address.
    for (const auto& [cookie, from] : response.heldCookies)
        CookieJar::shared().setFromUrl({cookie}, from);

    for (const Kind& kind : kKinds) {
        auto cookie = inStore(kind);
        // A cookie the store does not offer leaves its earlier copy as it was.
        if (!cookie)
            continue;
        // Unless plain HTTP has been asked for, no link to it can draw the session into the open.
        if (Servers::address(Server::Dictionary).startsWith("https:")) {
            // Set before the copy is saved, so that the flag also survives a restore.
            cookie->setSecure(true);
            CookieJar::shared().insert(*cookie);
        }
        saveCopy(kind, *cookie);
    }
}

void SessionCookies::restore()
{
    // Emptying the store comes before the check, so a missing copy leaves neither cookie behind
    // instead of half a session.
    withhold();
    if (std::ranges::any_of(kKinds, [](const Kind& kind) { return savedCopy(kind).value().isEmpty(); }))
        return;
    for (const Kind& kind : kKinds)
        CookieJar::shared().insert(savedCopy(kind));
}

void SessionCookies::withhold()
{
    CookieJar::shared().removeIf(isOfSession);
}

void SessionCookies::clear()
{
    withhold();
    for (const Kind& kind : kKinds) {
        // This list must name each part that saveCopy() writes, or the remainder outlives the
        // session.
        for (const char* part : {"value", "domain", "path", "secure", "httponly"})
            kind.part(part).clear();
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
