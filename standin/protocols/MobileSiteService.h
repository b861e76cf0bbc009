#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Names the newest version at /softupdate, and takes opinions at /feedback and scores at /requestlog.
class MobileSiteService {
public:
    explicit MobileSiteService(StandIn& server);

    /// Otherwise the newest version is the one that asks.
    bool hasUpdate = false;

private:
    Reply softUpdate(const Request& request) const;
};

} // namespace standin
