#pragma once

#include "testsupport/Waiting.h"

#include <QProcess>
#include <QTemporaryDir>

/// A sound server of the test's own, and a recording of what can be heard.
class Loudspeaker {
public:
    Loudspeaker();
    ~Loudspeaker();

    void startServer();
    /// Every program that plays or records loses it.
    void endServer();
    /// It stays, but answers nobody until it goes on.
    void hangServer(bool hangs = true);
    /// Moves whatever sounds to other headphones, and records those.
    void plugHeadphonesIn();

    struct Sound {
        /// How long it was silent until then.
        double silence;
        /// Which second of `tones()` it begins with.
        int second;
    };
    /// Waits until nothing is heard any more.
    void waitForSilence();
    /// The first sound since then. Throws when there is none.
    Sound next();

    /// A WAV file whose seconds can be told apart.
    static QByteArray tones(int seconds);

private:
    void record(const QString& sink);
    bool control(const QStringList& arguments);
    /// Waits for that many samples more.
    QList<qint16> listen(int samples);

    QTemporaryDir folder_;
    QProcess server_;
    QProcess recorder_;
};
