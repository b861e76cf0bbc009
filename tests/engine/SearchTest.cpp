/*
 * Checks which translation the search picks, using tiny phrase tables and language models whose
 * best answer can be worked out by hand. SmallPack::translate writes the pack anew and loads a
 * fresh engine at each call, so a test may change the pack's members between two calls. Other
 * tests go below the engine and drive the hypothesis stack, the constraints or the Manager
 * directly; those that need models call write() first and read them from the pack's folder. Table
 * scores count as they stand, but language model entries are base-10 logarithms, so one unit there
 * weighs about 2.3.
 */
#include "SmallPack.h"

#include "engine/config/Parameter.h"
#include "engine/model/ModelSet.h"
#include "engine/search/ConstraintManager.h"
#include "engine/search/Manager.h"
#include "engine/text/Words.h"

#include <zlib.h>

#include <algorithm>
#include <numeric>
#include <random>

using namespace trans;

// 甲乙 costs two words of probability 0.1, 2 × 2.3 = 4.6. 一乙 costs 1 from the table, 2.3 for 一 and
// 0.23 for the pair, 3.53 in all, so 一 wins before 乙 but not before 丙. A limit of one option keeps
// 甲, the better by its own score, before any context is seen.
TEST(Search, ContextChoosesAmongTranslationsUnlessTheTableLimitHidesThem)
{
    SmallPack pack;
    pack.phrases += "a ||| 一 ||| -1 0\n";
    pack.ngrams = "\\2-grams:\n-0.1 一 乙\n";
    EXPECT_EQ(pack.translate("a c"), "甲丙");
    EXPECT_EQ(pack.translate("a b"), "一乙");
    EXPECT_EQ(pack.translate("a b", {"-ttable-limit", "1"}), "甲乙");
    EXPECT_EQ(pack.translate("a b", {"-max-trans-opt-per-coverage", "1"}), "甲乙");
}

// With a limit of 1, two options for "a" both survive, and 一乙 wins at 3.03 against 4.6.
TEST(Search, PartialOptionsAreCutOnlyBeyondTwiceTheirNumber)
{
    SmallPack pack;
    pack.phrases += "a ||| 一 ||| -0.5 0\n";
    pack.ngrams = "\\2-grams:\n-0.1 一 乙\n";
    pack.sections = "[max-partial-trans-opt]\n1\n";
    EXPECT_EQ(pack.translate("a b"), "一乙");
    // The third option exceeds twice the limit, and the cut then goes down to 1, not 2. Only 甲 is
    // left, although 一 would still give the better sentence.
    pack.phrases += "a ||| 二 ||| -0.6 0\n";
    EXPECT_EQ(pack.translate("a b"), "甲乙");
}

// All hypotheses here cover the same word and differ only in score, so they recombine into one
// winner.
TEST(Search, KeepsTheLosersOfARecombinationAsArcsOnlyForAnNBestList)
{
    const auto arcScores = [](int rivals, std::optional<std::size_t> nBestSize) {
        HypothesisStack stack(1, -100, nBestSize);
        // The signs alternate so that rivals arrive both better and worse than the current winner:
        // 0, 1, -2, 3, -4, 5. Each odd one takes over and each later even one loses at once, and
        // both kinds of loser must end up among the arcs.
        for (int i = 0; i <= rivals; ++i)
            stack.addPrune({.span = {0, 0}, .totalScore = static_cast<float>(i % 2 ? i : -i)});
        std::vector<float> scores;
        for (const Hypothesis& arc : stack.arcsOf(stack.close().front()))
            scores.push_back(arc.totalScore);
        return scores;
    };
    EXPECT_EQ(arcScores(5, {}), std::vector<float>{});
    // For a list of one, five arcs are still kept, best first. The sixth triggers a cut down to
    // the single best arc, 3.
    EXPECT_EQ(arcScores(5, 1), (std::vector<float>{3, 1, 0, -2, -4}));
    EXPECT_EQ(arcScores(6, 1), std::vector<float>{3});
}

