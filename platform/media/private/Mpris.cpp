#include "media/private/Mpris.h"

using std::chrono::microseconds;

namespace {

const QString kTrack = "/org/kemlin/track";

} // namespace

MprisPlayer::MprisPlayer(QObject* service, NowPlaying::Remote& remote, NowPlaying::State state)
    : QDBusAbstractAdaptor(service), remote_(remote), state_(std::move(state))
{
}

QVariantMap MprisPlayer::change(const NowPlaying::State& state)
{
    const NowPlaying::State former = std::exchange(state_, state);
    QVariantMap changes;
    if (state.isPlaying != former.isPlaying)
        changes["PlaybackStatus"] = playbackStatus();
    if (state.title != former.title || state.album != former.album || state.duration != former.duration)
        changes["Metadata"] = metadata();
    if (state.hasPrevious != former.hasPrevious)
        changes["CanGoPrevious"] = state.hasPrevious;
    if (state.hasNext != former.hasNext)
        changes["CanGoNext"] = state.hasNext;
    return changes;
}

QVariantMap MprisPlayer::metadata() const
{
    return {{"mpris:trackid", QVariant::fromValue(QDBusObjectPath(kTrack))},
            {"mpris:length", length()},
            {"xesam:title", state_.title},
            {"xesam:album", state_.album}};
}

qlonglong MprisPlayer::position() const
{
    return microseconds(remote_.position()).count();
}

qlonglong MprisPlayer::length() const
{
    return microseconds(state_.duration).count();
}

void MprisPlayer::Stop()
{
    remote_.pause();
    remote_.seek({});
}

void MprisPlayer::Seek(qlonglong offset)
{
    const qlonglong now = std::min(position(), length());
    SetPosition(QDBusObjectPath(kTrack), now + std::clamp(offset, -now, length() - now));
}

void MprisPlayer::SetPosition(const QDBusObjectPath& track, qlonglong position)
{
    if (track.path() == kTrack && position >= 0 && position <= length())
        remote_.seek(duration_cast<std::chrono::milliseconds>(microseconds(position)));
}
