/*
 * Answers a text with one XML paragraph per line, each with its source and its translation. The
 * type of the request, or a guess from the text, selects a language pair. Pairs of Chinese and
 * English go to the engine, the others to translateForeignText. A request is guessed once as a
 * whole, while the public translate guesses for the line it is given.
 */
#include "standin/protocols/TranslationService.h"

#include "core/Paths.h"
#include "engine/TransEngineApi.h"
#include "standin/dictionary/ForeignWords.h"

#include <QXmlStreamWriter>

namespace standin {

namespace {

enum ErrorCode { Done = 0, CannotTranslate = 30, UnknownType = 40 };

// The letter at the end of a pair tells the direction, which translate relies on: 'c' is into
// Chinese. Whatever detectType returns must have an entry here, as its result is looked up without
// a check.
const QMap<QString, QString> kPairOfType = {
    {"EN2ZH_CN", "e2c"}, {"ZH_CN2EN", "c2e"}, {"JA2ZH_CN", "j2c"}, {"ZH_CN2JA", "c2j"},
    {"KR2ZH_CN", "k2c"}, {"ZH_CN2KR", "c2k"}, {"FR2ZH_CN", "f2c"}, {"ZH_CN2FR", "c2f"},
};

QString detectType(const QString& text)
{
    static const QRegularExpression french(R"(\b(bonjour|merci|je|le|les|une|est|et)\b)",
                                           QRegularExpression::CaseInsensitiveOption);
    const auto has = [&](QChar::Script script) {
        return std::ranges::any_of(text, [script](QChar unit) { return unit.script() == script; });
    };
    // Kana are tested before Chinese because Japanese text usually has Han characters too.
    if (has(QChar::Script_Hiragana) || has(QChar::Script_Katakana))
        return "JA2ZH_CN";
    if (has(QChar::Script_Hangul))
        return "KR2ZH_CN";
    if (trans::TransEngineApi::directionOf(text.toStdString()) == "c2e")
        return "ZH_CN2EN";
    // One of the listed words alone does not make a text French; the translation must also change
    // something. Everything else that gets here counts as English.
    return text.contains(french) && translateForeignText("fr", text, true) != text ? "FR2ZH_CN" : "EN2ZH_CN";
}

/// XML has no way to write most control characters.
QString printable(QString text)
{
    // This also takes the '\r' off lines that end in "\r\n", as the caller splits at '\n'.
    return text.removeIf([](QChar unit) { return (unit < u' ' && unit != u'\t') || unit.unicode() >= 0xFFFE; });
}

Reply replyWith(const QString& type, ErrorCode code, const QList<std::pair<QString, QString>>& paragraphs = {})
{
    QByteArray document;
    QXmlStreamWriter xml(&document);
    xml.writeStartDocument();
    xml.writeStartElement("response");
    // An unknown type is sent back as it came in the request, so it may hold characters that XML
    // cannot.
    xml.writeAttribute("type", printable(type));
    xml.writeAttribute("errorCode", QString::number(code));
    for (const auto& [source, target] : paragraphs) {
        xml.writeStartElement("paragraph");
        xml.writeTextElement("src", source);
        // An empty element would be no line at all.
        xml.writeTextElement("tgt", target.isEmpty() ? " " : target);
        xml.writeEndElement();
    }
    xml.writeEndDocument();
    return Reply::xml(document);
}

} // namespace

TranslationService::TranslationService(StandIn& server)
    : engine_(std::make_unique<trans::TransEngineApi>(
          QFile::encodeName(QDir::cleanPath(Paths::resources() + "/../transdata")).toStdString()))
{
    server.route("/translate", [this](const Request& request) { return answer(request); });
}

// The engine's type is complete here but only declared in the header, where the unique_ptr could
// not delete it.
TranslationService::~TranslationService() = default;

Reply TranslationService::answer(const Request& request)
{
    const QString text = request.form("i");
    const QString type = request.query("type") == "AUTO" ? detectType(text) : request.query("type");
    if (!kPairOfType.contains(type))
        return replyWith(type, UnknownType);
    QList<std::pair<QString, QString>> paragraphs;
    for (const QString& line : text.split('\n')) {
        const QString source = printable(line);
        const auto target = translate(source, kPairOfType[type]);
        // One line that fails discards the paragraphs before it, so a reply has all lines or none.
        if (!target)
            return replyWith(type, CannotTranslate);
        paragraphs.append({source, *target});
    }
    return replyWith(type, Done, paragraphs);
}

std::optional<QString> TranslationService::translate(const QString& line)
{
    return translate(line, kPairOfType[detectType(line)]);
}

std::optional<QString> TranslationService::translate(const QString& line, const QString& pair)
{
    static const QMap<QChar, QString> languages = {{'f', "fr"}, {'j', "jap"}, {'k', "ko"}};
    const bool toChinese = pair.endsWith('c');
    // "j2c" is looked up by its 'j' and "c2k" by its 'k'. "e2c" and "c2e" give 'e', which is not
    // in the map, and go on to the engine.
    if (const QChar other = toChinese ? pair.front() : pair.back(); languages.contains(other))
        return translateForeignText(languages[other], line, toChinese);

    const std::string code = pair.toStdString();
    if (engine_->loadPair(code) != trans::Status::Ok)
        return std::nullopt;
    return QString::fromStdString(engine_->translate(line.toStdString(), code).text);
}

} // namespace standin
