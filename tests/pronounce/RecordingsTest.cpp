/*
 * Feeds small hand-made recordings to the code behind the pronunciation screens, with no server or
 * window. It covers how a reply is sorted into sections, which places become map pins and how
 * close pins merge, and how the filter menus divide votes and languages. The expected lists are
 * written out in full, so a change to a limit or an order shows up as a different list.
 */
#include "core/Json.h"
#include "pronounce/map/KLPronouncePoint.h"
#include "pronounce/map/PinFilter.h"
#include "pronounce/world/WordRecordings.h"
#include "testsupport/Waiting.h"

using testing::ElementsAre;

namespace {

// Taken by value so that a test can name just the fields it cares about and leave the others at
// their defaults.
Recording recording(KLPronounceData data)
{
    return std::make_shared<KLPronounceData>(std::move(data));
}

QStringList titlesOf(const QList<PinFilter>& filters)
{
    QStringList titles;
    for (const PinFilter& filter : filters)
        titles.append(filter.title);
    return titles;
}

} // namespace

TEST(Recordings, SectionsComeBySourceThenEnglishThenCountThenWeight)
{
    // French leads as the source and English follows despite its single voice. Dutch and German
    // list two voices each, and the second German item neither opens a section nor lifts German
    // above Dutch. Korean precedes Italian, though both have one voice and Italian is listed
    // first. Polish has no usable voice and drops out. The English key carries "cafe" because it
    // differs from the headword "café".
    const auto info = RecordingsInfo::parse(Json::parse(R"({
        "attributes": {"source": "French", "total": "9", "headword": "café"},
        "items": [
            {"lang": "Italian", "lang-zh": "意大利语", "headword": "café", "voices": [{"voiceId": 1}]},
            {"lang": "Korean", "lang-zh": "韩语", "headword": "café", "voices": [{"voiceId": 2}]},
            {"lang": "German", "lang-zh": "德语", "headword": "café", "voices": [{"voiceId": 3}, {"voiceId": 4}]},
            {"lang": "English", "lang-zh": "英语", "headword": "cafe", "voices": [{"voiceId": 5}]},
            {"lang": "Dutch", "lang-zh": "荷兰语", "headword": "café", "voices": [{"voiceId": 6}, {"voiceId": 7}]},
            {"lang": "Polish", "lang-zh": "波兰语", "headword": "café", "voices": [{}, 7]},
            {"lang": "German", "lang-zh": "德语", "headword": "café", "voices": [{"voiceId": 8}]},
            {"lang": "French", "lang-zh": "法语", "headword": "café",
             "voices": [{"id": 12345678901, "voiceId": 9, "votes": "17", "oppose": -4}]}]})")
                                                .toObject());
    QStringList keys;
    for (const RecordingSection& section : info.sections)
        keys.append(section.key);
    ASSERT_THAT(keys, ElementsAre("法语", "英语 cafe", "荷兰语", "德语", "韩语", "意大利语"));
    EXPECT_EQ(info.sourceZh, "法语");
    EXPECT_EQ(info.total, 9);
    const KLPronounceData& first = *info.sections[0].recordings[0];
    // The id is too large for 32 bits and is kept as text, votes arrive as a string, and a
    // negative count becomes 0.
    EXPECT_EQ(std::tuple(first.selfId, first.votes, first.oppose), std::tuple(QString("12345678901"), 17, 0));
}

TEST(Pins, StandOnlyOnRealPlacesUnderTheirFlags)
{
    const auto point = KLPronouncePoint::readData(recording({.location = " -33.5°, 151"}));
    ASSERT_TRUE(point);
    EXPECT_EQ(QPointF(point->coordinate.latitude, point->coordinate.longitude), QPointF(-33.5, 151));
    // Among these are a missing half, words, the point 0,0, a latitude beyond 90 and a longitude
    // beyond 180. "nan" can pass for a number, and comparisons with it are false, so a check for
    // too large or too small values would let it through.
    for (const QString place : {"", "39.9", ",116.4", "north,east", "0,0", "116.4,39.9", "10,181", "nan,nan"})
        EXPECT_FALSE(KLPronouncePoint::readData(recording({.location = place}))) << place.toStdString();

    // Spelling counts: Netherland has its own picture, Netherlands gets the plain one. Hong Kong
    // shares the picture of China.
    const QString flags[][3] = {{"Netherland", "荷兰", "map_netherland"},
                                {"Netherlands", "荷兰", "map"},
                                {"Hong Kong", "中国香港", "map_china"},
                                {"united states", "美国", "map"}};
    for (const auto& [country, name, picture] : flags)
        EXPECT_EQ(KLPronouncePoint{recording({.country = country, .countryName = name})}.imageName(), picture);
}

