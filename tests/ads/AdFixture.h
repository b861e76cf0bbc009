#pragma once

#include "ads/client/KLAdsManager.h"
#include "standin/protocols/AdService.h"
#include "testapp/AppTest.h"

inline constexpr auto kAdPath = "/imp/request.s";

class AdFixture : public OnlineAppTest {
protected:
    void offer(standin::AdService::Offer offer)
    {
        server.with<standin::AdService>([&](auto& ads) { ads.offer = offer; });
    }

    int impressions(const QString& entity)
    {
        return server.with<standin::AdService>([&](auto& ads) { return ads.impressions().value(entity); });
    }

    /// One check, to its end.
    void check()
    {
        const auto former = manager.onAdsAreDownloaded;
        bool ended = false;
        manager.onAdsAreDownloaded = [&] {
            ended = true;
            if (former)
                former();
        };
        manager.timerFired();
        EXPECT_TRUE(waitUntil([&] { return ended; }));
        manager.onAdsAreDownloaded = former;
        settle();
    }

    KLAdsManager& manager = KLAdsManager::sharedInstance();
};
