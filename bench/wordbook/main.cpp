// The wordbook with 50,000 words, all of them due for review. Times run from the call to its answer; the CPU
// column counts all threads, and is the one to compare on a busy machine.

#include "KLWordBookManager/KLWordBook.h"
#include "KLWordBookManager/KLWordBookDb.h"
#include "KLWordBookManager/ReviewPlan.h"
#include "KLWordBookManager/ReviewSettings.h"
#include "core/Clock.h"
#include "core/Paths.h"
#include "review/ReviewCheck.h"
#include "ui/lists/TableView.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Window.h"
#include "wordbook/KemlinWordBookViewController.h"

#include <QEventLoop>
#include <QGuiApplication>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

// Word 0 goes in through the book and words 1 to 49,999 through fill, which makes 50,000. Numbers
// from 50,000 up are free for adding and deleting.
constexpr int kWords = 50'000;
constexpr auto kPhonetic = "wɜːd";
constexpr auto kDefinition = "n. 单词，话语，消息\\nvt. 用言辞表达";

KLWordBook& book()
{
    return KLWordBook::sharedInstance();
}

/// Scattered over the alphabet, so that neither order of the list is that of the file.
QString wordNumber(int number)
{
    // The multiplier is odd, so modulo 2^32 different numbers give different products, and none of
    // them is zero. The product is then spelled in base 26, lowest digit first: number 0 gives
    // 2654435761, whose remainders 3, 3, 4, 18, 10, 15, 8 read "ddeskpi".
    QString word;
    for (quint32 rest = quint32(number + 1) * 2654435761u; rest; rest /= 26)
        word += QChar('a' + rest % 26);
    return word;
}

// Hands `start` a callback that takes any one result and ends the local loop. The answer has to
// arrive while exec is running: a quit before it is forgotten, and exec would then wait for good.
// The callback refers to the loop on this stack, so it must not be called again after the return.
void await(const auto& start)
{
    QEventLoop loop;
    start([&](const auto&) { loop.quit(); });
    loop.exec();
}

void addWord(int number, KLWordBook::Done done)
{
    book().addWord(Owner::app(), wordNumber(number), kPhonetic, kDefinition, std::move(done));
}

/// In one transaction: word by word it would wait for the drive 50,000 times.
void fill(const QString& fileName, const WordBookUsers& users)
{
    KLWordBookDb file(fileName);
    file.database().transaction([&] {
        QStringList words;
        // Starts at 1 because main adds word 0 through the book itself.
        for (int number = 1; number < kWords; ++number)
            file.addWord(users, words.emplace_back(wordNumber(number)), kPhonetic, kDefinition);
        return ReviewPlan(file, users).addRemForWords(words);
    });
}

void add(benchmark::State& state)
{
    int number = kWords;
    for (auto _ : state)
        await([&](auto done) { addWord(number++, done); });
}

void deleteWord(benchmark::State& state)
{
    // Starts where add starts, so that it finds the words that add has left behind.
    int number = kWords;
    for (auto _ : state)
        await([&](auto done) { book().delWord(Owner::app(), wordNumber(number++), done); });
}

void hasWord(benchmark::State& state)
{
    int number = 0;
    // The number wraps at 100,000: the first 50,000 lookups of a cycle are of words in the book,
    // the next 50,000 of words that are not.
    for (auto _ : state)
        benchmark::DoNotOptimize(book().hasWord(wordNumber(number++ % (2 * kWords))));
}

void firstScreenful(benchmark::State& state, WordOrder order)
{
    for (auto _ : state)
        await([&](auto done) { book().preloadWordListWithCategory(Owner::app(), {.order = order}, done); });
}

void wholeList(benchmark::State& state, WordOrder order)
{
    for (auto _ : state)
        await([&](auto done) { book().wordListWithCategory(Owner::app(), {.order = order}, done); });
}

// Sums over the sections, since openScreen waits for a number of rows however the list is divided.
int rowsOf(const TableView& table)
{
    int rows = 0;
    for (int section = 0; section < table.numberOfSections(); ++section)
        rows += table.numberOfRows(section);
    return rows;
}

