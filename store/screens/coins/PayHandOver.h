#pragma once

#include "core/Lifetime.h"

/// Sends a person to a pay page in the system's browser, logged in there as they are here.
class PayHandOver {
public:
    enum class Outcome { Opened, NotLoggedIn, NoTicket };

    /// Does nothing while one is under way. `done` is never called inside this call.
    void open(const QUrl& payPage, std::function<void(Outcome)> done);
    bool isUnderWay() const { return underWay_; }
    /// For a screen that is left meanwhile: no browser opens out of the blue.
    void cancel();

private:
    bool underWay_ = false;
    Lifetime lifetime_;
};