TEST(Pins, MergeWhereTheyWouldOverlap)
{
    const auto at = [](double x, double y, const QString& country, const QString& name = {}) {
        return KLPronouncePoint{recording({.country = country, .countryName = name}), {y, x}};
    };
    QStringList pins;
    // The projection hands back x and y unchanged, so the numbers are screen distances. Italy
    // takes in the point 20 across and 40 down, yet Spain at 47 down stays apart although it is
    // close to that second point: distance is measured from the first pin of a group. France and
    // Germany, 28 apart, merge under the plain picture because their countries differ. The number
    // after the plus counts the pins taken in, without the first.
    for (const KLPronouncePoint& pin : KLPronouncePoint::grouped(
             {at(0, 0, "Italy"), at(20, 40, "Italy"), at(0, 47, "Spain"), at(32, 0, "France"), at(60, 0, "Germany"),
              at(200, 0, "China", "中国"), at(210, 0, "Hong Kong", "中国香港")},
             [](Coordinate place) { return QPointF(place.longitude, place.latitude); }))
        pins.append(pin.imageName() + '+' + QString::number(pin.num));
    EXPECT_THAT(pins, ElementsAre("map_italy+1", "map_spain+0", "map+1", "map_china+1"));
}

TEST(Filters, VoteRangesSayWhatTheyHoldAndHoldEachCountOnce)
{
    const std::pair<int, QString> menus[] = {{0, "0票"},
                                             {4, "0票|1票|2票|3票|4票"},
                                             {7, "0票|1票|2票|3票|4 ~ 7票"},
                                             {10, "0 ~ 2票|3 ~ 4票|5 ~ 6票|7 ~ 8票|9 ~ 10票"},
                                             {19, "0 ~ 3票|4 ~ 6票|7 ~ 9票|10 ~ 12票|13 ~ 19票"},
                                             {25, "0 ~ 4票|5 ~ 9票|10 ~ 14票|15 ~ 19票|20票以上"}};
    for (const auto& [highest, titles] : menus) {
        const QList<PinFilter> filters = PinFilter::byVotes(highest);
        EXPECT_EQ(titlesOf(filters).join('|'), titles);
        // No gap and no overlap: with a highest count of 10, two votes belong to "0 ~ 2票" and not
        // to "3 ~ 4票" as well.
        for (int votes = 0; votes <= highest; ++votes) {
            const auto holds = [&](const PinFilter& filter) { return filter.passes(recording({.votes = votes})); };
            EXPECT_EQ(std::ranges::count_if(filters, holds), 1) << votes << " of " << highest;
        }
    }
}

TEST(Filters, FromTheSixthLanguageOnTheLastEntryTakesTheRest)
{
    QList<RecordingSection> sections;
    for (const QString name : {"a", "b", "c", "d", "e", "f"})
        sections.append({name, {recording({.langName = name})}});
    EXPECT_THAT(titlesOf(PinFilter::byLanguage(sections.first(5))), ElementsAre("a", "b", "c", "d", "e"));
    const QList<PinFilter> filters = PinFilter::byLanguage(sections);
    ASSERT_THAT(titlesOf(filters), ElementsAre("a", "b", "c", "d", "其他"));
    // With six languages the fifth entry stands for both e and f, that is index 4 and 5, and must
    // refuse a to d.
    for (int index = 0; index < sections.size(); ++index)
        EXPECT_EQ(filters.last().passes(sections[index].recordings[0]), index >= 4);
}
