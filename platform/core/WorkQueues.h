#pragma once

#include "core/SerialQueue.h"

/// The app-wide queue for slow work.
SerialQueue& workQueue();
/// The second one, for work that can wait and must not hold up the first.
SerialQueue& lowPriorityQueue();
