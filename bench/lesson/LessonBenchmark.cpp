// The stand-in's lesson in the real app: opening it and turning to a page, each until the page is on the screen, and
// a command from the page's call until its promise is kept.

#include "benchsupport/Frames.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/Zip.h"
#include "lesson/BSWebView.h"
#include "lesson/EpubReaderViewController.h"
#include "standin/shop/Stock.h"
#include "storecore/download/ItemFiles.h"
#include "ui/screens/Window.h"

#include <QElapsedTimer>

using namespace std::chrono_literals;

namespace {

const QString kLesson = "8001";

void installLesson()
{
    // The list is kept in a variable because item refers into it. The catalogue must have an item
    // with this id, since the result of the search is used directly.
    const auto items = standin::Stock::catalogue().items;
    const standin::ShopItem& item = *std::ranges::find(items, kLesson, &standin::ShopItem::id);
    Files::write(Paths::temporary("lesson.zip"), item.pack(item, false));
    Zip::unpack(Paths::temporary("lesson.zip"), ItemFiles::of(kLesson)->folder());
}

// Sleeps until events arrive and tests the condition after each batch, so what it waits for has to
// come through the event loop.
void runUntil(const std::function<bool()>& condition)
{
    while (!condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

/// The lesson, open for as long as this lives.
class Visit {
public:
    // The reader is declared below, but members are initialised before this body runs, so it
    // exists when it is pushed.
    Visit() { Window::shared()->visibleScreen()->navigationController()->push(reader); }
    ~Visit()
    {
        reader->dissmissSelfAnimated(false);
        // Gives the dismissal time to finish in the event loop, so that its work does not fall
        // into the next measurement.
        runFor(100ms);
    }

    /// In seconds since `clock` was started.
    double untilDrawn(const QElapsedTimer& clock) const
    {
        runUntil([&] { return reader->webview()->isLoaded(); });
        bool drawn = false;
        // Loaded is not yet on the screen, so a second wait follows. The callback writes to a
        // local variable; the wait below keeps that alive until it has been called.
        reader->webview()->whenDrawn(reader.get(), [&] { drawn = true; });
        runUntil([&] { return drawn; });
        return clock.nsecsElapsed() / 1e9;
    }

    const std::shared_ptr<EpubReaderViewController> reader =
        makeScreen<EpubReaderViewController>(StoreLesson{kLesson, "灯塔的一夜"}, std::weak_ptr<BSBaseViewController>());
};

QElapsedTimer started()
{
    QElapsedTimer clock;
    clock.start();
    return clock;
}

void OpenLesson(benchmark::State& state)
{
    for (auto _ : state) {
        const QElapsedTimer clock = started();
        // The clock starts before the visit is built, so making and pushing the screen counts. The
        // temporary visit is destroyed only after untilDrawn has returned its seconds, so closing
        // the lesson does not count.
        state.SetIterationTime(Visit().untilDrawn(clock));
        runFor(1500ms);
    }
}

/// To the page that loads the sound. The first time also starts the sound system.
void TurnPage(benchmark::State& state)
{
    // One visit serves all passes, and the pause after it lets the work of opening settle before
    // the first turn.
    const Visit visit;
    runFor(1s);
    double worst = 0;
    for (auto _ : state) {
        const QElapsedTimer clock = started();
        visit.reader->onPreviousOrNext(1);
        const double seconds = visit.untilDrawn(clock);
        state.SetIterationTime(seconds);
        worst = std::max(worst, seconds);
        runFor(300ms);
        // Turns back outside the measured time, so that every pass makes the same turn from the
        // same page.
        visit.reader->onPreviousOrNext(-1);
        runFor(300ms);
    }
    state.counters["worst_ms"] = 1000 * worst;
}

void CommandRoundTrip(benchmark::State& state, const char* command)
{
    const Visit visit;
    runFor(1s);
    WebView& page = *visit.reader->webview();
    std::vector<double> times;
    // The page's messages pass through here: "took" brings a time in milliseconds, everything else
    // goes on to the handler that was there before, which the lambda has copied. Without that the
    // reader would miss its own messages.
    page.onMessage = [&times, take = page.onMessage](const QString& name, const QJsonValue& value) {
        name == "took" ? times.push_back(value.toDouble()) : take(name, value);
    };
    // The start is taken as the argument of the function, before the command is sent, and the
    // page's own clock gives the difference when the promise is kept. The ", 0" at the end makes
    // the value of the script a plain number instead of a promise.
    const QString script = QString("(start => sendTexts('%1', 'lantern').then(() => host.tell('took', "
                                   "performance.now() - start)))(performance.now()), 0")
                               .arg(command);
    for (auto _ : state) {
        page.call(&page, "eval", {script});
        // Waits for one time more than before, so each answer is counted before the next command
        // is sent. A command whose promise is never kept would wait here forever.
        runUntil([&, count = times.size()] { return times.size() > count; });
        state.SetIterationTime(times.back() / 1000);
    }
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["worst_ms"] = times.back();
}

/// Commands by the thousand, through the bridge script or past it. The time is the main loop's longest turn meanwhile.
void Flood(benchmark::State& state, const char* script)
{
    const Visit visit;
    runFor(1s);
    WebView& page = *visit.reader->webview();
    for (auto _ : state) {
        page.call(&page, "eval", {script});
        qint64 longest = 0;
        // The timer should fire each millisecond, and restart() gives the time since it last did.
        // If the main loop is stuck for 250 ms, the next firing sees at least 250, and the longest
        // such gap is kept.
        QElapsedTimer turn = started();
        Timer watch;
        watch.repeat(1ms, [&] { longest = std::max(longest, turn.restart()); });
        // A fixed span for the flood to arrive and be handled; a stall after these four seconds is
        // not seen.
        runFor(4s);
        state.SetIterationTime(longest / 1000.0);
    }
}

BENCHMARK_CAPTURE(Flood, words, "for (let i = 0; i < 20000; ++i) sendTexts('wordInWordBook', 'lantern')")
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
// Two commands a pass, so 40,000 in all, twice as many as the other floods.
BENCHMARK_CAPTURE(
    Flood, sounds,
    "for (let i = 0; i < 20000; ++i) send('setAudioPath', 'audio', 'text.mp3'), send('playAudioAtTime', i)")
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Flood, unqueued,
                  "for (let i = 0; i < 20000; ++i) host.tell('command', 'rarurudi://BSPageCommands.getAudioState/')")
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
// Manual time here and above, because the pauses between the measurements would otherwise be
// counted.
BENCHMARK(OpenLesson)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(TurnPage)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CommandRoundTrip, word, "queryWord")->Iterations(500)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(CommandRoundTrip, storedValue, "getCloudBookValueWithKey")
    ->Iterations(500)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv, installLesson);
}
