#pragma once

#include "core/Lifetime.h"

#include <QString>

/// Signs the addresses of the movie-ticket partner, whose pages then know who is logged in.
namespace KLSignControllerForQwoTavu {

/// Whether the address is the configured partner's, over https, and there are a key and a session to sign with.
bool signs(const QString& address);

/// Checks the session first. The address comes back unchanged when anything is missing.
void getLoginedUrl(Owner owner, const QString& address, std::function<void(const QString&)> done);

/// Takes the login out of the partner's addresses in a text that others will see. They may carry it on from a signed
/// one, and it lets anybody in as this person.
QString withoutLogin(const QString& text);

/// The first id that is ever seen is kept; false for any other.
bool checkDeviceId(const QString& deviceId);

/// Empty when an id is.
QString signedStringByDeviceId(const QString& deviceId, const QString& accountId);

} // namespace KLSignControllerForQwoTavu
