// The camera screen and the map of voices in the real app. QT_SCALE_FACTOR=2 measures the double size.

#include "benchsupport/Frames.h"
#include "camera/KemlinOCRViewController.h"
#include "core/Paths.h"
#include "pronounce/map/PronounceMapViewController.h"
#include "testpage/PrintedPage.h"
#include "ui/screens/Window.h"

#include <QElapsedTimer>
#include <QEventLoop>

#include <random>

using namespace std::chrono_literals;

namespace {

/// Shows a screen for as long as it lives.
class Visit {
public:
    explicit Visit(std::shared_ptr<ViewController> screen)
    {
        Window::shared()->visibleScreen()->navigationController()->push(std::move(screen), false);
        runFor(1s);
    }
    ~Visit() { Window::shared()->visibleScreen()->navigationController()->pop(false); }
};

/// The camera's pictures come 24 a second, while words are being read. One counts as missed when it is half a beat
/// late.
void PreviewWhileReading(benchmark::State& state)
{
    const QString picture = Paths::temporary("page.bmp");
    PrintedPage::aimedAt("remarkable").photograph().save(picture);
    qputenv("KEMLIN_CAMERA", QFile::encodeName(picture));
    const Visit visit(makeScreen<KemlinOCRViewController>(Recogniser::load()));

    std::vector<double> gaps;
    QElapsedTimer clock;
    QObject listener;
    QObject::connect(Window::shared(), &QQuickWindow::frameSwapped, &listener, [&] {
        if (clock.isValid())
            gaps.push_back(clock.nsecsElapsed() / 1e6);
        clock.start();
    });
    for (auto _ : state)
        runFor(10s);
    if (gaps.empty())
        return state.SkipWithError("no frame was drawn");
    state.counters["frames"] = gaps.size();
    state.counters["longest_gap_ms"] = std::ranges::max(gaps);
    state.counters["missed"] = std::ranges::count_if(gaps, [](double gap) { return gap > 1.5 * 1000 / 24; });
}

/// From the frame that is picked for reading until its entry is back on the main thread, ready for the panel.
void FrameToEntry(benchmark::State& state)
{
    const QImage frame = PrintedPage::aimedAt("remarkable").photograph();
    WordScanner scanner(Recogniser::load());
    QEventLoop loop;
    scanner.onWord = [&](const KLDictWord&) { loop.quit(); };
    Timer patience;
    for (auto _ : state) {
        for (int count = 0; count < 13; ++count)
            scanner.offer(frame, PrintedPage::kWordBox);
        patience.start(10s, [&] { loop.exit(EXIT_FAILURE); });
        if (loop.exec() != EXIT_SUCCESS)
            return state.SkipWithError("the word was not read");
    }
}

/// Crowded in Europe, as real ones are.
QList<RecordingSection> fiveHundredRecordings()
{
    const QStringList countries{"United Kingdom", "France", "Germany", "Italy", "Spain", "Poland"};
    std::mt19937 random(1);
    std::normal_distribution<double> scatter;
    RecordingSection section{"英语"};
    for (int index = 0; index < 500; ++index) {
        const double spread = index % 2 ? 5 : 18;
        const QString place =
            QString("%1,%2").arg(45 + spread * scatter(random) * 0.7).arg(10 + spread * scatter(random) * 2);
        section.recordings.append(
            std::make_shared<KLPronounceData>(KLPronounceData{.location = place,
                                                              .country = countries[index % countries.size()],
                                                              .countryName = "英国",
                                                              .langName = "英语"}));
    }
    return {section};
}

MapView& mapOf(ViewController& screen)
{
    return *dynamic_cast<MapView*>(screen.view()->subviews().first());
}

void PanFiveHundredPins(benchmark::State& state)
{
    const auto screen = makeScreen<PronounceMapViewController>(fiveHundredRecordings());
    const Visit visit(screen);
    MapView& map = mapOf(*screen);
    map.setRegion({45, 10}, state.range());
    map.onZoomEnded();
    double angle = 0;
    measureFrames(state, [&] {
        angle += 0.03;
        map.setRegion({45 + 8 * std::sin(angle), 10 + 25 * std::cos(angle)}, state.range());
    });
}

/// Every twentieth frame ends a zoom, and with that groups the pins anew.
void ZoomFiveHundredPins(benchmark::State& state)
{
    const auto screen = makeScreen<PronounceMapViewController>(fiveHundredRecordings());
    const Visit visit(screen);
    MapView& map = mapOf(*screen);
    int frame = 0;
    measureFrames(state, [&] {
        map.setRegion({45, 10}, 4 - 3 * std::cos(++frame * 0.02));
        if (frame % 20 == 0)
            map.onZoomEnded();
    });
}

BENCHMARK(PreviewWhileReading)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
BENCHMARK(FrameToEntry)->Iterations(30)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(PanFiveHundredPins)->Arg(2)->Arg(5)->Iterations(600)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ZoomFiveHundredPins)->Iterations(600)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv);
}
