#pragma once

#include "standin/Exchange.h"

#include <QJsonArray>

namespace standin {

/// The "len" entries that follow the one whose "id" is the request's "startId"; without one, the first.
Reply pageOf(const QJsonArray& entries, const Request& request);

} // namespace standin
