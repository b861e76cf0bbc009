/*
 * Invents speakers for each common word, lists them by language, synthesises their sound on
 * request and counts votes. getInfo() has to come first for a word, since it is what fills
 * recordings_. The ids it hands out are positions in that list plus an offset, which find() undoes
 * for getVoice() and updateVote(). The list only grows, so an id keeps its meaning while the
 * service lives, but it depends on the order in which words were first asked for.
 */
#include "standin/protocols/RecordingService.h"

#include "standin/dictionary/Lexicon.h"
#include "standin/protocols/SpeechService.h"

#include <random>

namespace standin {

namespace {

/// A recording's own number and its sound's differ, as a client must expect.
constexpr int kFirstId = 1000;
// The two ranges of ids meet only after 499,000 recordings. Until then, an id sent to the wrong
// method finds nothing.
constexpr int kFirstVoiceId = 500000;

struct Language {
    QString name;
    QString nameZh;
    /// The chance that somebody from one of its places has recorded a word.
    double chance;
};

struct Place {
    // The position in kLanguages.
    int language;
    // The first half of the voice name that getVoice() passes to the synthesiser.
    QString accent;
    QString country;
    QString countryZh;
    double latitude;
    double longitude;
};

// Places refer to these rows by position, and getInfo() lists languages in this order, so a new
// language belongs at the end.
const QList<Language> kLanguages{
    {"English", "英语", 0.7},        {"French", "法语", 0.55},   {"German", "德语", 0.5},
    {"Spanish", "西班牙语", 0.5},    {"Chinese", "汉语", 0.6},   {"Italian", "意大利语", 0.4},
    {"Portuguese", "葡萄牙语", 0.4}, {"Japanese", "日语", 0.5},  {"Korean", "韩语", 0.4},
    {"Dutch", "荷兰语", 0.4},        {"Swedish", "瑞典语", 0.4}, {"Russian", "俄语", 0.4}};

// The first two rows are recorded for every common word. Adding, removing or moving a row shifts
// the random draws of those after it and so changes the speakers of existing words.
const QList<Place> kPlaces{
    {0, "en", "United Kingdom", "英国", 51.51, -0.13},
    {0, "en-us", "United States", "美国", 40.71, -74.01},
    {0, "en-us", "United States", "美国", 42.36, -71.06},
    {0, "en-us", "United States", "美国", 41.88, -87.63},
    {0, "en-us", "United States", "美国", 37.77, -122.27},
    {0, "en-us", "United States", "美国", 30.27, -97.74},
    {0, "en-gb-x-gbclan", "United Kingdom", "英国", 53.48, -2.24},
    {0, "en-gb-scotland", "United Kingdom", "英国", 55.86, -4.25},
    {0, "en", "Ireland", "爱尔兰", 53.35, -6.26},
    {0, "en-us", "Canada", "加拿大", 43.65, -79.38},
    {0, "en-us", "Canada", "加拿大", 49.28, -123.12},
    {0, "en", "Australia", "澳大利亚", -33.87, 151.11},
    {0, "en", "Australia", "澳大利亚", -37.81, 144.96},
    {0, "en", "India", "印度", 12.97, 77.59},
    {0, "en", "South Africa", "南非", -26.2, 28.05},
    {0, "en-029", "Jamaica", "牙买加", 18.1, -76.9},
    {1, "fr", "France", "法国", 48.86, 2.35},
    {1, "fr", "France", "法国", 45.76, 4.84},
    {1, "fr", "Canada", "加拿大", 45.5, -73.57},
    {2, "de", "Germany", "德国", 52.52, 13.4},
    {2, "de", "Germany", "德国", 48.14, 11.58},
    {3, "es", "Spain", "西班牙", 40.42, -3.7},
    {3, "es-419", "Mexico", "墨西哥", 19.43, -99.13},
    {3, "es-419", "Argentina", "阿根廷", -34.6, -58.48},
    {4, "cmn", "China", "中国", 39.9, 116.41},
    {4, "cmn", "China", "中国", 31.23, 121.37},
    {4, "cmn", "Hong Kong", "中国香港", 22.37, 114.13},
    {5, "it", "Italy", "意大利", 41.9, 12.5},
    {6, "pt-br", "Brazil", "巴西", -23.55, -46.63},
    {7, "ja", "Japan", "日本", 35.68, 139.69},
    {8, "ko", "Korea", "韩国", 37.57, 126.98},
    {9, "nl", "Netherland", "荷兰", 52.37, 4.9},
    {10, "sv", "Sweden", "瑞典", 59.33, 18.07},
    {11, "ru", "Russia", "俄罗斯", 55.76, 37.62},
};

/// espeak-ng's variants, whose first letter is the speaker's sex.
const QStringList kVoices{"f2", "m1", "f3", "m3", "f4", "m2", "f5", "m7"};

} // namespace

RecordingService::RecordingService(StandIn& server)
{
    server.route("/mvoice", [this](const Request& request) {
        return Reply::json(QJsonObject{{"contain", isRecorded(request.query("word"))}});
    });
    server.route("/mvoice?method=getInfo", [this](const Request& request) { return getInfo(request.query("word")); });
    server.route("/mvoice?method=getVoice", [this](const Request& request) { return getVoice(request); });
    server.route("/mvoice?method=updateVote", [this](const Request& request) { return updateVote(request); });
    server.route("/rovez", [](const Request&) { return Reply::html("<h1>Rovez</h1><p>Every word, in every voice."); });
}

// Defined here, where Lexicon is a complete type, because the header only declares it and
// unique_ptr must be able to delete it.
RecordingService::~RecordingService() = default;

bool RecordingService::isRecorded(const QString& word)
{
    if (!lexicon_)
        lexicon_ = std::make_unique<Lexicon>();
    // Only the word's first entry decides, and a missing "common" reads as 0, which means not
    // recorded.
    return lexicon_->entries(word).at(0)["common"].toInt() >= 3;
}

void RecordingService::record(const QString& word)
{
    // Seeding with the word's checksum repeats the same draws in every run. An extra draw, or a
    // change in their order, would give words other speakers.
    std::mt19937 random(qChecksum(word.toUtf8()));
    const auto share = [&] { return random() / double(random.max()); };
    for (int index = 0; index < kPlaces.size(); ++index) {
        const Place& place = kPlaces[index];
        // The first two places skip the test and use up no draw, so a recorded word has at least
        // two speakers. For French, at 0.55, a draw of 0.6 leaves the place out.
        if (index > 1 && share() > kLanguages[place.language].chance)
            continue;
        // Some people do not say where they live.
        const bool placed = index <= 1 || share() > 0.06;
        // Braced initialisers run in order, so the voice is drawn before the votes. Cubing keeps
        // most votes low: a share of 0.5 gives 5 and 0.9 gives 29. A speaker without a location
        // still has a country in getInfo().
        recordings_.append({.word = word,
                            .place = index,
                            .voice = int(random() % kVoices.size()),
                            .location = placed ? QString("%1,%2").arg(place.latitude).arg(place.longitude) : QString(),
                            .votes = int(std::pow(share(), 3) * 40)});
    }
}

Reply RecordingService::getInfo(const QString& word)
{
    // Speakers are made up once per word. Doing it again would list them twice. A word that is not
    // recorded goes on to an answer with no items and a total of 0.
    if (isRecorded(word) && std::ranges::count(recordings_, word, &Recording::word) == 0)
        record(word);
    // Sorted by key, so the languages come out in the order of kLanguages.
    QMap<int, QJsonArray> voices;
    int total = 0;
    for (int index = 0; index < recordings_.size(); ++index) {
        const Recording& recording = recordings_[index];
        if (recording.word != word)
            continue;
        const Place& place = kPlaces[recording.place];
        // The index runs over the recordings of all words. If the first word asked for has 20, the
        // next one starts at id 1020 and voiceId 500020.
        voices[place.language].append(QJsonObject{{"id", kFirstId + index},
                                                  {"voiceId", kFirstVoiceId + index},
                                                  {"sex", kVoices[recording.voice].left(1)},
                                                  {"location", recording.location},
                                                  {"country", place.country},
                                                  {"country_zh", place.countryZh},
                                                  {"votes", recording.votes},
                                                  {"oppose", recording.oppose}});
        ++total;
    }
    QJsonArray items;
    for (const auto& [language, list] : voices.asKeyValueRange()) {
        items.append(QJsonObject{{"lang", kLanguages[language].name},
                                 {"lang-zh", kLanguages[language].nameZh},
                                 {"headword", word},
                                 {"voices", list}});
    }
    // Only the first character decides, and the test for an empty word must come before it is
    // read.
    const bool chinese = !word.isEmpty() && word[0].script() == QChar::Script_Han;
    const QJsonObject attributes{{"source", chinese ? "Chinese" : "English"}, {"total", total}, {"headword", word}};
    return Reply::json(QJsonObject{{"attributes", attributes}, {"items", items}});
}

// Id 1003 with a first id of 1000 is recording 3. Text that is no number reads as 0, falls below
// the range and gives null. The pointer holds only until record() appends again.
RecordingService::Recording* RecordingService::find(const QString& id, int firstId)
{
    const int index = id.toInt() - firstId;
    return index >= 0 && index < recordings_.size() ? &recordings_[index] : nullptr;
}

Reply RecordingService::getVoice(const Request& request)
{
    const Recording* recording = find(request.query("id"), kFirstVoiceId);
    if (!recording)
        return Reply::notFound();
    // Gives names such as "en-us+m1".
    const QString voice = kPlaces[recording->place].accent + '+' + kVoices[recording->voice];
    const QByteArray sound = SpeechService::speak(recording->word, voice);
    return sound.isEmpty() ? Reply{.status = 500} : Reply{.type = "audio/mpeg", .body = sound};
}

Reply RecordingService::updateVote(const Request& request)
{
    Recording* recording = find(request.query("id"), kFirstId);
    const int type = request.query("type").toInt();
    // The null test must stay first, as the later ones read the recording. Ids follow the order of
    // questions, so one kept from another run may belong to another word; matching word and
    // language catches that. A type that is no number reads as 0 and is refused.
    if (!recording || recording->word != request.query("word") || std::abs(type) != 1 ||
        kLanguages[kPlaces[recording->place].language].name != request.query("lang"))
        return {.status = 400};
    // A vote against adds to its own count and leaves the votes in favour as they are.
    ++(type > 0 ? recording->votes : recording->oppose);
    return Reply::json(QJsonObject{{"success", true}});
}

} // namespace standin
