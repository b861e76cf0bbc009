/*
 * Starts the app for a benchmark program, and waits for or times the frames of its shared window.
 * runBenchmarksInApp sets up a container folder and the platform, runs the caller's preparation,
 * launches the app and then the benchmarks. Those use measureFrames to force and time one frame
 * per round, or atFirstFrameWhen to be told when something is first on the screen. All of it runs
 * on the event loop of the calling thread.
 */
#include "benchsupport/Frames.h"

#include "core/Paths.h"
#include "kit/browser/Links.h"
#include "shell/KemlinDictAppDelegate.h"
#include "ui/web/WebView.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QTemporaryDir>
#include <QTimer>

namespace {

constexpr double kFrameMs = 1000.0 / 60;

/// Unlike the clock, it stands still while other programs have the processor.
double threadMs()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

} // namespace

void runFor(std::chrono::milliseconds time)
{
    QEventLoop loop;
    QTimer::singleShot(time, &loop, &QEventLoop::quit);
    loop.exec();
}

void atFirstFrameWhen(QObject& context, std::function<bool()> holds, std::function<void()> then)
{
    // Belongs to the context, so destroying that ends the timer and both connections.
    auto* watch = new QTimer(&context);
    QObject::connect(watch, &QTimer::timeout, watch, [holds] {
        // Asks for a frame once the condition holds, since the callback below waits for one even
        // if nothing else changes.
        if (holds())
            Window::shared()->update();
    });
    QObject::connect(Window::shared(), &QQuickWindow::frameSwapped, watch, [=] {
        // The connection outlasts the stop, so the active timer serves as the mark that `then` has
        // not run yet. It is stopped first, in case `then` brings about more frames.
        if (watch->isActive() && holds()) {
            watch->stop();
            then();
        }
    });
    watch->start(2);
}

void measureFrames(benchmark::State& state, const std::function<void()>& change)
{
    Window& window = *Window::shared();
    QObject listener;
    bool drawn = false;
    QObject::connect(&window, &QQuickWindow::frameSwapped, &listener, [&] { drawn = true; });
    std::vector<double> times;
    double mostWork = 0;
    for (auto _ : state) {
        // Pictures that have been decoded meanwhile arrive here, and are drawn in the frame below.
        QCoreApplication::sendPostedEvents();
        drawn = false;
        QElapsedTimer clock;
        clock.start();
        const double workBefore = threadMs();
        change();
        // Sent directly instead of posted, so the window draws within this call and the clock
        // covers the change and its frame. The flag checks that a frame was really swapped.
        QEvent frame(QEvent::UpdateRequest);
        QCoreApplication::sendEvent(&window, &frame);
        times.push_back(clock.nsecsElapsed() / 1e6);
        mostWork = std::max(mostWork, threadMs() - workBefore);
        state.SetIterationTime(times.back() / 1000);
        if (!drawn)
            return state.SkipWithError("no frame was drawn");
    }
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
    // With 1,500 sorted times this is index 1,485, which leaves 14 slower ones. With 100 it is
    // index 99, the same as the worst.
    state.counters["p99_ms"] = times[times.size() * 99 / 100];
    state.counters["worst_ms"] = times.back();
    state.counters["worst_cpu_ms"] = mostWork;
    state.counters["missed"] = std::ranges::count_if(times, [](double time) { return time > kFrameMs; });
}

int runBenchmarksInApp(int argc, char** argv, const std::function<void()>& prepare)
{
    // Takes the benchmark library's own options out of the arguments before Qt gets them.
    benchmark::Initialize(&argc, argv);
    const QTemporaryDir container;
    // Comes before `prepare` and the launch, so that what they write under the container goes into
    // the temporary folder, which is removed at the end.
    Paths::setContainer(container.path());
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qputenv("QT_QUICK_BACKEND", "software");
    }
    Window::prepare();
    WebView::prepare(Links::pageSchemes());
    const QGuiApplication application(argc, argv);

    if (prepare)
        prepare();
    KemlinDictAppDelegate app;
    app.didFinishLaunching();
    app.window().requestActivate();
    // The first page loads and the first notice fades.
    runFor(std::chrono::seconds(6));
    benchmark::RunSpecifiedBenchmarks();
    app.willTerminate();
    return EXIT_SUCCESS;
}
