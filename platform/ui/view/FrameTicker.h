#pragma once

#include "core/Lifetime.h"

#include <QElapsedTimer>
#include <QTimer>

/// Sixty steps a second, whatever the display does: for movements that are reckoned in steps and not in time.
///
/// A late beat makes up for a few steps that it has missed. A step may stop the ticker, or destroy it.
class FrameTicker {
public:
    FrameTicker();

    void start(std::function<void()> step);
    void stop();
    bool isActive() const { return timer_.isActive(); }

private:
    void beat();

    QTimer timer_;
    QElapsedTimer clock_;
    qint64 stepsTaken_ = 0;
    std::function<void()> step_;
    Lifetime run_;
};
