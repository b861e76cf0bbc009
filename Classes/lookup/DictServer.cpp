#include "lookup/DictServer.h"

#include "settings/Servers.h"
#include "stats/StatManager.h"

QUrl DictServer::url(const QString& pathAndQuery)
{
    return withCommonParameters(Servers::url(Server::Dictionary, pathAndQuery));
}

QUrl DictServer::withCommonParameters(QUrl url)
{
    if (url.isEmpty() || !url.isValid())
        return {};
    const QString common = StatManager::sharedInstance().commonParam();
    url.setQuery(url.hasQuery() ? url.query(QUrl::FullyEncoded) + common : common.mid(1));
    return url;
}
