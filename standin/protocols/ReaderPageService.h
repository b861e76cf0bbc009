#pragma once

#include "standin/StandIn.h"

namespace standin {

/// What the reader opens in its browser: a search at /html/search.atom, the agreement at /agree/iphone, and the
/// translation of a sentence at /dp/fy.
class ReaderPageService {
public:
    explicit ReaderPageService(StandIn& server);
};

} // namespace standin
