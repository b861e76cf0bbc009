#pragma once

#include "standin/Exchange.h"

namespace standin {

/// A plain page for a phone's screen. `body` is HTML.
Reply plainPage(const QString& title, const QString& body);

/// Asks whether the app may post; its form comes back to the same address, with "agree" set for yes.
Reply consentPage(const QString& service);

QString randomId();

} // namespace standin
