/*
 * Checks by tables of examples how numbers, dates, fractions and percentages are found in a
 * sentence and written in another language. A sentence is tokenized and marked by MarkNETags(),
 * ExtractNETags() moves the entities into an NEContext and leaves tags such as @integer, and
 * NEPostProcess() puts the written entities in place of the tags. marksOf() stops after the
 * marking, while translationOf() runs the whole path with passThrough() in the decoder's place.
 */
#include "Examples.h"

#include "engine/ne/NEProcessor.h"
#include "engine/text/Words.h"
#include "engine/tokenize/CCommonTokenize.h"
#include "engine/tokenize/CEnglishTokenize.h"

#include <bit>

using namespace trans;
using enum LanguageType;

namespace {

std::string tokenize(const std::string& sentence, LanguageType language)
{
    return language == English ? CEnglishTokenize::postprecess(sentence) : CCommonTokenize::postprecess(sentence);
}

/// A typed sentence with its marks, which are shortened to "<kind|value|format>".
auto marksOf(LanguageType source)
{
    // The returned function runs after marksOf() has ended, so it holds a copy of source. Of the
    // four brackets on each side of a mark, three are taken away.
    return [=](const std::string& sentence) {
        return RemoveAll(RemoveAll(NEProcessor(source, Unknown).MarkNETags(tokenize(sentence, source)), "<<<"), ">>>");
    };
}

/// What would come out if the decoder left every token as it is.
std::string passThrough(const std::string& marked, LanguageType target)
{
    NEContext context;
    const std::string tagged = NEProcessor::ExtractNETags(context, marked);
    // One segment spans the whole sentence. Its numbers are the first and the last token, both
    // included, so an empty sentence gives 0 and -1, which covers nothing.
    context.segments = {{tagged, 0, static_cast<int>(SplitWords(tagged).size()) - 1}};
    return NEProcessor(Unknown, target).NEPostProcess(context);
}

auto translationOf(LanguageType source, LanguageType target)
{
    return [=](const std::string& sentence) {
        return passThrough(NEProcessor(source, target).MarkNETags(tokenize(sentence, source)), target);
    };
}

} // namespace

TEST(ChineseEntities, WrittenInCharacters)
{
    // A digit after the last unit counts for the next lower place: 一万五 is 10000 + 5 * 1000. In
    // 两万三千亿 the last unit multiplies the sum before it, 23000 * 100000000. A century and a decade
    // make a year, 1900 + 80, and a discount is stored as what is taken off, 八折 as 20%. Some
    // numbers stay plain text, such as 六十 beside 六十一, and so do characters that belong to a word,
    // as in 千万别去.
    expectExamples(marksOf(Chinese), {{"", ""},
                                      {"三千五百二十一个人", "<1|3521|3> 个 人"},
                                      {"一千零二万", "<1|10020000|3>"},
                                      {"两万三千亿", "<1|2300000000000|3>"},
                                      {"一万五", "<1|15000|3>"},
                                      {"六十或六十一", "六 十 或 <1|61|3>"},
                                      {"三十四十", "三 十 四 十"},
                                      {"三百零件", "<1|300|3> 零 件"},
                                      {"二百两", "<1|200|3> 两"},
                                      {"一九九八年", "<7|1998|1> 年"},
                                      {"三点一四", "<3|3.14|3>"},
                                      {"三点五万人", "<1|35000|3> 人"},
                                      {"三点五十分", "三 点 五 十 分"},
                                      {"百分之三十的", "<5|30%|3> 的"},
                                      {"百分之百", "<5|100%|3>"},
                                      {"三成的三成五", "<5|30%|3> 的 <5|35%|3>"},
                                      {"八折的", "<5|20%|4> 的"},
                                      {"五分之二和三分之二", "<2|2/5|3> 和 三 分 之 二"},
                                      {"第一百名第三名", "<4|100|3> 名 第 三 名"},
                                      {"二十世纪八十年代", "<7|1980|1> 年 代"},
                                      {"百人", "<1|100|3> 人"},
                                      {"十万居民", "<1|100000|3> 居 民"},
                                      {"七八十和三四百万", "<1|70-80|1> 和 <1|3000000-4000000|1>"},
                                      {"十五六岁和百分之七八十", "<1|15-16|1> 岁 和 <5|70-80%|1>"},
                                      {"千万别去", "千 万 别 去"},
                                      {"以防万一", "以 防 万 一"}});
}

