/*
 * Thin functions over the shared `BRAPIManager` and `PeerApps`, so that an app can register, send
 * messages and pass on incoming links without touching either.
 */
#pragma once

#include "share/base/PeerApps.h"
#include "share/brelo/BRAPIManager.h"

/// All that an app needs to speak to Brelo.
namespace BRApi {

/// Before any message is made.
inline void registerApp(const QString& appID)
{
    BRAPIManager::sharedManager().registerApp(appID);
}

inline bool isBRAppInstalled()
{
    return PeerApps::canOpen(PeerApps::kBrelo);
}

// Asks for a different scheme than `isBRAppInstalled`; requests to share are opened under this
// one.
inline bool isBRAppSupportApi()
{
    return PeerApps::canOpen(PeerApps::kBreloApi);
}

inline bool openBRApp()
{
    return PeerApps::openURL(BRAPIManager::urlForOpenBrelo());
}

inline bool handleOpenURL(const QString& link, BRApiDelegate& delegate)
{
    return BRAPIManager::sharedManager().handleOpenURL(link, delegate);
}

// The manager works on its own copy, so checking leaves the caller's request unchanged.
bool sendReq(const std::derived_from<BRBaseReq> auto& request)
{
    return BRAPIManager::sharedManager().send(request);
}

bool sendResp(const std::derived_from<BRBaseResp> auto& response)
{
    return BRAPIManager::sharedManager().send(response);
}

} // namespace BRApi
