#pragma once

#include <QDateTime>
#include <QTimeZone>

#include <chrono>

/// The wall clock and the time zone, which tests can set. Usable on any thread. Timers do not follow it.
namespace Clock {

/// Milliseconds since 1970.
qint64 milliseconds();
/// Seconds since 1970.
double seconds();
/// In the local time zone.
QDateTime now();
QDate today();
/// A moment, given in milliseconds since 1970, in the local time zone.
QDateTime local(qint64 milliseconds);
/// Reads a local time in one of QDateTime's formats; invalid when the text does not fit.
QDateTime parse(const QString& text, const QString& format);
QTimeZone timeZone();

/// Stops the clock at `moment`.
void set(const QDateTime& moment);
/// Moves the clock, stopped or running.
void advance(std::chrono::milliseconds span);
void setTimeZone(const QTimeZone& zone);
/// Back to the system's time and zone.
void reset();

} // namespace Clock