TEST(ChineseEntities, WrittenWithDigits)
{
    // A product that comes out whole becomes an integer, another stays a decimal: 0.5万 gives 5000,
    // 3.14159万 gives 31415.9. Parts with falling units join, so 1亿3千5百万 is 100000000 + 3500 *
    // 10000, while 3万4万 makes two numbers.
    expectExamples(marksOf(Chinese), {{"3万5百", "<1|30500|2>"},
                                      {"0.5万", "<1|5000|2>"},
                                      {"3.14159万", "<3|31415.9|2>"},
                                      {"1亿3千5百万", "<1|135000000|2>"},
                                      {"3万4万", "<1|30000|2> <1|40000|2>"},
                                      {"1,234.5元", "<3|1234.5|1> 元"},
                                      {"涨12.5%", "涨 <5|12.5%|1>"},
                                      {"5个百分点", "<5|5%|1>"},
                                      {"2013年05月6日", "<7|2013|1> 年 05 月 6 日"},
                                      {"100年", "<1|100|1> 年"},
                                      {"2014-01-01", "<7|2014-01-01|1>"},
                                      {"3/5和3/4", "<2|3/5|1> 和 3/4"},
                                      {"10：30到100-200和1.2.3", "10:30 到 100-200 和 1.2.3"},
                                      {"第101", "<4|101|1>"},
                                      {"上世纪80年代", "<7|1980|1> 年 代"},
                                      {"cadillac", "cadillac"}});
}

TEST(EnglishEntities, WrittenInWords)
{
    // An "and" may join or separate: two hundred and five thousand is 205 * 1000, but the two
    // hundreds after "between" stay apart. Digits read out one by one, as in five five five one,
    // are strung together to 5551. For eleven five the words themselves are stored, with # for the
    // space.
    expectExamples(marksOf(English),
                   {{"two million three hundred thousand", "<1|2300000|3>"},
                    {"One Million Two Hundred Thousand", "<1|1200000|3>"},
                    {"two thousand three hundred five", "<1|2305|3>"},
                    {"a hundred and twenty five cats", "<1|125|3> cats"},
                    {"two hundred and five thousand", "<1|205000|3>"},
                    {"between two hundred and three hundred", "between <1|200|3> and <1|300|3>"},
                    {"nineteen ninety-eight , nineteen oh five", "<1|1998|1> , <1|1905|1>"},
                    {"five in nineteen ninety", "five in <1|1990|1>"},
                    {"at ten thirty", "at ten thirty"},
                    {"two point five percent", "<5|2.5%|3>"},
                    {"one point two million , two and a half billion", "<1|1200000|3> , <1|2500000000|3>"},
                    {"twenty five or seventy five", "twenty five or <1|75|3>"},
                    {"eleven five , seventy-one five", "<1|eleven#five|5> , <1|seventy-one#five|5>"},
                    {"a ten minute walk , ninety a day", "a ten minute walk , <1|90|3> a day"},
                    {"five five five one", "<7|5551|3>"},
                    {"twenty first , ninety first , A first", "twenty first , <4|91|3> , A first"},
                    {"one hundred and first", "<4|101|3>"},
                    {"one hundred thousandth", "<4|100000|3>"},
                    {"hundred , hundredth", "hundred , <4|100|3>"},
                    {"one fifth , two fifths , a half", "<2|1/5|3> , <2|2/5|2> , a half"},
                    {"one in a million , two in a row", "<2|1/1000000|3> , two in a row"},
                    {"five parts per million , one of every ten", "<2|5/1000000|3> , <2|1/10|3>"},
                    {"twenty percent , five per cent", "<5|20%|3> , <5|5%|3>"},
                    {"zero point twenty five", "<3|0.25|3>"}});
}

TEST(EnglishEntities, WrittenWithDigits)
{
    // Commas decide the kind: 1,234,567 is marked as an integer with its commas dropped, while the
    // bare 1234567 gets the same kind as 010-1234-5678. A unit is worked into the value, so -0.5
    // million becomes -500000.
    expectExamples(marksOf(English), {{"it rose 25% in 2013.", "it rose <5|25%|1> in <1|2013|1> ."},
                                      {"5 per cent", "<5|5%|1>"},
                                      {"3.5 million", "<1|3500000|2>"},
                                      {"-0.5 million", "<1|-500000|2>"},
                                      {"1.23456 thousand", "<3|1234.56|2>"},
                                      {"1234567 or 1,234,567", "<7|1234567|1> or <1|1234567|1>"},
                                      {"$1,234.50", "$ <3|1234.50|1>"},
                                      {"3 / 4 / 5", "3 / <2|4/5|1>"},
                                      {"1st 61st 62 nd", "1st <4|61|1> <4|62|1>"},
                                      {"USD100 for 75kg", "USD <1|100|1> for <1|75|1> kg"},
                                      {"100-year well-known 10-20", "<1|100|1> - year well-known 10-20"},
                                      {"010-1234-5678 1.2.3 10:30", "<7|010-1234-5678|1> 1.2.3 10:30"}});
}

