// The search and the contents in the real window, on a text of 5 MB in 600 chapters.

#include "benchsupport/Frames.h"
#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "readerchrome/contents/NRBookCatalogController.h"
#include "readerchrome/search/NRBookSearchController.h"
#include "ui/controls/TextField.h"
#include "ui/screens/Window.h"

#include <QCoreApplication>

namespace {

constexpr int kChapters = 600;

/// The reading screen's answers, in the middle of the book.
class LongText : public NRBookControllerInfoSource, public NRBookSearchDelegate {
public:
    LongText()
    {
        QByteArray text;
        for (int chapter = 1; chapter <= kChapters; ++chapter) {
            text += "第" + QByteArray::number(chapter) + "章 上岛\n";
            // The line has 76 bytes in UTF-8, so 110 of them in 600 chapters make the 5 MB. The
            // word for the engine is in it once, 66,000 times in the whole text.
            text += QByteArray("船在雾里走了很久，马达声像一根线，把我们和岸连着。\n").repeated(110);
        }
        // This sentence is nowhere else in the text, so a search for it has to go through
        // everything before its first hit.
        Files::write(Paths::temporary("long.txt"), text + "海先黑了。");
        entry_ = DataEngine::sharedInstance().importLocalBook(Paths::temporary("long.txt")).column();
        book_ = NRBookInfo::open(entry_.entryId, false);
    }

private:
    NRBookInfo* bookInfoForBookSearchController(NRBookSearchController&) override { return book_.get(); }
    NRBookInfo* infoSourceForBookInfo() override { return book_.get(); }
    const Column& infoSourceForBookColumn() override { return entry_; }
    bool infoSourceForIsPreview() override { return false; }
    bool infoSourceForIsLandscape() override { return false; }
    bool infoSourceForIsLoading() override { return false; }
    bool infoSourceForIsVisiableLoading() override { return false; }
    // Half of the pages for the current layout, so the panels open in the middle and not at the
    // easy first page.
    int infoSourceForCurrentPageIndex() override { return book_->pageCountForFontSize(infoSourceLayout()) / 2; }
    const Section* infoSourceForCurrentSection() override { return nullptr; }
    bool infoSourceCanJumpBack() override { return false; }

    Column entry_;
    std::unique_ptr<NRBookInfo> book_;
};

LongText& longText()
{
    // Made on the first call, which comes before the timed loops, and shared by all benchmarks. It
    // is never deleted, so nothing of it is destroyed after main has ended.
    static auto* const text = new LongText;
    return *text;
}

TextField* fieldIn(View* view)
{
    auto* field = dynamic_cast<TextField*>(view);
    for (View* subview : view->subviews())
        field = field ? field : fieldIn(subview);
    return field;
}

enum class Until { FirstHit, End };

void Search(benchmark::State& state, const char* keyword, Until until)
{
    const auto screen = makeScreen<NRBookSearchController>(longText());
    Window::shared()->present(screen, false);
    fieldIn(screen->view())->setText(keyword);
    for (auto _ : state) {
        screen->reloadData();
        // A search for the first hit stops waiting as soon as there is a result, the other kind
        // only at the end. Both also stop when a search ends without hits, so an unknown word does
        // not hang.
        while (screen->isSearching() && (until == Until::End || screen->resultArray().empty()))
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    // Counts the hits of the last pass at the moment its wait ended. For the first hit that may be
    // only part of them.
    state.counters["hits"] = screen->resultArray().size();
    if (until == Until::FirstHit)
        state.SetLabel("goal 300 ms");
    // After a first hit the search may still be running, and must not go on behind the next
    // benchmark.
    screen->stopSearch();
    screen->dismiss(false);
}

void OpenContents(benchmark::State& state)
{
    const auto screen = makeScreen<NRBookCatalogController>(longText(), nullptr);
    measureFrames(state, [&] {
        // Closes the panel of the step before, so that each step opens it anew. On the first step
        // it has not been presented yet.
        screen->dismiss(false);
        Window::shared()->present(screen, false);
    });
    screen->dismiss(false);
}

void fiveTimes(benchmark::internal::Benchmark* benchmark)
{
    // Real time, because the main thread sleeps while it waits for results, and its processor time
    // would leave that out.
    benchmark->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(Search, FirstHitOfACommonWord, "马达", Until::FirstHit)->Apply(fiveTimes);
BENCHMARK_CAPTURE(Search, OnlyHitInTheLastLine, "海先黑了", Until::FirstHit)->Apply(fiveTimes);
BENCHMARK_CAPTURE(Search, AllHitsOfACommonWord, "马达", Until::End)->Apply(fiveTimes);
BENCHMARK(OpenContents)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv);
}
