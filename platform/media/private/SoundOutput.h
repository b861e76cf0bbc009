#pragma once

#include "media/private/FrameSource.h"

#include <QAudioOutput>
#include <QMediaPlayer>

#include <chrono>

/// Qt's player, joined to the loudspeaker and safe to delete at any time. Each sound needs one of its own: a reused
/// one reports the former sound's end and errors under the new one.
class SoundOutput : public QMediaPlayer {
public:
    /// Bytes that are neither played nor refused would leave the player busy for ever.
    static constexpr std::chrono::seconds kLongestStart{15};

    SoundOutput()
    {
        setAudioOutput(new QAudioOutput(this));
        FrameSource::followDevices();
    }

    ~SoundOutput() override
    {
        disconnect(this);
        // The decoder's threads read on until the source is taken away, and crash when the player goes first.
        setSource({});
    }
};
