// Fifteen suggestions for what people type: the built-in dictionary against an indexed SQLite table of the same words.

#include "lookup/BuiltInDictionary.h"
#include "lookup/Simplified.h"
#include "parser/LookupKey.h"
#include "parser/Speller.h"
#include "parser/WordIndex.h"

#include <SQLiteCpp/SQLiteCpp.h>
#include <benchmark/benchmark.h>

#include <QTemporaryDir>

#include <chrono>
#include <future>
#include <numeric>
#include <random>

namespace {

using Words = std::vector<KLDictWord>;
using Ask = std::function<Words(const QString&)>;

/// All words of the index, commonest first.
std::vector<WordIndex::Id> byRank(const WordIndex& index)
{
    // Ids are simply 0 to size - 1. They are sorted by their rank, lowest first, so the place in
    // the result says how common a word is.
    std::vector<WordIndex::Id> ids(index.size());
    std::iota(ids.begin(), ids.end(), 0);
    std::ranges::sort(ids, {}, [&](WordIndex::Id id) { return index.rank(id); });
    return ids;
}

/// Every prefix of 600 words, each drawn about as often as it is met.
QStringList typedPrefixes(const WordIndex& index, const std::vector<WordIndex::Id>& ranked)
{
    // A fixed seed, so that every run asks the same questions and results can be compared.
    std::mt19937 random(1);
    QStringList prefixes;
    for (int i = 0; i < 600; ++i) {
        // The exponent is even between 0 and 1, so places run from 100 to just under 50,000 and
        // common words are drawn far more densely: 0.5 gives about 2236, so half of the words come
        // from the first 2236 places. The index must have 50,000 words or more.
        const double place = 100 * std::pow(500, std::uniform_real_distribution()(random));
        const QString word = lookupKey(index.summary(ranked[std::size_t(place)]).word);
        for (qsizetype length = 1; length <= word.size(); ++length)
            prefixes.append(word.left(length).trimmed());
    }
    // The table knows nothing of Traditional characters, of phrases with "one's", or of what is meant by "soun".
    prefixes.removeIf([&](const QString& prefix) {
        std::vector<WordIndex::Id> found(BuiltInDictionary::kSuggestionCount);
        // suggest() fills the list and returns how many it found, and the rest is cut off. A copy
        // is then reordered by the speller; if that changes anything, the table could not give the
        // same answer and the prefix is dropped.
        found.resize(index.suggest(prefix, found));
        std::vector<WordIndex::Id> meant = found;
        Speller(index).putMeantFirst(prefix, meant);
        return toSimplified(prefix) != prefix || Speller::withAnyOwner(prefix) != prefix || meant != found;
    });
    // In order, each prefix would follow one that is a letter shorter, and would find much of what
    // it needs already in the caches.
    std::ranges::shuffle(prefixes, random);
    return prefixes;
}

void fillTable(const std::string& path, const WordIndex& index, const std::vector<WordIndex::Id>& ranked)
{
    SQLite::Database database(path, SQLite::OPEN_READWRITE | SQLite::OPEN_CREATE);
    // All in one transaction, since a commit for every row would take far longer.
    database.exec("BEGIN; CREATE TABLE words (rank INTEGER PRIMARY KEY, key, word, trs, phone, ukphone, usphone)");
    // NULL for an integer primary key lets SQLite number the rows 1, 2, 3 and so on. The words
    // come commonest first, so that number is their rank.
    SQLite::Statement insert(database, "INSERT INTO words VALUES (NULL, ?, ?, ?, ?, ?, ?)");
    for (const WordIndex::Id id : ranked) {
        const WordIndex::Summary word = index.summary(id);
        const QString key = lookupKey(word.word);
        int column = 0;
        // Binds the six parameters in the order of the table's columns after rank.
        for (const QStringView text : {QStringView(key), word.word, word.trs, word.phone, word.ukphone, word.usphone})
            insert.bind(++column, text.toUtf8().toStdString());
        insert.exec();
        // A statement that has run must be reset before it takes new values.
        insert.reset();
    }
    // The index is built once all rows are in, which is cheaper than keeping it sorted during the
    // inserts. SQLite stores the row number in it as well, here the rank, so key and rank can both
    // be read from it.
    database.exec("CREATE INDEX by_key ON words (key); COMMIT");
}

/// A connection of its own, with the file mapped and the statement prepared. The index covers the search for the best
/// fifteen, so only their rows are read.
Ask askTable(const std::string& path)
{
    const auto database = std::make_shared<SQLite::Database>(path);
    // A negative cache size is in KiB, so about 200 MB. The open transaction spares each question
    // from taking and releasing the file lock.
    database->exec("PRAGMA mmap_size = 1000000000; PRAGMA cache_size = -200000; BEGIN");
    const std::shared_ptr<SQLite::Statement> select(
        new SQLite::Statement(*database, "SELECT word, trs, phone, ukphone, usphone FROM (SELECT rank, "
                                         "rank IS NOT (SELECT min(rank) FROM words WHERE key = ?1) AS other "
                                         "FROM words WHERE key >= ?1 AND key < ?2 ORDER BY other, rank LIMIT 15) "
                                         "JOIN words USING (rank) ORDER BY other, rank"),
        [database](SQLite::Statement* statement) { delete statement; });
    // Copies of this function share one statement, so only one thread at a time may ask through
    // it.
    return [select](const QString& prefix) {
        select->reset();
        select->bind(1, prefix.toStdString());
        // The byte F8 does not occur in UTF-8 and is greater than all that do, so every key that
        // begins with the prefix sorts below this bound.
        select->bind(2, prefix.toStdString() + "\xf8");
        const auto text = [&](int column) { return QString::fromUtf8(select->getColumn(column).getText()); };
        Words words;
        while (select->executeStep())
            words.push_back({text(0), text(1), text(2), text(3), text(4)});
        return words;
    };
}

/// The microseconds of every question from every thread, sorted. Each counts with the best of three rounds through
/// all of them, or the worst time would be the scheduler's.
std::vector<double> measure(const std::vector<Ask>& threads, const QStringList& prefixes)
{
    const auto askAll = [&](const Ask& ask) {
        // Starts at the greatest value so that the first round always replaces it. The rounds go
        // through all prefixes, so the three tries of one question lie far apart and a single
        // disturbance hardly hits them all.
        std::vector<double> times(prefixes.size(), std::numeric_limits<double>::max());
        for (int round = 0; round < 3; ++round) {
            for (qsizetype i = 0; i < prefixes.size(); ++i) {
                const auto start = std::chrono::steady_clock::now();
                benchmark::DoNotOptimize(ask(prefixes[i]));
                const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
                times[i] = std::min(times[i], time.count());
            }
        }
        return times;
    };
    std::vector<std::future<std::vector<double>>> running;
    for (const Ask& ask : threads)
        running.push_back(std::async(std::launch::async, askAll, ask));
    std::vector<double> all;
    for (auto& thread : running)
        std::ranges::copy(thread.get(), std::back_inserter(all));
    std::ranges::sort(all);
    return all;
}

struct Contest {
    // The folder must stay the first member, since the path of the table is made from it. It is
    // deleted with the contest.
    QTemporaryDir folder;
    std::string table = folder.filePath("words.db").toStdString();
    QStringList prefixes;

