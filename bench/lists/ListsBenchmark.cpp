// Whole frames of the real app, drawn on the processor: layout, text, pictures and composition. 60 a second leave
// 16.7 ms for each; "missed" counts those that took longer. QT_SCALE_FACTOR=2 measures the double size.

#include "benchsupport/Frames.h"
#include "core/Clock.h"
#include "home/FeedStore.h"
#include "query/QueryListView.h"
#include "ui/controls/Label.h"
#include "ui/lists/WaterfallView.h"
#include "ui/screens/Window.h"

#include <QGuiApplication>

#include <benchmark/benchmark.h>

namespace {

/// Points a frame: a hard flick of 4,800 a second.
constexpr double kFlickStep = 80;

// Moves the list on by one step a frame. A list that reaches its end stands still for the
// remaining frames, which are cheap to draw, so such a run is rejected. At 2000 steps of 80 the
// list must scroll more than 160,000 points.
void measureScrolling(benchmark::State& state, ScrollView& list)
{
    measureFrames(state, [&] { list.setContentOffset(list.contentOffset() + QPointF(0, kFlickStep)); });
    if (list.contentOffset() == list.maximumOffset())
        state.SkipWithError("the list is too short");
}

template <class T>
T& viewOfClass()
{
    const QList<QObject*> objects = Window::shared()->visibleScreen()->view()->findChildren<QObject*>();
    // Takes the first match among all descendants of the visible screen's view. There must be one,
    // as the result is dereferenced directly.
    return *dynamic_cast<T*>(*std::ranges::find_if(objects, [](QObject* object) { return dynamic_cast<T*>(object); }));
}

void pressKey(Qt::Key key, const QString& text = {}, Qt::KeyboardModifiers modifiers = {})
{
    QKeyEvent press(QEvent::KeyPress, key, modifiers, text);
    // sendEvent returns once the key has been handled, so the caller can look at its effect at
    // once. No release is sent.
    QCoreApplication::sendEvent(Window::shared(), &press);
}

// Makes 25 sections of 400 rows, 10,000 in all, with the letters A to Y as headers.
class Words : public TableViewDelegate {
    int numberOfSections(TableView&) override { return 25; }
    int numberOfRows(TableView&, int) override { return 400; }
    double heightForRow(TableView&, IndexPath) override { return Metric::tallRow; }
    QString titleForHeader(TableView&, int section) override { return QChar('A' + section); }
    TableViewCell* cellForRow(TableView& table, IndexPath path) override
    {
        auto* cell = table.dequeue(TableViewCell::Style::Subtitle);
        // Both texts are set on every call, so a cell that served another row keeps nothing of it.
        cell->textLabel()->setText(QString("abundant %1").arg(path.row));
        cell->detailTextLabel()->setText(QString("a. 丰富的，充分的，大量的 %1").arg(path.row));
        return cell;
    }
};

void ScrollTenThousandRows(benchmark::State& state)
{
    // Declared before the table, which keeps a pointer to it, and therefore destroyed after it.
    Words words;
    const std::unique_ptr<TableView> table(Window::shared()->layer(Window::Layer::Overlay)->add<TableView>(&words));
    table->fillSuperview();
    table->reloadData();
    measureScrolling(state, *table);
}

void ScrollTwoThousandCards(benchmark::State& state)
{
    // Scrolls the waterfall that the app itself shows, with the cards that main stored beforehand.
    measureScrolling(state, viewOfClass<WaterfallView>());
}

void KeyToSuggestions(benchmark::State& state)
{
    pressKey(Qt::Key_F, {}, Qt::ControlModifier);
    // Lets the screen opened by Ctrl+F come up before keys are timed.
    runFor(std::chrono::seconds(1));
    // Each word is followed by as many backspaces as it has letters, so the field is empty after
    // all 36 keys and the round can start again.
    const QString typed = "application\b\b\b\b\b\b\b\b\b\b\brunning\b\b\b\b\b\b\b";
    qsizetype next = 0;
    measureFrames(state, [&] {
        const QChar letter = typed[next++ % typed.size()];
        // Qt's codes for the letter keys are those of the capitals, so 'a' is sent as Qt::Key_A
        // with the text "a".
        letter == '\b' ? pressKey(Qt::Key_Backspace) : pressKey(Qt::Key(letter.toUpper().unicode()), letter);
    });
    // The run can stop anywhere in the round, even on an empty field. Selecting all and typing "a"
    // gives a known text, for which there must be suggestions, or the keys never reached the
    // search.
    pressKey(Qt::Key_A, {}, Qt::ControlModifier);
    pressKey(Qt::Key_A, "a");
    if (viewOfClass<QueryListView>().visibleRows().isEmpty())
        state.SkipWithError("typing suggested nothing");
}

void storeCards(int count)
{
    const QStringList pictures = {"sea", "train", "lamps", "shelf", "dawn"};
    QList<IndexDataItem> cards;
    for (int index = 0; index < count; ++index) {
        // Each card has its own id, so none passes for another. The five pictures take turns: card
        // 7 has 7 % 5 = 2, the lamps.
        cards.append({.item_id = QString::number(index),
                      .date = Clock::today().toString(Qt::ISODate),
                      .en_desc = QString("Night train %1 across the plain").arg(index),
                      .cn_desc = QString("第%1次坐夜车穿过平原").arg(index),
                      .img_url = "packaged:home/" + pictures[index % pictures.size()] + ".png",
                      .display_name = "精选阅读"});
    }
    FeedStore::addMissing(cards);
}

BENCHMARK(ScrollTenThousandRows)->Iterations(2000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ScrollTwoThousandCards)->Iterations(2000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(KeyToSuggestions)->Iterations(500)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv, [] { storeCards(2000); });
}
