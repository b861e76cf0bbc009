#pragma once

#include <QByteArray>

/// What the desktop gives to a program that a person has just started: with it a window may come to the front, once.
/// So it is handed on to whoever has that window, and to no program that is started later.
namespace StartToken {

/// The variable that holds it, on Wayland too.
constexpr auto kVariable = "DESKTOP_STARTUP_ID";

/// That of this process, which then has none any more. Empty when it was started from a terminal, say.
QByteArray take();

} // namespace StartToken
