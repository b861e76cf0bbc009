/*
 * Feeds random texts and damaged packs to the engine and checks that the answers keep a few simple
 * properties. randomText() builds the input and expectSoundTranslation() judges the result, first
 * with the real pack and then with a small pack for each of six other pairs. The last test turns
 * this round: the sentence is fixed, while damage() alters one file of the pack per round.
 */
#include "../engine/SmallPack.h"

#include "engine/text/Utf8.h"

#include <algorithm>
#include <iostream>
#include <random>

using namespace trans;
namespace fs = std::filesystem;

namespace {

/// Random bytes seldom spell a number or a mark, so texts are mostly made of pieces that the steps look for.
std::string randomText(std::mt19937& random)
{
    // Marks and tags that the engine itself works with, such as @integer, are among the pieces, so
    // typed text can look like them.
    static const std::vector<std::string> pieces = {" ",       " ",         "\n",
                                                    "0",       "1",         "20",
                                                    "000",     "5",         ".",
                                                    ",",       "-",         "/",
                                                    ":",       "%",         "'",
                                                    "`",       "\"",        "(",
                                                    ")",       "!",         "?",
                                                    "a",       "B",         "Mr.",
                                                    "one",     "twenty",    "hundred",
                                                    "million", "and",       "first",
                                                    "fifths",  "per",       "in",
                                                    "point",   "st",        "the",
                                                    "is",      "yesterday", "http://",
                                                    "com",     "零",        "一",
                                                    "两",      "十",        "百",
                                                    "万",      "亿",        "点",
                                                    "分之",    "第",        "成",
                                                    "年",      "月",        "世纪",
                                                    "个",      "我",        "的",
                                                    "書",      "。",        "…",
                                                    "“",       "”",         "«",
                                                    "é",       "😀",        "\xff",
                                                    "\xe4",    "\x01",      "|OOV|OOV|OOV",
                                                    "<<<<",    "<<<<1|",    ">>>>",
                                                    "|",       "@integer",  "@percent",
                                                    "</s>",    "多",        "几",
                                                    "数",      "折",        "到",
                                                    "half",    "to",        "of",
                                                    "x.cn",    "@"};
    // Apart from stray bytes, a text draws from a run of neighbouring pieces, so related ones meet
    // often: a start at "one" with a variety of 4 gives one, twenty, hundred and million. The run
    // wraps round at the end of the list.
    const std::size_t first = random(), variety = 4 + random() % pieces.size();
    const std::string between = random() % 2 ? " " : "";
    std::string text;
    // Up to 15 pieces, or up to 399 in about one text of fifty; none at all gives an empty text.
    for (auto left = random() % (random() % 50 ? 16 : 400); left > 0; --left) {
        text += random() % 20 ? pieces[(first + random() % variety) % pieces.size()]
                              : std::string(1, static_cast<char>(random()));
        text += between;
    }
    return text;
}

void expectSoundTranslation(TransEngineApi& engine, const std::string& pair, const std::string& text)
{
    const Translation result = engine.translate(text, pair);
    const std::string shown = pair + ": " + testing::PrintToString(text);
    EXPECT_EQ(result.status, Status::Ok) << shown;
    // Broken bytes in the input must not come out again: decoding and encoding leaves a text
    // unchanged if it is valid UTF-8.
    EXPECT_EQ(EncodeUtf8(DecodeUtf8(result.text)), result.text) << shown;
    // Line breaks are kept except one at the very end, so "a\nb\n" has two and its translation
    // one.
    EXPECT_EQ(std::ranges::count(result.text, '\n'), std::ranges::count(text, '\n') - text.ends_with('\n')) << shown;
}

std::string damage(std::string bytes, std::mt19937& random)
{
    // The last one is the index of the final byte on entry, so a number at the very edge of the
    // file is among them.
    const std::int64_t awkward[] = {-1,        -2,         0,          1,         4,         9,
                                    INT32_MAX, 0x7FC00000, 0x7F800000, INT64_MAX, INT64_MIN, std::ssize(bytes) - 1};
    // A cut at 0 leaves nothing, and a remainder by size zero would be undefined, so the loop
    // stops there.
    for (auto left = 1 + random() % 4; left > 0 && !bytes.empty(); --left) {
        const std::size_t at = random() % bytes.size();
        const char* number = reinterpret_cast<const char*>(&awkward[random() % std::size(awkward)]);
        switch (random() % 8) {
        case 0: bytes.resize(at); break;
        // Rounding down to a multiple of four hits whole fields, 14 becoming 12. Near the end
        // fewer bytes are replaced than written: with 10 bytes and at = 9, the last two give way
        // to eight and the file grows to 16.
        case 1: bytes.replace(at & ~3u, 8, number, 8); break;
        case 2: bytes.replace(at & ~3u, 4, number, 4); break;
        case 3: bytes.replace(at, 4, number, 4); break;
        default: bytes[at] = static_cast<char>(random());
        }
    }
    return bytes;
}

} // namespace

