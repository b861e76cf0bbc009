// From the start of the process to what a person sees: a bare window, the app's first frame without a word and with
// one, that word's meaning, and its finished page. On the display if there is one (xvfb-run will do), and else off the
// screen.

#include "ads/client/KLAd.h"
#include "benchsupport/Figures.h"
#include "benchsupport/Frames.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "kit/browser/Links.h"
#include "result/DictResultWebView.h"
#include "result/EntryDrawing.h"
#include "shell/KemlinDictAppDelegate.h"
#include "testui/Person.h"
#include "ui/web/WebView.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>
#include <cstdio>

namespace {

const QString kWord = "hello";

// ---- The child prints a line at each moment that is measured

void report()
{
    // All moments print the same line; the parent tells them apart by their order.
    std::puts("seen");
    // Output into a pipe is buffered in blocks. Without the flush the line would stay in the
    // child, and the parent's clock would run on.
    std::fflush(stdout);
}

void reportFirstFrame(QQuickWindow& window)
{
    // Single shot, because a line for each further frame would be taken by the parent for the next
    // moment.
    QObject::connect(&window, &QQuickWindow::frameSwapped, &window, report, Qt::SingleShotConnection);
}

void reportWord(Window& window)
{
    const auto showsWord = [] { return person::sees(kWord); };
    const auto showsPage = [] {
        const auto* page = person::find<DictResultWebView>();
        return page && page->isDrawn();
    };
    // A finished page counts as the meaning too, so this line is printed even if no entry drawing
    // is seen before the page is done.
    const auto showsMeaning = [=] { return person::find<EntryDrawing>() || showsPage(); };
    atFirstFrameWhen(window, showsWord, report);
    atFirstFrameWhen(window, showsMeaning, report);
    atFirstFrameWhen(window, showsPage, report);
}

// Runs in the child process and shows what `kind` asks for. The event loop is left running after
// the last line, until the parent kills the process.
int runChild(int argc, char** argv, std::string_view kind)
{
    Window::prepare();
    WebView::prepare(Links::pageSchemes());
    // The same name as in the parent. Together with the inherited XDG_DATA_HOME it lets both
    // processes work out the same data folders, which startWithAds relies on.
    QCoreApplication::setApplicationName("Kemlin");
    const QGuiApplication application(argc, argv);
    // The baseline: a window of the app's size without the app, so its time is what Qt and the
    // system need by themselves.
    if (kind == "--bare") {
        QQuickWindow window;
        window.resize(int(Metric::screenWidth), int(Metric::screenHeight));
        window.show();
        reportFirstFrame(window);
        return QGuiApplication::exec();
    }
    KemlinDictAppDelegate app;
    app.didFinishLaunching();
    if (kind == "--word") {
        app.open(kWord);
        reportWord(app.window());
    } else {
        reportFirstFrame(app.window());
    }
    return QGuiApplication::exec();
}

// ---- The parent holds the clock

class Start {
public:
    explicit Start(const QString& kind)
    {
        // Started before the process, so that launching it is part of each time.
        clock_.start();
        // Runs this same program again; main sees the argument and goes to runChild.
        child_.start(QCoreApplication::applicationFilePath(), {kind});
    }
    ~Start()
    {
        // The child does not end by itself. Waiting for its end keeps it from overlapping with the
        // next start.
        child_.kill();
        child_.waitForFinished();
    }

