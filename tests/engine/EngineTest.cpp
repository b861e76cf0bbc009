#include "SmallPack.h"

#include "engine/PackCheck.h"

#include <gmock/gmock.h>

using namespace trans;
namespace fs = std::filesystem;

TEST(Engine, SaysWhyItCannotTranslate)
{
    SmallPack pack;
    TransEngineApi engine(pack.dir);
    EXPECT_EQ(engine.initEngine(), Status::PackMissing);
    EXPECT_EQ(engine.loadPair("E2C"), Status::UnknownPair);
    EXPECT_EQ(engine.translate("a", "e2f").status, Status::UnknownPair);
    EXPECT_EQ(engine.toTranslate("").status, Status::Ok);

    pack.write();
    EXPECT_EQ(engine.initEngine(), Status::PackMissing);
    EXPECT_EQ(engine.toTranslate("a b甲").text, "甲乙甲");
    const Translation chinese = engine.toTranslate("a 甲");
    EXPECT_EQ(chinese.status, Status::NotLoaded);
    EXPECT_EQ(chinese.text, "");

    fs::remove_all(pack.dir / "e2c");
    EXPECT_EQ(engine.toTranslate("c d").text, "丙丁");
    engine.releaseEngine();
    EXPECT_EQ(engine.toTranslate("c d").status, Status::NotLoaded);
}

TEST(Engine, TakesTheDirectionFromWordsRatherThanBytes)
{
    for (const char* text :
         {"1500万", "我爱Python", "Photoshop很好", "我爱New York City", "见https://example.org/a/b/c/d/e"})
        EXPECT_EQ(TransEngineApi::directionOf(text), "c2e") << text;
    for (const char* text : {"£1500", "“Hi”", "Hi 😀😀", "What does 你好 mean?", "茶 is the word for tea"})
        EXPECT_EQ(TransEngineApi::directionOf(text), "e2c") << text;
}

TEST(Engine, TakesEverySwitchAndBlamesABadOneRatherThanThePack)
{
    SmallPack pack;
    pack.phrases += "a b ||| 合 ||| 0 0\n";
    EXPECT_EQ(pack.translate("a b", {"-w", "-3", "-weight-w", "0"}), "甲乙");
    EXPECT_EQ(pack.translate("a b", {"-weight-w", "-3", "-w", "0", "-w", "-3"}), "合");
    EXPECT_EQ(
        pack.translate("a b", {"-ttable-file", "x", "-v", "0", "-u", "1", "-max-transopt-cache", "1", "-max-lm-cache",
                               "1", "-sf", "x", "-n-best-list", "x 1", "-param", "1", "-dir", "x"}),
        "合");

    writeFile(pack.dir / "short.ini", SmallPack::read(pack.file("e2c.ini")) + "[max-phrase-length]\n1\n");
    TransEngineApi elsewhere(pack.dir / "absent");
    const std::vector<std::string> place = {"-f", "absent.ini", "-config", "short.ini", "-bp", pack.dir};
    ASSERT_EQ(elsewhere.loadPair("e2c", place), Status::Ok);
    EXPECT_EQ(elsewhere.translate("a b", "e2c").text, "甲乙");

    const std::vector<std::string> bad[] = {
        {"-stak", "5"}, {"-d", "-.5"}, {"-f"}, {"-s", "0"}, {"-n-best-list", "x y"}};
    for (std::vector<std::string> switches : bad) {
        EXPECT_EQ(TransEngineApi(pack.dir).loadPair("e2c", switches), Status::BadSwitch) << switches.front();
        switches.insert(switches.end(), {"-bp", pack.dir});
        EXPECT_EQ(TransEngineApi(pack.dir / "absent").loadPair("e2c", switches), Status::BadSwitch) << switches.front();
    }
    writeFile(pack.file("HONORIFICS"), "");
    EXPECT_EQ(TransEngineApi(pack.dir).loadPair("e2c", std::vector<std::string>{"-s", "5"}), Status::PackDamaged);
}

