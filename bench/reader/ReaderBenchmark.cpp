// Reading in the running app: a novel of a million characters, a text of 5 MB in chapters, one without any, and a
// book of one huge chapter. With OpenGL, which the curl needs:
//
//     QT_QPA_PLATFORM=xcb QSG_NO_VSYNC=1 xvfb-run -a -s "-screen 0 1280x1200x24" bench-reader

#include "benchsupport/Figures.h"
#include "benchsupport/Frames.h"
#include "kit/Routes.h"
#include "testreader/Novel.h"
#include "testreader/Reading.h"
#include "ui/screens/Window.h"

#include <QElapsedTimer>

using namespace std::chrono_literals;
using namespace reading;
using MSSettings::PageMode;

namespace {

// The length of one frame at 60 a second, about 16.7 ms. Turn divides by it to tell how many
// frames a turn should have had.
constexpr double kFrameMs = 1000.0 / 60;

const QString kNovel = "novel";
const QString kText = "text.txt";
const QString kEndlessText = "endless.txt";
const QString kHugeChapter = "huge";

// Passed to runBenchmarksInApp, which calls it before the app launches, so the books are there
// from the start. The products of the two arguments match, 80 × 200 and 1 × 16,000 for the epubs,
// 400 × 75 and 30,000 for the texts, so the books of a pair differ in how they are divided. The
// ids above drop the ending of an epub but keep that of a text.
void fillShelf()
{
    novel::shelve("huge.epub", novel::epub(1, 16'000).bytes());
    novel::shelve("novel.epub", novel::epub(80, 200).bytes());
    novel::shelve(kText, novel::text(400, 75));
    novel::shelve(kEndlessText, novel::text(0, 30'000));
}

/// The milliseconds from `start` to the first frame after which `holds`.
double timeUntil(const std::function<void()>& start, const std::function<bool()>& holds,
                 QList<double>* frames = nullptr)
{
    // Started ahead of `start`, so work that `start` does before it returns is counted too.
    QElapsedTimer clock;
    clock.start();
    start();
    std::optional<double> took;
    QEventLoop loop;
    // The loop is the context of the connection. It is destroyed on return, before the clock and
    // `took`, so no later frame reaches these locals through the references.
    QObject::connect(Window::shared(), &QQuickWindow::frameSwapped, &loop, [&] {
        if (frames)
            frames->append(clock.nsecsElapsed() / 1e6);
        if (!took && holds()) {
            took = clock.nsecsElapsed() / 1e6;
            loop.quit();
        }
    });
    // What ends without changing the picture brings no frame by itself.
    Timer watch;
    // Asks for a frame every 5 ms once the condition holds. Without it the loop could wait for
    // good, since only a swapped frame ends it.
    watch.repeat(5ms, [&] { holds() ? Window::shared()->update() : void(); });
    loop.exec();
    return *took;
}

// The list must not be empty, because neither the median nor the maximum exists for an empty one.
void report(benchmark::State& state, const QList<double>& times, const char* goal)
{
    state.counters["median_ms"] = median(times);
    state.counters["worst_ms"] = std::ranges::max(times);
    state.SetLabel(goal);
}

/// Opens the book in its middle for as long as it lives.
struct Reading {
    explicit Reading(const QString& bookId, PageMode mode = PageMode::SectionBySection)
    {
        // Stored before the book is opened, so that it is in force when the pages are laid out.
        MSSettings::setValueForBookPageMode(mode);
        open(bookId);
        pages().setCurrentPage(pages().pageCount() / 2);
        waitForPage();
        // Gives work left over from opening a second to settle before a caller starts to time
        // anything.
        runFor(1s);
    }
    ~Reading() { close(); }
};

// Each round goes from the screen that is visible to the reader at rest, then back again. The
// waits are not counted, because only the time passed to SetIterationTime is.
void Open(benchmark::State& state, const QString& bookId)
{
    // The cast gives null while another screen is in front, and the pagination is asked only once
    // the view is loaded. Both checks must come before isAtRest.
    const auto showsPage = [] {
        const auto* reader = dynamic_cast<NRBookController*>(Window::shared()->visibleScreen());
        return reader && reader->isViewLoaded() && reader->pagination().isAtRest();
    };
    QList<double> times;
    for (auto _ : state) {
        times.append(timeUntil([&] { routes().openBook(*Window::shared()->visibleScreen(), bookId); }, showsPage));
        // The benchmark library takes seconds, hence the division.
        state.SetIterationTime(times.last() / 1000);
        runFor(700ms);
        Window::shared()->visibleScreen()->goBack();
        runFor(2s);
    }
    // Kept apart because the median of all rounds would hide a slow first opening.
    state.counters["first_ms"] = times.first();
    report(state, times, "goal 500 ms");
}

enum class Where { InChapter, AcrossChapters };

/// To and fro. "start_ms" lasts until the text is seen to move; "missed" counts the frames that a turn lacks.
void Turn(benchmark::State& state, const QString& bookId, PageMode mode, Where where)
{
    const Reading reading(bookId, mode);
    const PageRange section = shown().section()->pages({});
    // A section with offset 40 and 20 pages starts at page 50 for InChapter. AcrossChapters starts
    // on the last page, so that the right key leads into the next section and the left key back.
    pages().setCurrentPage(where == Where::AcrossChapters ? section.last() : section.offset + section.count / 2);
    waitForPage();

    // Cuts 15 rows from the top and 19 from the bottom of the shrunken picture, so a change at
    // those edges does not pass for moving text. The small size keeps the comparison quick.
    const auto text = [] { return person::picture().scaled(160, 284).copy(0, 15, 160, 250); };
    QList<double> starts;
    QList<double> missed;
    QList<double> longestGaps;
    for (auto _ : state) {
        runFor(600ms);
        const QImage before = text();
        QElapsedTimer clock;
        clock.start();
        person::press(Qt::Key_Right);
        // Ends only when the picture changes, so there must be a page after the starting one.
        while (text() == before)
            runFor(2ms);
        starts.append(clock.nsecsElapsed() / 1e6);
        state.SetIterationTime(starts.last() / 1000);
        // Lets the turn forward finish before the turn back is timed, whose frames are the ones
        // collected.
        runFor(1s);

        QList<double> frames;
        timeUntil([] { person::press(Qt::Key_Left); }, [] { return pages().isAtRest(); }, &frames);
        // Frames at 10, 27 and 60 ms span 50 ms, which is 3 intervals and so 4 frames; 3 came, so
        // 1 is missed. The lower bound of 0 covers frames that come faster than 60 a second.
        missed.append(std::max(0.0, std::round((frames.last() - frames.first()) / kFrameMs) + 1 - frames.size()));
        // Works in place and leaves the first element as it was: 10, 27, 60 becomes 10, 17, 33.
        // The first is the time since the key press and not a gap, so it is sliced off below.
        std::adjacent_difference(frames.begin(), frames.end(), frames.begin());
        longestGaps.append(frames.size() > 1 ? std::ranges::max(frames.sliced(1)) : 0);
    }
    state.counters["start_ms"] = median(starts);
    state.counters["missed"] = median(missed);
    state.counters["longest_gap_ms"] = median(longestGaps);
    state.SetLabel("goal 50 ms, none missed");
}

/// From letting go to the menu, and from there to the popup.
void LookUp(benchmark::State& state, const QString& bookId)
{
    const Reading reading(bookId);
    const QPointF word = placeOf("灯").center();
    QList<double> times;
    for (auto _ : state) {
        double time = timeUntil([&] { person::rightClick(word); }, [] { return person::sees("词典"); });
        // Lets the menu come to rest, so that the position read next is where the tap will land.
        // This wait is left out of the sum.
        runFor(300ms);
        const QPointF item = person::waitFor("词典")->frameInWindow().center();
        time += timeUntil([&] { person::tapAt(item); }, [] { return person::sees("词典释义"); });
        times.append(time);
        state.SetIterationTime(time / 1000);
        // Closes the popup, so that the next right click meets the bare page again at the same
        // point.
        person::press(Qt::Key_Escape);
        runFor(200ms);
    }
    report(state, times, "goal 100 ms");
}

/// The first half fills caches; a leak shows as growth that goes on in the second.
void reportMemory(benchmark::State& state, const QList<double>& sizes)
{
    // With 20 sizes a quarter is 5, and the median of rounds 11 to 15 is taken from that of rounds
    // 16 to 20. Fewer than 4 sizes would leave both lists empty.
    const qsizetype quarter = sizes.size() / 4;
    state.counters["late_growth_MB"] = median(sizes.last(quarter)) - median(sizes.sliced(2 * quarter, quarter));
    QStringList all;
    for (const double size : sizes)
        all.append(QString::number(qRound(size)));
    state.SetLabel("MB: " + all.join(' ').toStdString());
}

// The 25 turns of a round times the 20 rounds set by twentyRounds make the 500.
void FiveHundredTurns(benchmark::State& state, PageMode mode)
{
    const Reading reading(kNovel, mode);
    QList<double> sizes;
    for (auto _ : state) {
        for (int turn = 0; turn < 25; ++turn) {
            person::press(Qt::Key_Right);
            runFor(120ms);
        }
        sizes.append(memoryInMegabytes());
    }
    waitForPage();
    reportMemory(state, sizes);
}

void TwentyOpenings(benchmark::State& state)
{
    QList<double> sizes;
    for (auto _ : state) {
        // A temporary that is destroyed at the end of the statement: the book is opened, shown for
        // a moment and closed again.
        Reading{kNovel};
        runFor(2s);
        sizes.append(memoryInMegabytes());
    }
    reportMemory(state, sizes);
}

// With manual time, what counts is the value each round hands to SetIterationTime, so the pauses
// between measurements stay out.
void timed(benchmark::internal::Benchmark* run)
{
    run->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
}

void twentyRounds(benchmark::internal::Benchmark* run)
{
    run->Iterations(20)->Unit(benchmark::kSecond);
}

constexpr PageMode kSlide = PageMode::SectionBySection;
constexpr PageMode kCurl = PageMode::PageByPage;

BENCHMARK_CAPTURE(Open, Novel, kNovel)->Apply(timed);
BENCHMARK_CAPTURE(Open, Text, kText)->Apply(timed);
BENCHMARK_CAPTURE(Open, EndlessText, kEndlessText)->Apply(timed);
BENCHMARK_CAPTURE(Open, HugeChapter, kHugeChapter)->Apply(timed);
BENCHMARK_CAPTURE(Turn, Slide, kNovel, kSlide, Where::InChapter)->Apply(timed);
BENCHMARK_CAPTURE(Turn, SlideAcrossChapters, kNovel, kSlide, Where::AcrossChapters)->Apply(timed);
BENCHMARK_CAPTURE(Turn, SlideInHugeChapter, kEndlessText, kSlide, Where::InChapter)->Apply(timed);
BENCHMARK_CAPTURE(Turn, Curl, kNovel, kCurl, Where::InChapter)->Apply(timed);
BENCHMARK_CAPTURE(Turn, CurlAcrossChapters, kNovel, kCurl, Where::AcrossChapters)->Apply(timed);
BENCHMARK_CAPTURE(Turn, CurlInHugeChapter, kEndlessText, kCurl, Where::InChapter)->Apply(timed);
BENCHMARK_CAPTURE(LookUp, Novel, kNovel)->Apply(timed);
BENCHMARK_CAPTURE(LookUp, EndlessText, kEndlessText)->Apply(timed);
BENCHMARK_CAPTURE(FiveHundredTurns, Slide, kSlide)->Apply(twentyRounds);
BENCHMARK_CAPTURE(FiveHundredTurns, Curl, kCurl)->Apply(twentyRounds);
BENCHMARK(TwentyOpenings)->Apply(twentyRounds);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv, fillShelf);
}
