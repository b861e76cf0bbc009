/*
 * Builds the ad addresses on request from the server settings and StatManager's request text, so a
 * changed server or mode takes effect with the next call.
 */
#include "ads/client/AdServer.h"

#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/StatManager.h"
#include "ui/view/Theme.h"

namespace {

// The slot is a ready piece of the request, to which StatManager adds the rest.
QUrl listUrl(const QString& slot)
{
    const QSizeF screen(Metric::screenWidth, Metric::screenHeight);
    return Servers::url(AdServer::testMode() ? Server::AdsTest : Server::Ads,
                        StatManager::sharedInstance().adListRequest(slot, screen));
}

} // namespace

// Asks about the usual server even in test mode.
bool AdServer::isConfigured()
{
    return Servers::isConfigured(Server::Ads);
}

QString AdServer::address()
{
    return Servers::address(Server::Ads);
}

bool AdServer::testMode()
{
    return DictSettings::sharedInstance().debugMode();
}

QUrl AdServer::bootAdUrl()
{
    return listUrl("memberid=420&strategy=preAd");
}

QUrl AdServer::bannerAdUrl()
{
    return listUrl("memberid=440&strategy=newAd");
}

QUrl AdServer::logAdUrl()
{
    return Servers::url(Server::Ads, StatManager::sharedInstance().adLogRequest());
}
