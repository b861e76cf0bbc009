// From the start of the process to its first frame: the app, beside a bare window in the same program. Off-screen
// unless QT_QPA_PLATFORM says otherwise.

#include "ads/client/KLAd.h"
#include "core/Clock.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "core/PropertyList.h"
#include "kit/browser/Links.h"
#include "shell/KemlinDictAppDelegate.h"
#include "ui/web/WebView.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>
#include <cstdio>

namespace {

/// Prints the resident kilobytes at the first frame.
[[noreturn]] void reportFirstFrame(QQuickWindow& window)
{
    QObject::connect(&window, &QQuickWindow::frameSwapped, [] {
        const QString status = QString::fromLatin1(Files::read("/proc/self/status").value_or(""));
        std::printf("%s\n", qPrintable(status.section("VmRSS:", 1).simplified().section(' ', 0, 0)));
        std::fflush(stdout);
        std::_Exit(EXIT_SUCCESS);
    });
    std::_Exit(QGuiApplication::exec());
}

[[noreturn]] void runChild(int argc, char** argv, bool wholeApp)
{
    Window::prepare();
    WebView::prepare(Links::pageSchemes());
    QCoreApplication::setApplicationName("Kemlin");
    const QGuiApplication application(argc, argv);
    if (wholeApp) {
        KemlinDictAppDelegate app;
        app.didFinishLaunching();
        reportFirstFrame(app.window());
    }
    QQuickWindow window;
    window.resize(int(Metric::screenWidth), int(Metric::screenHeight));
    window.show();
    reportFirstFrame(window);
}

struct Start {
    double milliseconds;
    double megabytes;
};

Start timeChild(const QString& kind)
{
    QProcess child;
    QElapsedTimer clock;
    clock.start();
    child.start(QCoreApplication::applicationFilePath(), {kind});
    if (!child.waitForReadyRead())
        throw std::runtime_error("the window never showed");
    const Start start{clock.nsecsElapsed() / 1e6, child.readAll().trimmed().toDouble() / 1024};
    child.waitForFinished();
    return start;
}

void warmStart(benchmark::State& state)
{
    timeChild("--app");
    double app = 0;
    double bare = 0;
    for (auto _ : state) {
        const Start start = timeChild("--app");
        app += start.milliseconds;
        bare += timeChild("--bare").milliseconds;
        state.SetIterationTime(start.milliseconds / 1000);
        state.counters["resident_MB"] = start.megabytes;
    }
    state.counters["bare_ms"] = bare / state.iterations();
    state.counters["times_bare"] = app / bare;
}
BENCHMARK(warmStart)->UseManualTime()->Iterations(15)->Unit(benchmark::kMillisecond);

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
        qputenv("KEMLIN_SERVER_ADS", "http://127.0.0.1:9");
        const double milliseconds = timeChild("--app").milliseconds;
        qunsetenv("KEMLIN_SERVER_ADS");
        with += milliseconds;
        without += timeChild("--app").milliseconds;
        state.SetIterationTime(milliseconds / 1000);
    }
    state.counters["times_without"] = with / without;
}
BENCHMARK(startWithAds)->UseManualTime()->Iterations(15)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    if (const std::string_view kind = argc > 1 ? argv[1] : ""; kind == "--app" || kind == "--bare")
        runChild(argc, argv, kind == "--app");

    QCoreApplication::setApplicationName("Kemlin");
    const QCoreApplication application(argc, argv);
    const QTemporaryDir home;
    qputenv("XDG_DATA_HOME", QFile::encodeName(home.path()));
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("QT_QUICK_BACKEND", "software");
    }
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
