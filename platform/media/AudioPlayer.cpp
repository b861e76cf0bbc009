#include "media/AudioPlayer.h"

#include "core/MainQueue.h"
#include "media/MediaSystem.h"
#include "media/private/Playback.h"

AudioPlayer::AudioPlayer() = default;

AudioPlayer::~AudioPlayer()
{
    stop();
}

void AudioPlayer::play(const QByteArray& audio)
{
    stop();
    playing_ = true;
    if (audio.isEmpty())
        return finish(false);
    MediaSystem::whenReady(sound_, [this, audio] { open(audio); });
}

void AudioPlayer::open(const QByteArray& audio)
{
    const QByteArray uri = "data:;base64," + audio.toBase64();
    playback_ = std::make_unique<Playback>(uri, Playback::Time(), [this](Playback::Event event) {
        if (event != Playback::Event::Opened)
            return finish(event == Playback::Event::Finished);
        if (!std::exchange(started_, true) && onStarted)
            onStarted();
    });
}

void AudioPlayer::stop()
{
    sound_.renewLifetime();
    playing_ = started_ = false;
    playback_.reset();
}

void AudioPlayer::finish(bool played)
{
    MainQueue::post(sound_, [this, played] {
        stop();
        if (onFinished)
            onFinished(played);
    });
}
