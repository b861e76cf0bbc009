#include "standin/StandIn.h"
#include "standin/protocols/EventLog.h"
#include "standin/protocols/LoginService.h"

void standin::addProtocols(StandIn& server)
{
    server.add<EventLog>();
    server.add<LoginService>();
}