TEST(Fuzz, AnyTextIsTranslatedWithTheRealPack)
{
    TransEngineApi engine(TRANSDATA_DIR);
    ASSERT_EQ(engine.initEngine(), Status::Ok);
    // A fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 1000 && !HasFailure(); ++round)
        expectSoundTranslation(engine, round % 2 ? "c2e" : "e2c", randomText(random));
}

TEST(Fuzz, AnyTextIsTranslatedInTheOtherPairs)
{
    std::mt19937 random(2);
    for (const std::string pair : {"c2j", "j2c", "c2k", "k2c", "c2f", "f2c"}) {
        SmallPack pack(pair);
        pack.sections = "[use-persistent-cache]\nyes\n";
        pack.write();
        TransEngineApi engine(pack.dir);
        ASSERT_EQ(engine.loadPair(pair, std::vector<std::string>{"-distortion-limit", "3"}), Status::Ok);
        for (int round = 0; round < 400 && !HasFailure(); ++round)
            expectSoundTranslation(engine, pair, randomText(random));
    }
}

// The checksums are renewed after each change, so that the damage reaches the readers.
TEST(Fuzz, ADamagedPackIsRefusedOrWorks)
{
    SmallPack pack;
    pack.phrases += "a b ||| 乙 甲 ||| -1 -1\na b c ||| ||| -2 0\na ||| 一 ||| -1 0\n@integer ||| @integer ||| 0 0\n";
    pack.ngrams = "\\2-grams:\n-0.5 <s> 甲 -0.1\n-0.5 甲 乙 -0.2\n-0.3 。 </s>\n\\3-grams:\n-0.1 <s> 甲 乙\n";
    pack.lists = {{"HONORIFICS", "Mr.\n"}, {"e2c.white", "d ||| 白 ||| 0\n"}, {"e2c.black", "a ||| 一 ||| 0\n"}};
    pack.sections = "[stack]\n10\n[beam-width]\n0.001\n[ttable-limit]\n5\n[max-phrase-length]\n3\n";
    pack.write();
    // The order of a directory is not specified, and sorting lets the seeded choice below hit the
    // same files in each run.
    const std::set<fs::path> sorted(fs::directory_iterator(pack.dir / "e2c"), {});
    const std::vector files(sorted.begin(), sorted.end());

    std::mt19937 random(3);
    std::map<Status, int> outcomes;
    std::cerr.setstate(std::ios::failbit); // the reasons for refusing; the sanitizers report by another way
    for (int round = 0; round < 1200 && !HasFailure(); ++round) {
        const fs::path& path = files[random() % files.size()];
        // Kept to restore the file after the round, so damage does not pile up.
        const std::string whole = SmallPack::read(path);
        writeFile(path, damage(whole, random));
        if (path.extension() != ".ini")
            pack.seal();
        {
            TransEngineApi engine(pack.dir);
            ++outcomes[engine.loadPair("e2c")];
            if (engine.isLoaded("e2c"))
                expectSoundTranslation(engine, "e2c", "a b c (d, a) 100 b.\na b");
        }
        writeFile(path, whole);
        pack.seal();
    }
    std::cerr.clear();
    // Together with the two counts below, this rules out a third status. The lower bounds fail the
    // test if nearly all packs are refused or nearly all load.
    EXPECT_EQ(outcomes.size(), 2u);
    EXPECT_GT(outcomes[Status::Ok], 200);
    EXPECT_GT(outcomes[Status::PackDamaged], 200);
}