TEST(Search, NothingMovesPastTheMarkThatClosesASentence)
{
    SmallPack pack;
    pack.phrases += "... ||| … ||| 0 0\n";
    // The pairs reward putting the mark between 甲 and 乙. The -3 for 乙 甲 is needed as well: without
    // it 乙甲。 would beat 甲乙。 even under the constraints, and the expected order would say nothing
    // about the mark.
    pack.ngrams = "\\2-grams:\n-0.1 甲 。\n-0.1 。 乙\n-0.1 甲 …\n-0.1 … 乙\n-3 乙 甲\n";
    EXPECT_EQ(pack.translate("a b.", {"-reorder-constraint", "false"}), "甲。乙");
    EXPECT_EQ(pack.translate("a b."), "甲乙。");
    EXPECT_EQ(pack.translate("a b..."), "甲乙…");
}

// 合 is one word at 2.3 and 甲乙 is two at 4.6, so the long phrase wins by 2.3. A weight that grants
// 3 for each further word or phrase overturns that: 0.7 for 合 against 1.4 for 甲乙.
TEST(Search, LongerPhrasesPenaltiesAndTheirLimit)
{
    SmallPack pack;
    pack.phrases += "a b ||| 合 ||| 0 0\n";
    EXPECT_EQ(pack.translate("a b"), "合");
    EXPECT_EQ(pack.translate("a b", {"-max-phrase-length", "1"}), "甲乙");
    EXPECT_EQ(pack.translate("a b", {"-w", "-3"}), "甲乙");
    EXPECT_EQ(pack.translate("a b", {"-p", "3"}), "甲乙");
}

TEST(Search, ReordersWithinTheDistortionLimit)
{
    SmallPack pack;
    // 丙甲乙 costs 1.6 × 2.3 = 3.68 plus 0.5 for jumps of 2 and 3 positions, 甲乙丙 costs 5.76. The jump
    // back over three words needs a limit of 3, and at a cost of 1 a position the jumps alone take
    // 5.
    pack.ngrams = "\\2-grams:\n-0.1 丙 甲\n-0.5 甲 乙\n";
    EXPECT_EQ(pack.translate("a b c", {"-distortion-limit", "3"}), "丙甲乙");
    EXPECT_EQ(pack.translate("a b c", {"-distortion-limit", "2"}), "甲乙丙");
    EXPECT_EQ(pack.translate("a b c", {"-distortion-limit", "0"}), "甲乙丙");
    EXPECT_EQ(pack.translate("a b c", {"-d", "1"}), "甲乙丙");
    // This pair keeps 丙甲乙， the cheapest order, at 5.54 against 6.91, so it is the constraint on
    // clauses that holds c behind the comma.
    pack.ngrams += "-0.5 乙 ，\n";
    EXPECT_EQ(pack.translate("a b , c"), "甲乙，丙");
    EXPECT_EQ(pack.translate("a b , c", {"-reorder-constraint", "false"}), "丙甲乙，");
}

// With room for every hypothesis, recombination and the shortcuts of the search must never cost the best order.
TEST(Search, FindsWhatTryingEveryOrderFinds)
{
    // The fixed seed makes each round repeatable. With one translation a word, at most 24 partial
    // orders of four words exist at any length, so a stack of 100 holds them all and pruning
    // cannot excuse a worse result.
    const std::string targets[] = {"甲", "乙", "丙", "丁"};
    std::mt19937 random(1);
    for (int round = 0; round < 25; ++round) {
        SmallPack pack;
        double logProbability[4][4];
        pack.ngrams = "\\2-grams:\n";
        for (int i = 0; i < 16; ++i) {
            // Four decimals survive std::to_string, so the pack and the sum below work with the
            // same numbers.
            const double value = logProbability[i / 4][i % 4] = -static_cast<int>(random() % 20000) / 1e4;
            pack.ngrams += std::to_string(value) + " " + targets[i / 4] + " " + targets[i % 4] + "\n";
        }
        std::map<double, std::string> byScore;
        int order[] = {0, 1, 2, 3};
        do {
            // Starting at word n is a jump of n positions. The first word's own probability is the
            // same for every order and is left out.
            double score = -0.1 * order[0];
            std::string text = targets[order[0]];
            for (int i = 1; i < 4; ++i) {
                score +=
                    std::log(10) * logProbability[order[i - 1]][order[i]] - 0.1 * std::abs(order[i - 1] + 1 - order[i]);
                text += targets[order[i]];
            }
            // The map sorts by score, so its last entry is the best order.
            byScore[score] = text;
        } while (std::ranges::next_permutation(order).found);
        EXPECT_EQ(pack.translate("a b c d", {"-stack", "100"}), byScore.rbegin()->second) << pack.ngrams;
    }
}