TEST(Entities, AreWrittenAsTheTargetLanguageDoes)
{
    // The joining 和 stays, as nothing here translates the text between entities. The endings of
    // ordinals depend on the last two digits: 61st and 63rd, but 111th and 113th.
    expectExamples(translationOf(Chinese, English),
                   {{"一千二百三十四", "one thousand two hundred and thirty-four"},
                    {"一百万零一", "one million and one"},
                    {"百分之十二点五", "twelve point five percent"},
                    {"150万和12万", "1.5 million 和 120000"},
                    {"五分之一和七分之二和十六分之三", "one fifth 和 two sevenths 和 three over sixteen"},
                    {"第九十和第一百一十二", "ninetieth 和 one hundred and twelfth"},
                    {"第61第62第63第111第113", "61st 62nd 63rd 111th 113th"}});
    // Chinese groups numbers by 10000, so 1.2 million is 120 * 10000 or 120万, and 12.345 thousand
    // is 1.2345万. A gap between places is read as a single 零: one hundred thousand and five gives
    // 十万零五.
    expectExamples(translationOf(English, Chinese), {{"one hundred and ten", "一百一十"},
                                                     {"one hundred thousand and five", "十万零五"},
                                                     {"one hundred million ten thousand", "一亿零一万"},
                                                     {"three point one four", "三点一四"},
                                                     {"1.2 million , -1.2 billion", "120万 , -12亿"},
                                                     {"12.345 thousand , 1 trillion", "1.2345万 , 1万亿"},
                                                     {"one in ten , twenty percent", "十分之一 , 百分之二十"},
                                                     {"two zero one three", "二零一三"},
                                                     {"hundredth 101st", "第一百 第101"}});
    // French gets digits even for a number that was written in characters.
    expectExamples(translationOf(Chinese, French), {{"25%和百分之三十", "25% 和 30%"}});
}

TEST(Entities, VagueAmountsDiscountsAndRangesKeepTheirSize)
{
    // A vague word inside a number must not change its size: 两亿三千多万 is more than 200000000 +
    // 30000000. 75折 means paying 7.5 tenths, so 25% off. In a range the first number can borrow
    // the unit of the second, 三到五万 being 30000 to 50000, but 五千到一万 keeps its 5000.
    expectExamples(
        translationOf(Chinese, English),
        {{"一百多万人", "more than one million 人"},
         {"三十多亿和3000余万", "more than three billion 和 more than 30 million"},
         {"二十几和十几万和一百几十万", "more than twenty 和 more than one hundred thousand 和 more than one million"},
         {"两亿三千多万和3亿5000多万", "more than two hundred and thirty million 和 more than 350 million"},
         {"1万5和1万500", "15000 和 10500"},
         {"十来个", "about ten 个"},
         {"数千和几十和几万和数十万",
          "several thousand 和 dozens of 和 tens of thousands of 和 hundreds of thousands of"},
         {"上万人", "more than ten thousand 人"},
         {"两个亿和3个多亿", "two hundred million 和 more than 300 million"},
         {"九折优惠和八五折和9.5折和75折", "10% off 和 15% off 和 5% off 和 25% off"},
         {"七八成", "70-80%"},
         {"三到五万和3-5万", "thirty thousand 到 fifty thousand 和 30000 - 50000"},
         {"三百到五百万和五千到一万", "three million 到 five million 和 five thousand 到 ten thousand"},
         {"人数十分多", "人 数 十 分 多"},
         {"早上十点上百度", "早 上 十 点 上 百 度"},
         {"二十多少", "二 十 多 少"}});
    expectExamples(translationOf(Chinese, French), {{"二十几和九折", ">20 和 -10%"}});
    // A fifth is a fraction before "of" but stays text before a noun, where it can be an ordinal.
    // The million is carried back to the 3 in "between 3 and 5 million", whereas "by 2 to 30
    // million" keeps its 2.
    expectExamples(translationOf(English, Chinese),
                   {{"a fifth car , two fifth graders", "a fifth car , two fifth graders"},
                    {"a fifth of it , by a tenth", "五分之一 of it , by 十分之一"},
                    {"a thousandth of it", "一千分之一 of it"},
                    {"half a billion , three quarters of a million", "五亿 , 七十五万"},
                    {"a million and a half , half a day", "一百五十万 , half a day"},
                    {"between 3 and 5 million", "between 300万 and 500万"},
                    {"two or three hundred , $3 to $5 million", "二百 or 三百 , $ 300万 to $ 500万"},
                    {"by 2 to 30 million", "by 2 to 3000万"}});
}

