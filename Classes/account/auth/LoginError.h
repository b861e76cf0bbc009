#pragma once

#include "core/Http.h"

#include <QJsonObject>

enum class LoginError {
    // The server has looked at the credentials and said no.
    TooManyAttempts,
    UnknownUser,
    AccountLocked,
    WrongPassword,
    ServerTrouble,
    Refused,

    SessionExpired,
    /// The answer was not one of the account service.
    BadReply,
    NoAnswer,
    Certificate,
    Offline,
    NoServer,
};

/// Why an answer brought no login.
LoginError loginErrorOf(const Http::Response& response);

/// One plain sentence for the person who tried.
QString describe(LoginError error);
