#pragma once

#include "core/SerialQueue.h"

/// Where the ads' files are written and their pictures decoded, so that no lookup ever waits behind an ad.
inline SerialQueue& adQueue()
{
    static auto* const queue = new SerialQueue("ads");
    return *queue;
}