TEST(Entities, WhatCanBeReadInSeveralWaysStaysAsItIsWritten)
{
    // The words around decide: after "bought in", nineteen ninety-nine is the year 1999, but
    // before "dollars" its words are stored as they are, since 19.99 is possible too. The m counts
    // as million after a dollar sign and stays a separate unit without one. Falling units join to
    // 3500000, equal ones do not.
    expectExamples(marksOf(English), {{"it costs ten fifty", "it costs <1|ten#fifty|5>"},
                                      {"it sells at ten fifty", "it sells at <1|ten#fifty|5>"},
                                      {"pay by ten fifty pm", "pay by ten fifty pm"},
                                      {"room two oh five", "room <1|two#oh#five|5>"},
                                      {"nineteen ninety-nine dollars", "<1|nineteen#ninety-nine|5> dollars"},
                                      {"that will be fifteen fifty", "that will be <1|fifteen#fifty|5>"},
                                      {"bought in nineteen ninety-nine", "bought in <1|1999|1>"},
                                      {"six five dollar bills", "<1|six#five|5> dollar bills"},
                                      {"two five hundred euro notes", "<1|two#five#hundred|5> euro notes"},
                                      {"a thirty second video", "a <1|thirty#second|5> video"},
                                      {"two in ten minutes", "two in ten minutes"},
                                      {"$5m , 5m", "$ <1|5000000|2> , 5 m"},
                                      {"3 million 500 thousand", "<1|3500000|2>"},
                                      {"3 million 4 million", "<1|3000000|2> <1|4000000|2>"}});
    // 折 can mean a fold as well as a discount. With 打 before it or 机票 after it the discount is
    // meant, and 三折 becomes 70% off; before 钱包 it stays text. In 星期六折扣 the 六 belongs to the day.
    expectExamples(translationOf(Chinese, English), {{"三折钱包和3折页", "三折 钱 包 和 3折 页"},
                                                     {"折成三折", "折 成 三折"},
                                                     {"星期六折扣", "星 期 六 折 扣"},
                                                     {"打三折的伞", "打 70% off 的 伞"},
                                                     {"五折机票，三折", "50% off 机 票 , 70% off"}});
}

TEST(Entities, EveryNumberSurvivesBeingWrittenAndReadAgain)
{
    for (const LanguageType language : {Chinese, English}) {
        // Zeros at every combination of places are what readers and writers of numerals get wrong.
        for (unsigned places = 4; places < 1 << 12; ++places) {
            // The bits of places tell which digits are not zero. For places = 5, binary 101, they
            // are '1' + 7 % 9, '0' and '1' + 5 % 9, which gives 806. The highest bit is set, so no
            // number starts with a zero. Starting at 4 gives at least three digits, as shorter
            // numbers such as 六十 can stay unmarked.
            std::string digits;
            for (int place = std::bit_width(places) - 1; place >= 0; --place)
                digits += places >> place & 1 ? static_cast<char>('1' + (place + places) % 9) : '0';
            const std::string words = passThrough("<<<<1|" + digits + "|3>>>>", language);
            ASSERT_EQ(marksOf(language)(words), "<1|" + digits + "|3>") << words;
        }
    }
}

TEST(Entities, FollowTheirTagsThroughReordering)
{
    NEContext context;
    // Stands for entities of an earlier sentence; if they were kept, the first tag would refer to
    // an empty one instead of 100.
    context.entities.resize(3);
    // The unfinished mark at the end becomes @none, and doubled spaces shrink to one.
    EXPECT_EQ(NEProcessor::ExtractNETags(context, " <<<<1|100|1>>>> a  <<<<1|200|1>>>> <<<<1|300|3>>>> <<<<9"),
              "@integer a @integer @integer @none");
    // Tags find their entities through the source tokens of their segment. The first segment
    // covers token 3 and gets 300, written as a percentage because its own tag says so. The second
    // covers tokens 0 to 2 and takes 100 and 200 for its two integers; @ordinal finds nothing left
    // and disappears. The segment without tokens adds nothing.
    context.segments = {{"@percent of", 3, 3}, {"@integer to @integer @ordinal", 0, 2}, {"", -1, -1}};
    EXPECT_EQ(NEProcessor(Chinese, English).NEPostProcess(context), "three hundred percent of 100 to 200");

    // An approximate amount carries its sign within the value, and Chinese spells out >= as 不小于.
    context = {{{">= 10", NE::Kind::Approximate}}, {{"@approximate", 0, 0}}};
    EXPECT_EQ(NEProcessor(English, Chinese).NEPostProcess(context), "不小于 10");
}
