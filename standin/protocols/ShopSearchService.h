#pragma once

#include "standin/StandIn.h"

namespace standin {

/// The store's search, with its suggestions and what others look for. It goes by titles, authors and summaries.
class ShopSearchService {
public:
    explicit ShopSearchService(StandIn& server);
};

} // namespace standin