TEST(Engine, TracesItsStepsWhenAsked)
{
    SmallPack pack;
    pack.phrases += "a ||| 一 ||| -1 0\n";
    pack.write();
    const auto traceWith = [&](const std::vector<std::string>& switches) {
        TransEngineApi engine(pack.dir);
        engine.loadPair("e2c", switches);
        const Translation translation = engine.translate("A b", "e2c");
        std::vector<std::string> lines;
        for (const auto& [step, text] : translation.trace.entries())
            lines.push_back(step + ": " + text);
        return lines;
    };
    EXPECT_THAT(traceWith({}), testing::IsEmpty());
    EXPECT_THAT(traceWith({"-v", "2", "-n-best-list", "file 5"}),
                testing::ElementsAre("SegmentInfo: A b", "NEPreProc: A b", "LowCaseInfo: a b", "Phrase: a -> 甲 (-2.3)",
                                     "Phrase: b -> 乙 (-4.6)", "Arc: b -> 乙 (-5.6)", "NEPostProc: 甲 乙",
                                     "UNKTrans: 甲 乙", "CnTrueCase: 甲 乙", "DeSegment: 甲乙"));
}

TEST(Engine, AddressesComeThroughAsTheyWereTyped)
{
    SmallPack chinese("c2e"), english;
    chinese.phrases = "书 ||| book ||| 0 0\n";
    for (const std::string address : {"www.example.com/a?b=1;c", "https://Example.org:80/a#b~c+d", "12345@qq.com",
                                      "mcx.cn", "li.ming_88@example.com", "report_v2.pdf"}) {
        EXPECT_EQ(chinese.translate(address + "书" + address + "？书"), address + " book " + address + "? book");
        EXPECT_EQ(english.translate("a " + address + ", b " + address + "."), "甲" + address + "，乙" + address + "。");
    }
}

TEST(Engine, KeepsLinesAndJoinsSentencesAsTheTargetLanguageDoes)
{
    EXPECT_EQ(SmallPack().translate("a b! C d.\r\n\n  \nb\n"), "甲乙!丙丁。\n\n\n乙");
    const std::pair<const char*, const char*> joined[] = {
        {"c2e", "Ab cd. Ab cd."}, {"c2f", "Ab cd. Ab cd."}, {"c2k", "ab cd . ab cd ."}, {"c2j", "ab cd .ab cd ."}};
    for (const auto& [pair, expected] : joined) {
        SmallPack pack(pair);
        pack.phrases = "书 ||| ab cd ||| 0 0\n。 ||| . ||| 0 0\n";
        EXPECT_EQ(pack.translate("書。书。"), expected) << pair;
    }
}

TEST(Engine, AGuessedEndMarkHelpsTheSearchAndIsTakenOffAgain)
{
    SmallPack pack;
    pack.phrases += "d ||| 终 ||| -1 0\n";
    pack.ngrams = "\\2-grams:\n-0.1 终 。\n-0.1 。 </s>\n";
    EXPECT_EQ(pack.translate("a a b c d", {"-d", "1"}), "甲甲乙丙终");
    EXPECT_EQ(pack.translate("a a b c d", {"-d", "1", "-sp", "off"}), "甲甲乙丙丁");
}

TEST(Engine, ReportsEverySentenceAndCanBeLeft)
{
    SmallPack pack;
    pack.write();
    TransEngineApi engine(pack.dir);
    engine.loadPair("e2c");
    std::vector<std::pair<std::size_t, std::size_t>> reports;
    const Translation left = engine.toTranslate("a b? C d.\nb b.", [&](std::size_t done, std::size_t count) {
        reports.emplace_back(done, count);
        return done < 2;
    });
    EXPECT_THAT(reports, testing::ElementsAre(std::pair(1, 3), std::pair(2, 3)));
    EXPECT_EQ(left.status, Status::Cancelled);
    EXPECT_EQ(left.text, "甲乙?丙丁。");
    EXPECT_EQ(engine.toTranslate("b").text, "乙");
}

