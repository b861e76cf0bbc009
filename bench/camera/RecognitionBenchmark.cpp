// How often the camera lookup is right, over words in running text that are aimed at with an unsteady hand. The goals:
// the right entry for 95 % of the clean pictures and 85 % of the others, a wrong one for under 2 %, within 100 ms.
// KEMLIN_PICTURES=folder keeps the pictures that it did not get right.

#include "camera/recognition/WordReader.h"
#include "testpage/PrintedPage.h"

#include <QElapsedTimer>

#include <benchmark/benchmark.h>
#include <random>

namespace {

// One picture is 0.67 %, so a goal of under 2 % allows two wrong entries.
constexpr int kWordsPerCondition = 150;

// A page and the entry that a lookup of its printed word gives without any picture.
struct Sample {
    PrintedPage page;
    QString headWord;
};

// Draws font, size, word and aim until the dictionary knows the word and it fits, so it returns
// only pages that have a right answer.
Sample drawSample(std::mt19937& random)
{
    static const QStringList families{"DejaVu Serif", "Noto Serif CJK SC", "DejaVu Sans", "Inter", "Noto Sans CJK SC"};
    static const QList<int> sizes{16, 20, 26, 32, 40};
    std::uniform_real_distribution<double> hand(-1, 1);
    for (;;) {
        // Braces evaluate from left to right, so font and size are drawn in a fixed order and the
        // seed repeats the same pages.
        PrintedPage page{.family = families[random() % families.size()], .pixelSize = sizes[random() % sizes.size()]};
        page.aimed = random() % page.words.size();
        page.miss = {0.3 * hand(random), 0.2 * hand(random)};
        // A word that would not fit into the box is aimed at from further away.
        const QString word = QString(page.words[page.aimed]).remove(QRegularExpression(R"(^\W+|\W+$)"));
        // Counts a full `pixelSize` for each character, a generous width for Latin letters. Ten
        // letters at size 32 make 320 and pass; at 40 they make 400 and everything is drawn again.
        if (const auto entry = WordReader::entryFor(word); entry && word.size() * page.pixelSize < 330)
            return {page, entry->word};
    }
}

// Runs one condition: draw a page, let `spoil` change it, photograph it, and time only the
// reading. The expected entry is settled before the spoiling, so a condition cannot alter it.
void Recognition(benchmark::State& state, void (*spoil)(PrintedPage&))
{
    // Loaded once for all conditions and outside the timing.
    static const std::unique_ptr<Recogniser> recogniser = Recogniser::load();
    if (!recogniser)
        return state.SkipWithError("no recogniser");
    // Shared by the conditions and never reset, so the pages of one depend on which ran before it.
    static std::mt19937 random(7);
    double right = 0, wrong = 0;
    std::vector<double> times;
    for (auto _ : state) {
        auto [page, headWord] = drawSample(random);
        spoil(page);
        const QImage wordBox = page.photograph().copy(PrintedPage::kWordBox);
        QElapsedTimer clock;
        clock.start();
        // The clock covers both the reading and the dictionary lookup, but not the drawing of the
        // page.
        const auto entry = WordReader::entryFor(WordReader::wordAtCentre(*recogniser, wordBox));
        times.push_back(clock.nsecsElapsed() / 1e6);
        // The library expects seconds: 40 ms are passed as 0.04.
        state.SetIterationTime(times.back() / 1000);

        const QString found = entry ? entry->word : QString();
        right += found == headWord;
        // Finding nothing is neither right nor wrong. With 140 right and 4 wrong of 150, the other
        // 6 gave no entry, and the counters show 93.3 and 2.7.
        wrong += entry && found != headWord;
        // Saved after the clock was read, so it does not count. The sample's number keeps equal
        // mistakes of one condition apart.
        if (const QString folder = qEnvironmentVariable("KEMLIN_PICTURES"); !folder.isEmpty() && found != headWord)
            wordBox.save(QString("%1/%2 as %3 %4.png").arg(folder, headWord, found).arg(times.size()));
    }
    std::ranges::sort(times);
    state.counters["right_%"] = 100 * right / times.size();
    state.counters["wrong_%"] = 100 * wrong / times.size();
    // Needs the sorted list: of 150 times this takes index 75, and the next line index 142.
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["p95_ms"] = times[times.size() * 95 / 100];
}

void slant(PrintedPage& page)
{
    // Words at odd places lean one way and those at even places the other, without a further draw
    // from the generator.
    page.degreesAskew = page.aimed % 2 ? 2 : -2;
}

void configure(benchmark::internal::Benchmark* benchmark)
{
    // Manual time makes the report use the measured reading alone. The fixed count gives every
    // condition equally many samples.
    benchmark->Iterations(kWordsPerCondition)->UseManualTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(Recognition, Clean, [](PrintedPage&) {})->Apply(configure);
// Swaps the page's own colours, so the contrast stays the same and only its direction changes.
BENCHMARK_CAPTURE(Recognition, LightOnDark, [](PrintedPage& page) {
    std::swap(page.ink, page.paper);
})->Apply(configure);
BENCHMARK_CAPTURE(Recognition, Blurred, [](PrintedPage& page) { page.blur = 1.3; })->Apply(configure);
BENCHMARK_CAPTURE(Recognition, Noisy, [](PrintedPage& page) { page.noise = 18; })->Apply(configure);
BENCHMARK_CAPTURE(Recognition, Askew, slant)->Apply(configure);
BENCHMARK_CAPTURE(Recognition, HalfInShadow, [](PrintedPage& page) { page.shadow = 0.6; })->Apply(configure);
BENCHMARK_CAPTURE(Recognition, LightOnDarkHalfInShadow, [](PrintedPage& page) {
    std::swap(page.ink, page.paper);
    page.shadow = 0.6;
})->Apply(configure);
// Joins slant, dim paper, blur and noise, the last two weaker than when tested alone: 0.9 against
// 1.3, and 7 against 18.
BENCHMARK_CAPTURE(Recognition, DimAndAllOfThat, [](PrintedPage& page) {
    slant(page);
    page.paper = {120, 112, 100};
    page.blur = 0.9;
    page.noise = 7;
})->Apply(configure);

} // namespace
