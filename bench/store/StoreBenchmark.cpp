// A shelf and a list of 500 items, each with a cover of its own from the stand-in. With the argument 1, two packages of
// 16 MB are downloaded and installed meanwhile, over and over. With 2, another thread holds the database: a row that
// needed it would wait for seconds.

#include "benchsupport/Frames.h"
#include "core/WorkQueues.h"
#include "core/Zip.h"
#include "settings/Servers.h"
#include "standin/protocols/StoreService.h"
#include "store/list/BSBookListViewController.h"
#include "store/shelf/BSBookCell.h"
#include "store/shelf/BSViewController.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "ui/screens/Window.h"

#include <QElapsedTimer>
#include <QRandomGenerator>

#include <future>

using namespace std::chrono_literals;
using namespace standin;

namespace {

constexpr int kItems = 500;
constexpr int kCategory = 900;
/// Points a frame: a hard flick of 4,800 a second.
constexpr double kFlickStep = 80;

StandIn* server = nullptr;

// Sleeps until an event arrives and checks again after it, so the condition must be changed by
// something that comes in through the event loop.
void runUntil(const std::function<bool()>& condition)
{
    while (!condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

void addItems(StoreService& shop)
{
    // Taken before anything is added, so that the new items are modelled on the original stock
    // alone.
    const StoreService::Items models = shop.items();
    shop.addCategory({QString::number(kCategory), "五百本"});
    for (int index = 0; index < kItems; ++index) {
        ShopItem item = *models[index % models.size()];
        item.id = QString("item%1").arg(index);
        item.title += QString::number(index);
        // The stand-in ignores the query, and the app takes it for another picture.
        item.cover += ".png?" + item.id;
        item.lists = {QString::number(kCategory)};
        // Of the items added here, only the two large ones below carry a package.
        item.parts.clear();
        item.pack = nullptr;
        shop.add(item);
    }
    for (const char* id : {"large1", "large2"}) {
        // 16 × 2^20 bytes, filled as 4,194,304 numbers of 4 bytes. Noise hardly compresses, so the
        // download stays near 16 MB.
        QByteArray noise(16 << 20, 0);
        QRandomGenerator::global()->fillRange(reinterpret_cast<quint32*>(noise.data()), noise.size() / 4);
        const QByteArray package = Zip::pack({{"sound.mp3", noise, false}});
        // Captured by value, as the package must outlive this round of the loop.
        shop.add({.id = id, .title = id, .pack = [package](const ShopItem&, bool) { return package; }});
    }
}

void stockShelf()
{
    // Kept until the process ends, because the app asks it for covers and packages all through the
    // benchmarks.
    server = new StandIn;
    Servers::setAddress(Server::Dictionary, server->address());
    server->fail("/imp/", Fault::Empty);
    server->fail("/carvile/downloadlib", Fault::Trickling, {.delay = 1s});
    server->with<StoreService>([](StoreService& shop) {
        addItems(shop);
        const auto isAdded = [](const ShopItem& item) {
            return item.id.startsWith("item") || item.id.startsWith("large");
        };
        // One transaction round all the items instead of one for each.
        BookRecords::transaction([&] {
            for (const ShopItem* item : shop.items(isAdded))
                Collections::collectBookwithLibInfo(BSMsgLibInfo(shop.libInfo(*item, {.origin = server->address()})));
        });
    });
}

/// Shows a screen for as long as it lives.
class Visit {
public:
    // Finds the stack before the push and keeps it, so that the destructor pops from the same one.
    explicit Visit(const std::shared_ptr<ViewController>& screen)
        : stack_(Window::shared()->visibleScreen()->navigationController())
    {
        stack_->push(screen, false);
    }
    // Takes off whatever is on top, so anything pushed later has to be gone by then.
    ~Visit() { stack_->pop(false); }

private:
    NavigationController* stack_;
};

// Relies on the shelf being the first subview of the screen. The cast is unchecked, so pass only a
// BSViewController.
BSShelfView& shelfOf(ViewController& screen)
{
    return *static_cast<BSShelfView*>(screen.view()->subviews().first());
}

// Scrolls the list by one step a frame while the benchmark's argument picks the disturbance: 0
// none, 1 downloads, 2 a held database.
void measureScrolling(benchmark::State& state, ScrollView& list)
{
    int downloads = 0;
    const auto keepDownloading = [&] {
        // Called in every frame, it starts a package again once its last job has ended. The result
        // of each start is added to the count.
        for (const char* id : {"large1", "large2"}) {
            if (!BSDownloader::sharedInstance().downloadingJobWithLibID(id))
                downloads += BSDownloader::sharedInstance().download(*BookRecords::bookInfoByID(id));
        }
    };
    std::promise<void> measured;
    if (state.range() == 2) {
        // The transaction stays open until `measured` is set, or for 30 s at most. The future is
        // shared because a queued function may have to be copyable, which a plain future is not.
        lowPriorityQueue().post(
            [end = measured.get_future().share()] { BookRecords::transaction([&] { end.wait_for(30s); }); });
    }
    double step = kFlickStep;
    measureFrames(state, [&] {
        if (state.range() == 1)
            keepDownloading();
        const QPointF wanted = list.contentOffset() + QPointF(0, step);
        list.setContentOffset(wanted);
        // If the list stops short of the wanted offset, its end is reached and the direction
        // turns. With an end at 1,000, a step from 960 wants 1,040, gets less, and the next frame
        // goes back.
        if (list.contentOffset() != wanted)
            step = -step;
    });
    // Releases the database; without it the other thread would hold on until its 30 s were over.
    measured.set_value();
    state.counters["downloads"] = downloads;
    // Lets running downloads finish, so that they do not disturb the next benchmark.
    runUntil([] { return BSDownloader::sharedInstance().runningProgress().isEmpty(); });
}

/// From the making of the screen to the first frame that has its tiles.
void OpenShelf(benchmark::State& state)
{
    for (auto _ : state) {
        QElapsedTimer clock;
        clock.start();
        const auto screen = makeScreen<BSViewController>();
        // Declared after the screen and so destroyed first: the screen is popped before this
        // reference to it goes.
        const Visit visit(screen);
        QObject listener;
        bool drawn = false;
        // Checked at each swapped frame, so the time ends with a frame and not when the tile is
        // merely created.
        QObject::connect(Window::shared(), &QQuickWindow::frameSwapped, &listener,
                         [&] { drawn = shelfOf(*screen).cellWithTag(0); });
        runUntil([&] { return drawn; });
        state.SetIterationTime(clock.nsecsElapsed() / 1e9);
        runFor(100ms);
    }
}

void ScrollShelf(benchmark::State& state)
{
    const auto screen = makeScreen<BSViewController>();
    const Visit visit(screen);
    // Leaves the opening of the shelf out of the scrolling.
    runFor(500ms);
    measureScrolling(state, shelfOf(*screen));
}

class WholeList : public BSBookListViewController {
public:
    WholeList() : BSBookListViewController({QString::number(kCategory)}) {}

    void loadAll()
    {
        // Asks again until all 500 rows are there. The two large packages belong to no category,
        // so they do not add to this list.
        while (tableView()->numberOfRows() < kItems) {
            requestData();
            runFor(5ms);
        }
    }
};

void ScrollList(benchmark::State& state)
{
    const auto screen = makeScreen<WholeList>();
    const Visit visit(screen);
    screen->loadAll();
    measureScrolling(state, *screen->tableView());
}

BENCHMARK(OpenShelf)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
// Runs with the arguments 0, 1 and 2. 1,500 steps of 80 points make 120,000 points of scrolling
// for each.
BENCHMARK(ScrollShelf)->DenseRange(0, 2)->Iterations(1500)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ScrollList)->DenseRange(0, 2)->Iterations(1500)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return runBenchmarksInApp(argc, argv, stockShelf);
}