TEST(Pack, TheCheckComparesListedSizes)
{
    SmallPack pack;
    fs::create_directory(pack.dir / "e2c");
    writeFile(pack.file("data"), "12345");
    EXPECT_FALSE(checkPairData("e2c", pack.dir));
    const std::pair<const char*, bool> configs[] = {
        {"[stack]\n5\n", false},
        {"[FILES]\n", false},
        {"[files]\n[other]\ne2c/absent 5\n", true},
        {" [files] \r\n\r\ne2c/data  5 anything\r\ne2c/absent 0\ne2c/unsized\n", true},
        {"[files]\ne2c/data 4\n", false},
        {"[files]\ne2c/data 5\ne2c/absent 5", false},
        {"[files]\ne2c/absent -1", false}};
    for (const auto& [config, complete] : configs) {
        writeFile(pack.file("e2c.ini"), config);
        EXPECT_EQ(checkPairData("e2c", pack.dir), complete) << config;
    }
}

TEST(Pack, AnyFileCutOffOrAlteredIsRefusedAndAGoodPackLoadsAfterwards)
{
    SmallPack pack;
    pack.write();
    TransEngineApi engine(pack.dir);
    for (const fs::path& path : std::vector<fs::path>(fs::directory_iterator(pack.dir / "e2c"), {})) {
        const std::string whole = SmallPack::read(path);
        if (whole.empty() || path.extension() == ".ini")
            continue;
        std::string altered = whole;
        altered.back() ^= 1;
        for (const std::string& damaged : {whole.substr(0, whole.size() - 1), altered}) {
            writeFile(path, damaged);
            EXPECT_EQ(engine.loadPair("e2c"), Status::PackDamaged) << path;
        }
        writeFile(path, whole);
    }
    EXPECT_EQ(engine.loadPair("e2c"), Status::Ok);
    EXPECT_EQ(engine.toTranslate("a b").text, "甲乙");
}

TEST(Pack, MalformedFilesAreRefusedEvenWhenTheirChecksumsAreRight)
{
    const std::pair<const char*, std::string> files[] = {{"e2c.bintrc.idx", "\xFF\xFF\xFF\x7F"},
                                                         {"e2c.binlm.idx", ""},
                                                         {"e2c.binlm.tgtdata", "\xFE"},
                                                         {"e2c.bintrc.tgtdata", std::string("\xFF\3\0\0\0\0\0\0\0", 9)},
                                                         {"e2c.bintrc.srcvoc", "-1\n"},
                                                         {"e2c.bintrc.srcvoc", "1\na\nb\n"},
                                                         {"e2c.bintrc.tgtvoc", "2\nb\na\n"},
                                                         {"e2c.white", "a ||| b ||| c ||| d\n"},
                                                         {"e2c.black", "a ||| b ||| c\na ||| b ||| c ||| d ||| e\n"},
                                                         {"HONORIFICS", ""}};
    for (const auto& [name, content] : files) {
        SmallPack pack;
        pack.write();
        writeFile(pack.file(name), content);
        pack.seal();
        EXPECT_EQ(TransEngineApi(pack.dir).loadPair("e2c"), Status::PackDamaged) << name << ": " << content;
    }
}

TEST(Pack, UnusableSettingsAreRefusedWithTheirReason)
{
    const std::pair<const char*, const char*> settings[] = {
        {"[stack]\n0", "stack"},
        {"[stack]\nmany", "stack"},
        {"[beam-width]\n1", "beam-width"},
        {"[beam-width]\nnan", "beam-width"},
        {"[max-phrase-length]\n0", "max-phrase-length"},
        {"[param]\n0\n0\n0\nnan\n1\n0\n-1\ntrue\ntrue", "weight-l"},
        {"[param]\n0\n0\n0\n1\n1\n0\n-1\ntrue", "LM weights"},
        {"[xml-input]", "Sorry, we do not support xml-input at present"},
        {"[inputtype]\n1", "SentenceInput"},
        {"[mapping]\n0 G 0", "mapping"},
        {"[smart-punctuation]\nyes\nno", "smart-punctuation"},
        {"[stack\n5", "Invalid config file format with line [stack"},
        {"[dir]", "lmodel-file"},
        {"[dir]\n../../etc", "outside the data folder"},
        {"[language]\nc2e # the other way", "is for c2e, not for e2c"}};
    for (const auto& [sections, reason] : settings) {
        SmallPack pack;
        pack.sections = sections;
        pack.write();
        testing::internal::CaptureStderr();
        EXPECT_EQ(TransEngineApi(pack.dir).loadPair("e2c"), Status::PackDamaged) << sections;
        EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(reason));
    }
}
