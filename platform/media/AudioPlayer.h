#pragma once

#include "core/Lifetime.h"

#include <QByteArray>

#include <functional>
#include <memory>

class Playback;

/// Plays one sound at a time from memory. The sound system is slow to start, so it starts with the first sound.
class AudioPlayer {
public:
    AudioPlayer();
    ~AudioPlayer();

    /// Replaces the sound that is playing. Exactly one `onFinished` follows, never inside this call, unless the sound
    /// is stopped or replaced first.
    void play(const QByteArray& audio);
    void stop();
    /// From `play` until the sound ends, fails or is stopped.
    bool isPlaying() const { return playing_; }

    /// The bytes proved to be sound and are being played.
    std::function<void()> onStarted;
    std::function<void(bool played)> onFinished;

private:
    void open(const QByteArray& audio);
    void finish(bool played);

    std::unique_ptr<Playback> playback_;
    bool playing_ = false;
    bool started_ = false;
    Lifetime sound_;
};
