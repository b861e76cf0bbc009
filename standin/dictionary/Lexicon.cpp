#include "standin/dictionary/Lexicon.h"

#include "core/Json.h"
#include "core/Paths.h"
#include "parser/LookupKey.h"

#include <QDir>

#include <set>

namespace standin {

namespace {

std::set<QString> slipsOf(const QString& word)
{
    std::set<QString> slips;
    for (qsizetype i = 0; i <= word.size(); ++i) {
        slips.insert(word.left(i) + word.mid(i + 1));
        slips.insert(word.left(i) + word.mid(i + 1, 1) + word.mid(i, 1) + word.mid(i + 2));
        for (char16_t letter = u'a'; letter <= u'z'; ++letter) {
            slips.insert(word.left(i) + QChar(letter) + word.mid(i));
            slips.insert(word.left(i) + QChar(letter) + word.mid(i + 1));
        }
    }
    return slips;
}

} // namespace

Lexicon::Lexicon() : index_(Paths::resources("dictionary")) {}

QString Lexicon::packPath(const QString& file)
{
    return QDir::cleanPath(Paths::resources() + "/../packs/" + file);
}

QJsonArray Lexicon::entries(const QString& word) const
{
    const auto id = index_.find(lookupKey(word));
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
    std::multimap<int, WordIndex::Id, std::greater<>> byCommonness;
    for (const QString& slip : slipsOf(lookupKey(word).left(30))) {
        if (const auto id = index_.find(slip); id && !index_.summary(*id).usphone.isEmpty())
            byCommonness.emplace(entries(slip).first()["common"].toInt(), *id);
    }
    QJsonArray pairs;
    for (const auto& [commonness, id] : byCommonness) {
        if (pairs.size() < 4)
            pairs.append(pairOf(id));
    }
    return pairs;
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