/// From making the screen until a frame has been drawn of a list with at least that many rows.
void openScreen(benchmark::State& state, int rows)
{
    Window window;
    window.show();
    const auto review = std::make_shared<ReviewCheck>();
    for (auto _ : state) {
        const auto screen = makeScreen<KemlinWordBookViewController>(review);
        window.setRootController(makeScreen<NavigationController>(screen));
        // Counts on the table being the first subview of the screen; a view put before it would
        // make the cast give null.
        const auto* table = dynamic_cast<TableView*>(screen->view()->subviews().first());
        // Sleeps until an event comes instead of spinning, because a busy loop would add to the
        // CPU time being measured.
        while (rowsOf(*table) < rows)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        benchmark::DoNotOptimize(window.grabWindow());

        // The clock stands still while one more answer from the book is awaited, so that work done
        // until then is not charged to opening the screen.
        state.PauseTiming();
        await([](auto done) { book().getTags(Owner::app(), done); });
        state.ResumeTiming();
    }
}

void reviewCheck(benchmark::State& state)
{
    for (auto _ : state)
        await([&](auto done) { book().getNeedRemWords(Owner::app(), done); });
}

} // namespace

int main(int argc, char** argv)
{
    // Takes the benchmark flags out of the arguments before Qt gets to see them.
    benchmark::Initialize(&argc, argv);
    // Both variables are read when Qt starts up, so they have to be set before the application
    // object exists.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    Window::prepare();
    const QGuiApplication application(argc, argv);
    const QTemporaryDir container;
    Paths::setContainer(container.path());
    ReviewSettings::setAddsAutomatically(true);
    // 100,000 is above the 52,000 words that the book holds at its fullest, so the quota leaves
    // none of them out.
    ReviewSettings::setDailyQuota(2 * kWords);
    // The file is filled for the same user name that logs in below, and before the book is given
    // the file.
    fill("wordbookPro.db", {.current = "learner"});
    book().configureWithDbFileName("wordbookPro.db", {});
    book().didLoginWithUser("learner");
    // Waiting for this answer also keeps the book's first start out of the measurements.
    await([](auto done) { addWord(0, done); });
    // Comes after the last of the 50,000 words is in, so that the ten minutes pass for all of
    // them.
    Clock::advance(std::chrono::minutes(10));

    // Returns the registered benchmark so that a fixed number of rounds can be chained on. With
    // real time the library chooses the rounds by elapsed time, as the main thread mostly sleeps
    // in await.
    const auto measure = [](const char* name, auto... arguments) {
        return benchmark::RegisterBenchmark(name, arguments...)
            ->MeasureProcessCPUTime()
            ->UseRealTime()
            ->Unit(benchmark::kMillisecond);
    };
    // The words that the one adds are those that the other deletes.
    measure("add", add)->Iterations(2000);
    // The two counts have to be equal and the order kept: words 50,000 to 51,999 come in and go
    // out again, which leaves the later benchmarks a list of 50,000.
    measure("delete", deleteWord)->Iterations(2000);
    measure("hasWord", hasWord);
    measure("firstScreenful/alphabetical", firstScreenful, WordOrder::Alphabetical);
    measure("firstScreenful/byDate", firstScreenful, WordOrder::ByDate);
    measure("wholeList/alphabetical", wholeList, WordOrder::Alphabetical);
    measure("wholeList/byDate", wholeList, WordOrder::ByDate);
    // The same opening is timed up to two points: the preloaded rows here, the complete list in
    // the next line.
    measure("openScreen/firstRows", openScreen, KLWordBook::kPreloadedWords)->Iterations(10);
    measure("openScreen/allRows", openScreen, kWords)->Iterations(10);
    measure("reviewCheck", reviewCheck);
    benchmark::RunSpecifiedBenchmarks();
    // Gives queued work up to 30 seconds to finish before the return destroys the temporary folder
    // and the application.
    SerialQueue::drainAll(std::chrono::seconds(30));
}
