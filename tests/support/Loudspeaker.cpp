/*
 * Runs a private PulseAudio server with a null sink and records that sink's monitor through parec.
 * The tone file gives each second a pitch, from which next() tells what part of the file is
 * playing. The environment is set before the server starts, because the server, pactl and parec
 * inherit it. The recording is a stream: each listen() uses up the samples that it returns.
 */
#include "testsupport/Loudspeaker.h"

#include <QDataStream>

#include <complex>
#include <csignal>
#include <numbers>

namespace {

constexpr int kRate = 8000;
// 400 samples, or 0.05 s.
constexpr int kMoment = kRate / 20;
constexpr int kAudible = 500;
constexpr double kLongestSilence = 30;

/// Minutes are alike.
constexpr int kPitches = 60;

double angle(int second, int sample)
{
    // Second 0 has 200 Hz, second 59 has 1380 Hz, and second 60 has 200 Hz again.
    const int pitch = 200 + 20 * (second % kPitches);
    return 2 * std::numbers::pi * pitch * sample / kRate;
}

bool isSilent(const QList<qint16>& samples)
{
    return std::ranges::none_of(samples, [](int sample) { return std::abs(sample) > kAudible; });
}

/// The one whose pitch is the strongest: a busy machine leaves gaps in what it plays.
int secondIn(const QList<qint16>& samples)
{
    QList<double> strengths;
    for (int second = 0; second < kPitches; ++second) {
        // The magnitude of a complex sum does not depend on the phase, so it does not matter where
        // in a wave the samples begin. Over the 1200 samples that next() passes, neighbouring
        // pitches are three whole turns apart, which keeps them distinct.
        std::complex<double> sum;
        for (int index = 0; index < samples.size(); ++index)
            sum += std::polar(1.0, angle(second, index)) * double(samples[index]);
        strengths.append(std::abs(sum));
    }
    return int(std::ranges::max_element(strengths) - strengths.begin());
}

} // namespace

Loudspeaker::Loudspeaker()
{
    // For the server and for whoever speaks to it. Nothing of it comes near the user's own.
    qputenv("PULSE_SERVER", "unix:" + folder_.filePath("socket").toUtf8());
    qputenv("PULSE_COOKIE", folder_.filePath("cookie").toUtf8());
    for (const char* path : {"PULSE_RUNTIME_PATH", "PULSE_STATE_PATH"})
        qputenv(path, folder_.path().toUtf8());
    startServer();
}

Loudspeaker::~Loudspeaker()
{
    endServer();
}

void Loudspeaker::startServer()
{
    // On the desktop's own bus there may be one already, beside which a second does not start.
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("DBUS_SESSION_BUS_ADDRESS", "disabled:");
    server_.setProcessEnvironment(environment);
    server_.start("pulseaudio", {"-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "-L",
                                 "module-null-sink sink_name=speaker", "-L",
                                 "module-native-protocol-unix auth-anonymous=1 socket=" + folder_.filePath("socket")});
    // pactl succeeds only once the server answers on its socket, so this marks it as ready.
    if (!waitUntil([this] { return control({"info"}); }))
        throw std::runtime_error("there is no sound server: " + server_.readAllStandardError().toStdString());
    record("speaker");
}

void Loudspeaker::endServer()
{
    // A kill also ends a server that hangServer() has stopped.
    server_.kill();
    server_.waitForFinished();
    recorder_.kill();
    recorder_.waitForFinished();
}

void Loudspeaker::hangServer(bool hangs)
{
    // The id is 0 when no server runs, and kill() with 0 would signal the test's whole process
    // group.
    if (server_.processId())
        kill(pid_t(server_.processId()), hangs ? SIGSTOP : SIGCONT);
}

void Loudspeaker::plugHeadphonesIn()
{
    // The sink has to exist before it can become the default or be recorded.
    control({"load-module", "module-null-sink", "sink_name=headphones"});
    control({"set-default-sink", "headphones"});
    record("headphones");
}

bool Loudspeaker::control(const QStringList& arguments)
{
    QProcess process;
    process.start("pactl", arguments);
    return process.waitForFinished() && process.exitCode() == 0;
}

void Loudspeaker::record(const QString& sink)
{
    recorder_.kill();
    recorder_.waitForFinished();
    recorder_.start("parec", {"--device=" + sink + ".monitor", "--format=s16le", "--channels=1",
                              "--rate=" + QString::number(kRate), "--latency-msec=50"});
    // Returns when the first sample has come, so the recording is under way before anything else
    // is played.
    listen(1);
}

QList<qint16> Loudspeaker::listen(int samples)
{
    const qint64 bytes = samples * qint64(sizeof(qint16));
    if (!waitUntil([&] { return recorder_.bytesAvailable() >= bytes; }))
        throw std::runtime_error("nothing is recorded");
    QList<qint16> heard(samples);
    recorder_.read(reinterpret_cast<char*>(heard.data()), bytes);
    return heard;
}

Loudspeaker::Sound Loudspeaker::next()
{
    double silence = 0;
    // Silence is counted in recorded samples, not by the clock, in steps of 0.05 s.
    while (isSilent(listen(kMoment))) {
        silence += 1.0 * kMoment / kRate;
        if (silence > kLongestSilence)
            throw std::runtime_error("nothing is heard");
    }
    // The moment that ended the silence is used up, so the pitch is taken from the 0.15 s after
    // it.
    return {silence, secondIn(listen(3 * kMoment))};
}

void Loudspeaker::waitForSilence()
{
    // Drops what has piled up, which may hold sound from before the call.
    recorder_.readAll();
    // Asks for 0.2 s of silence at a stretch, so a shorter gap in the sound does not count.
    while (!isSilent(listen(4 * kMoment))) {
    }
}

QByteArray Loudspeaker::tones(int seconds)
{
    const quint32 bytes = 2 * kRate * seconds;
    QByteArray file;
    QDataStream out(&file, QIODevice::WriteOnly);
    out.setByteOrder(QDataStream::LittleEndian);
    out.writeRawData("RIFF", 4);
    // The RIFF size leaves out its own first 8 bytes: a header of 44 bytes less 8 gives 36.
    out << 36 + bytes;
    out.writeRawData("WAVEfmt ", 8);
    // Length of this chunk, PCM, one channel, samples per second, bytes per second, bytes per
    // sample, bits per sample.
    out << quint32(16) << quint16(1) << quint16(1) << quint32(kRate) << quint32(2 * kRate) << quint16(2) << quint16(16);
    out.writeRawData("data", 4);
    out << bytes;
    // Pitches are whole numbers of hertz, so each second starts at a whole turn and the wave does
    // not jump between two seconds.
    for (int sample = 0; sample < kRate * seconds; ++sample)
        out << qint16(8000 * std::sin(angle(sample / kRate, sample)));
    return file;
}
