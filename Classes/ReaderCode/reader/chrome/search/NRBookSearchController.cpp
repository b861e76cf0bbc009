/*
 * Searches the book for the word in the field and fills the list while the search is still
 * running. localSearch clears the list and hands the book's pages to a worker, which goes through
 * the sections in order and posts the hits of each to the main queue, until a last callback
 * settles the count. searchingString_ holds the word that the list belongs to, so the same word is
 * not searched again. Renewing search_ cuts off a running search together with its posted hits.
 */
#include "readerchrome/search/NRBookSearchController.h"

#include "books/DataEngine.h"
#include "core/SerialQueue.h"
#include "readerchrome/browser/CustomWebViewController.h"
#include "readerchrome/search/SearchResultCell.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/skin/SkinPalette.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextField.h"

namespace {

constexpr double kMargin = SkinnedCell::kMargin;
constexpr double kCancelWidth = 64;
constexpr double kButtonsTop = Metric::statusBar + Metric::navigationBar;
// Reaches from the top of the window to 12 below the buttons; the table begins where it ends.
constexpr double kBarHeight = kButtonsTop + Metric::smallButton + 12;
constexpr double kHeaderHeight = 36;

/// Apart from the queue that builds pages, which a long search would hold up.
SerialQueue& searchQueue()
{
    // Never deleted, so no destructor runs at exit while a search may still be busy.
    static auto* const queue = new SerialQueue("book search");
    return *queue;
}

} // namespace

NRBookSearchController::NRBookSearchController(NRBookSearchDelegate& searchDelegate) : searchDelegate_(searchDelegate)
{
}

void NRBookSearchController::viewDidLoad()
{
    CommonViewController::viewDidLoad();
    tableview_ = view()->add<TableView>(static_cast<TableViewDelegate*>(this));
    tableview_->setFrame(view()->bounds().adjusted(0, kBarHeight, 0, 0));
    tableview_->setSeparator(Color::clear);
    tableview_->setHidden(true);
    // The count is the table's header, so it scrolls with the hits and is hidden along with the
    // table until a word is searched for.
    auto* resultHeaderView = own<View>();
    resultHeaderView->resize({view()->width(), kHeaderHeight});
    countLabel_ = resultHeaderView->add<Label>(QString(), Type::caption);
    countLabel_->setFrame(resultHeaderView->bounds().adjusted(kMargin, 8, -kMargin, 0));
    tableview_->setTableHeaderView(resultHeaderView);
    buildTopBar();
}

void NRBookSearchController::buildTopBar()
{
    const double width = view()->width();
    topBar_ = view()->add();
    topBar_->setFrame(0, 0, width, kBarHeight);
    topLine_ = topBar_->addHairline(Qt::BottomEdge);

    searchField_ = topBar_->add<TextField>();
    searchField_->setPlaceholder("在书中搜索");
    searchField_->setFrame(kMargin, Metric::statusBar + 6, width - kMargin - kCancelWidth, Metric::searchField);
    searchField_->onReturn = [this] { returnPressed(); };
    cancelButton_ = topBar_->add<Button>("取消", Button::Kind::Plain, [this] { goBack(); });
    cancelButton_->setContentAlignment(Qt::AlignRight);
    cancelButton_->setFrame(width - kCancelWidth, Metric::statusBar - 2, kCancelWidth - kMargin, Metric::navigationBar);

    // Two equal buttons with Metric::cardMargin between them: one starts at the left margin, the
    // other is measured back from the right.
    const double half = (width - 2 * kMargin - Metric::cardMargin) / 2;
    localButton_ = topBar_->add<Button>("书内搜索", Button::Kind::Plain, [this] { localSearch(); });
    localButton_->setFrame(kMargin, kButtonsTop, half, Metric::smallButton);
    webButton_ = topBar_->add<Button>("网络搜索", Button::Kind::Plain, [this] { webButtonAction(); });
    webButton_->setFrame(width - kMargin - half, kButtonsTop, half, Metric::smallButton);
}

