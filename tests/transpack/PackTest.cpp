/*
 * Translates real sentences with the real pack, both by the engine inside the test and by the
 * command-line program on a freshly unpacked archive. Most tests pass pairs of a sentence and a
 * pattern to one helper, which starts an engine and looks for the pattern in each translation.
 * Patterns pin down what must not vary, such as amounts, names and word order, and leave the rest
 * open.
 */
#include "core/Zip.h"
#include "engine/TransEngineApi.h"

#include <QProcess>
#include <QTemporaryDir>

#include <gmock/gmock.h>

using namespace trans;

namespace {

/// A sentence, and a regular expression that its translation must contain: wording may change with the data.
using Example = std::pair<const char*, const char*>;

// A pattern may match anywhere in the translation unless it is tied with ^ or $. If the engine
// does not start, ASSERT ends the helper before any sentence is tried.
void expectTranslations(std::initializer_list<Example> examples)
{
    TransEngineApi engine(TRANSDATA_DIR);
    ASSERT_EQ(engine.initEngine(), Status::Ok);
    for (const auto& [text, expected] : examples)
        EXPECT_THAT(engine.toTranslate(text).text, testing::ContainsRegex(expected)) << text;
}

} // namespace

TEST(RealPack, GivesTheGistOfSimpleSentences)
{
    // Chinese may come in simplified or traditional characters, as in the second sentence, and its
    // direction is found from the text.
    expectTranslations({{"我喜欢看书", "^I like (reading|to read)"},
                        {"這是我的電腦。", "^This is my computer\\.$"},
                        {"科学家发现了一种新的病毒。", "[Ss]cientists .*(discovered|found) .*new .*virus"},
                        {"他不喜欢吃鱼。你呢？", "^He doesn't like .*fish\\. And you\\?$"},
                        {"Where is the station?", "^车站在哪里？$"},
                        {"She doesn't like elephants.", "^她不喜欢.*象。$"},
                        {"We studied in the library yesterday.", "昨天.*在图书馆学习"}});
}

TEST(RealPack, GetsNumbersDatesAndNamesRight)
{
    // Chinese counts in steps of ten thousand: 350万 is 350 x 10,000 = 3.5 million, and 3万5百 is 3 x
    // 10,000 + 5 x 100 = 30,500. The space at the start of a pattern makes sure that no other
    // digit or letter is stuck to the front of the number.
    expectTranslations({{"价格上涨了25%。", " 25%\\.$"},
                        {"百分之六十的学生喜欢音乐。", "^Sixty percent "},
                        {"这个城市有350万人口。", " 3\\.5 million "},
                        {"他今年三十五岁。", "thirty-five years old"},
                        {"一共是两千三百五十块钱。", "two thousand three hundred and fifty yuan"},
                        {"我有3万5百元", " 30500 yuan"},
                        {"三分之二的人同意。", "^Two thirds "},
                        {"会议在2024年3月15日举行。", "March 15, 2024"},
                        {"飞机在10:30起飞。", " 10:30"},
                        {"我的电话号码是13812345678。", " 13812345678\\.$"},
                        {"王小明和李先生都用iPhone。", "^Wang Xiaoming and Mr\\. Li .*iPhone"},
                        {"Prices rose by 25%.", "25%。$"},
                        {"Sixty percent of the students like music.", "^百分之六十的学生"},
                        {"The city has 3.5 million people.", "350万人"},
                        {"Two million three hundred thousand people live here.", "二百三十万人"},
                        {"He is thirty-five years old.", "三十五岁"},
                        {"Three quarters of the students are here.", "^四分之三的学生"},
                        {"I ate 1/3 of the cake.", "三分之一的"},
                        {"He lost 5 kilos.", "5公斤"},
                        {"I walked two miles in half an hour.", "两英里.*半小时"},
                        {"The tree is 30 feet high.", "30英尺高"},
                        {"It costs $1,250.", "1250美元"},
                        {"The meeting is on March 15, 2024.", "2024年3月15日"},
                        {"She arrived on July 4th.", "7月4日"},
                        {"Mr. Smith lives in London.", "^史密斯先生.*伦敦"},
                        {"Li Ming likes Kemlin 😀", "^Li Ming喜欢Kemlin😀$"}});
}

TEST(RealPack, TellsTimesYearsIdiomsAndNamesFromWhatTheyLookLike)
{
    // The same form can mean different things: "Price" is a common word where it opens the
    // sentence and a name after "Mr.", and "nineteen eighty-four" is a year after "born in". A
    // discount names what is left to pay, so 八五折, 85 percent, is 15% off, and 三成, three tenths, is
    // thirty percent.
    expectTranslations({{"The train leaves at ten thirty.", "十点三十分"},
                        {"The class starts at 8:30 am.", "上午8点30分"},
                        {"It is ten to six.", "差十分六点"},
                        {"She was born in nineteen eighty-four.", "1984年"},
                        {"I met Bill and paid the bill.", "比尔.*账单"},
                        {"Price is important to Mr. Price.", "^价格.*普莱斯先生"},
                        {"现在是两点一刻。", " 2:15"},
                        {"今天是十二月二十五号。", "December 25"},
                        {"这件衣服打八五折。", " 15% off"},
                        {"他千方百计地帮助我。", "every possible means"},
                        {"赵丽颖是我的朋友。", "^Zhao Liying "},
                        {"这一成果很重要。", "^This .*(result|achievement)"},
                        {"有三成员工同意。", "thirty percent"}});
}

