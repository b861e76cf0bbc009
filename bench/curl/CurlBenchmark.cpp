// Pages of text turned by a drag, in a real window with OpenGL:
//
//     QSG_NO_VSYNC=1 QT_SCALE_FACTOR=2 xvfb-run -a -s "-screen 0 1280x1200x24" bench-curl
//
// 60 frames a second leave 16.7 ms for each. "missed" counts the steps of a settle that no frame has shown.
// "work" is the processor time of a frame over all threads, which other programs hardly change.

#include "grid/GridView.h"
#include "grid/turn/EAGLView.h"
#include "ui/controls/Label.h"
#include "ui/screens/Window.h"

#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>

#include <benchmark/benchmark.h>
#include <ctime>
#include <set>
#include <unistd.h>

namespace {

/// Of a settle on a bow; the last one is the page itself.
constexpr int kShownSteps = 14;

// Hands the grid 20,000 pages of text to show. Each page carries its own number, so that no two
// have the same text.
class Book : public GridViewDataSourceProtocol {
    int numberOfCellsInGridView(GridView&) override { return 20000; }
    GridViewCell* gridViewCellAtIndex(GridView& grid, int index) override
    {
        auto* cell = new GridViewCell;
        // The number is filled in before the text is repeated, so it stands in all 15 sentences of
        // the page.
        auto* text = cell->add<Label>(QString("第%1页。灯塔看守人每天黄昏点灯。").arg(index).repeated(15),
                                      Type::sentence.withLineHeight(30), Color::ink);
        text->setNumberOfLines(0);
        text->setFrame(grid.bounds().adjusted(20, 20, -20, -20));
        return cell;
    }
};

// Sleeps between events and tests the condition only after some were handled, so what makes it
// true must come with an event or be followed by one.
void runUntil(const std::function<bool()>& condition)
{
    while (!condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    // processEvents does not carry out deleteLater() when no event loop is running, so objects
    // given up during the wait would pile up and count as grown memory.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

void mouse(QEvent::Type type, QPointF point)
{
    static quint64 time = 0;
    // Qt wants the button that caused the event first and the buttons still held second: a move
    // has no cause but holds the left one, a release is caused by it and holds none.
    QMouseEvent event(type, point, point, point, type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                      type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, {});
    // Timestamps are in milliseconds, so by them a whole second lies between two events, however
    // quickly they are sent.
    event.setTimestamp(time += 1000);
    QCoreApplication::sendEvent(Window::shared(), &event);
}

double residentMegabytes()
{
    // The second field of statm is the resident set in pages, so it is multiplied by the page
    // size. The result is 0 if the file cannot be opened.
    QFile file("/proc/self/statm");
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toDouble() * getpagesize() / 1e6 : 0;
}

// Takes a copy because it sorts. There must be at least one time; of an even number the upper
// middle one is the median, the 101st of 200.
void report(benchmark::State& state, const std::string& name, std::vector<double> times)
{
    std::ranges::sort(times);
    state.counters[name + "_median_ms"] = times[times.size() / 2];
    state.counters[name + "_worst_ms"] = times.back();
}

void TurnPagesByDragging(benchmark::State& state)
{
    Window& window = *Window::shared();
    if (window.rendererInterface()->graphicsApi() == QSGRendererInterface::Software)
        return state.SkipWithError("the curl needs OpenGL");
    Book book;
    // The pointer takes the grid out of the window again when the benchmark returns. The grid is
    // also the context of both connections below, so they end with it while the window lives on.
    const std::unique_ptr<GridView> grid(window.layer(Window::Layer::Overlay)->add<GridView>());
    grid->fillSuperview();
    grid->setBackgroundColor(Color::card);
    grid->dataSource = &book;
    grid->setFlipPageModel(FlipPageModel::BookCurl);
    // Starts in the middle of the 20,000 pages, which leaves room for every turn of the run.
    grid->reloadDataToPage(10000);

    QElapsedTimer sinceDrag, sinceFrameBegan;
    std::vector<double> starts, frames, work;
    std::clock_t workBefore = 0;
    std::set<double> settleSteps;
    QObject::connect(&window, &QQuickWindow::beforeSynchronizing, grid.get(), [&] {
        sinceFrameBegan.start();
        workBefore = std::clock();
    });
    QObject::connect(&window, &QQuickWindow::frameSwapped, grid.get(), [&] {
        const EAGLView* curl = grid->flipView();
        // Frames without a visible curl, or with one that has not moved yet, are no part of a turn
        // and would pull the median down.
        if (!curl || curl->isHidden() || curl->progress() == 0)
            return;
        frames.push_back(sinceFrameBegan.nsecsElapsed() / 1e6);
        work.push_back(1e3 * (std::clock() - workBefore) / CLOCKS_PER_SEC);
        if (sinceDrag.isValid())
            starts.push_back(sinceDrag.nsecsElapsed() / 1e6);
        // Only the first curl frame after a drag began gives a start time; the timer stays invalid
        // until the next drag.
        sinceDrag.invalidate();
        if (curl->isAnimating())
            settleSteps.insert(curl->progress());
    });

    int missed = 0;
    double memoryOnceWarm = 0;
    for (auto _ : state) {
        runUntil([&] { return !grid->getTopImage().isNull(); });
        settleSteps.clear();
        QPointF finger(310, 540);
        mouse(QEvent::MouseButtonPress, finger);
        const auto pull = [&] { mouse(QEvent::MouseMove, finger -= QPointF(10, 7)); };
        sinceDrag.start();
        // The first move is sent by hand right after the timer starts, so the wait for a tick is
        // not part of the start time.
        pull();
        FrameTicker hand;
        hand.start(pull);
        // Each pull goes 10 to the left, so 310 to 160 takes 15 pulls, the first included, and the
        // finger ends at (160, 435).
        runUntil([&] { return finger.x() <= 160; });
        hand.stop();
        mouse(QEvent::MouseButtonRelease, finger);
        runUntil([&] { return !grid->isAnimation(); });
        missed += std::max(0, kShownSteps - int(settleSteps.size()));
        // The first ten drags fill caches and pools. Memory is compared with the level after them,
        // so that only lasting growth shows.
        if (starts.size() == 10)
            memoryOnceWarm = residentMegabytes();
    }
    // Every drag must have turned exactly one page: 200 drags end on page 10200. Otherwise the
    // times would be of something else, and none are reported.
    if (grid->getCurPage() != 10000 + state.iterations())
        return state.SkipWithError("a drag did not turn its page");
    report(state, "start", starts);
    report(state, "frame", frames);
    report(state, "work", work);
    state.counters["missed"] = missed;
    state.counters["grown_mb"] = residentMegabytes() - memoryOnceWarm;
}

// Real time, because most of a turn is spent waiting for frames and ticks, which processor time
// leaves out.
BENCHMARK(TurnPagesByDragging)->Iterations(200)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    benchmark::Initialize(&argc, argv);
    Window::prepare();
    const QGuiApplication application(argc, argv);
    Window window;
    window.show();
    // Qt Quick draws nothing until the window is exposed, and the benchmarks wait for frames.
    runUntil([&] { return window.isExposed(); });
    benchmark::RunSpecifiedBenchmarks();
}
