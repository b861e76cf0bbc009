/*
 * Measures a translation engine in both directions between English and Chinese: loading a pair,
 * translating single sentences, and translating long lines. main registers these three for each
 * pair in the table of sentences, and the pair's name goes both to the engine and to the table.
 * Each benchmark builds its own engine and must load the pair before it translates. Single
 * sentences also report their median and the memory held, while long lines are run at three
 * lengths to see how the time grows.
 */
#include "engine/TransEngineApi.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <stdexcept>
#include <unistd.h>
#include <vector>

namespace {

/// About twenty words each; a Chinese word has one or two characters.
const std::map<std::string, std::vector<std::string>> kSentences = {
    {"e2c",
     {"The government decided last year to build a new railway between the two cities in order to reduce the traffic.",
      "I have never been to China but I want to go there with my family when we have enough money.",
      "She told me that the book which she had bought at the station was much more interesting than the film.",
      "If you do not know the way to the hospital, you can ask the young man at the front door.",
      "Prices rose by 25% in 2013 and many people could no longer pay for the houses that they lived in."}},
    {"c2e",
     {"政府去年决定在这两个城市之间修建一条新的铁路以便减少高速公路上的交通事故。",
      "我从来没有去过中国但是我想在我们有足够的钱的时候和家人一起去那里看看。",
      "她告诉我她昨天在火车站买的那本书比我们上个星期看的电影有意思得多。",
      "如果你不知道去医院的路，你可以问一下站在大门旁边的那个年轻人。",
      "2013年价格上涨了25%，很多人再也付不起他们一直住的房子的租金了。"}}};

// Throws on any status but Ok, so that no benchmark goes on to time an engine without its data.
void load(trans::TransEngineApi& engine, const std::string& pair)
{
    if (const trans::Status status = engine.loadPair(pair); status != trans::Status::Ok)
        throw std::runtime_error(trans::describe(status));
}

double residentMegabytes()
{
    double size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

void loadPair(benchmark::State& state, const std::string& pair)
{
    for (auto _ : state) {
        // A new engine each time, or the second load could find the pair already there. Its
        // destruction is timed too.
        trans::TransEngineApi engine(TRANSDATA_DIR);
        load(engine, pair);
    }
}

/// The memory includes the pages of the mapped files that were touched.
void twentyWords(benchmark::State& state, const std::string& pair)
{
    // Taken before the engine exists, so that held_MB covers the engine, its data and what
    // translating adds.
    const double before = residentMegabytes();
    trans::TransEngineApi engine(TRANSDATA_DIR);
    load(engine, pair);
    const auto& texts = kSentences.at(pair);
    std::vector<double> times;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        // The number of times so far picks the sentence, so the five take turns: the seventh pass
        // has index 6 % 5 = 1, the second sentence. DoNotOptimize keeps the unused result from
        // being dropped.
        benchmark::DoNotOptimize(engine.translate(texts[times.size() % texts.size()], pair));
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    // The median, as the five sentences differ in cost and a few slow passes would shift a mean.
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["held_MB"] = residentMegabytes() - before;
}

/// One line of that many sentences.
void longText(benchmark::State& state, const std::string& pair)
{
    trans::TransEngineApi engine(TRANSDATA_DIR);
    load(engine, pair);
    const auto& texts = kSentences.at(pair);
    std::string text;
    // The sentences are repeated in order, so a length of 10 has each of the five twice.
    for (std::int64_t i = 0; i < state.range(); ++i)
        text += texts[static_cast<std::size_t>(i) % texts.size()] + " ";
    for (auto _ : state)
        benchmark::DoNotOptimize(engine.translate(text, pair));
    // Complexity() fits a growth curve over the runs with 10, 100 and 1000 sentences, and needs
    // the size of each run for it.
    state.SetComplexityN(state.range());
}

} // namespace

int main(int argc, char** argv)
{
    for (const auto& [pair, texts] : kSentences) {
        benchmark::RegisterBenchmark(("twentyWords/" + pair).c_str(), twentyWords, pair)->Unit(benchmark::kMillisecond);
        benchmark::RegisterBenchmark(("loadPair/" + pair).c_str(), loadPair, pair)->Unit(benchmark::kMillisecond);
        benchmark::RegisterBenchmark(("longText/" + pair).c_str(), longText, pair)
            ->Arg(10)
            ->Arg(100)
            ->Arg(1000)
            ->Unit(benchmark::kMillisecond)
            ->Complexity();
    }
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
