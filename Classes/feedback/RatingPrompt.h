#pragma once

#include "core/Lifetime.h"
#include "core/Setting.h"

/// Asks for a rating, once ever, after the app has been of use a number of times, and only if there is a place to
/// give one: the address in the environment's KEMLIN_RATING_ADDRESS, or else in the setting.
class RatingPrompt {
public:
    /// A suggestion was taken, or a translation shown.
    void userDidSignificantEvent();
    bool isDue() const;
    void ask();

private:
    QString address() const;

    const Setting<QString> address_{"default_key_rating_address"};
    const Setting<int> events_{"default_key_rating_events"};
    const Setting<bool> asked_{"default_key_rating_asked"};
    Lifetime lifetime_;
};
