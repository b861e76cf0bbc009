#include "core/WorkQueues.h"

SerialQueue& workQueue()
{
    static auto* const queue = new SerialQueue("work");
    return *queue;
}

SerialQueue& lowPriorityQueue()
{
    static auto* const queue = new SerialQueue("low priority");
    return *queue;
}
