#include "standin/protocols/SpeechService.h"

#include <QProcess>

namespace standin {

namespace {

QString voiceFor(const Request& request)
{
    static const QMap<QString, QString> voices = {{"chn", "cmn"}, {"jap", "ja"}, {"ko", "ko"}, {"fr", "fr-fr"}};
    const QString language = request.query("le");
    const QString text = request.query("audio");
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
    return process.waitForFinished() && process.exitCode() == 0 ? process.readAllStandardOutput() : QByteArray();
}

Reply answer(const Request& request)
{
    const QString text = request.query("audio").trimmed().left(600);
    if (text.isEmpty())
        return {.status = 400};
    const QByteArray sound = SpeechService::speak(text, voiceFor(request));
    return sound.isEmpty() ? Reply{.status = 500} : Reply{.type = "audio/mpeg", .body = sound};
}

} // namespace

SpeechService::SpeechService(StandIn& server)
{
    server.route("/dictvoice", answer);
    server.route("/speech", answer);
}

QByteArray SpeechService::speak(const QString& text, const QString& voice)
{
    const QByteArray wave =
        filtered("espeak-ng", {"-v", voice, "-s", "150", "--stdin", "--stdout"}, text.toUtf8() + '\n');
    return wave.isEmpty() ? wave : filtered("lame", {"--quiet", "-b", "48", "-", "-"}, wave);
}

} // namespace standin
