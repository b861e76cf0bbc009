#include "Examples.h"

#include "engine/punc/BasePuncUtil.h"
#include "engine/punc/SmartPunctuation.h"
#include "engine/split/CChSnSplitter.h"
#include "engine/split/CEnSnSplitter.h"
#include "engine/text/T2SMap.h"
#include "engine/text/Utf8.h"
#include "engine/text/Words.h"
#include "engine/tokenize/CCommonTokenize.h"
#include "engine/tokenize/CEnglishTokenize.h"
#include "engine/tokenize/CFrenchTokenize.h"

#include <sstream>

using namespace trans;
using namespace std::string_literals;

TEST(Splitter, Chinese)
{
    expectExamples([](auto text) { return CChSnSplitter::split(text, '|'); },
                   {{"", ""},
                    {"你好。我很好。", "你好。|我很好。|"},
                    {"你好！？他", "你好！？|他|"},
                    {"他说：“你好。再见。”然后", "他说：“你好。再见。”|然后|"},
                    {"(注意。)再见", "(注意。)|再见|"},
                    {"等等……好", "等等……|好|"},
                    {"Hello. World", "Hello. World|"},
                    {"a]b。c。", "a]b。|c。|"},
                    {"前\xFF\xE4后。还\x01有\0呢"s, "前后。|还 有 呢|"},
                    {"\xC0\x8A\xED\xA0\x80好", "好|"}});
}

TEST(Splitter, English)
{
    CEnSnSplitter splitter;
    EXPECT_FALSE(splitter.init(ListFolder({}).path));
    EXPECT_FALSE(splitter.init(ListFolder({{"HONORIFICS", "\n"}}).path));
    ASSERT_TRUE(splitter.init(ListFolder({{"HONORIFICS", "Mr.\r\nInc.\r\n"}}).path));
    expectExamples([&](auto text) { return splitter.split(text, '|'); },
                   {{"  ", ""},
                    {"a   b", "a b|"},
                    {"I met Mr. Smith. He left.", "I met Mr. Smith.|He left.|"},
                    {"It costs 3.5 dollars.", "It costs 3.5 dollars.|"},
                    {"Really?Yes sure", "Really?|Yes sure|"},
                    {"It ended.Then we left", "It ended.|Then we left|"},
                    {"at 10 a.m. Monday we", "at 10 a.m. Monday we|"},
                    {"at 10 a.m. EST we", "at 10 a.m. EST we|"},
                    {"at 10 a.m. The end", "at 10 a.m.|The end|"},
                    {"See Fig. 3 now", "See Fig. 3 now|"},
                    {"said I. Then", "said I. Then|"},
                    {"(iv). Next one", "(iv). Next one|"},
                    {"(It ended.) Then (Acme Inc.) Won", "(It ended.)|Then (Acme Inc.) Won|"},
                    {"See example.com or, e.g., www.a.de now", "See example.com or, e.g., www.a.de now|"},
                    {"Bad\xFF byte.\x02Rest here", "Bad byte.|Rest here|"}});
}

TEST(Splitter, CutsLongSentencesAtCommasAndLosesNothing)
{
    const auto expectPieces = [](std::string clause, auto split, size_t limit, std::string_view ending) {
        std::string text;
        for (int i = 0; i < 5000; ++i)
            text += clause;
        const std::string sentences = split(text);
        std::istringstream lines(sentences);
        for (std::string line; std::getline(lines, line);) {
            ASSERT_LE(DecodeUtf8(line).size(), limit);
            ASSERT_TRUE(line.ends_with(ending)) << line;
        }
        EXPECT_TRUE(RemoveAll(RemoveAll(sentences, "\n"), " ") == RemoveAll(text, " "));
    };
    const auto chinese = [](auto text) { return CChSnSplitter::split(text, '\n'); };
    const auto english = [](auto text) { return CEnSnSplitter().split(text, '\n'); };
    expectPieces("我们有1,234本书，", chinese, CChSnSplitter::kMaxSentenceLength, "书，");
    expectPieces("😀", chinese, CChSnSplitter::kMaxSentenceLength, "😀");
    expectPieces("we have 1,234 books, ", english, CEnSnSplitter::kMaxSentenceLength, "books,");
    expectPieces("letters ", english, CEnSnSplitter::kMaxSentenceLength, "letters");
    expectPieces("x", english, CEnSnSplitter::kMaxSentenceLength, "x");
}

TEST(Tokenizer, Common)
{
    expectExamples(CCommonTokenize::postprecess, {{"我爱12345abc", "我 爱 12345 abc"},
                                                  {"@integer元", "@integer 元"},
                                                  {" a \t b　", "a b"},
                                                  {"ＡＢＣ１２，café", "ABC 12 , cafe"},
                                                  {"12.5", "12 . 5"},
                                                  {"100,200和100，200", "100,200 和 100 , 200"},
                                                  {"我😀𠮷👍🏽好", "我 😀 𠮷 👍🏽 好"}});
    expectExamples(CCommonTokenize::detokenize,
                   {{" 我  爱 New York 了 ", "我爱New York了"}, {"word ( x ) a , b", "word(x)a,b"}});
}

