#pragma once

#include "standin/StandIn.h"

namespace standin {

/// The message centre's list at /carvile/act?m=msg: a study tip for each of the last weeks.
class MessageService {
public:
    explicit MessageService(StandIn& server);
};

} // namespace standin
