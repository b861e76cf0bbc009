#include "store/item/BSBookDetialViewController.h"

#include "core/NotificationCenter.h"
#include "core/WorkQueues.h"
#include "kit/widgets/StateView.h"
#include "stats/DictStatistics.h"
#include "store/parts/RoundedTabStrip.h"
#include "store/parts/StoreFailure.h"
#include "storecore/database/BookRecords.h"
#include "util/Notifications.h"

#include <QKeyEvent>

BSBookDetialViewController::BSBookDetialViewController(Book bookInfo)
    : item_(std::move(bookInfo)), downloads_(item_), actions_(*this, item_, downloads_),
      subItems_(*this, item_, downloads_, actions_), description_(*this, item_),
      comments_(*this, item_.libID(), BSCommentCell::Page::Item)
{
    setTabs({{"列表", &subItems_}, {"详细信息", &description_}, {"评论", &comments_}});
    item_.onChanged = [this] { showItem(); };
    item_.onProgress = [this](const QString& bookId) {
        actions_.updateDetailButton(*header_);
        subItems_.updateRow(*tableView(), bookId);
    };
    comments_.mayWrite = [this] {
        if (item_.isLocked())
            actions_.offerToBuy("购买资源后可评论，是否前往购买？");
        return !item_.isLocked();
    };
}

void BSBookDetialViewController::viewDidLoad()
{
    TabbedPage::viewDidLoad();
    tableView()->setFrame(view()->bounds().adjusted(Metric::cardMargin, 0, -Metric::cardMargin, 0));
    header_ = own<BSBookDetialHeaderView>(actions_);
    tableView()->setTableHeaderView(header_);
    failure_ = view()->add<StateView>();
    failure_->fillSuperview();
    failure_->setHidden(true);
}

void BSBookDetialViewController::setBorderForLayer(View& view)
{
    view.setBorder(QColor(132, 132, 132), 1);
}

void BSBookDetialViewController::registerNotifications()
{
    TabbedPage::registerNotifications();
    downloads_.follow(whileActive());
    NotificationCenter::observe(whileActive(), Notifications::kEventRefreshBook, [this] { refreshBookInfo(); });
    // Not everybody comes back from the pay page by its link.
    NotificationCenter::observe(whileActive(), Notifications::kDidBecomeActive, [this] {
        if (item_.bookInfo().needsPayment())
            refreshBookInfo();
    });
}

void BSBookDetialViewController::viewWillAppear(bool animated)
{
    TabbedPage::viewWillAppear(animated);
    item_.updateModel();
    refreshBookInfo();
    comments_.reload();
    DictStatistics::logBasicEventWithType(EventType::Action, "view_detail");
}

void BSBookDetialViewController::viewDidAppear(bool animated)
{
    TabbedPage::viewDidAppear(animated);
    DictStatistics::logBasicCarvileEventWithType(EventType::Show, "bookInfo", {}, libID());
}

void BSBookDetialViewController::viewWillDisappear(bool animated)
{
    TabbedPage::viewWillDisappear(animated);
    actions_.abandonPaying();
}

void BSBookDetialViewController::refreshBookInfo()
{
    refreshing_.renewLifetime();
    failure_->setHidden(true);
    if (!item_.hasRecord())
        startWaiting();
    StoreClient::call(refreshing_, BSRequestMethodFactory::requestMethodOfLibrary(libID()),
                      [this](const StoreReply& reply) { receiveBookInfo(reply); });
    description_.requestRecomms(refreshing_);
}

void BSBookDetialViewController::receiveBookInfo(const StoreReply& reply)
{
    const BSMsgLibInfo info(reply.value);
    const auto stopWaitingForRecord = [this, reply] {
        if (!tableView()->isHidden())
            return;
        stopWaiting();
        if (!BookRecords::isBook(libID()))
            showStoreFailure(*failure_, reply, [this] { refreshBookInfo(); });
    };
    if (info.id() != libID())
        return stopWaitingForRecord();

    const auto store = [info] {
        BookRecords::insertBooksWithLibInfo(info);
        // The record may remember another account's purchase, which would leave this one no way to buy.
        if (!info.propertyForName("bought").isUndefined() && !info.flag("bought"))
            BookRecords::setBookNotBought(info.id());
    };
    workQueue().run(refreshing_, store, [this, info, stopWaitingForRecord] {
        stopWaitingForRecord();
        item_.takeOffer(Book::bookFromBSMsgLibInfo(info));
        item_.updateModel();
    });
}

void BSBookDetialViewController::showItem()
{
    setTitle(item_.bookInfo().displayName);
    tableView()->setHidden(!item_.hasRecord());
    header_->showFacts(item_.bookInfo());
    actions_.updateDetailButton(*header_);
    tabStrip()->setTabHidden(ListPage, !item_.isSeries());
    subItems_.refresh();
    description_.updateDetailView();

    // A page that comes back keeps its tab.
    if (item_.hasRecord() && !std::exchange(hasChosenPage_, true))
        changePage(item_.isSeries() && (item_.isCollected() || item_.isSubscribed()) ? ListPage : DescriptionPage);
}

bool BSBookDetialViewController::keyPressed(const QKeyEvent& key)
{
    if (!subItems_.isEditing() || key.key() != Qt::Key_Escape)
        return TabbedPage::keyPressed(key);
    subItems_.actionEdit();
    return true;
}

void BSBookDetialViewController::didClickTab(int index)
{
    if (subItems_.isEditing())
        return;
    if (index != CommentsPage)
        DictStatistics::logBasicEventWithType(EventType::Action,
                                              index == ListPage ? "tab_list_click" : "tab_info_click");
    changePage(index);
}
