/*
 * Shows the collected items as a grid and opens each one as a store page, a list or downloaded
 * content. Readings of the shelf and of progress run on one serial queue under loading_, and their
 * results reach items_ and the cells through showItems and showProgress. The grid takes its tiles
 * from items_ when layoutCells is called, so items_ must be changed first.
 */
#include "store/shelf/BSViewController.h"

#include "books/DataEngine.h"
#include "core/NotificationCenter.h"
#include "core/WorkQueues.h"
#include "kit/widgets/StateView.h"
#include "stats/DictStatistics.h"
#include "store/catalogue/BSCategoriesViewController.h"
#include "store/list/BSBookListViewController.h"
#include "store/parts/DownloadedItem.h"
#include "store/parts/StoreItem.h"
#include "store/parts/StoreLinks.h"
#include "store/shelf/BSBookCell.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/protocol/StoreClient.h"
#include "ui/controls/Button.h"
#include "ui/screens/Toast.h"

using namespace std::chrono_literals;

namespace {

/// Its own, since the shelf must open at once whatever other screens are waiting for.
SerialQueue& shelfQueue()
{
    // Never deleted, so a job still running at exit does not meet a destroyed queue.
    static auto* const queue = new SerialQueue("shelf");
    return *queue;
}

} // namespace

BSViewController::BSViewController()
{
    setTitle("我的资源");
    deletions_.onChanged = [this] { shelf_->layoutCells(); };
}

void BSViewController::viewDidLoad()
{
    // Opening the library clears up after an import that was killed, which no tap should have to wait for.
    lowPriorityQueue().post([] { DataEngine::sharedInstance(); });
    view()->setBackgroundColor(Color::page);
    shelf_ = new BSShelfView(this, this);
    view()->addSubview(shelf_);
    const double width = 3 * BSGridView::kTile.width();
    // Three tiles of 104 make 312, so in a view 375 wide the grid starts at 31.5.
    shelf_->setFrame((view()->width() - width) / 2, 0, width, view()->height());
    shelf_->autoresizing = FlexibleHeight;
    shelf_->setContentInset({0, 0, 0, Metric::cardMargin});
    emptyHint_ = view()->add<StateView>();
    // The hint starts one tile row down, which leaves the entrance tile of an empty shelf in
    // sight.
    emptyHint_->setFrame(view()->bounds().adjusted(0, BSGridView::kTile.height(), 0, 0));
    emptyHint_->autoresizing = FlexibleSize;
    emptyHint_->setHidden(true);
    navigationBar()->setRightItem(NavigationBar::iconButton(Picture::named("material_icon_book"), "添加",
                                                            [this] { openCatalogue("icontoBooklist"); }));
    editButton_ = NavigationBar::iconButton(Picture::named("material_icon_edit"), "编辑", [this] { actionEdit(); });
    doneButton_ = NavigationBar::textButton("完成", [this] { actionEdit(); });
    // The bar owns both from here on, whichever it shows.
    navigationBar()->setLeftItem(doneButton_);
    navigationBar()->setLeftItem(editButton_);
}

void BSViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    // Only the first appearance arms the waiting sign, and showItems stops the timer if the
    // reading ends within 300 ms.
    if (std::exchange(isFirstLoad_, false))
        slowLoad_.start(300ms, [this] { displayActivity("正在加载"); });
    // Must be set before the reading starts, since showItems uses it up with the first result.
    mayRecommend_ = true;
    initItems();
}

void BSViewController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    DictStatistics::logBasicEventWithType(EventType::Show, "tab_cloudlibrary");
    // A tick does nothing when no download is running. The bar of a finished one is cleared by the
    // reading that its notification starts, because showItems also calls updateProgress.
    updateTimer_.repeat(1s, [this] {
        if (!BSDownloader::sharedInstance().runningProgress().isEmpty())
            updateProgress();
    });
}

void BSViewController::viewWillDisappear(bool animated)
{
    BSBaseViewController::viewWillDisappear(animated);
    updateTimer_.stop();
}

