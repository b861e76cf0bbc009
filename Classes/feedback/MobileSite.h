#pragma once

#include "core/Lifetime.h"

#include <QString>

/// What people tell the makers. Each answer goes to whoever asked, and says whether the server has taken it.
namespace MobileSite {

using Done = std::function<void(bool taken)>;

/// Stands for "no score" where one from 0 to 10 is expected.
inline constexpr int kNoScore = -1;

struct FeedbackEvent {
    QString suggestion;
    /// A number to be reached at, in spite of the name that the server knows it by.
    QString email;
    /// What to call the writer.
    QString contact;
    int nps = kNoScore;
};

struct NPSEvent {
    int score;
};

bool isConfigured();
void send(Owner owner, const FeedbackEvent& feedback, Done done);
void send(Owner owner, NPSEvent survey, Done done);

} // namespace MobileSite
