/*
 * Shows the store's front page: a banner row on top, and under it a row for each category that
 * loads its own items page by page. The banner is requested along with the base screen's data and
 * takes no height until it has pages. Category cells are made when first shown, kept by row, and
 * call back here for more items or for a pressed item. Banner pages, categories and items each
 * push a screen of their own.
 */
#include "store/catalogue/BSCategoriesViewController.h"

#include "kit/browser/KemlinSimpleWebviewController.h"
#include "stats/DictStatistics.h"
#include "store/catalogue/BSSearchViewController.h"
#include "store/catalogue/BSTopCateCell.h"
#include "store/list/BSBookListViewController.h"
#include "store/parts/StoreItem.h"
#include "storecore/protocol/StoreClient.h"
#include "ui/controls/Button.h"

namespace {

constexpr int kMostCategories = 100;
constexpr int kMostBannerPages = 10;
constexpr int kItemsAPage = 6;

void logAction(const QString& event, const QString& value = {})
{
    DictStatistics::logBasicEventWithType(EventType::Action, event, value);
}

// An unnamed category gives an empty title, not a bare "商城-".
QString listTitle(const Category& category)
{
    return category.name.isEmpty() ? QString() : "商城-" + category.name;
}

} // namespace

BSCategoriesViewController::BSCategoriesViewController()
    : CatalogueScreen("商城", kMostCategories), banner_(own<BSTopCateCell>())
{
}

void BSCategoriesViewController::viewDidLoad()
{
    CatalogueScreen::viewDidLoad();
    tableView()->setSeparator(Color::clear);
    navigationBar()->setRightItem(NavigationBar::iconButton(Picture::named("book_bottomBar_search"), "搜索",
                                                            [this] { push(makeScreen<BSSearchViewController>()); }));
}

void BSCategoriesViewController::viewWillAppear(bool animated)
{
    CatalogueScreen::viewWillAppear(animated);
    logAction("view_category");
}

void BSCategoriesViewController::viewDidAppear(bool animated)
{
    CatalogueScreen::viewDidAppear(animated);
    logAction("view_category");
}

void BSCategoriesViewController::viewWillDisappear(bool animated)
{
    CatalogueScreen::viewWillDisappear(animated);
    // Logged just when the page is left after a failure.
    if (hasFailed())
        logAction("back_from_category");
}

// ---- The banner

void BSCategoriesViewController::requestData()
{
    CatalogueScreen::requestData();
    StoreClient::call(this, {"topCate", {{"start", 0}, {"len", kMostBannerPages}}}, [this](const StoreReply& reply) {
        // An answer that can't be read as a list counts as an empty one, which takes the banner
        // away.
        setupTopCates(Category::listFrom(reply.value, kMostBannerPages).value_or(QList<Category>()));
    });
}

void BSCategoriesViewController::setupTopCates(const QList<Category>& topCate)
{
    QList<BSTopCateCell::Page> pages;
    // The page is copied into its tap handler, because the list it comes from is gone by the time
    // of a tap.
    for (const Category& page : topCate)
        pages.append({page.picture, page.name, [this, page] { didSelectTopCate(page); }});
    banner_->setPages(pages);
    hasBanner_ = !pages.isEmpty();
    // The row's height depends on `hasBanner_`, so the table is told after that has been set.
    tableView()->rowHeightChanged({TopSection, 0});
}

void BSCategoriesViewController::didSelectTopCate(const Category& page)
{
    // A link wins over an id; a page with neither does nothing.
    if (!page.link.isEmpty()) {
        const auto browser = makeScreen<KemlinSimpleWebviewController>();
        browser->setCanShare(false);
        browser->setDoNotCache(true);
        browser->openURL(page.link.contains("://") ? page.link : "http://" + page.link);
        push(browser);
    } else if (!page.id.isEmpty()) {
        if (!page.name.isEmpty())
            logAction("view_top_from_category", page.name);
        push(makeScreen<BSBookListViewController>(
            BookListing{page.id, listTitle(page), page.description, page.picture}));
    }
}

// ---- The categories

double BSCategoriesViewController::heightForRow(TableView&, IndexPath path)
{
    return path.section == CategorySection ? BSCategoryCell::kHeight : hasBanner_ ? BSTopCateCell::kHeight : 0;
}

TableViewCell* BSCategoriesViewController::cellForRow(TableView&, IndexPath path)
{
    if (path.section == TopSection)
        return banner_;
    // A reference to the stored pointer, so the assignment below also files the new cell under its
    // row. Later calls return the same cell with the items it has loaded.
    BSCategoryCell*& cell = categoryCells_[path.row];
    if (!cell) {
        const Category& category = categories()[path.row];
        cell = own<BSCategoryCell>(category.id, category.name);
        cell->onMoreWanted = [cell] { needMoreDataForCell(*cell); };
        cell->onItemPressed = [this](const BSMsgLibInfo& info) { needViewDetailForBook(info); };
        // Asked after `onMoreWanted` is set, since this may call it for the first items.
        cell->askIfNeeded();
    }
    return cell;
}

void BSCategoriesViewController::didSelectRow(TableView&, IndexPath path)
{
    const Category& category = categories()[path.row];
    push(makeScreen<BSBookListViewController>(BookListing{category.id, listTitle(category)}));
    logAction("view_category_by_name", category.name);
}

void BSCategoriesViewController::scrollViewDidEndDecelerating(ScrollView&)
{
    logAction("more_category");
}

void BSCategoriesViewController::needMoreDataForCell(BSCategoryCell& cell)
{
    // The next page starts at the cell's count: a cell that counts 6 asks for 6 more from 6 on.
    const BSRequestMethod page{"listlibs", {{"domain", cell.cateId}, {"start", cell.count()}, {"len", kItemsAPage}}};
    // The cell owns the request, as the answer is written into it through a reference.
    StoreClient::call(cell, page, [&cell](const StoreReply& reply) {
        if (!reply.value.isObject())
            return cell.showFailure();
        // The children in the raw answer decide whether this was the last page: 4 are fewer than
        // the 6 asked for and pass true, a full 6 pass false.
        cell.appendBooks(BSMsgDomain(reply.value).items(kItemsAPage),
                         reply.value["children"].toArray().size() < kItemsAPage);
    });
}

void BSCategoriesViewController::needViewDetailForBook(const BSMsgLibInfo& info)
{
    // The log takes the title from the item's metadata, while the screen is opened from the whole
    // item.
    logAction("view_detail_from_category", info.meta().text("title"));
    openStoreItem(*this, info);
}