void BSViewController::registerNotifications()
{
    using namespace Notifications;
    for (const QString& name : {kBookCollectionChanged, kDownloadFinished, kDownloadFailed, kLibraryUpdated})
        NotificationCenter::observe(whileActive(), name, [this] { initItems(); });
    // A second observer of the same failure: the one above rereads the shelf, this one tells the
    // reason if there is one.
    NotificationCenter::observe(whileActive(), kDownloadFailed, [this](const Notification& failure) {
        if (failure.userInfo.contains("reason"))
            Toast::show(failure.userInfo["reason"].toString(), Toast::kLasting);
    });
}

void BSViewController::setHasNewUpdate(bool hasNewUpdate)
{
    // The mark may be set before the view is loaded, when shelf_ is null. Zero cells mean that the
    // grid has not been filled yet, as the source counts at least the entrance tile; the first
    // layout then picks up the mark.
    if (std::exchange(hasNewUpdate_, hasNewUpdate) != hasNewUpdate && shelf_ && shelf_->numberOfCells() > 0)
        shelf_->layoutCells();
}

// ---- What is on the shelf

void BSViewController::initItems()
{
    // Drops the results of earlier readings, those of updateProgress included, so an older list
    // cannot replace a newer one.
    loading_.renewLifetime();
    shelfQueue().run(loading_, Shelf::items, [this](QList<Shelf::Item> items) { showItems(std::move(items)); });
}

void BSViewController::showItems(QList<Shelf::Item> items)
{
    // With the timer run out and no cells yet, the waiting sign is up. This must be asked before
    // the timer is stopped and the grid filled, as either would change the answer.
    if (!slowLoad_.isActive() && shelf_->numberOfCells() == 0)
        hideTip();
    slowLoad_.stop();
    items_ = std::move(items);
    for (const Shelf::Item& item : items_)
        known_.insert(item.book.bookID);
    shelf_->layoutCells();
    updateProgress();
    if (items_.isEmpty())
        emptyHint_->showEmpty("book", "书架还是空的");
    else
        emptyHint_->setHidden(true);
    // The exchange stands first so that the permission is spent even when the shelf has items.
    // Otherwise deleting the last one could still ask for recommendations at a later reading.
    if (std::exchange(mayRecommend_, false) && items_.isEmpty() && !Shelf::hasRecommendations())
        requestRecommendations();
}

void BSViewController::requestRecommendations()
{
    recommending_.renewLifetime();
    StoreClient::getJson(recommending_, BSUtils::URLofRecommentApps(), [this](const StoreReply& reply) {
        if (reply.value.isArray()) {
            // The job gets its own copy of known_, which may grow here while the queue works.
            shelfQueue().post(
                [entries = reply.value.toArray(), known = known_] { Shelf::takeRecommendations(entries, known); });
        }
    });
}

void BSViewController::updateProgress()
{
    // The running downloads are captured now, not when the queue gets to the job. The lifetime is
    // not renewed, so a pending reading of the items goes on.
    shelfQueue().run(
        loading_,
        [running = BSDownloader::sharedInstance().runningProgress()] {
            return BookRecords::progressedOfBooks(running);
        },
        [this](const QHash<QString, BookProgressInfo>& progress) { showProgress(progress); });
}

void BSViewController::showProgress(const QHash<QString, BookProgressInfo>& progress)
{
    for (int index = 0; index < items_.size(); ++index) {
        // A book without an entry gets 1, which hides its bar, while one whose parts average 1
        // gets 0.99 and keeps it. The value is stored in items_ too, since cells out of sight are
        // skipped below.
        Book& book = items_[index].book;
        // A package that has arrived is not ready until it is installed.
        book.progress = progress.contains(book.bookID) ? std::min(0.99, progress[book.bookID].average()) : 1;
        shelf_->updateProgress(book.progress, index);
    }
}

