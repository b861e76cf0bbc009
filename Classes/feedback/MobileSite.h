#pragma once

#include "core/Lifetime.h"
#include "feedback/AppUpdateInfoParser.h"

#include <QString>

/// The requests to the makers' site. Each answer is broadcast, a failure with its status under "errorInfo" (0 when
/// nothing came), and then goes to whoever asked, who so never takes another's answer for their own.
namespace MobileSite {

enum class Outcome {
    Taken,
    Failed,
    /// It may have been taken.
    Unanswered,
};

using Done = std::function<void(Outcome)>;

/// Stands for "no score" where one from 0 to 10 is expected.
inline constexpr int kNoScore = -1;

struct FeedbackEvent {
    QString suggestion;
    /// A number to be reached at, in spite of the name that the server knows it by.
    QString email;
    /// What to call the writer.
    QString contact;
    int nps = kNoScore;

    bool operator==(const FeedbackEvent&) const = default;
};

struct NPSEvent {
    int score;
};

/// Asks for the newest version.
struct AppUpdateInfoEvent {};

bool isConfigured();
void send(Owner owner, const FeedbackEvent& feedback, Done done);
void send(Owner owner, NPSEvent survey, Done done);
/// Nothing when the check has failed.
void send(Owner owner, AppUpdateInfoEvent, std::function<void(const std::optional<AppUpdateInfo>&)> done);

} // namespace MobileSite
