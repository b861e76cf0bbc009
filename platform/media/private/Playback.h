#pragma once

#include "core/Lifetime.h"

#include <QByteArray>

#include <chrono>
#include <optional>

struct _GstElement;

/// One sound on its way to whatever loudspeaker the system uses just now, until it is destroyed. Main thread only;
/// MediaSystem must be ready.
///
/// It cannot pause: a stream that waits before its first sound stays silent for as long again, and one that waits
/// later does not move to headphones that are plugged in meanwhile. Whoever goes on makes a new one.
class Playback {
public:
    using Time = std::chrono::milliseconds;
    enum class Event {
        Opened, ///< the bytes proved to be sound; again whenever the duration has been corrected
        Finished,
        Interrupted, ///< the sound system has gone, or does not answer
        Failed,
    };

    /// Plays from `start` on; without one it only finds out the duration. Events come from the main loop, and may
    /// delete the object.
    Playback(const QByteArray& uri, std::optional<Time> start, std::function<void(Event)> report);
    ~Playback();

    /// Nothing before it sounds.
    std::optional<Time> position() const;
    /// Zero until it is known.
    Time duration() const;

private:
    void begin();
    void end();
    void listen();
    void take(Event event, bool canMove);
    void goTo(Time position);

    const QByteArray uri_;
    const bool isSilent_;
    const Time start_;
    _GstElement* player_ = nullptr;
    /// Where it has yet to go.
    Time ahead_{};
    bool canMove_ = false;
    bool isOpen_ = false;
    const std::function<void(Event)> report_;
    /// That of one player: GStreamer's gets stuck at times, and is replaced then.
    Lifetime attempt_;
    Lifetime lifetime_;
};
