#pragma once

#include "testsupport/Printers.h"

#include <chrono>
#include <functional>
#include <gmock/gmock.h>
#include <optional>

/// Runs the main loop until `condition` holds; false when it still does not after `limit`.
[[nodiscard]] bool waitUntil(const std::function<bool()>& condition,
                             std::chrono::milliseconds limit = std::chrono::seconds(30));

/// Lets the serial queues and the main loop work off what has been handed to them, and what that hands on. Neither
/// timers nor requests are waited for.
void settle();

/// Starts a call that answers later and waits for the answer; throws, failing the test, when none comes.
///
///     const auto response = answerOf<Http::Response>([&](auto done) { Http::get(Owner::app(), url, done); });
template <class Answer>
Answer answerOf(auto start)
{
    const auto answer = std::make_shared<std::optional<Answer>>();
    start([answer](Answer given) { *answer = std::move(given); });
    if (!waitUntil([&] { return answer->has_value(); }))
        throw std::runtime_error("no answer came");
    return std::move(**answer);
}
