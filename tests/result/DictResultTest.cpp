/*
 * Checks how a dictionary result combines local knowledge with a server's answer, how links on a
 * result page are read and how emoji are told from other signs. The dictionary cases build a
 * result from a local entry, merge one or more answers and look at the sections, the head word and
 * the suggestions that remain. The other two work through tables of plain strings.
 */
#include "result/DictResult.h"

#include "core/Json.h"
#include "query/IndexQueryInputView.h"
#include "result/PageLink.h"
#include "testsupport/Waiting.h"

namespace {

/// JSON in which ' stands for " and $ for a main dictionary with one meaning.
QJsonObject json(QByteArray text)
{
    // The dollar sign has to be expanded first, because its replacement is itself written with
    // single quotes that the second step turns into double ones.
    text.replace("$", "{'word': [{'trs': [{'senses': [{'gloss': ['server']}]}]}]}").replace('\'', '"');
    return Json::parse(text).toObject();
}

} // namespace

TEST(DictResult, MergesTheServersAnswer)
{
    using enum QueryLanguage;
    // Sections without content, of the wrong type or not on the list are dropped. Only one main
    // dictionary is shown: ec wins over ce and fc, while an empty ec gives way to a filled ce. If
    // none is filled, ec stands in for English and cf for French. Suggestions for typing errors
    // are shown as a section but don't count as a find, whereas web translations or phrases do.
    const struct {
        QueryLanguage language;
        bool knownLocally;
        QByteArray answer;
        QString sections;
        bool nothingFound = false;
    } cases[] = {
        {English, true, "{'syno': {'a': 1}, 'phrs': {'a': 1}, 'unlisted': {'a': 1}, 'ee': {}, 'hh': 7}",
         "ec phrs syno"},
        {English, true, "{'ec': $, 'ce': $, 'fc': $, 'simple': {'word': []}, 'web_search': {'a': 1}}", "ec"},
        {English, true, "{'ec': {}, 'ce': $}", "ce"},
        {English, true, "{}", "ec"},
        {English, false, "{}", "ec", true},
        {English, false, "{'phrs': {'phrs': [], 'more': true}, 'ee': {'word': [{'trs': ' '}]}}", "ec", true},
        {English, false, "{'web_trans': {'a': 1}}", "ec web_trans"},
        {English, false, "{'typos': {'typo': [{'word': 'apple'}, {}]}}", "ec typos", true},
        {French, false, "{'fc': $}", "fc"},
        {French, false, "{'phrs': {'a': 1}}", "cf phrs"},
        {French, false, "{'typos': {'typo': [{'word': 'chat'}]}}", "cf typos", true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.answer.toStdString());
        DictResult result({.word = "word", .trs = each.knownLocally ? "n. local" : ""}, each.language);
        // Even an unknown word is not reported as missing before an answer has been merged.
        EXPECT_FALSE(result.isNothingFound());
        result.merge(json(each.answer));
        EXPECT_EQ(result.orderedKeys().join(' '), each.sections);
        EXPECT_EQ(result.isNothingFound(), each.nothingFound);
    }
}

TEST(DictResult, APoorAnswerTakesNothingAway)
{
    DictResult result({.word = "word", .trs = "n. local", .ukphone = "uk"}, QueryLanguage::English,
                      json("{'ee': {'installed': 1}}"));
    // The ec part has a word but no meanings and the ee part is empty, so the local ones stay. The
    // American phonetic is new and is added beside the British one.
    result.merge(
        json("{'ec': {'word': [{'return-phrase': 'word'}]}, 'ee': {}, 'simple': {'word': [{'usphone': 'us'}]}}"));
    EXPECT_TRUE(Json::write(result.model("ec")).contains("n. local"));
    EXPECT_EQ(result.model("ee")["installed"], 1);
    EXPECT_EQ(result.info().word + result.info().ukphone + result.info().usphone, "wordukus");

    // A null meaning or an empty word list is as poor as no answer.
    result.merge(json("{'ec': {'word': [{'trs': [null]}]}, 'ee': {'word': []}}"));
    EXPECT_TRUE(Json::write(result.model("ec")).contains("n. local"));
    EXPECT_EQ(result.model("ee")["installed"], 1);

    // Real meanings from the server do replace the local ones.
    result.merge(json("{'ec': $}"));
    EXPECT_TRUE(Json::write(result.model("ec")).contains("server"));
}

// An empty answer keeps the local suggestion, and suggestions from the server take its place. A
// main dictionary supplies the head word, after which no suggestions are left.
TEST(DictResult, LocalCandidatesStayUntilTheServerKnowsBetter)
{
    const std::pair<QByteArray, QString> cases[] = {
        {"{}", "local"}, {"{'typos': {'typo': [{'word': 'far'}]}}", "far"}, {"{'ec': $}", ""}};
    for (const auto& [answer, candidate] : cases) {
        DictResult result({.word = "word"}, QueryLanguage::English, {}, {{.word = "local"}});
        EXPECT_FALSE(result.hasHeadWord());
        result.merge(json(answer));
        EXPECT_EQ(result.typoWords().empty() ? "" : result.typoWords().front().word, candidate);
        EXPECT_EQ(result.hasHeadWord(), candidate.isEmpty());
    }
}

TEST(PageLink, ReadsOnlyWhatItKnows)
{
    using enum PageLink::Kind;
    // Words are percent-decoded but keep their plus signs, and a stray percent sign is left as it
    // is. In wiki links a plus means a space and is replaced before decoding, so C%2B%2B still
    // gives C++. Audio text is passed on undecoded. An unknown scheme, a missing part or a blank
    // word gives the default link.
    const std::pair<QString, PageLink> cases[] = {
        {"link:%E8%A1%8C%3A%20a+b", {Word, "行: a+b"}},
        {"link:100%", {Word, "100%"}},
        {"app:bk:apple+tree", {Wiki, "apple tree"}},
        {"app:bk:C%2B%2B&wikisearch", {WikiList, "C++"}},
        {"audio:a%20b&le=eng", {Sentence, "a%20b&le=eng"}},
        {"file:picture?index=2", {Picture, "2"}},
        {"https://example.org/a:b", {Web, "https://example.org/a:b"}},
        {"app:b", {}},
        {"app:bk:", {}},
        {"link:%20", {}},
        {"file:///etc/passwd", {}},
        {"javascript:alert(1)", {}},
    };
    for (const auto& [text, link] : cases)
        EXPECT_TRUE(PageLink::parse(text) == link) << text.toStdString();
}

TEST(IndexQueryInputView, TellsEmojiFromSigns)
{
    // A digit becomes an emoji only with the keycap mark behind it, and one emoji among letters is
    // enough.
    for (const QString text : {"©", "a☀b", "1\u20E3", "😀"})
        EXPECT_TRUE(IndexQueryInputView::stringContainsEmoji(text)) << text.toStdString();
    // Near neighbours of emoji in the symbol blocks don't count, and neither does a rare Chinese
    // character, although it takes a surrogate pair just as many emoji do.
    for (const QString text : {"", "1", "\u263B", "\u278B", "\U0001F780", "𠮷é"})
        EXPECT_FALSE(IndexQueryInputView::stringContainsEmoji(text)) << text.toStdString();
}
