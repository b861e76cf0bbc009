#pragma once

#include "media/NowPlaying.h"

#include <QDBusAbstractAdaptor>
#include <QDBusObjectPath>
#include <QGuiApplication>
#include <QVariantMap>

/// The two interfaces that a media player shows on the session bus. Their names are the protocol's, and their times
/// are microseconds.
class MprisRoot : public QDBusAbstractAdaptor {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.mpris.MediaPlayer2")
    Q_PROPERTY(QString Identity READ identity)
    Q_PROPERTY(QString DesktopEntry READ desktopEntry)
    Q_PROPERTY(bool CanQuit READ no)
    Q_PROPERTY(bool CanRaise READ no)
    Q_PROPERTY(bool HasTrackList READ no)
    Q_PROPERTY(QStringList SupportedUriSchemes READ none)
    Q_PROPERTY(QStringList SupportedMimeTypes READ none)

public:
    explicit MprisRoot(QObject* service) : QDBusAbstractAdaptor(service) {}

public slots:
    void Quit() {}
    void Raise() {}

private:
    QString identity() const { return QGuiApplication::applicationDisplayName(); }
    QString desktopEntry() const { return QGuiApplication::desktopFileName(); }
    bool no() const { return false; }
    QStringList none() const { return {}; }
};

class MprisPlayer : public QDBusAbstractAdaptor {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.mpris.MediaPlayer2.Player")
    Q_PROPERTY(QString PlaybackStatus READ playbackStatus)
    Q_PROPERTY(QVariantMap Metadata READ metadata)
    Q_PROPERTY(qlonglong Position READ position)
    Q_PROPERTY(bool CanGoPrevious READ hasPrevious)
    Q_PROPERTY(bool CanGoNext READ hasNext)
    Q_PROPERTY(bool CanPlay READ yes)
    Q_PROPERTY(bool CanPause READ yes)
    Q_PROPERTY(bool CanSeek READ yes)
    Q_PROPERTY(bool CanControl READ yes)
    Q_PROPERTY(double Volume READ one)
    Q_PROPERTY(double Rate READ one)
    Q_PROPERTY(double MinimumRate READ one)
    Q_PROPERTY(double MaximumRate READ one)

public:
    MprisPlayer(QObject* service, NowPlaying::Remote& remote, NowPlaying::State state);

    /// Answers the properties that are different now.
    QVariantMap change(const NowPlaying::State& state);
    qlonglong position() const;

public slots:
    void Play() { remote_.play(); }
    void Pause() { remote_.pause(); }
    void PlayPause() { state_.isPlaying ? Pause() : Play(); }
    void Stop();
    void Previous() { remote_.previous(); }
    void Next() { remote_.next(); }
    void Seek(qlonglong offset);
    void SetPosition(const QDBusObjectPath& track, qlonglong position);

signals:
    void Seeked(qlonglong position);

private:
    QString playbackStatus() const { return state_.isPlaying ? "Playing" : "Paused"; }
    QVariantMap metadata() const;
    qlonglong length() const;
    bool hasPrevious() const { return state_.hasPrevious; }
    bool hasNext() const { return state_.hasNext; }
    bool yes() const { return true; }
    double one() const { return 1; }

    NowPlaying::Remote& remote_;
    NowPlaying::State state_;
};
