// The running app, off-screen unless QT_QPA_PLATFORM says otherwise: how long a person waits for a word, and what
// browsing leaves behind.

#include "benchsupport/Figures.h"
#include "benchsupport/Frames.h"
#include "core/Paths.h"
#include "kit/Routes.h"
#include "kit/browser/Links.h"
#include "lookup/KLDictQuerier.h"
#include "query/QueryPrompt.h"
#include "result/DictResultWebView.h"
#include "settings/DictSettings.h"
#include "shell/KemlinDictAppDelegate.h"
#include "testsupport/TestServer.h"
#include "testui/Person.h"
#include "testui/WindowTest.h"
#include "ui/screens/NavigationController.h"
#include "ui/web/WebView.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

using namespace std::chrono_literals;

namespace {

// Gathers the suggestions for each of 22 first characters, 18 Latin and 4 Chinese. Callers step
// through the list modulo its size, so it must not be empty.
QStringList someWords()
{
    QStringList words;
    for (const QChar first : QString("abcdefghilmnoprstw学中大意")) {
        for (const KLDictWord& word : KLDictQuerier::sharedInstance().getSuggestByInput(first))
            words.append(word.word);
    }
    return words;
}

/// The milliseconds from `start` to the first frame that shows the main dictionary's card with its text.
double timeToDrawn(const std::function<void()>& start)
{
    QElapsedTimer clock;
    clock.start();
    start();
    std::optional<double> took;
    // Owns the watch that atFirstFrameWhen sets up. It is destroyed before `took` and the clock,
    // also when this throws, so the callback cannot touch them afterwards.
    QObject watching;
    // With no card found, value(0) is null and so is the cast. The check against the visible
    // screen keeps a drawn card on a screen further down the stack from counting.
    const auto showsCard = [] {
        const auto* card = dynamic_cast<DictResultWebView*>(person::findAll("释义").value(0));
        return card && card->isDrawn() && card->isInside(Window::shared()->visibleScreen()->view());
    };
    atFirstFrameWhen(watching, showsCard, [&] { took = clock.nsecsElapsed() / 1e6; });
    // If the wait gives up, the error lists what was on the screen instead.
    if (!waitUntil([&] { return took.has_value(); }))
        throw std::runtime_error("never drawn: " + person::everythingSeen().join(" | ").toStdString());
    return *took;
}

// The condition is false throughout, so waitUntil runs for the full time, and its result says
// nothing.
void pause(std::chrono::milliseconds time)
{
    (void)waitUntil([] { return false; }, time);
}

enum class From { Result, Home };

// Looks up word after word and times each from the Return key to the drawn card. `from` picks how
// the search field is reached, and that part is not timed.
void returnToDrawnResult(benchmark::State& state, From from, bool asksServer)
{
    DictSettings::sharedInstance().isAutoWeb.set(asksServer);
    // An untimed first look-up, so that the cost of the first card does not enter the samples.
    timeToDrawn([] { routes().lookUp("hello"); });
    pause(1s);
    const QStringList words = someWords();
    QList<double> times;
    for (auto _ : state) {
        if (from == From::Home) {
            person::tap("取消");
            person::tap(QueryPrompt::kText);
            person::waitFor("搜索框");
        } else {
            person::press(Qt::Key_F, Qt::ControlModifier);
        }
        // The number of samples so far doubles as the index of the next word, and wraps round when
        // the words run out.
        person::type(words[times.size() % words.size()]);
        // Leaves time for the app to react to the typing, so that this work does not fall into the
        // measured part.
        pause(100ms);
        times.append(timeToDrawn([] { person::press(Qt::Key_Return); }));
        state.SetIterationTime(times.last() / 1000);
    }
    state.counters["median_ms"] = median(times);
    state.counters["worst_ms"] = std::ranges::max(times);
    // Compares the last third of the 150 rounds with the first. 1 means that look-ups stay as
    // quick as they were, and 1.5 that they have become half as slow again. It needs at least 50
    // rounds.
    state.counters["last50/first50"] = median(times.last(50)) / median(times.first(50));
}

void manyLookups(benchmark::internal::Benchmark* run)
{
    run->Iterations(150)->UseManualTime()->Unit(benchmark::kMillisecond);
}
// The first two runs differ only in whether the server is asked, the first and third only in where
// the search begins.
BENCHMARK_CAPTURE(returnToDrawnResult, local, From::Result, false)->Apply(manyLookups);
BENCHMARK_CAPTURE(returnToDrawnResult, withServer, From::Result, true)->Apply(manyLookups);
BENCHMARK_CAPTURE(returnToDrawnResult, fromHome, From::Home, false)->Apply(manyLookups);

/// Each round follows ten links and goes all the way back. The first rounds fill caches (fonts, heaps); a leak shows as
/// growth that goes on in the second half.
void followLinks(benchmark::State& state)
{
    DictSettings::sharedInstance().isAutoWeb.set(true);
    timeToDrawn([] { routes().lookUp("hello"); });
    pause(2s);
    state.counters["before_MB"] = memoryInMegabytes();
    const QStringList words = someWords();
    QList<double> times;
    QList<double> afterRounds;
    for (auto _ : state) {
        // The screen that each round starts from and returns to, so every round begins at the same
        // depth.
        ViewController* search = Window::shared()->visibleScreen();
        for (int link = 0; link < 10; ++link) {
            const QString word = words[times.size() % words.size()];
            times.append(timeToDrawn([&] { routes().openWord(*Window::shared()->visibleScreen(), word); }));
            pause(500ms);
        }
        // Overwritten in each round, so the last round's value is the one reported.
        state.counters["deepest_MB"] = memoryInMegabytes();
        search->navigationController()->popTo(search);
        // Gives the ten screens time to go before the memory is read.
        pause(4s);
        afterRounds.append(memoryInMegabytes());
    }
    state.counters["median_ms"] = median(times);
    const qsizetype quarter = afterRounds.size() / 4;
    const double growth = median(afterRounds.last(quarter)) - median(afterRounds.sliced(2 * quarter, quarter));
    // With 20 rounds, the medians of rounds 11 to 15 and 16 to 20 lie 5 rounds apart, hence the
    // division by the quarter. A growth of 10 MB comes out as 2 MB a round.
    state.counters["late_growth_MB/round"] = growth / quarter;
    QStringList sizes;
    for (const double size : afterRounds)
        sizes.append(QString::number(qRound(size)));
    state.SetLabel("MB after each round: " + sizes.join(' ').toStdString());
}
BENCHMARK(followLinks)->Iterations(20)->Unit(benchmark::kSecond);

} // namespace

int main(int argc, char** argv)
{
    benchmark::Initialize(&argc, argv);
    // Qt reads these variables when the application object is made, so they must be set before
    // that.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("QT_QUICK_BACKEND", "software");
    }
    const QTemporaryDir container;
    Paths::setContainer(container.path());
    Window::prepare();
    WebView::prepare(Links::pageSchemes());
    const QGuiApplication application(argc, argv);
    // Declared before the app and so destroyed after it: the server can answer for as long as the
    // app lives.
    const TestServer server;
    KemlinDictAppDelegate app;
    app.didFinishLaunching();
    // Key presses go to the active window, and the benchmarks type and press keys.
    activate(app.window());
    benchmark::RunSpecifiedBenchmarks();
    app.willTerminate();
}