void NRBookSearchController::viewWillAppear(bool animated)
{
    CommonViewController::viewWillAppear(animated);
    // The skin may have changed while the view was away.
    refreshSkin();
    editKeyword();
}

/// Typing replaces the former word.
void NRBookSearchController::editKeyword()
{
    searchField_->beginEditing();
    searchField_->selectAll();
}

void NRBookSearchController::refreshSkin()
{
    // The views below are null until viewDidLoad, which picks up the skin later through
    // viewWillAppear.
    if (!isViewLoaded())
        return;
    const SkinPalette skin;
    setStatusBarStyle(MSSettings::valueForNight() ? StatusBarStyle::Light : StatusBarStyle::Dark);
    view()->setBackgroundColor(skin.ground);
    tableview_->setBackgroundColor(skin.ground);
    topBar_->setBackgroundColor(skin.bar);
    topLine_->setBackgroundColor(skin.line);
    NRSkinManager::sharedManager().setCurrentSkinOfSearchBar(*searchField_);
    searchField_->setTextColor(skinColor("colorKdnrShareWriteText"));
    cancelButton_->setTitleColor(skin.icon);
    for (Button* button : {localButton_, webButton_}) {
        button->setStyle(Type::value);
        button->setCornerRadius(Metric::buttonRadius);
        button->setBorder(skinColor("colorKdbkChooserLine"), 1);
        button->setTitleColor(skinColor("colorKdbkCategoryCellTitle"));
        button->setTitleColor(skinColor("colorKdbkCategoryCellDetail"), Button::State::Highlighted);
    }
    countLabel_->setTextColor(skinColor("colorKdbkCategoryCellDetail"));
    // Has the cells in sight filled again, so that they do not keep the former colours.
    tableview_->reloadData();
}

// ---- Searching

void NRBookSearchController::reloadData()
{
    // Forgetting the word makes localSearch run even though the field has not changed.
    searchingString_.reset();
    if (isViewLoaded())
        localSearch();
}

void NRBookSearchController::stopSearch()
{
    if (!isSearching_)
        return;
    // The worker's last callback no longer arrives after this, so searchFinished is called here to
    // reset isSearching_ and the count.
    search_.renewLifetime();
    // The list is incomplete now, so the same word must be allowed to start afresh.
    searchingString_.reset();
    searchFinished();
}

/// Opens the hit that the arrow keys have reached, if the field still says what was searched for.
void NRBookSearchController::returnPressed()
{
    // Once the field has been edited, the current row belongs to the former word, and Return
    // searches instead.
    const auto hit = tableview_->currentRow();
    if (hit && searchField_->text() == searchingString_)
        didSelectRow(*tableview_, *hit);
    else
        localSearch();
}

void NRBookSearchController::localSearch()
{
    view()->endEditing();
    const QString keyword = searchField_->text();
    // An unset searchingString_ equals no word, not even an empty one. After reloadData an empty
    // field therefore gets through and clears the list.
    if (keyword == searchingString_)
        return;
    // Must come before the new word is stored, because it resets searchingString_.
    stopSearch();
    searchingString_ = keyword;
    resultArray_.clear();
    tableview_->reloadData();
    tableview_->scrollToTop(false);
    tableview_->setHidden(keyword.isEmpty());
    if (keyword.isEmpty())
        return;
    // Without a book nothing is queued, and the count is settled at once with no hits.
    if (const NRBookInfo* book = searchDelegate_.bookInfoForBookSearchController(*this))
        localSearchInBackground(book->pages(), keyword);
    else
        searchFinished();
}

