/*
 * Resolves a server's address afresh on every call, from the environment and the stored settings;
 * nothing is cached here, so a change holds from the next call on. The lookups all end in
 * baseOf(), which picks the first source with a text and checks it. load() and setAddress() finish
 * with updateReachability(), and other code that changes the dictionary server's address must do
 * the same.
 */
#include "settings/Servers.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "core/Setting.h"

#include <QHostAddress>

namespace {

// The names make up the setting keys and, in capitals, the environment variables, so renaming one
// loses the stored address. nameOf() uses its search result unchecked: each Server needs an entry.
constexpr std::pair<Server, const char*> kNames[] = {
    {Server::Dictionary, "dictionary"}, {Server::Translation, "translation"}, {Server::Login, "login"},
    {Server::Store, "store"},           {Server::MobileSite, "mobile"},       {Server::Ads, "ads"},
    {Server::AdsTest, "ads_test"},      {Server::Reading, "reading"},         {Server::StoreTest, "store_test"},
};

QByteArray nameOf(Server server)
{
    return std::ranges::find(kNames, server, &std::pair<Server, const char*>::first)->second;
}

Setting<QString> storedAddress(Server server)
{
    return Setting<QString>("default_key_server_" + nameOf(server));
}

QUrl parsed(const QString& address)
{
    const QUrl url(address.contains("://") ? address.trimmed() : "https://" + address.trimmed(), QUrl::StrictMode);
    // url() appends a path to this address as text, and a query or fragment would swallow it.
    const bool usable = Http::isWebAddress(url) && !url.hasQuery() && !url.hasFragment() && url.userInfo().isEmpty();
    return usable ? url : QUrl();
}

QUrl baseOf(Server server)
{
    for (const QString& address :
         {qEnvironmentVariable("KEMLIN_SERVER_" + nameOf(server).toUpper()), qEnvironmentVariable("KEMLIN_SERVER"),
          storedAddress(server)(), storedAddress(Server::Dictionary)()}) {
        if (address.isEmpty())
            continue;
        // The first text decides even when it is malformed: the result is then empty, and no later
        // source is tried.
        QUrl url = parsed(address);
        if (server == Server::Login && !url.isEmpty())
            url.setScheme("https");
        return url;
    }
    return {};
}

void updateReachability()
{
    const QString host = baseOf(Server::Dictionary).host();
    // A name such as "localhost" gives a null QHostAddress, which is no loopback, hence the
    // separate test.
    Reachability::setServerIsLocal(host == "localhost" || QHostAddress(host).isLoopback());
}

} // namespace

void Servers::load()
{
    if (const auto pem = Files::read(qEnvironmentVariable("KEMLIN_TRUSTED_CA")))
        Http::trustAlso(*pem);
    updateReachability();
}

QString Servers::address(Server server)
{
    QString text = baseOf(server).toString(QUrl::FullyEncoded);
    while (text.endsWith('/'))
        text.chop(1);
    return text;
}

bool Servers::setAddress(Server server, const QString& address)
{
    if (address.trimmed().isEmpty())
        storedAddress(server).clear();
    else if (const QUrl url = parsed(address); !url.isEmpty())
        storedAddress(server).set(url.toString());
    else
        return false;
    // Before the notice, so that its receivers find the reachability up to date.
    updateReachability();
    NotificationCenter::post(kChanged);
    return true;
}

QUrl Servers::url(Server server, const QString& pathAndQuery)
{
    const QString base = address(server);
    return base.isEmpty() || !pathAndQuery.startsWith('/') ? QUrl() : QUrl(base + pathAndQuery);
}

bool Servers::isOn(Server server, const QUrl& url)
{
    const QUrl base = baseOf(server);
    return !base.isEmpty() && Http::originOf(base) == Http::originOf(url);
}

QStringList Servers::origins()
{
    QStringList origins;
    for (const auto& [server, name] : kNames) {
        if (const QUrl base = baseOf(server); !base.isEmpty())
            origins.append(Http::originOf(base));
    }
    origins.removeDuplicates();
    return origins;
}

bool Servers::isOwn(const QUrl& url)
{
    return std::ranges::any_of(kNames, [&](const auto& entry) { return isOn(entry.first, url); });
}