TEST(Search, OnlySentencesAndHeadWordsSeeTheSentenceBoundaries)
{
    SmallPack pack;
    // 始 and 终 each lose 1 in the table and gain about 2.07 beside their boundary, so they appear
    // exactly where that boundary is seen. The full stop has an empty translation.
    pack.phrases = "a ||| 甲 ||| 0 0\na ||| 始 ||| -1 0\nb ||| 乙 ||| 0 0\nb ||| 终 ||| -1 0\n. ||| ||| 0 0\n";
    pack.ngrams = "\\2-grams:\n-0.1 <s> 始\n-0.1 终 </s>\n";
    EXPECT_EQ(pack.translate("a b"), "甲乙");
    // The end counts although the last phrase has no words.
    EXPECT_EQ(pack.translate("a b ."), "始终");
    // A listed head word sees the start of a sentence but not its end: 始 is chosen, 终 is not.
    pack.lists["e2c.head"] = "a\n";
    EXPECT_EQ(pack.translate("a b"), "始乙");
}

TEST(Search, PatchTablesForceAndForbid)
{
    SmallPack pack;
    pack.phrases += "b ||| 二 ||| -5 0\nc ||| 三 ||| 50 0\n";
    // 乙 is forbidden, which leaves 二 in spite of its -5. d loses its one translation and is
    // copied. For c the white list prevails over both the same pair in the black list and the
    // score of 50 for 三.
    pack.lists["e2c.black"] = "b ||| 乙 ||| 0\n\nc ||| 新 词 ||| 0\nd ||| 丁 ||| 0\n";
    pack.lists["e2c.white"] = "c ||| 新 词 ||| 0\nnew  words ||| 生词 ||| 0\n";
    for (const std::string cache : {"no", "yes"})
        EXPECT_EQ(pack.translate("a b c d new words\nb c", {"-use-persistent-cache", cache}), "甲二新词d生词\n二新词");

    // The folder still holds the last translate() call's files. Another such call would rebuild it
    // and drop the packed list, so the test seals the folder and loads the engine itself. The
    // entry's score is 5000 digits long, and the line must still be read whole.
    std::filesystem::remove(pack.file("e2c.white"));
    const gzFile packed = gzopen(pack.file("e2c.white.gz").c_str(), "wb");
    gzputs(packed, ("a ||| 压 ||| " + std::string(5000, '0')).c_str());
    gzclose(packed);
    pack.seal();
    TransEngineApi engine(pack.dir);
    ASSERT_EQ(engine.loadPair("e2c"), Status::Ok);
    EXPECT_EQ(engine.translate("a", "e2c").text, "压");
}

TEST(Search, AForeignWordIsOnlyEverCopied)
{
    SmallPack pack("c2e");
    // The table offers apple for iphone, yet the word is copied with its capital. 書 is first
    // mapped to 书 by t2s.properties, and 张, absent from the table, is spelled by pinyin.utf8.
    pack.phrases = "书 ||| book ||| 0 0\niphone ||| apple ||| 0 0\n";
    EXPECT_EQ(pack.translate("書iPhone张"), "Book iPhone Zhang");
}

