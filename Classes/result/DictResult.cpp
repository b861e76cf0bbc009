/*
 * Combines what several sources say about one word into a set of JSON models keyed by dictionary
 * id. The constructor takes the local data, and merge then lays the server's answer over it, with
 * blank parts filtered out so that they cannot displace real entries. One slot is kept for the
 * main dictionary, even when empty, and hasMainEntry_ tells whether it holds an entry. The display
 * order and the "found" questions are computed from these on demand.
 */
#include "result/DictResult.h"

#include "core/Json.h"
#include "result/DictCategory.h"

#include <algorithm>
#include <array>

namespace {

/// The two directions of a language's dictionary. When the server answers with both, the first is shown.
std::array<QString, 2> mainIds(QueryLanguage language)
{
    switch (language) {
    case QueryLanguage::French: return {"cf", "fc"};
    case QueryLanguage::Japanese: return {"cj", "jc"};
    case QueryLanguage::Korean: return {"ck", "kc"};
    case QueryLanguage::English: break;
    }
    return {"ec", "ce"};
}

// Searches nested objects and arrays to the bottom. A number counts as text, even 0; blank
// strings, booleans and null do not, so {"a": [{"b": " "}]} holds none.
bool holdsText(const QJsonValue& value)
{
    const auto anyOf = [](const auto& parts) { return std::any_of(parts.begin(), parts.end(), holdsText); };
    if (value.isObject())
        return anyOf(value.toObject());
    if (value.isArray())
        return anyOf(value.toArray());
    return value.isDouble() || !value.toString().trimmed().isEmpty();
}

/// A dictionary that lacks the word may answer with its bare frame, such as {"phrs": []}.
bool hasContent(const QJsonValue& model)
{
    return (model.isObject() || model.isArray()) && holdsText(model);
}

bool hasMeanings(const QJsonValue& mainModel)
{
    // A missing step in this path yields an undefined value, which simply counts as no content.
    return hasContent(mainModel["word"][0]["trs"]);
}

} // namespace

// Members are initialised in the order of their declaration: word_ is copied before info is moved
// away, and hasMainEntry_ reads the info_ that received it.
DictResult::DictResult(KLDictWord info, QueryLanguage language, const QJsonObject& offline,
                       std::vector<KLDictWord> typos)
    : word_(info.word), info_(std::move(info)), language_(language), typoWords_(std::move(typos)),
      hasMainEntry_(info_.hasDefinition())
{
    mainId_ = language == QueryLanguage::English ? info_.dictionaryId() : mainIds(language)[0];
    // Stored even when empty, so that the main dictionary has its section before an answer comes.
    dictDatas_[mainId_] = info_.toJson()[mainId_].toObject();
    for (auto entry = offline.begin(); entry != offline.end(); ++entry) {
        if (hasContent(*entry))
            dictDatas_[entry.key()] = *entry;
    }
}

void DictResult::merge(QJsonObject answer)
{
    merged_ = true;
    // Parts that are no ordinary dictionary are taken out of the answer first, which leaves the
    // loop at the end with just the sections.
    handleDictSimple(answer.take("simple"));
    const bool knownLocally = hasMainEntry_;
    takeMainDictionary(answer);
    // The server knows better, but its silence takes no candidates away.
    const QJsonValue typos = answer.take(kTyposId);
    // If the server alone knows the word and sends no candidates, the flag has changed and the
    // local candidates are cleared. If it adds neither, they stay.
    if (hasContent(typos) || hasMainEntry_ != knownLocally)
        handleDictTypos(typos);
    for (auto entry = answer.constBegin(); entry != answer.constEnd(); ++entry) {
        // Skips a second direction of the main dictionary, which would otherwise become another
        // main section.
        if (!DictCategory::isMainCell(entry.key()) && hasContent(*entry))
            dictDatas_[entry.key()] = *entry;
    }
}

QStringList DictResult::orderedKeys() const
{
    QStringList keys = DictCategory::shared().ordered(dictDatas_.keys());
    if (!typoWords_.empty())
        keys.insert(hasHeadWord() ? 0 : keys.size(), kTyposId);
    return keys;
}

bool DictResult::isNothingFound() const
{
    return merged_ && !hasEntries();
}

bool DictResult::hasHeadWord() const
{
    // The other languages have no dictionary but the server's.
    return hasEntries() || (!merged_ && language_ != QueryLanguage::English);
}

bool DictResult::hasEntries() const
{
    // The main slot counts as one even when empty, so a second listed dictionary is needed to
    // prove the word known.
    return hasMainEntry_ || DictCategory::shared().ordered(dictDatas_.keys()).size() > 1;
}

void DictResult::handleDictSimple(const QJsonValue& simple)
{
    const QJsonValue entry = simple["word"][0];
    const std::pair<const char*, QString*> fields[] = {{"return-phrase", &info_.word}, {"ukphone", &info_.ukphone},
                                                       {"usphone", &info_.usphone},    {"phone", &info_.phone},
                                                       {"ukspeech", &info_.ukspeech},  {"usspeech", &info_.usspeech},
                                                       {"speech", &info_.speech}};
    for (const auto& [key, field] : fields) {
        // Blank or absent values leave the local ones alone. The spelling goes to info_.word,
        // while word_ keeps the text used for queries.
        if (const QString text = Json::text(entry[key]).trimmed(); !text.isEmpty())
            *field = text;
    }
}

void DictResult::handleDictTypos(const QJsonValue& typos)
{
    typoWords_.clear();
    for (const QJsonValue typo : Json::list(typos["typo"])) {
        if (const QString word = Json::text(typo["word"]).trimmed(); !word.isEmpty())
            typoWords_.push_back({.word = word, .trs = Json::text(typo["trans"])});
    }
}

void DictResult::takeMainDictionary(QJsonObject& answer)
{
    for (const QString& id : mainIds(language_)) {
        const QJsonValue model = answer.take(id);
        // An entry without meanings must not push out the built-in one.
        if (hasMeanings(model) || (hasContent(model) && !hasMainEntry_)) {
            // The answer may use the other direction, for example "ce" after a local "ec", so the
            // old slot must go before the new one is filled.
            dictDatas_.remove(mainId_);
            dictDatas_[id] = model;
            mainId_ = id;
            hasMainEntry_ = true;
            return;
        }
    }
}
