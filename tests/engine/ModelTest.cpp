#include "SmallPack.h"

#include "engine/model/LanguageModel.h"
#include "engine/model/PhraseTable.h"
#include "engine/text/Words.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace trans;
using testing::ElementsAre;

namespace {

template <typename... Values>
std::string bytes(Values... values)
{
    std::string result;
    (result.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    return result;
}

} // namespace

// Laid out by hand, so that a reader and a writer that agree on a wrong layout do not pass.
TEST(PhraseTable, ReadsTheDocumentedLayout)
{
    SmallPack pack;
    const std::string base = pack.dir / "table";
    const std::int64_t none = -1, zero = 0;
    writeFile(base + ".bintrc.srcvoc", "3\na\nb\nc\n");
    writeFile(base + ".bintrc.tgtvoc", "2\nx\ny\n");
    writeFile(base + ".bintrc.idx", bytes(2u, none, zero));
    writeFile(base + ".bintrc.srctree",
              bytes(1u, 1u, 1u, none, std::int64_t{28}) + bytes(2u, 0u, 2u, 2u, none, std::int64_t{9}, zero, zero));
    writeFile(base + ".bintrc.tgtdata",
              "\xFF" + bytes(1u, 1u) + bytes(2u) + bytes(2u, 1u, 0u, -0.5f, -2.0f) + bytes(0u, -1.5f, -3.0f));

    const PhraseTable table(base, 1, 1);
    const auto candidates = table.getTargetCandidates(std::vector<LabelId>{1, 2});
    ASSERT_EQ(candidates.size(), 2u);
    EXPECT_THAT(candidates[0].words, ElementsAre(1, 0));
    EXPECT_THAT(candidates[0].scores, ElementsAre(-0.5f, -2.0f));
    EXPECT_THAT(candidates[1].words, ElementsAre());
    const std::vector<LabelId> absent[] = {{}, {0}, {1}, {2}, {1, 0}, {1, 1}, {1, 2, 2}, {kInvalidLabelId}};
    for (const auto& source : absent)
        EXPECT_TRUE(table.getTargetCandidates(source).empty()) << testing::PrintToString(source);
}

TEST(LanguageModel, BacksOffToShorterHistories)
{
    SmallPack pack;
    writeModels("x ||| unseen ||| 0\n", R"(\data\
\1-grams:
-1 a -0.5
-2 b -0.25
-3 c
-99 rare
\2-grams:
-0.1 a b -0.125
-0.2 b c
\3-grams:
-0.01 a b a
-0.02 c a b
-0.03 b a c
\end\)",
                pack.dir / "model");
    const Vocabulary vocabulary(pack.dir / "model.bintrc.tgtvoc");
    LanguageModel model(pack.dir / "model", 3);

    const float floor = -100 / std::log(10.0f);
    const std::pair<const char*, float> lastWordScores[] = {{"b", -2},
                                                            {"a b", -0.1f},
                                                            {"a c", -3 - 0.5f},
                                                            {"a b a", -0.01f},
                                                            {"c a b a", -0.01f},
                                                            {"a b c", -0.2f - 0.125f},
                                                            {"c b c", -0.2f},
                                                            {"a b b", -2 - 0.25f - 0.125f},
                                                            {"a outside b", -2},
                                                            {"a outside", floor},
                                                            {"a unseen", floor},
                                                            {"rare", floor},
                                                            // "c a" and "b a" have no records.
                                                            {"c a b", -0.02f},
                                                            {"b a b", -0.1f},
                                                            {"b a c", -0.03f},
                                                            {"a b a c", -0.03f},
                                                            {"c a c", -3 - 0.5f}};
    for (int round = 0; round < 2; ++round) { // the second from the cache
        for (const auto& [text, expected] : lastWordScores) {
            LanguageModel::State state;
            float score = 0;
            for (const std::string_view word : SplitWords(text))
                score = model.getValue(state, vocabulary.getIndex(word));
            EXPECT_NEAR(score / std::log(10.0f), expected, 1e-4) << text;
        }
    }
}
