#pragma once

#include <QString>

/// An account belongs to the servers that were set when it logged in. One that is set later learns nothing of it.
/// Usable on any thread.
namespace AccountServers {

/// The account has logged in at the servers that are set now.
void note(const QString& account);

/// Whether the account belongs to every server that is set now.
bool mayHearOf(const QString& account);

/// What requests may say of the account that is logged in, and of the last one. Empty when they may say nothing.
QString userId();
QString nickname();
QString lastLoginUser();

} // namespace AccountServers