Control* BSViewController::girdView(BSGridView& grid, int index)
{
    // The entrance comes after the last item, so on an empty shelf it is tile 0.
    if (index == items_.size()) {
        auto* entrance = grid.dequeue<StoreEntranceTile>();
        entrance->setHasNewUpdate(hasNewUpdate_);
        return entrance;
    }
    auto* cell = grid.dequeue<BSBookCell>();
    cell->showItem(items_[index], isEditing_);
    // Set on every cell, since a reused one may still have the alpha of another book.
    cell->setAlpha(deletions_.alphaOf(items_[index].book));
    return cell;
}

// ---- Opening

void BSViewController::didSelectItemAtIndex(int index)
{
    if (isEditing_)
        return;
    if (index < items_.size())
        open(items_[index]);
    else
        openCatalogue("covertoBooklist");
}

void BSViewController::open(const Shelf::Item& item)
{
    // Copied because item refers into items_, which each new reading replaces.
    const Book book = item.book;
    if (book.isVerifiedAccount()) {
        openStoreItem(*this, book);
    } else if (book.bookID.startsWith(Collections::kListPlaceholder)) {
        // What follows the prefix is the category; if nothing follows, the tap does nothing.
        const QString category = book.bookID.sliced(Collections::kListPlaceholder.size());
        if (!category.isEmpty())
            push(makeScreen<BSBookListViewController>(BookListing{category, book.displayName, book.abstract}));
    } else if (book.downloadStatus != DownloadStatus::Done || item.hasUpdate || item.hasParts) {
        // Reached by what is not downloaded, has an update or has parts, so even a downloaded item
        // can lead to its store page.
        DictStatistics::logBasicCarvileEventWithType(EventType::Action, "librarytoBookinfo", {}, book.bookID);
        if (!book.bookID.startsWith(Collections::kItemPlaceholder))
            return openStoreItem(*this, book);
        // Only the server knows whether a recommendation is a book or an account.
        StoreLinks::askForItem(*this, book.bookID.sliced(Collections::kItemPlaceholder.size()),
                               [this](const BSMsgLibInfo& info) { openStoreItem(*this, info); });
    } else {
        openDownloadedItem(*this, book, [this] { initItems(); });
    }
}

void BSViewController::openCatalogue(const QString& event)
{
    // Clears the mark before leaving, whichever of the two ways into the catalogue was taken.
    setHasNewUpdate(false);
    DictStatistics::logBasicEventWithType(EventType::Action, event);
    push(makeScreen<BSCategoriesViewController>());
}

// ---- Editing

void BSViewController::actionEdit()
{
    // Logged only on the way into edit mode, so it must come before the switch.
    if (!isEditing_)
        DictStatistics::logBasicEventWithType(EventType::Action, "editLibrary");
    setEditing(!isEditing_);
}

void BSViewController::detectLongPress(BSGridView&)
{
    if (!isEditing_)
        DictStatistics::logBasicEventWithType(EventType::Show, "editDatabase");
    setEditing(!isEditing_);
}

bool BSViewController::keyPressed(const QKeyEvent& key)
{
    if (!isEditing_ || key.key() != Qt::Key_Escape)
        return BSBaseViewController::keyPressed(key);
    setEditing(false);
    return true;
}

void BSViewController::setEditing(bool isEditing)
{
    isEditing_ = isEditing;
    // Cells learn of the edit mode only through showItem, so they are laid out again.
    shelf_->layoutCells();
    navigationBar()->setLeftItem(isEditing ? doneButton_ : editButton_);
}

void BSViewController::didDeleteItemAtIndex(int index)
{
    const Book book = items_[index].book;
    // The request keeps the book and not the index, which may belong to another item by the time
    // the removal runs.
    deletions_.request(book, [this, book] { remove(book); });
}

void BSViewController::remove(const Book& book)
{
    // The tile goes at once, without waiting for a new reading. The ID stays in known_, which
    // keeps the book from being recommended again.
    items_.removeIf([&](const Shelf::Item& item) { return item.book.bookID == book.bookID; });
    shelf_->layoutCells();
    DictStatistics::logBasicCarvileEventWithType(EventType::Action, "removeBook", {}, book.bookID);
    Shelf::remove(book);
}
