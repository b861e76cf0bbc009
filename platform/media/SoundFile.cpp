#include "media/SoundFile.h"

#include "core/MainQueue.h"
#include "media/MediaSystem.h"
#include "media/private/SoundOutput.h"

namespace {

/// A copy is called, since the call may delete the original.
void report(std::function<void()> callback)
{
    if (callback)
        callback();
}

} // namespace

SoundFile::SoundFile(const QString& path) : path_(path)
{
    openLater();
}

SoundFile::~SoundFile() = default;

/// The sound system is slow to start, which a file that is replaced or moved again at once need not wait for.
void SoundFile::openLater()
{
    ready_ = false;
    player_.reset();
    lifetime_.renewLifetime();
    MainQueue::post(lifetime_, [this] { MediaSystem::whenReady(lifetime_, [this] { open(); }); });
}

void SoundFile::open()
{
    if (const QFileInfo file(path_); !file.isFile() || file.size() == 0)
        return fail();
    player_ = std::make_unique<SoundOutput>();
    QMediaPlayer* player = player_.get();
    const auto later = [this](void (SoundFile::*step)()) {
        MainQueue::post(lifetime_, [=, this] { (this->*step)(); });
    };
    QObject::connect(player, &QMediaPlayer::errorOccurred, player, [=] { later(&SoundFile::fail); });
    QObject::connect(player, &QMediaPlayer::durationChanged, player, [=] { later(&SoundFile::becomeReady); });
    QObject::connect(player, &QMediaPlayer::mediaStatusChanged, player, [=](QMediaPlayer::MediaStatus status) {
        later(status == QMediaPlayer::InvalidMedia ? &SoundFile::fail
              : status == QMediaPlayer::EndOfMedia ? &SoundFile::finish
                                                   : &SoundFile::becomeReady);
    });
    MainQueue::after(lifetime_, SoundOutput::kLongestStart, [this] {
        if (!ready_)
            fail();
    });
    player->setSource(QUrl::fromLocalFile(path_));
}

void SoundFile::becomeReady()
{
    if (!player_->hasAudio() || player_->mediaStatus() == QMediaPlayer::LoadingMedia)
        return;
    // Only a pause reads on until the duration is known, of an MP3 file that does not state it.
    if (!ready_)
        player_->pause();
    const Time duration(player_->duration());
    if (duration <= Time())
        return;
    const bool isNews = std::exchange(duration_, duration) != duration;
    if (!std::exchange(ready_, true)) {
        sought_ = std::min(sought_, duration_);
        // The player ends where the duration lay at its last move, which may be at zero; and it makes no move to where
        // it is.
        player_->setPosition(1);
        player_->setPosition(sought_.count());
        if (playing_)
            player_->play();
    }
    if (isNews)
        report(onReady);
}

void SoundFile::play()
{
    playing_ = !failed_;
    if (ready_)
        player_->play();
}

void SoundFile::pause()
{
    if (std::exchange(playing_, false) && ready_)
        player_->pause();
}

void SoundFile::seek(Time position)
{
    sought_ = std::clamp(position, Time(), duration_ > Time() ? duration_ : Time::max());
    // Qt's player falls silent for good when it is moved a few times while it plays. A new one starts as soon.
    if (ready_)
        openLater();
}

SoundFile::Time SoundFile::position() const
{
    return ready_ ? std::max(Time(player_->position()), sought_) : sought_;
}

void SoundFile::finish()
{
    // It may have been sent elsewhere since the end was reported.
    if (player_->mediaStatus() != QMediaPlayer::EndOfMedia)
        return;
    if (!ready_)
        return fail();
    playing_ = false;
    seek({});
    report(onFinished);
}

void SoundFile::fail()
{
    lifetime_.endLifetime();
    player_.reset();
    failed_ = true;
    ready_ = playing_ = false;
    sought_ = duration_ = {};
    report(onFailed);
}
