#include "media/SoundFile.h"

#include "core/MainQueue.h"
#include "media/MediaSystem.h"
#include "media/private/Playback.h"

#include <QFileInfo>
#include <QUrl>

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
    // The sound system is slow to start, which a file that is replaced at once need not wait for.
    MainQueue::post(lifetime_, [this] { MediaSystem::whenReady(lifetime_, [this] { measure(); }); });
}

SoundFile::~SoundFile() = default;

void SoundFile::measure()
{
    if (const QFileInfo file(path_); !file.isFile() || file.size() == 0)
        return fail();
    open({});
}

void SoundFile::open(std::optional<Time> start)
{
    playback_ =
        std::make_unique<Playback>(QUrl::fromLocalFile(path_).toEncoded(), start, [this](Playback::Event event) {
            switch (event) {
            case Playback::Event::Opened: return updateDuration();
            case Playback::Event::Finished: return finish();
            case Playback::Event::Interrupted: return isReady() ? interrupt() : fail();
            case Playback::Event::Failed: return fail();
            }
        });
}

void SoundFile::updateDuration()
{
    const Time duration = playback_->duration();
    if (duration <= Time() || duration == duration_)
        return;
    const bool isFirst = !isReady();
    duration_ = duration;
    if (isFirst)
        seek(sought_);
    report(onChanged);
}

void SoundFile::play()
{
    if (!std::exchange(playing_, !failed_) && isReady())
        open(sought_);
}

void SoundFile::pause()
{
    if (!playing_)
        return;
    sought_ = position();
    playing_ = false;
    if (isReady())
        playback_.reset();
}

void SoundFile::seek(Time position)
{
    sought_ = std::clamp(position, Time(), isReady() ? duration_ : Time::max());
    if (!isReady())
        return;
    playback_.reset();
    if (playing_)
        open(sought_);
}

SoundFile::Time SoundFile::position() const
{
    return isReady() && playback_ ? std::max(playback_->position().value_or(sought_), sought_) : sought_;
}

void SoundFile::finish()
{
    if (!isReady())
        return fail();
    playing_ = false;
    seek({});
    report(onFinished);
}

void SoundFile::interrupt()
{
    pause();
    report(onChanged);
}

void SoundFile::fail()
{
    lifetime_.endLifetime();
    playback_.reset();
    failed_ = true;
    playing_ = false;
    sought_ = duration_ = {};
    report(onFailed);
}
