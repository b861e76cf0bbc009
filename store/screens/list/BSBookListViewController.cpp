#include "store/list/BSBookListViewController.h"

#include "core/Json.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "kit/widgets/StateView.h"
#include "stats/DictStatistics.h"
#include "store/list/BooksCell.h"
#include "store/parts/DownloadedItem.h"
#include "store/parts/StoreFailure.h"
#include "store/parts/StoreItem.h"
#include "storecore/database/Collections.h"
#include "storecore/download/BSDownloader.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

namespace {

constexpr int kPageLength = 20;
constexpr double kBannerShape = 318.0 / 720;
/// Far more than an editor has to say.
constexpr int kMostLines = 200;

} // namespace

BSBookListViewController::BSBookListViewController(BookListing listing) : listing_(std::move(listing))
{
    setTitle(listing_.navigationTitle);
    setHidesTabBar(true);
    books_.onChanged = [this] {
        // The arrow keys go on from where they were when more rows have come.
        const auto current = tableView()->currentRow();
        tableView()->reloadData();
        if (current && tableView()->visibleRows().contains(*current))
            tableView()->setCurrentRow(current);
    };
}

void BSBookListViewController::viewDidLoad()
{
    state_ = own<StateView>();
    BSTableViewController::viewDidLoad();
    tableView()->setBackgroundColor(Color::page);
    tableView()->setSeparator(Color::pageSeparator, Metric::cardMargin);
    view()->addSubview(state_);
    state_->fillSuperview();

    bottomView_ = new RefreshTableHeaderView(tableView(), RefreshTableHeaderView::Direction::LoadMore);
    bottomView_->onTriggerRefresh = [this] { requestData(); };
    bottomView_->isDataSourceLoading = [this] { return isLoading_ || bottomView_->isHidden(); };
    bottomView_->setHidden(true);

    auto* retry = own<Button>("没有加载出来，点击重试", Button::Kind::Plain, [this] {
        tableView()->setTableFooterView(nullptr);
        bottomView_->setHidden(false);
        bottomView_->beginLoading();
        requestData();
    });
    retry->setStyle(Type::value);
    retry->setTitleColor(Color::accent);
    retry->resize({view()->width(), Metric::row});
    retry_ = retry;
}

void BSBookListViewController::viewWillAppear(bool animated)
{
    BSTableViewController::viewWillAppear(animated);
    DictStatistics::logBasicEventWithType(EventType::Show, "bookList");
    books_.followDownloads(whileActive());
}

// ---- Pages

void BSBookListViewController::requestData()
{
    if (std::exchange(isLoading_, true))
        return;
    state_->setHidden(true);
    if (books_.size() == 0)
        startWaiting();
    BSRequestMethod method{"listlibs", {{"start", nextStart_}, {"len", kPageLength}}};
    if (!listing_.bookCategory.isEmpty())
        method.addParam("domain", Json::integer(listing_.bookCategory));
    StoreClient::call(this, method, [this](const StoreReply& reply) { receive(reply); });
}

void BSBookListViewController::receive(const StoreReply& reply)
{
    if (!reply.value.isObject())
        return showFailure(reply ? StoreReply{StoreReply::Failure::Unreadable} : reply);
    const BSMsgDomain page(reply.value);
    nextStart_ += int(std::min<qsizetype>(kPageLength, reply.value["children"].toArray().size()));
    books_.append(page.items(kPageLength), [this, hasMore = page.hasChildren()] { showPage(hasMore); });
}

void BSBookListViewController::showPage(bool hasMore)
{
    if (!listing_.imageHrefs.isEmpty() && !tableView()->tableHeaderView())
        tableView()->setTableHeaderView(makeHeader());
    endLoading(hasMore);
    if (books_.size() == 0)
        state_->showEmpty("tray", "这里还没有资源");
}

void BSBookListViewController::showFailure(const StoreReply& reply)
{
    endLoading(false);
    if (books_.size() == 0)
        return showStoreFailure(*state_, reply, [this] { requestData(); });
    tableView()->setTableFooterView(retry_);
    tableView()->scrollRectToVisible({0, tableView()->contentSize().height() - 1, 1, 1}, true);
}

void BSBookListViewController::endLoading(bool canPull)
{
    isLoading_ = false;
    stopWaiting();
    bottomView_->refreshScrollViewDataSourceDidFinishedLoading();
    bottomView_->setHidden(!canPull);
}

void BSBookListViewController::scrollViewDidScroll(ScrollView&)
{
    if (bottomView_)
        bottomView_->refreshScrollViewDidScroll();
}

void BSBookListViewController::scrollViewDidEndDragging(ScrollView&, bool)
{
    bottomView_->refreshScrollViewDidEndDragging();
}

// ---- Rows

View* BSBookListViewController::makeHeader()
{
    const QSizeF bannerSize(view()->width(), std::round(view()->width() * kBannerShape));
    auto* header = own<View>();
    auto* banner = header->add<RemoteImageView>(bannerSize);
    banner->resize(bannerSize);
    banner->setImageUrl(listing_.imageHrefs);

    double bottom = bannerSize.height();
    if (!listing_.bookDescription.isEmpty()) {
        auto* text = header->add<Label>(listing_.bookDescription, Type::caption, Color::quiet);
        const double width = bannerSize.width() - 2 * Metric::cardMargin;
        text->setNumberOfLines(kMostLines);
        text->setFrame(Metric::cardMargin, bottom + 10, width, text->heightForWidth(width));
        bottom = text->frame().bottom() + 10;
    }
    header->resize({bannerSize.width(), bottom});
    header->addHairline(Qt::BottomEdge, Color::pageSeparator);
    return header;
}

double BSBookListViewController::heightForRow(TableView&, IndexPath)
{
    return BooksCell::kHeight;
}

TableViewCell* BSBookListViewController::cellForRow(TableView& table, IndexPath path)
{
    auto* cell = table.dequeue<BooksCell>();
    cell->showRow(books_[path.row], [this, index = path.row] {
        if (!books_[index].isDownloading())
            openStoreItem(*this, books_[index].info);
    });
    return cell;
}

void BSBookListViewController::didSelectRow(TableView&, IndexPath path)
{
    const BSMsgLibInfo item = books_[path.row].info;
    openStoreItem(*this, item);
    DictStatistics::logBasicCarvileEventWithType(EventType::Action, "listtoBookinfo", {}, item.id());
}

void BSBookListViewController::download(const Book& book)
{
    Collections::collectBook(book.bookID);
    if (book.isDownloaded() || !BSDownloader::sharedInstance().download(book))
        return;
    DictStatistics::logBasicEventWithBookId(EventType::Action, "listtoDownload", book.bookID);
    books_.refresh();
}

void BSBookListViewController::openBook(const Book& book)
{
    if (!book.isDownloaded())
        return;
    DictStatistics::logBasicEventWithBookId(EventType::Action, "listtoRead", book.bookID);
    openDownloadedItem(*this, book, [this] { books_.refresh(); });
}
