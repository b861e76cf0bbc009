#include "standin/StandIn.h"
#include "standin/protocols/EventLog.h"

void standin::addProtocols(StandIn& server)
{
    server.add<EventLog>();
}
