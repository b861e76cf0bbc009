/*
 * Turns the text of a request into an MP3 by piping it through two programs, espeak-ng for the
 * sound and lame for the encoding. Both routes take the same path, from the choice of a voice to
 * the reply, and differ in whether the MP3 states its length. An empty result of speaking becomes
 * status 500.
 */
#include "standin/protocols/SpeechService.h"

#include <QProcess>
#include <QTemporaryFile>

namespace standin {

namespace {

QString voiceFor(const Request& request)
{
    static const QMap<QString, QString> voices = {{"chn", "cmn"}, {"jap", "ja"}, {"ko", "ko"}, {"fr", "fr-fr"}};
    const QString language = request.query("le");
    const QString text = request.query("audio");
    // Chinese text needs no "le"; one Han character is enough. A language that is given wins over
    // the script.
    if (language.isEmpty() && std::ranges::any_of(text, [](QChar c) { return c.script() == QChar::Script_Han; }))
        return "cmn";
    return voices.value(language, request.query("type") == "1" ? "en-gb" : "en-us");
}

QByteArray filtered(const QString& program, const QStringList& arguments, const QByteArray& input)
{
    QProcess process;
    process.start(program, arguments);
    process.write(input);
    process.closeWriteChannel();
    // A program that cannot start, takes longer than Qt's default wait of 30 seconds or exits with
    // another code than 0 yields nothing.
    return process.waitForFinished() && process.exitCode() == 0 ? process.readAllStandardOutput() : QByteArray();
}

Reply answer(const Request& request, SpeechService::Length length)
{
    const QString text = request.query("audio").trimmed().left(600);
    if (text.isEmpty())
        return {.status = 400};
    const QByteArray sound = SpeechService::speak(text, voiceFor(request), length);
    return sound.isEmpty() ? Reply{.status = 500} : Reply{.type = "audio/mpeg", .body = sound};
}

} // namespace

SpeechService::SpeechService(StandIn& server)
{
    server.route("/dictvoice", [](const Request& request) { return answer(request, Length::Stated); });
    server.route("/speech", [](const Request& request) { return answer(request, Length::Unstated); });
}

QByteArray SpeechService::speak(const QString& text, const QString& voice, Length length)
{
    // The text goes in through standard input, so one that begins with a hyphen is not taken for
    // an option.
    const QByteArray wave =
        filtered("espeak-ng", {"-v", voice, "-s", "150", "--stdin", "--stdout"}, text.toUtf8() + '\n');
    return wave.isEmpty() ? wave : mp3(wave, length);
}

QByteArray SpeechService::mp3(const QByteArray& wave, Length length)
{
    if (length == Length::Unstated)
        return filtered("lame", {"--quiet", "-b", "48", "-", "-"}, wave);
    // The length is filled in at the end, for which the program must be able to go back.
    QTemporaryFile file;
    if (!file.open())
        return {};
    // The sound lands in the file, not in the return value. Nothing has been read through this
    // handle yet, so readAll begins at the first byte.
    filtered("lame", {"--quiet", "-b", "48", "-", file.fileName()}, wave);
    return file.readAll();
}

} // namespace standin
