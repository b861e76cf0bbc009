#include "media/AudioPlayer.h"

#include "core/MainQueue.h"
#include "media/MediaSystem.h"
#include "media/private/SoundOutput.h"

#include <QBuffer>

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
    player_ = std::make_unique<SoundOutput>();
    QMediaPlayer* player = player_.get();
    auto* source = new QBuffer(player);
    source->setData(audio);
    source->open(QIODevice::ReadOnly);

    QObject::connect(player, &QMediaPlayer::errorOccurred, player, [this] { finish(false); });
    QObject::connect(player, &QMediaPlayer::mediaStatusChanged, player,
                     [this, started = false](QMediaPlayer::MediaStatus status) mutable {
                         if (status == QMediaPlayer::InvalidMedia) {
                             finish(false);
                         } else if (status == QMediaPlayer::EndOfMedia) {
                             finish(started);
                         } else if (!started && player_->hasAudio()) {
                             started = true;
                             if (onStarted)
                                 MainQueue::post(sound_, onStarted);
                         }
                     });
    MainQueue::after(sound_, SoundOutput::kLongestStart, [this] {
        if (!player_->hasAudio())
            finish(false);
    });
    // Without an address of some kind the player takes a device for no source at all.
    player->setSourceDevice(source, QUrl("sound.mp3"));
    player->play();
}

void AudioPlayer::stop()
{
    sound_.renewLifetime();
    playing_ = false;
    player_.reset();
}

void AudioPlayer::finish(bool played)
{
    MainQueue::post(sound_, [this, played] {
        stop();
        if (onFinished)
            onFinished(played);
    });
}
