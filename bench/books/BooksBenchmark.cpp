/*
 * Times four tasks of the book library: import, building a page, searching a whole book and
 * loading the shelf. `main` first points the paths at a temporary folder. The first three tasks
 * share one generated book, written there on first use, and each opens its own `DataEngine`. The
 * labels carry the goals, and a round that yields too little is reported as an error.
 */
#include "books/BookPaths.h"
#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "samplebooks/SampleEpub.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>
#include <random>

namespace {

/// 500 chapters of Chinese-like text that packs to 5 MB, with "灯塔" in every one.
const QString& bigBook()
{
    // Built by the first caller only, and from a fixed seed, so that runs stay comparable.
    static const QString path = [] {
        std::mt19937 random(1);
        // Small numbers are the likeliest and the mean is 399, so some characters recur often, as
        // in real text, and the book packs accordingly.
        std::geometric_distribution<int> character(1.0 / 400);
        SampleEpub epub;
        for (int chapter = 0; chapter < 500; ++chapter) {
            QString body = "<h1>灯塔</h1>";
            for (int paragraph = 0; paragraph < 55; ++paragraph) {
                body += "\n<p>";
                // 55 paragraphs of 100 characters make 5,500 a chapter and 2.75 million in all, at
                // three bytes each in UTF-8. A draw of 10 gives 0x4e00 + 370; the remainder keeps
                // every character among the CJK ideographs.
                for (int index = 0; index < 100; ++index)
                    body += QChar(0x4e00 + character(random) * 37 % 20'000);
                body += "。</p>";
            }
            epub.chapter("c" + QByteArray::number(chapter), body.toUtf8());
        }
        Files::write(Paths::temporary("big.epub"), epub.bytes());
        return Paths::temporary("big.epub");
    }();
    return path;
}

std::shared_ptr<OpenBook> freshBook(DataEngine& library)
{
    return library.openBook(library.importLocalBook(bigBook()).column().entryId);
}

void importBook(benchmark::State& state)
{
    DataEngine library;
    // Asking for the size also builds the book, before the timed loop starts.
    state.SetLabel(QString("%1 KB, goal 1000 ms").arg(Files::size(bigBook()) >> 10).toStdString());
    for (auto _ : state) {
        if (!library.importLocalBook(bigBook()))
            state.SkipWithError("not imported");
    }
}

void buildPage(benchmark::State& state)
{
    DataEngine library;
    const auto book = freshBook(library);
    // Moves on by one section a round, so no page is asked for twice. The fixed number of rounds
    // must not exceed the sections of this chapter.
    auto section = book->getBookCatalog().chapters[0].sections.begin();
    state.SetLabel("goal 20 ms");
    for (auto _ : state) {
        if (!book->pages()->getBookSectionHtmlFilePath(section++->id))
            state.SkipWithError("not built");
    }
}

void searchWholeBook(benchmark::State& state)
{
    DataEngine library;
    const auto book = freshBook(library);
    state.SetLabel("no page built yet, goal 300 ms");
    for (auto _ : state) {
        std::size_t hits = 0;
        for (const Section& section : book->getBookCatalog().sections())
            hits += book->pages()->searchInChapterOrSection(section.id, "灯塔").size();
        // Each of the 500 chapters has the word in its heading, so fewer hits mean that text was
        // missed.
        if (hits < 500)
            state.SkipWithError("hits are missing");
    }
}

void openShelf(benchmark::State& state)
{
    // Filling the shelf is not timed, and one transaction spares a commit for each of the 1000
    // books. The first that cannot be saved ends it.
    MainDB db(BookPaths::databasePath(), BookPaths::kUser);
    db.transaction([&] {
        return std::ranges::all_of(std::views::iota(0, 1000), [&](int number) {
            const QString id = QString("book%1").arg(number);
            const Link cover{"Library/Application Support/books/" + id + "/OEBPS/cover.jpg"};
            Column entry{
                {id, "灯塔看守人", QString(200, u'海'), {"林海"}, 0, cover, cover, {RoskEntryStatus::kBook}, {"海岛"}}};
            return db.saveSubscriptionEntry(entry);
        });
    });
    state.SetLabel("1000 books, goal 50 ms");
    for (auto _ : state) {
        // A new engine each round, so that nothing held by the last one helps. More than 1000 is
        // fine, as imported books may be there too.
        if (DataEngine().getColumnsFromLocal().size() < 1000)
            state.SkipWithError("books are missing");
    }
}

BENCHMARK(importBook)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(buildPage)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK(searchWholeBook)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(openShelf)->Iterations(20)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    // Takes its own options out of the arguments before Qt sees them.
    benchmark::Initialize(&argc, argv);
    const QCoreApplication application(argc, argv);
    const QTemporaryDir container;
    if (!container.isValid())
        return 1;
    // Has to come before the benchmarks run, because `bigBook` keeps its path for good.
    Paths::setContainer(container.path());
    benchmark::RunSpecifiedBenchmarks();
}
