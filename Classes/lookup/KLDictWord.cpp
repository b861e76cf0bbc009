#include "lookup/KLDictWord.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <algorithm>

namespace {

QJsonObject modelFromFields(const KLDictWord& word)
{
    QJsonObject entry{{"return-phrase", word.word}};
    const std::pair<const char*, QString> sounds[] = {{"phone", word.phone},       {"ukphone", word.ukphone},
                                                      {"usphone", word.usphone},   {"speech", word.speech},
                                                      {"ukspeech", word.ukspeech}, {"usspeech", word.usspeech}};
    for (const auto& [key, value] : sounds) {
        if (!value.isEmpty())
            entry[key] = value;
    }
    QJsonArray parts;
    for (const QString& line : word.definitionLines())
        parts.append(QJsonObject{{"senses", QJsonArray{QJsonObject{{"gloss", QJsonArray{line}}}}}});
    if (!parts.isEmpty())
        entry["trs"] = parts;
    return {{"word", QJsonArray{entry}}};
}

} // namespace

bool KLDictWord::hasDefinition() const
{
    return !QStringView(trs).trimmed().isEmpty();
}

QStringList KLDictWord::definitionLines() const
{
    return trs.trimmed().split("\\n", Qt::SkipEmptyParts);
}

QString KLDictWord::dictionaryId() const
{
    const bool latin = std::ranges::any_of(word, [](QChar c) {
        return (c.isLetter() && c.script() == QChar::Script_Latin) || (c >= u'0' && c <= u'9') || c == u'|';
    });
    return latin ? "ec" : "ce";
}

QJsonObject KLDictWord::toJson() const
{
    if (word.isEmpty())
        return {};
    const QJsonObject model = jsonTrs ? QJsonDocument::fromJson(jsonTrs().toUtf8()).object() : QJsonObject();
    return {{dictionaryId(), model.isEmpty() ? modelFromFields(*this) : model}};
}

QString KLDictWord::toJsonString() const
{
    return word.isEmpty() ? QString() : QString::fromUtf8(QJsonDocument(toJson()).toJson(QJsonDocument::Compact));
}
