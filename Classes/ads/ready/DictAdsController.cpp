/*
 * Hands out the held text at once and fetches a new one in the background, when the clock hour has
 * changed or no text is held.
 */
#include "adsready/DictAdsController.h"

#include "core/Clock.h"
#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "settings/Servers.h"

namespace {

QString currentHour()
{
    return Clock::now().toString("yyyyMMddHH");
}

} // namespace

bool DictAdsController::needRequestAds() const
{
    return lastAdHour_ != currentHour();
}

QString DictAdsController::requestAds(int dictNum)
{
    if (isLoadingAds_ || (!needRequestAds() && !adsText_.isEmpty()))
        return adsText_;
    // Noted before the answer is known: if the request fails, a held text stays until the next
    // hour, while without one the next call asks again.
    lastAdHour_ = currentHour();
    isLoadingAds_ = true;
    const QString request = QString("/dp/ads?adPos=%1&type=text&dictNum=%2").arg(adPos_).arg(dictNum);
    Http::get(lifetime_, Servers::url(Server::Dictionary, request), [this](const Http::Response& response) {
        isLoadingAds_ = false;
        if (!response.ok())
            return;
        adsText_ = response.text();
        NotificationCenter::post(kLoadAdsSuccess, {{"adPos", adPos_}});
    });
    return adsText_;
}
