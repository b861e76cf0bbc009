/*
 * Checks that draining waits for jobs that other jobs post.
 */
#include "core/SerialQueue.h"

#include <gtest/gtest.h>

TEST(SerialQueue, AllAreDoneOnlyWhenWhatTheirJobsHandedOnIsToo)
{
    SerialQueue even("even");
    SerialQueue odd("odd");
    std::atomic<int> handedOn = 0;
    const std::function<void()> handOn = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        // Odd counts go to odd and even ones to even, so the job changes queues until the tenth
        // run posts nothing.
        if (const int count = ++handedOn; count < 10)
            (count % 2 == 0 ? even : odd).post(handOn);
    };
    even.post(handOn);
    EXPECT_TRUE(SerialQueue::drainAll(std::chrono::seconds(30)));
    EXPECT_EQ(handedOn, 10);
}