    Contest()
    {
        const WordIndex index(BuiltInDictionary::shared().folder());
        const auto ranked = byRank(index);
        prefixes = typedPrefixes(index, ranked);
        fillTable(table, index, ranked);
    }
};

void suggestions(benchmark::State& state)
{
    // Built once, on the first call, and shared by the runs with one and with four threads.
    static const Contest contest;
    const Ask askIndex = [](const QString& prefix) { return BuiltInDictionary::shared().suggestions(prefix); };
    std::vector<Ask> ours, theirs;
    for (int thread = 0; thread < state.range(0); ++thread) {
        ours.push_back(askIndex);
        // Every thread gets its own connection to the same file, while all share the one
        // dictionary.
        theirs.push_back(askTable(contest.table));
    }
    // Also warms both.
    for (const QString& prefix : contest.prefixes) {
        // Both must give the same words in the same order, or their times would not be for the
        // same work. Only the words are compared.
        if (!std::ranges::equal(askIndex(prefix), theirs.front()(prefix), {}, &KLDictWord::word, &KLDictWord::word))
            return state.SkipWithError(("the answers differ for " + prefix.toStdString()).c_str());
    }

    for (auto _ : state) {
        // The two sides run one after the other, so neither takes processor time from its rival.
        const std::vector<double> index = measure(ours, contest.prefixes);
        const std::vector<double> table = measure(theirs, contest.prefixes);
        const auto median = [](const auto& times) { return times[times.size() / 2]; };
        const auto total = [](const auto& times) { return std::accumulate(times.begin(), times.end(), 0.0); };
        // Above 1 a ratio means that the table is slower. The ratio of medians shows the usual
        // question, that of totals gives the slow ones their weight. Of 4000 sorted times, the
        // 99th percentile is number 3960, counted from 0.
        state.counters = {{"median_us", median(index)},
                          {"p99_us", index[index.size() * 99 / 100]},
                          {"worst_us", index.back()},
                          {"sqlite_median_us", median(table)},
                          {"sqlite_worst_us", table.back()},
                          {"ratio_of_medians", median(table) / median(index)},
                          {"ratio_of_totals", total(table) / total(index)}};
    }
}

/// What opening a result page costs the dictionary.
void fullEntry(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(BuiltInDictionary::shared().find("wander")->toJson());
}

/// Long words are the slow ones: many others have their letters.
void spellingCandidates(benchmark::State& state, const char* typed)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(BuiltInDictionary::shared().corrections(typed));
}

/// Each key may ask for the word that was meant.
void misspeltSuggestions(benchmark::State& state, const char* typed)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(BuiltInDictionary::shared().suggestions(typed));
}

} // namespace

BENCHMARK_CAPTURE(misspeltSuggestions, short, "wich")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(misspeltSuggestions, long, "enviromenta")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(spellingCandidates, near, "recieve")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(spellingCandidates, far, "restoriantes")->Unit(benchmark::kMillisecond);
// One iteration is enough, as measure() already makes three rounds. "threads" is only the name of
// the argument: the benchmark starts them itself.
BENCHMARK(suggestions)->ArgName("threads")->Arg(1)->Arg(4)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(fullEntry)->Unit(benchmark::kMicrosecond);
BENCHMARK_MAIN();
