/*
 * Remembers for each account which server origins it has been noted with, and gives out its id and
 * names accordingly. note adds the current origins to the stored list; the getters return an empty
 * string if mayHearOf finds a current origin missing there.
 */
#include "settings/AccountServers.h"

#include "settings/DictSettings.h"
#include "settings/Servers.h"

namespace {

Setting<QStringList> serversOf(const QString& account)
{
    return Setting<QStringList>("default_key_servers_for_" + account);
}

} // namespace

void AccountServers::note(const QString& account)
{
    QStringList servers = serversOf(account)() + Servers::origins();
    // Noting the same servers again leaves the list no longer than before.
    servers.removeDuplicates();
    serversOf(account).set(servers);
}

bool AccountServers::mayHearOf(const QString& account)
{
    const QStringList known = serversOf(account)();
    // One unknown origin is enough to refuse: an account noted with A alone is withheld once the
    // origins are A and B, until it is noted again.
    return std::ranges::all_of(Servers::origins(), [&](const QString& origin) { return known.contains(origin); });
}

QString AccountServers::userId()
{
    const QString account = DictSettings::sharedInstance().authUserId();
    return mayHearOf(account) ? account : QString();
}

QString AccountServers::nickname()
{
    const auto& settings = DictSettings::sharedInstance();
    return settings.isLoggedIn() && mayHearOf(settings.authUserId()) ? settings.authUserName() : QString();
}

QString AccountServers::lastLoginUser()
{
    const QString name = DictSettings::sharedInstance().lastLoginUser();
    // Until an account has been recorded as the last one, the nickname stands in for it.
    return name == nickname() || mayHearOf(name) ? name : QString();
}
