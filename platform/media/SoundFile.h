#pragma once

#include "core/Lifetime.h"

#include <QString>

#include <chrono>

class Playback;

/// The sound of one file, with a position that can be moved. Main thread only.
///
/// It may be told to play and to seek at once: that happens as soon as the file has been opened. No callback comes
/// inside a call, and each of them may delete the object.
class SoundFile {
public:
    using Time = std::chrono::milliseconds;

    explicit SoundFile(const QString& path);
    ~SoundFile();

    /// The duration is known or has been corrected, or it has paused because the sound system has gone.
    std::function<void()> onChanged;
    /// It has played to its end, and stands at its start again.
    std::function<void()> onFinished;
    /// The file is missing, or no sound, or damaged further on. Comes once; nothing plays after it.
    std::function<void()> onFailed;

    void play();
    void pause();
    /// Kept within the sound.
    void seek(Time position);

    bool isPlaying() const { return playing_; }
    Time position() const;
    /// Zero until it is known.
    Time duration() const { return duration_; }

private:
    bool isReady() const { return duration_ > Time(); }
    void measure();
    void open(std::optional<Time> start);
    void updateDuration();
    void finish();
    void interrupt();
    void fail();

    const QString path_;
    /// Finds out the duration first, and is there again while it plays.
    std::unique_ptr<Playback> playback_;
    bool failed_ = false;
    bool playing_ = false;
    Time duration_{};
    /// Where it was last put. It moves later, and may land a little before that.
    Time sought_{};
    Lifetime lifetime_;
};