TEST(Tokenizer, English)
{
    expectExamples(CEnglishTokenize::postprecess,
                   {{"He said I don’t know, and left.", "He said I don 't know , and left ."},
                    {"It costs $1,234.50 (about 25%).", "It costs $ 1,234.50 ( about 25% ) ."},
                    {"1234,567 12,34", "1234 , 567 12 , 34"},
                    {"Mr. Smith met J. Brown at 10:30 p.m. today.", "Mr. Smith met J. Brown at 10:30 p.m. today ."},
                    {"I live in the U.S.", "I live in the U.S."},
                    {"So do I.", "So do I ."},
                    {"Wait... the 1990's ``best'' 'one'", "Wait ... the 1990 's \" best \" ' one '"},
                    {"co- and pre- well-known--yes -5", "co- and pre - well-known -- yes -5"},
                    {"and/or 3/4 note: x", "and / or 3/4 note : x"},
                    {"See http://a.example/x?y=1.", "See http://a.example/x?y=1 ."},
                    {"(www.example.com/a?b=c, too)", "( www.example.com/a?b=c , too )"},
                    {"Nice😀, Łukasz!", "Nice 😀 , Łukasz !"}});
    expectExamples(CEnglishTokenize::detokenize, {{"He said \" hello \" .", "He said \"hello\"."},
                                                  {"\" a \" and ( \" b \" )", "\"a\" and (\"b\")"},
                                                  {"it 's the boys ' toys", "it's the boys' toys"},
                                                  {"the ' cats ' and ' dog ' too", "the 'cats' and 'dog' too"},
                                                  {"$ 5 or € 6 ", "$5 or €6"},
                                                  {"3 - 4 at 10 : 30 a - b", "3-4 at 10:30 a - b"},
                                                  {"Note : and / or", "Note: and/or"}});
}

TEST(Tokenizer, French)
{
    expectExamples(CFrenchTokenize::postprecess, {{"l'homme qu'il a vu😀", "l’homme qu’il a vu 😀"},
                                                  {"Élève: 3,14, oui, non.", "Élève : 3,14 , oui , non ."}});
    expectExamples(CFrenchTokenize::detokenize, {{"« bonjour » , et / 2", "«bonjour», et/2"}});
}

TEST(T2SMap, ConvertsOnlyWhatItsFileLists)
{
    T2SMap map;
    EXPECT_FALSE(map.LoadT2SMap(ListFolder({}).path / "t2s"));
    ASSERT_TRUE(map.LoadT2SMap(ListFolder({{"t2s", "#們\n這这\r\n個个\n書\n們们 too long\n"}}).path / "t2s"));
    EXPECT_EQ(map.ConvertT2S("這個書們#ABC😀"), "这个書們#ABC😀");
}

TEST(Punctuation, PairsAndBreaksDependOnTheLanguage)
{
    const BasePuncUtil chinese(LanguageType::Chinese), english(LanguageType::English);
    EXPECT_TRUE(chinese.IsPuncPair("《", "》") && chinese.IsPuncPair("“", "”") && english.IsPuncPair("<", ">"));
    EXPECT_FALSE(chinese.IsPuncPair("《", "）") || chinese.IsPuncPair("》", "《") || chinese.IsPuncPair("a", "b"));
    EXPECT_FALSE(english.IsLeftPunc("“") || english.IsLeftPunc("()") || english.IsRightPunc(""));
    EXPECT_TRUE(chinese.IsBreakPunc("，") && !english.IsBreakPunc("，") && english.IsBreakPunc("."));
    EXPECT_TRUE(english.IsSymmetricPunc("\"") && !BasePuncUtil(LanguageType::French).IsSymmetricPunc("\""));
}

TEST(Punctuation, GuessesAMissingEndMarkAndTakesItOffAgain)
{
    const auto addedMark = [](LanguageType language) {
        return [=](std::string text) {
            const size_t length = text.size();
            const bool added = AddEndPuncIfMissing(text, language);
            EXPECT_EQ(added, text.size() > length);
            return text.substr(length);
        };
    };
    expectExamples(addedMark(LanguageType::English), {{"can you help me with this", " ?"},
                                                      {"you can help me now", " ."},
                                                      {"what a nice day it is", " !"},
                                                      {"how beautiful the view is", " !"},
                                                      {"how do you do that", " ?"},
                                                      {"when i came home , she was asleep", " ."},
                                                      {"what is your name ?", ""},
                                                      {"how are you", ""}});
    expectExamples(addedMark(LanguageType::Chinese), {{"你 叫 什 么 名 字", " ?"},
                                                      {"你 喜 欢 看 书 吗", " ?"},
                                                      {"我 很 喜 欢 看 书", " 。"},
                                                      {"我 很 喜 欢 看 书 ！", ""},
                                                      {"你 好 吗", ""}});
    expectExamples(addedMark(LanguageType::French), {{"il vient en mai avec nous", ""}});
    expectExamples(RemoveAddedEndPunc, {{"hello world . ", "hello world"}, {"hello u.s.", "hello u.s."}, {"。", ""}});
}
