#pragma once

#include "core/Http.h"

/// What a service says when it refuses a request, which may be nothing; null when it has not refused. Some services do
/// so with status 200 and an error in the answer.
std::optional<QString> refusalIn(const Http::Response& response);