    double millisecondsToNextSight()
    {
        // Two lines may arrive in one go, so the buffer is checked first; otherwise the wait would
        // be for output that is already here. If nothing comes before the wait times out, this
        // throws.
        if (!child_.canReadLine() && !child_.waitForReadyRead())
            throw std::runtime_error("the window never showed it");
        child_.readLine();
        // Counted from the start of the process and not from the sight before, so the values for
        // the word, its meaning and the page grow in that order of reading.
        return clock_.nsecsElapsed() / 1e6;
    }
    double megabytes(MappedFiles files) const { return memoryInMegabytes(child_.processId(), files); }

private:
    QProcess child_;
    QElapsedTimer clock_;
};

void warmStart(benchmark::State& state)
{
    // An untimed start that fills the system's file caches, so that the rounds measure warm
    // starts.
    Start("--app").millisecondsToNextSight();
    std::map<std::string, QList<double>> samples;
    for (auto _ : state) {
        // The temporary lives until the end of the statement, so this child is gone before the
        // next one starts.
        samples["bare_ms"].push_back(Start("--bare").millisecondsToNextSight());
        samples["window_ms"].push_back(Start("--app").millisecondsToNextSight());
        state.SetIterationTime(samples["window_ms"].back() / 1000);
        Start withWord("--word");
        samples["head_word_ms"].push_back(withWord.millisecondsToNextSight());
        samples["meaning_ms"].push_back(withWord.millisecondsToNextSight());
        samples["page_ms"].push_back(withWord.millisecondsToNextSight());
        // Read once the page is finished and while the child still runs.
        samples["all_processes_MB"].push_back(withWord.megabytes(MappedFiles::Counted));
        samples["without_files_MB"].push_back(withWord.megabytes(MappedFiles::LeftOut));
    }
    for (const auto& [name, values] : samples)
        state.counters[name] = median(values);
    // Divides the two medians set just above: 300 ms with the word against 250 ms for the window
    // gives 1.2.
    state.counters["head_word_to_window"] = state.counters["head_word_ms"] / state.counters["window_ms"];
}
BENCHMARK(warmStart)->UseManualTime()->Iterations(11)->Unit(benchmark::kMillisecond);

/// With a boot ad due and an ad server that refuses, beside the same app without that server.
void startWithAds(benchmark::State& state)
{
    const KLAd ad{.startTime = Clock::now().addDays(-1),
                  .endTime = Clock::now().addDays(1),
                  .entity = "bench",
                  .imageUrl = "http://127.0.0.1:9/boot.png"};
    Files::write(ad.imagePath(), Files::read(Paths::resources("../packs/home/ad-boot.png")).value());
    PropertyList::write(Paths::documents("boot.ads"), QVariantList{ad.getDictionary()});
    double with = 0;
    double without = 0;
    for (auto _ : state) {
        // A child inherits the environment as it is when it starts, so the variable is set for the
        // first start alone and removed before the second.
        qputenv("KEMLIN_SERVER_ADS", "http://127.0.0.1:9");
        const double milliseconds = Start("--app").millisecondsToNextSight();
        qunsetenv("KEMLIN_SERVER_ADS");
        with += milliseconds;
        without += Start("--app").millisecondsToNextSight();
        state.SetIterationTime(milliseconds / 1000);
    }
    // The ratio of the two sums; 1 means that the refusing server costs no time.
    state.counters["times_without"] = with / without;
}
BENCHMARK(startWithAds)->UseManualTime()->Iterations(15)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    // Decided before the parent makes its application object, because a process may have only one
    // and the child needs a QGuiApplication.
    if (const std::string_view kind = argc > 1 ? argv[1] : ""; kind == "--bare" || kind == "--app" || kind == "--word")
        return runChild(argc, argv, kind);

    QCoreApplication::setApplicationName("Kemlin");
    const QCoreApplication application(argc, argv);
    const QTemporaryDir home;
    // Inherited by the children, so that they find what the benchmarks write here and leave the
    // person's own data alone.
    qputenv("XDG_DATA_HOME", QFile::encodeName(home.path()));
    // Without X11 and without Wayland the children draw in software, off the screen.
    if (qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY")) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("QT_QUICK_BACKEND", "software");
    }
    if (qEnvironmentVariableIsEmpty("QT_SCALE_FACTOR"))
        qputenv("QT_SCALE_FACTOR", "1.5");
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
