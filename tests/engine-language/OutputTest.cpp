#include "Examples.h"

#include "engine/truecase/CnTrueCase.h"
#include "engine/truecase/EnglishTrueCase.h"
#include "engine/truecase/FrenchTrueCase.h"
#include "engine/unkprocess/UnknownWordProcess.h"

using namespace trans;
using enum LanguageType;

TEST(TrueCase, English)
{
    EnglishTrueCase english;
    EXPECT_FALSE(english.init(ListFolder({{"engWord.dic", ""}}).path));
    ASSERT_TRUE(english.init(ListFolder({{"engWord.dic", "I\r\nLondon\nLONDON\n"},
                                         {"engBiWord.dic", "York City\nNew York\n\nno capitals\n"}})
                                 .path));
    expectExamples([&](auto text) { return english.process(text); },
                   {{"  ", ""},
                    {"hello", "hello"},
                    {"it is . it was end. yes", "It is . It was end. yes"},
                    {"www.a.com is where i saw london", "www.a.com is where I saw London"},
                    {"ask mr. smith or mrs lee", "Ask Mr. Smith or Mrs Lee"},
                    {"you may go on may or 5 march or jan.", "You may go on May or 5 March or Jan."},
                    {"a bbc u.s.a. e.g. mcs mcdonald", "A BBC U.S.A. e.g. MCS McDonald"},
                    {"new york city , york city , new york", "New York city , York City , New York"},
                    {"\" hello \"", "\" Hello \""},
                    {"iPhone or eBay ? iPad", "iPhone or eBay ? iPad"},
                    {"\" iPhone \"", "\" iPhone \""},
                    {"anti-American talk is anti-American", "Anti-American talk is anti-American"}});
}

TEST(TrueCase, French)
{
    FrenchTrueCase french;
    ASSERT_TRUE(french.init(ListFolder({{"frWord.dic", "Élysée"}, {"frBiWord.dic", "États Unis"}}).path));
    expectExamples([&](auto text) { return french.process(text); },
                   {{"été chaud en mai ! œuvre d’art", "Été chaud en mai ! Œuvre d’art"},
                    {"voici mme durand et m. étienne", "Voici Mme Durand et M. Étienne"},
                    {"« à l’élysée des états unis", "« À l’Élysée des États Unis"}});
}

TEST(TrueCase, CopiedWordsKeepTheirSpelling)
{
    EXPECT_EQ(CnTrueCase("iPhone IPHONE ÉCOLE Yorkshire", "i  like iphone école york"), "i like iPhone ÉCOLE york");
}

TEST(UnknownWords, BecomeNumbersOrPinyin)
{
    const ListFolder folder(
        {{"pinyin.utf8", "zhang 张\nsan 三\nsa 三\nsi 四\nbai 百\n"}, {"t2s.properties", "東东\n"}});
    UnknownWordProcess unknown;
    EXPECT_FALSE(unknown.init(folder.path / "missing", Chinese, English));
    ASSERT_TRUE(unknown.init(folder.path, Chinese, English));
    const auto into = [&](LanguageType target) {
        return [&, target](std::string word) {
            return unknown.to_pinyin(unknown.trans_number(word.append(kUnknownWordMarker), Chinese, target));
        };
    };
    expectExamples(into(English), {{"张三 张三", "张三 ZhangSan"},
                                   {"张x", "张x"},
                                   {"十五", "15"},
                                   {"三百五", "350"},
                                   {"一百十", "110"},
                                   {"二万两千", "22000"},
                                   {"一千万零五", "10000005"},
                                   {"二〇一四", "2014"},
                                   {"三百五十万", "3.5 million"},
                                   {"三亿两千万", "320 million"},
                                   {"亿", "0.1 billion"},
                                   {"二百两", "200 liang"},
                                   {"三四百", "SanSiBai"},
                                   {"零十万", "零十万"}});
    expectExamples(into(Korean), {{"三百五十万", "3500000"}});
    expectExamples(into(French), {{"三百五十万", "3500000"},
                                  {"1,234", "1.234"},
                                  {"3.14", "3,14"},
                                  {"12,34", "12,34"},
                                  {"1,234.5", "1,234.5"},
                                  {".", "."}});

    ASSERT_TRUE(unknown.init(folder.path, Japanese, Chinese));
    EXPECT_EQ(unknown.simple_trans("東|OOV|OOV|OOV 京"), "东 京");
}
