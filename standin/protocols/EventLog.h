#pragma once

#include "standin/StandIn.h"

namespace standin {

/// Takes usage events at /appapi/log, in batches or one by one.
class EventLog {
public:
    explicit EventLog(StandIn& server);

    /// The events that were accepted, in the order of arrival.
    const QList<QJsonObject>& events() const { return events_; }

private:
    Reply take(const Request& request);

    QList<QJsonObject> events_;
};

} // namespace standin