TEST(RealPack, FalsifiesNoAmount)
{
    // An amount that is vague must stay vague, and one that cannot be told for certain stays in
    // its own words, like "ten fifty". 九折 is 10% off, but the 三折 of an umbrella is no discount. "A
    // third child" is an ordinal, "a third of the students" a fraction.
    expectTranslations({{"一百多万人", "^More than one million people$"},
                        {"他二十几岁。", "more than twenty years old"},
                        {"几百个学生来了。", "^Several hundred students"},
                        {"九折优惠", "^10% off$"},
                        {"我买了一把三折伞。", " a folding umbrella"},
                        {"It costs ten fifty.", "ten fifty。$"},
                        {"nineteen ninety-nine dollars", "^nineteen ninety-nine美元$"},
                        {"It is five to ten dollars.", "五到十美元"},
                        {"他活了100年。", " 100 years"},
                        {"他有三条狗。", " three dogs"},
                        {"一周", "^(A|One) week$"},
                        {"He bought a fifth car.", "买(了)?第五辆车"},
                        {"a third child", "^第三个孩子$"},
                        {"a third of the students", "^三分之一的学生$"},
                        {"hundreds of thousands of dollars", "^数十万美元$"}});
}

TEST(RealPack, WritesArticlesPluralsCapitalsAndCommasAsItShould)
{
    // The article follows the sound of the next word, and numbers above one take a plural even
    // when written out. A measure before a noun stays singular in English and moves behind the
    // noun for a walk in Chinese.
    expectTranslations({{"我要一个苹果。", " an apple\\.$"},
                        {"我买了二十一本书。", " twenty-one books\\.$"},
                        {"我有十一个苹果。", " eleven apples\\.$"},
                        {"哦，不！", "^Oh, no!$"},
                        {"好啊，我们走吧。", "^Good, "},
                        {"a twenty-minute walk", "^步行二十分钟$"},
                        {"a 10-hour flight", "^10小时的航班$"}});
}

TEST(RealPack, KnowsTheFormsOfWordsAndHandsOutNoDictionaryNotes)
{
    // The row of unrelated inflected words has to come out without a single Latin letter, so each
    // form must be known. Names such as Python and Photoshop are kept as they are. Notes of a
    // dictionary must not slip into the text, hence patterns tied at both ends.
    expectTranslations({{"I am leaving next week.", "^我下周.*离开。$"},
                        {"我爱Python", "^I love Python$"},
                        {"I've a car.", "^我有.*车。$"},
                        {"The boss fired him.", "解雇"},
                        {"having joking roses Sundays owned Germans interviewed", "^[^a-zA-Z]+$"},
                        {"老爷子", "^(My old father|(An? |The )?[Ee]lderly male)$"},
                        {"五四运动", "May Fourth Movement"},
                        {"神州", "^China$"},
                        {"我叫了他一声。", "^I called him\\.$"},
                        {"Eric likes Photoshop.", "喜欢Photoshop。$"}});
}

// The engine leaves numbers up to 60 to the phrase table, where one could be missing or outscored.
TEST(RealPack, NoSmallNumberIsLostOrChanged)
{
    TransEngineApi engine(TRANSDATA_DIR);
    ASSERT_EQ(engine.initEngine(), Status::Ok);
    // Running to 70 covers the change at 60 from the phrase table to the other way of handling
    // numbers.
    for (int i = 0; i <= 70; ++i) {
        const std::string number = std::to_string(i);
        // The number must be the only digits in the sentence: for 5, neither "15" nor "5 and 5"
        // would pass.
        const auto holdsIt = testing::ContainsRegex("^[^0-9]*" + number + "[^0-9]*$");
        EXPECT_THAT(engine.toTranslate("我们有" + number + "个学生。").text, holdsIt);
        EXPECT_THAT(engine.toTranslate("We have " + number + " students.").text, holdsIt);
    }
}

TEST(RealPack, TheCommandTranslatesLineByLineFromTheUnpackedArchive)
{
    const QTemporaryDir folder;
    ASSERT_EQ(Zip::unpack(PACK_FILE, folder.filePath("transdata")), Zip::Result::Done);
    QProcess command;
    command.start(TRANSLATE_COMMAND, {folder.filePath("transdata")});
    command.write("谢谢\n\nthank you\n");
    // The end of the input lets the command finish after its last line.
    command.closeWriteChannel();
    ASSERT_TRUE(command.waitForFinished(100'000));
    // The empty line between the two stays empty, so output lines keep matching input lines, and
    // each line finds its own direction.
    EXPECT_EQ(command.readAllStandardOutput(), "Thank you\n\n谢谢\n");

    // The input is not closed this time, so the command has to reject the unknown direction
    // without first reading to the end. Otherwise the wait would run out.
    command.start(TRANSLATE_COMMAND, {folder.filePath("transdata"), "c2f"});
    ASSERT_TRUE(command.waitForFinished(100'000));
    EXPECT_EQ(command.exitCode(), 1);
}