void NRBookSearchController::localSearchInBackground(std::shared_ptr<const SectionPages> pages, const QString& keyword)
{
    isSearching_ = true;
    countLabel_->setText("正在搜索…");
    // The worker holds this and a share of the pages instead of reading members, which the main
    // thread may change meanwhile.
    const Owner search(search_);
    const auto append = [this](const std::vector<BookSearchResult>& hits) { appendResults(hits); };
    searchQueue().run(
        search,
        [pages = std::move(pages), keyword, search, append] {
            // How many hits may still be listed. With 10 left, a section with 14 hands over 10 and
            // ends the search as incomplete. One with exactly 10 brings room to 0 and the search
            // goes on, so the result counts as cut short only if a later section really has
            // another hit.
            size_t room = BookSearchResult::kMostShown;
            for (const Section& section : pages->snapshot().combined().sections()) {
                // Checked once per section, so a search that was stopped ends after the section it
                // is in. What the job then returns no longer reaches searchFinished.
                if (!search.alive())
                    break;
                auto hits = pages->searchInChapterOrSection(section.id, keyword);
                const bool tooMany = hits.size() > room;
                hits.resize(std::min(hits.size(), room));
                room -= hits.size();
                if (!hits.empty())
                    MainQueue::post(search, [append, hits = std::move(hits)] { append(hits); });
                if (tooMany)
                    return false;
            }
            return true;
        },
        [this](bool isWhole) { searchFinished(isWhole); });
}

void NRBookSearchController::appendResults(const std::vector<BookSearchResult>& hits)
{
    // Taken before the insertion, as the old size is the row of the first new hit.
    const int first = int(resultArray_.size());
    resultArray_.insert(resultArray_.end(), hits.begin(), hits.end());
    // Compares the top of the first new row with the lower edge of the visible part. If rows were
    // 60 high in an unscrolled table of 600, new ones from row 9 on would be in sight, and from
    // row 10 on not.
    const bool inSight = first * SearchResultCell::kHeight < tableview_->contentOffset().y() + tableview_->height();
    tableview_->insertRows({0, first}, int(hits.size()), inSight);
}

void NRBookSearchController::searchFinished(bool isWhole)
{
    isSearching_ = false;
    // The second text appears only when the worker met more hits than it may list.
    countLabel_->setText(QString(isWhole ? "当前共找到%1个结果" : "结果太多，只列出前%1个").arg(resultArray_.size()));
}

// ---- Buttons and keys

void NRBookSearchController::webButtonAction()
{
    if (const QString keyword = searchField_->text(); !keyword.isEmpty())
        CustomWebViewController::showInContext(this, DataEngine::getSearchEngineUrlWithKeywords(keyword));
}

bool NRBookSearchController::goBack()
{
    dismiss();
    searchField_->setText({});
    // With the field emptied first, this stops a running search and hides the list, so the next
    // opening starts blank.
    reloadData();
    searchDelegate_.bookSearchControllerCancelled(*this);
    return true;
}

bool NRBookSearchController::keyPressed(const QKeyEvent& key)
{
    if (!key.matches(QKeySequence::Find))
        return false;
    // The find shortcut leads back to the field with its word selected. Other keys are left to
    // others.
    editKeyword();
    return true;
}

// ---- The list

double NRBookSearchController::heightForRow(TableView&, IndexPath)
{
    return SearchResultCell::kHeight;
}

TableViewCell* NRBookSearchController::cellForRow(TableView& table, IndexPath path)
{
    auto* cell = table.dequeue<SearchResultCell>();
    cell->show(resultArray_[path.row]);
    return cell;
}

void NRBookSearchController::didSelectRow(TableView&, IndexPath path)
{
    // A copy, because the delegate may cause a reload that empties resultArray_ during the call.
    const BookSearchResult hit = resultArray_[path.row];
    searchDelegate_.bookSearchControllerSearchResultSelected(*this, hit);
    // Unlike goBack, this keeps word and hits, so the list is still there when the reader comes
    // back for the next one.
    dismiss();
}

void NRBookSearchController::scrollViewWillBeginDragging(ScrollView&)
{
    view()->endEditing();
}
