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
        Listener listener;
        // Takes the delegate's place before the timer fires, so the end cannot be missed, and
        // passes the call on to the former delegate.
        listener.former = std::exchange(manager.delegate, &listener);
        manager.timerFired();
        EXPECT_TRUE(waitUntil([&] { return listener.ended; }));
        // Must be put back before the listener goes out of scope, or the manager would keep a
        // dangling pointer.
        manager.delegate = listener.former;
        settle();
    }

    KLAdsManager& manager = KLAdsManager::sharedInstance();

private:
    struct Listener : KLAdsDelegate {
        void KLAdsAreDownloaded() override
        {
            ended = true;
            if (former)
                former->KLAdsAreDownloaded();
        }

        KLAdsDelegate* former = nullptr;
        bool ended = false;
    };
};