// Both orders cost the same in the language model, and 乙甲 pays 0.3 for jumps of 1 and 2. It
// therefore wins just where a score of 5 applies to it: a swapped after b, b reached by a jump
// from the start, or b followed by a swap.
TEST(Search, ReorderingScoresOfTheTableMovePhrases)
{
    struct Case {
        const char *description, *type, *scoresOfA, *scoresOfB, *expected;
    };
    const Case cases[] = {{"msd-bi-fe", "MSD", "0 0 0 0 0 0", "0 0 0 0 0 0", "甲乙"},
                          {"msd-bi-fe", "MSD", "0 5 0 0 0 0", "0 0 0 0 0 0", "乙甲"},
                          {"msd-bi-fe", "MSD", "0 0 5 0 0 0", "0 0 0 0 0 0", "甲乙"},
                          {"msd-bi-fe", "MSD", "0 0 0 0 0 0", "0 0 5 0 0 0", "乙甲"},
                          {"msd-bi-fe", "MSD", "0 0 0 0 0 0", "0 0 0 0 5 0", "乙甲"},
                          {"msd-bi-fe", "MLR", "0 5 0 0 0 0", "0 0 0 0 0 0", "甲乙"},
                          {"msd-bi-fe", "MLR", "0 0 5 0 0 0", "0 0 0 0 0 0", "乙甲"},
                          {"msd-bi-fe", "MLR", "0 0 0 0 0 0", "0 0 0 0 5 0", "乙甲"},
                          {"msd-forward-f", "MSD", "0 0 0", "0 5 0", "乙甲"},
                          {"msd-backward-f", "MSD", "0 0 0", "0 5 0", "甲乙"}};
    for (const Case& c : cases) {
        SmallPack pack;
        pack.phrases =
            std::string("a ||| 甲 ||| 0 0 ||| ") + c.scoresOfA + "\nb ||| 乙 ||| 0 0 ||| " + c.scoresOfB + "\n";
        const std::size_t count = SplitWords(c.scoresOfA).size();
        const std::string entry = "0-0 2 " + std::string(c.description) + " " + std::to_string(count) + " e2c/e2c";
        std::vector<std::string> switches = {"-trctable-file", entry, entry + ".white", "-lrt", c.type, "-d", "0.1"};
        // The -d switch takes the jump weight first and then one weight for each reordering score,
        // so the ones must follow 0.1 directly.
        switches.insert(switches.end(), count, "1");
        EXPECT_EQ(pack.translate("a b", switches), c.expected) << c.type << " " << c.scoresOfA << " / " << c.scoresOfB;
    }
}

TEST(Search, ConstraintsKeepClausesBracketsAndForeignRunsTogether)
{
    struct Case {
        const char* sentence;
        std::vector<SourceSpan> done;
        SourceSpan next;
        bool allowed;
    };
    // In "( 甲 乙 ) 丙", once the bracket is entered 乙 may precede 甲, but neither 丙 nor the closing
    // bracket may come while 甲 is open. A bracket that is not closed binds nothing. A run of
    // foreign words is entered at its first word and left after its last, in order.
    const Case cases[] = {
        {"甲 , 乙", {}, {2, 2}, false},
        {"甲 , 乙", {}, {0, 2}, true},
        {"甲 , 乙 丙", {{0, 1}}, {3, 3}, true},
        {"( 甲 乙 ) 丙", {}, {4, 4}, true},
        {"( 甲 乙 ) 丙", {}, {1, 1}, false},
        {"( 甲 乙 ) 丙", {{0, 0}}, {2, 2}, true},
        {"( 甲 乙 ) 丙", {{0, 0}}, {4, 4}, false},
        {"( 甲 乙 ) 丙", {{0, 0}}, {2, 3}, false},
        {"丙 ( 甲 , 乙 )", {{1, 1}}, {4, 4}, false},
        {"丙 ( 甲 , 乙 )", {{1, 2}}, {3, 3}, true},
        {"\" 甲 ' 乙 ' \" 丙", {{0, 2}}, {5, 5}, false},
        {"( 甲 乙 丙", {}, {2, 2}, true},
        {"甲 x y z", {}, {2, 2}, false},
        {"甲 x 7 z", {{1, 1}}, {3, 3}, false},
        {"甲 x y z", {{1, 1}}, {0, 0}, false},
        {"甲 x y z", {{1, 3}}, {0, 0}, true},
        {"x - y 甲", {}, {1, 1}, false},
        {"7 x 甲", {}, {1, 1}, true},
    };
    SmallPack pack("c2e");
    pack.write();
    const ModelSet models(Settings::read(Parameter(pack.file("c2e.ini")), pack.dir));
    for (const Case& c : cases) {
        const auto tokens = SplitWords(c.sentence);
        const Sentence sentence(tokens, LanguageType::Chinese, LanguageType::English, models);
        Hypothesis hypothesis;
        // The constraints look at the coverage and at the latest span, so the phrases are applied
        // one after another, the last one staying as the span.
        for (const SourceSpan span : c.done)
            hypothesis = {.span = span, .coverage = hypothesis.coverage.with(span)};
        EXPECT_EQ(ConstraintManager(sentence, BasePuncUtil(LanguageType::Chinese), -1).check(hypothesis, c.next),
                  c.allowed)
            << c.sentence << " after " << c.done.size() << " phrases, next " << c.next.start;
    }
}

