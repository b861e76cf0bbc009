/*
 * Turns the server's answer about one word into sorted sections of recordings, and sends votes on
 * single recordings. `fetchData` goes to Loading, then parses and stores the answer before it
 * changes the status again, so a listener that reads `info` in `onChanged` finds the new sections.
 * `voteData` changes the shared recording object in place, so whoever holds the same pointer sees
 * the new counts.
 */
#include "pronounce/world/WordRecordings.h"

#include "core/Http.h"
#include "core/Json.h"
#include "lookup/DictServer.h"

namespace {

// Clamped in 64 bits before it narrows to int: -3 becomes 0, and 5,000,000,000 becomes
// 1,000,000,000.
int countOf(const QJsonValue& value)
{
    return std::clamp<qint64>(Json::integer(value), 0, 1'000'000'000);
}

// Language and headword stand once on the item and are copied into each of its voices.
QList<Recording> recordingsOf(const QJsonValue& item)
{
    QList<Recording> recordings;
    for (const QJsonValue voice : Json::list(item["voices"])) {
        const KLPronounceData data{.selfId = Json::text(voice["id"]),
                                   .voiceId = Json::text(voice["voiceId"]),
                                   .sex = Json::text(voice["sex"]),
                                   .location = Json::text(voice["location"]),
                                   .country = Json::text(voice["country"]),
                                   .countryName = Json::text(voice["country_zh"]),
                                   .votes = countOf(voice["votes"]),
                                   .oppose = countOf(voice["oppose"]),
                                   .lang = Json::text(item["lang"]),
                                   .langName = Json::text(item["lang-zh"]),
                                   .headWord = Json::text(item["headword"])};
        // Without a `voiceId` there is no sound to ask for, so an item may yield an empty list.
        if (!data.voiceId.isEmpty())
            recordings.append(std::make_shared<KLPronounceData>(data));
    }
    return recordings;
}

// English gives 100, French 99, down to Korean with 95; other languages give 0.
int weightOfKey(const QString& lang)
{
    static const QStringList weighty{"English", "French", "German", "Spanish", "Japanese", "Korean"};
    return weighty.contains(lang) ? 100 - weighty.indexOf(lang) : 0;
}

// The smallest tuple comes first, and the stable sort leaves equal sections in the server's order.
void sortSections(RecordingsInfo& info)
{
    std::ranges::stable_sort(info.sections, {},
                             [&](const RecordingSection& section) -> std::tuple<int, qsizetype, int> {
                                 // The test for empty is needed because each string starts with
                                 // the empty one, which would put all sections in the first rank.
                                 if (!info.sourceZh.isEmpty() && section.key.startsWith(info.sourceZh))
                                     return {0, 0, 0};
                                 if (section.key.startsWith("英语"))
                                     return {1, 0, 0};
                                 // Negated so that larger values come first: with five recordings
                                 // each, French {2, -5, -99} stands before Korean {2, -5, -95}.
                                 // `first()` relies on sections never being empty.
                                 return {2, -section.recordings.size(), -weightOfKey(section.recordings.first()->lang)};
                             });
}

} // namespace

RecordingsInfo RecordingsInfo::parse(const QJsonObject& answer)
{
    const QJsonValue attributes = answer["attributes"];
    const QString source = Json::text(attributes["source"]);
    RecordingsInfo info{.headWord = Json::text(attributes["headword"]), .total = countOf(attributes["total"])};
    for (const QJsonValue item : Json::list(answer["items"])) {
        QString key = Json::text(item["lang-zh"]);
        // Taken before a spelling is added to `key`, so that the prefix test in `sortSections`
        // also matches the sections of other spellings.
        if (info.sourceZh.isEmpty() && source != "English" && Json::text(item["lang"]) == source)
            info.sourceZh = key;
        if (const QString spelling = Json::text(item["headword"]); spelling != info.headWord)
            key += ' ' + spelling;
        // A later item with the same key drops the earlier section, which keeps the keys unique.
        info.sections.removeIf([&](const RecordingSection& section) { return section.key == key; });
        if (const QList<Recording> recordings = recordingsOf(item); !recordings.isEmpty())
            info.sections.append({key, recordings});
    }
    sortSections(info);
    return info;
}

void WordRecordings::fetchData()
{
    // Empty and Failed let a new request through.
    if (status_ == Status::Loading || status_ == Status::Loaded)
        return;
    setStatus(Status::Loading);
    const QUrl url = DictServer::url("/mvoice?method=getInfo&word=" + Percent::encode(word_));
    Http::get(lifetime_, url, [this](const Http::Response& response) {
        // No usable answer ends as an empty object, hence no sections. That counts as Empty only
        // if the response was ok and held an object, otherwise as Failed.
        const QJsonValue answer = response.answered() ? Json::parseWithin(response.body) : QJsonValue();
        info_ = RecordingsInfo::parse(answer.toObject());
        if (!info_.sections.isEmpty())
            setStatus(Status::Loaded);
        else
            setStatus(response.ok() && answer.isObject() ? Status::Empty : Status::Failed);
    });
}

void WordRecordings::voteData(const Recording& recording, Vote vote, std::function<void(bool)> done)
{
    // The pair is the key, so an endorsement and an opposition of one recording may be under way
    // together. A repeated call returns without calling `done`.
    if (!votesUnderWay_.emplace(recording, vote).second)
        return;
    const bool endorses = vote == Vote::Endorse;
    const QString query = Percent::query({{"method", "updateVote"},
                                          {"word", recording->headWord},
                                          {"lang", recording->lang},
                                          {"id", recording->selfId},
                                          {"type", endorses ? "1" : "-1"}});
    // The vote is still sent when the screen is left at once.
    Http::send(Owner::app(), {.url = DictServer::url("/mvoice?" + query), .repeatable = false},
               Owner(lifetime_).guard([=, this](const Http::Response& response) {
                   // Erased whatever the outcome, and before `done` runs, so a failed vote can be
                   // sent again.
                   votesUnderWay_.erase({recording, vote});
                   if (response.ok()) {
                       ++(endorses ? recording->votes : recording->oppose);
                       (endorses ? recording->canVote : recording->canOppose) = false;
                   }
                   done(response.ok());
               }));
}

void WordRecordings::setStatus(Status status)
{
    status_ = status;
    if (onChanged)
        onChanged();
}
