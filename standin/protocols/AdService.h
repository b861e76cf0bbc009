#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Ads for the stand-in's own book store: their lists and logs at /imp/request.s, their pictures and pages under /ads/,
/// and a text ad at /dp/ads. It has none of a kind until it is asked to.
class AdService {
public:
    struct Offer {
        bool banners = false;
        bool bootAd = false;
        bool animation = false;
    };

    explicit AdService(StandIn& server);

    Offer offer;

    /// What the home feed pins for the animation: its plan, or nothing.
    QJsonArray animationPlans(const QString& origin) const;
    /// How many impressions of each entity have been reported.
    const QMap<QString, int>& impressions() const { return impressions_; }

private:
    Reply list(const Request& request) const;
    Reply takeLog(const Request& request);

    QMap<QString, int> impressions_;
};

} // namespace standin