// Whatever the constraints allow, a next step remains: so pruning cannot leave only hypotheses that lead nowhere.
TEST(Search, ConstraintsLeadIntoNoDeadEnd)
{
    SmallPack pack("c2e");
    pack.write();
    const ModelSet models(Settings::read(Parameter(pack.file("c2e.ini")), pack.dir));
    // x is listed twice so that runs of foreign words turn up often.
    const std::string_view kinds[] = {"甲", "x", "x", "7", "-", ",", "(", ")", "\""};
    std::mt19937 random(1);
    for (int round = 0; round < 50000; ++round) {
        std::vector<std::string_view> tokens(3 + random() % 9);
        std::ranges::generate(tokens, [&] { return kinds[random() % std::size(kinds)]; });
        const Sentence sentence(tokens, LanguageType::Chinese, LanguageType::English, models);
        const int limit = 1 + static_cast<int>(random() % 8);
        const ConstraintManager constraints(sentence, BasePuncUtil(LanguageType::Chinese), limit);

        // Each round walks from an empty hypothesis to full coverage through random allowed steps.
        for (Hypothesis hypothesis; hypothesis.coverage.firstGap() < sentence.size();) {
            const int gap = hypothesis.coverage.firstGap();
            std::vector<SourceSpan> allowed;
            for (int start = gap; start < sentence.size(); ++start) {
                for (int end = start; end < sentence.size() && !hypothesis.coverage.isCovered(end); ++end) {
                    // The first gap may be filled by a phrase of any length. Elsewhere a phrase
                    // must end within the limit counted from that gap: with gap 2 and limit 3, at
                    // word 4 at the latest.
                    if ((start == gap || end < gap + limit) && constraints.check(hypothesis, {start, end}))
                        allowed.push_back({start, end});
                }
            }
            // Only single words are sure to have a translation.
            ASSERT_GT(std::ranges::count(allowed, 1, &SourceSpan::length), 0)
                << JoinWords(tokens) << ", limit " << limit;
            const SourceSpan span = allowed[random() % allowed.size()];
            hypothesis = {.span = span, .coverage = hypothesis.coverage.with(span)};
        }
    }
}

