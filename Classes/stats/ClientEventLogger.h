#pragma once

#include "core/SerialQueue.h"
#include "database/KLDatabase.h"
#include "stats/ClientEvent.h"

/// Keeps usage events and uploads them in batches: a little after the first event of an empty store, at once when many
/// wait, and at the first event of a new day. Callable from any thread; the work is done on a queue of its own.
class ClientEventLogger {
public:
    static ClientEventLogger& sharedInstance();

    explicit ClientEventLogger(std::chrono::milliseconds firstUploadDelay = std::chrono::seconds(15));

    void logEvent(const ClientEvent& event);
    /// Sends one event now, without storing it or trying again.
    void postInstant(const ClientEvent& event);
    /// The same in the query of a plain request, which has no room for the extra keys.
    void postNow(const ClientEvent& event);

private:
    void store(const ClientEvent& event);
    void post();
    void postLater();
    void addDailyLog();

    const std::chrono::milliseconds firstUploadDelay_;
    KLDatabase database_;
    bool isPosting_ = false;
    Lifetime delayedPost_;
    Lifetime lifetime_;
    SerialQueue queue_{"events"};
};
