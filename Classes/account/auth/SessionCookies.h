#pragma once

#include "core/Http.h"

/// The two cookies that carry a session to the wordbook's server, the store and web pages. They live in the shared
/// cookie store; copies in the user defaults, which only their owner can read, bring them back at the next launch.
namespace SessionCookies {

/// For `Http::Request::holdsCookies`.
QByteArrayList names();

/// Takes those that were held from a successful answer of the account service, and copies them.
void accept(const Http::Response& response);

/// Makes the store hold what the copies say: both cookies, or neither.
void restore();

/// Takes the cookies out of the store and keeps their copies.
void withhold();

/// Removes the cookies and their copies.
void clear();

/// Their names and values; empty unless both are there.
Http::Headers asHeaders();

} // namespace SessionCookies
