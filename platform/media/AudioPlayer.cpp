#include "media/AudioPlayer.h"

#include "core/MainQueue.h"

#include <QAudioOutput>
#include <QBuffer>
#include <QMediaPlayer>

namespace {

constexpr std::chrono::seconds kLongestStart{15};

} // namespace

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

    // A player for each sound: a reused one reports the former sound's end and errors under the new one.
    player_ = std::make_unique<QMediaPlayer>();
    QMediaPlayer* player = player_.get();
    player->setAudioOutput(new QAudioOutput(player));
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
    // Bytes that are neither played nor refused would leave the player busy for ever.
    MainQueue::after(sound_, kLongestStart, [this] {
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
    if (!player_)
        return;
    player_->disconnect(player_.get());
    // The decoder's threads read on until the source is taken away, and crash when the player goes first.
    player_->setSource({});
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
