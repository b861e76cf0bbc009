#include "standin/dictionary/Lexicon.h"

#include "core/Json.h"
#include "core/Paths.h"
#include "parser/LookupKey.h"
#include "parser/Speller.h"

#include <QDir>

namespace standin {

Lexicon::Lexicon() : index_(Paths::resources("dictionary")) {}

QString Lexicon::packPath(const QString& file)
{
    return QDir::cleanPath(Paths::resources() + "/../packs/" + file);
}

QJsonArray Lexicon::entries(const QString& word) const
{
    const auto id = Speller(index_).findInRunningText(word);
    return id ? Json::parse(index_.entry(*id))["word"].toArray() : QJsonArray();
}

QJsonObject Lexicon::fromPack(const QString& name, const QString& word)
{
    const DictPack& pack = packs_.try_emplace(name, packPath(name + ".kld")).first->second;
    return Json::parse(pack.find(word)).toObject();
}

QJsonArray Lexicon::continuations(const QString& prefix, int count) const
{
    const QString key = lookupKey(prefix) + (prefix.endsWith(' ') ? " " : "");
    std::vector<WordIndex::Id> ids(count + 1);
    ids.resize(index_.suggest(key, ids));
    QJsonArray pairs;
    for (const WordIndex::Id id : ids) {
        if (pairs.size() < count && id != index_.find(key))
            pairs.append(pairOf(id));
    }
    return pairs;
}

QJsonArray Lexicon::lookAlikes(const QString& word) const
{
    QJsonArray pairs;
    for (const WordIndex::Id id : Speller(index_).corrections(word))
        pairs.append(pairOf(id));
    return pairs;
}

bool Lexicon::isSentence(const QString& text) const
{
    const auto isChinese = [](QChar c) { return c.script() == QChar::Script_Han; };
    const QStringList words = text.simplified().split(' ');
    const auto known = std::ranges::count_if(words, [this](const QString& word) { return !entries(word).isEmpty(); });
    return std::ranges::count_if(text, isChinese) >= 3 || (known >= 2 && known * 4 >= words.size() * 3);
}

QJsonObject Lexicon::pairOf(WordIndex::Id id) const
{
    const WordIndex::Summary summary = index_.summary(id);
    return {{"word", summary.word.toString()},
            {"trans", summary.trs.toString().section("\\n", 0, 0).section("，", 0, 2)}};
}

QStringList glossesOf(const QJsonValue& entry)
{
    QStringList glosses;
    for (const QJsonValue& part : entry["trs"].toArray()) {
        for (const QJsonValue& sense : part["senses"].toArray())
            glosses += sense["gloss"].toVariant().toStringList();
    }
    glosses.removeDuplicates();
    return glosses;
}

} // namespace standin