TEST(Search, ADeadEndCostsTheConstraintsOrTheTranslationButNeverTheSentence)
{
    SmallPack pack;
    // Opening with （ costs 0.33 against 2.3 for 甲, so a stack of one keeps just the hypothesis
    // that has jumped into the bracket. From there the limit of 2 puts b out of reach while the
    // constraints forbid a.
    pack.ngrams = "\\2-grams:\n-0.1 <s> （\n";
    pack.write();
    const auto decode = [&](float beamThreshold) {
        Settings settings = Settings::read(Parameter(pack.file("e2c.ini")), pack.dir);
        settings.stackSize = 1;
        settings.distortionLimit = 2;
        settings.beamThreshold = beamThreshold;
        ModelSet models(settings);
        DecodeStep step(models);
        const auto tokens = SplitWords("a ( b c ) .");
        const Sentence sentence(tokens, LanguageType::English, LanguageType::Chinese, models);
        // Told of no limit, the constraints let the one hypothesis jump into a bracket whose end it cannot reach.
        const ConstraintManager constraints(sentence, BasePuncUtil(LanguageType::English), -1);
        Trace trace;
        std::string text;
        for (const PhraseMap& phrase : Manager(sentence, models, step, trace).processSentence(constraints))
            AppendWord(text, phrase.text);
        return text;
    };
    // The search gives up the constraints, not the words: 甲 lands inside the bracket.
    EXPECT_EQ(decode(-10), "（ 甲 乙 丙 ） 。");
    // A beam that nothing passes.
    EXPECT_EQ(RemoveAll(decode(1), "|OOV"), "a ( b c ) .");
}

TEST(Search, ACapitalMakesANameOfAWordThatTheTableListsWithOne)
{
    SmallPack pack;
    pack.phrases += "bill ||| 单 ||| 0 0\nBill ||| 名 ||| -1 0\na bill ||| 付 ||| 0 0\nRose ||| 萝 ||| 0 0\n"
                    "rose ||| 花 ||| -1 0\n";
    // Bill after a lower-case word is a name and takes 名 although 单 scores better. At the start of
    // a sentence or after a bracket the capital proves nothing, and the better score decides.
    // After B, which the table lists in lower case only, Bill is ordinary; after Rose, listed with
    // a capital, it is a name.
    const std::pair<const char*, const char*> cases[] = {{"b bill Bill bill", "乙单名单"},
                                                         {"a Bill", "甲名"},
                                                         {"b A Bill", "乙付"},
                                                         {"Bill b", "单乙"},
                                                         {"Rose b", "萝乙"},
                                                         {"B Bill", "乙单"},
                                                         {"Rose Bill", "萝名"},
                                                         {"Rose", "花"},
                                                         {"B Bill C", "乙单丙"},
                                                         {"b (Bill)", "乙（单）"}};
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(pack.translate(text, {"-use-persistent-cache", "yes"}), expected) << text;
}

TEST(Search, TheNumeralsOfAPhraseThatTheTableKnowsAreNoNumber)
{
    SmallPack pack("c2e");
    // 百 年 is listed as well, yet 百年 is still read as a number, unlike the two longer phrases.
    pack.phrases = "千 方 百 计 ||| anyhow ||| 0 0\n七 七 八 八 ||| almost ||| 0 0\n百 年 ||| century ||| 0 0\n"
                   "年 ||| years ||| 0 0\n@integer ||| @integer ||| 0 0\n";
    EXPECT_EQ(pack.translate("千方百计70七七八八"), "Anyhow 70 almost");
    EXPECT_EQ(pack.translate("百年"), "One hundred years");
    // 一成 alone means ten percent. In 一成果 the listed word 成 果 claims 成, so 一 is translated by
    // itself.
    pack.phrases += "一 ||| a ||| 0 0\n成 果 ||| result ||| 0 0\n@percent ||| @percent ||| 0 0\n";
    EXPECT_EQ(pack.translate("一成果"), "A result");
    EXPECT_EQ(pack.translate("一成年"), "Ten percent years");
}

TEST(Search, ASentenceLongerThanOneSearchKeepsEveryWordAndNumberInPlace)
{
    SmallPack pack;
    pack.phrases += "@integer ||| @integer ||| 0 0\n";
    std::string text, expected;
    // 48 rounds of four words make 192. Every number differs, so a lost, repeated or misplaced
    // piece shows in the result.
    for (int i = 100; i < 148; ++i) {
        text += "a b " + std::to_string(i) + " c ";
        expected += "甲乙" + std::to_string(i) + "丙";
    }
    EXPECT_EQ(pack.translate(text, {"-distortion-limit", "4"}), expected);
}
