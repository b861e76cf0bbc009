/*
 * Shows the saved words as a sectioned table and keeps rows, bars and player in step with the word
 * book. A filter of tag and order goes through `setFilter` to a read in up to two steps; the
 * answers reach `showWords`, which stores the groups and calls `refreshDataAndStatus`, and that
 * reloads the table and ends in `updateBars`. Search, definitions and edit mode skip the read and
 * enter at the refresh. `filter_` is what was asked for and `loadedFilter_` what the rows show, so
 * the two can differ while a read is under way.
 */
#include "wordbook/KemlinWordBookViewController.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/NotificationCenter.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "kit/widgets/StateView.h"
#include "review/ReviewCheck.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/Toolbar.h"
#include "ui/screens/NavigationBar.h"
#include "ui/screens/NavigationController.h"
#include "util/Notifications.h"
#include "wordbook/KLWBSearchBar.h"
#include "wordbook/KLWordbookCell.h"
#include "wordbook/KemlinWordBookTagViewController.h"
#include "wordbook/ReviewTipBar.h"
#include "wordbook/WordBookMenu.h"

#include <QFontMetricsF>
#include <QKeyEvent>

namespace {

using Mode = KLPlayWordsViewController::Mode;

constexpr int kFewestRowsWithIndex = 5;
constexpr double kEmptyViewHeight = 300;
constexpr double kWidestTitle = 200;
/// Between the wider buttons of the edit mode.
constexpr double kWidestTitleInEdit = 150;

int countOf(const WordGroups& groups)
{
    int count = 0;
    for (const WordGroup& group : groups)
        count += int(group.words.size());
    return count;
}

/// A long tag is cut, so that the count stays in sight.
QString titleWithCount(const QString& tag, int count, double width)
{
    constexpr double kArrowRoom = 28;
    const QFontMetricsF metrics(Type::row.font());
    const QString number = QStringLiteral("(%1)").arg(count);
    // In a width of 200, a count 20 wide leaves 200 - 28 - 20 = 152 for the tag; the count itself
    // is never cut.
    return metrics.elidedText(tag, Qt::ElideRight, width - kArrowRoom - metrics.horizontalAdvance(number)) + number;
}

} // namespace

KemlinWordBookViewController::KemlinWordBookViewController(std::shared_ptr<ReviewCheck> review)
    : review_(std::move(review))
{
}

// `updateBars` uses the table and buttons of all three builders, so it must come after them. The
// first `followAccount` also starts the first load.
void KemlinWordBookViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    buildList();
    buildBars();
    buildMenu();
    updateBars();
    followAccount();
    NotificationCenter::observe(this, Notifications::kAccountChanged, [this] { followAccount(); });
}

void KemlinWordBookViewController::followAccount()
{
    using enum RefreshTableHeaderView::Direction;
    const DictSettings& settings = DictSettings::sharedInstance();
    pullHeader_->setDirection(settings.isLoggedIn() ? Sync : LoginPrompt);
    // `account_` begins as an empty optional, which differs even from an empty string, so the
    // first call goes on to load. Later calls for the same user stop here with just the header's
    // direction updated.
    if (std::exchange(account_, settings.currentUser()) == settings.currentUser())
        return;
    buttonEndEdit();
    // Without this the old account's filter could equal the new one, and its rows would be taken
    // for the same list and kept until the full read ends.
    loadedFilter_.reset();
    // The tag is dropped, as the other account may not have it; the order stays.
    setFilter({.order = filter_.order});
}

void KemlinWordBookViewController::buildList()
{
    table_ = view()->add<TableView>(static_cast<TableViewDelegate*>(this));
    table_->setBackgroundColor(Color::card);
    table_->setSeparator(Color::separator, 0);

    searchBar_ = own<KLWBSearchBar>();
    searchBar_->onTextChanged = [this](const QString& text) {
        // A search changes the rows shown but not `total_`, so the title goes on counting the
        // whole list.
        words_.searchword(text);
        refreshDataAndStatus();
    };
    table_->setTableHeaderView(searchBar_);

    emptyView_ = own<StateView>();
    emptyView_->setFrame(0, 0, view()->width(), kEmptyViewHeight);
    emptyView_->setBackgroundColor(Color::card);

    pullHeader_ = new RefreshTableHeaderView(table_, RefreshTableHeaderView::Direction::Sync);
    pullHeader_->isDataSourceLoading = [] { return KLWordBook::sharedInstance().isSyncing(); };
    pullHeader_->onTriggerRefresh = [this] { syncOrLogin(); };

    reviewTip_ = view()->add<ReviewTipBar>();
    reviewTip_->onTap = [this] { goToReviewWords(); };
}

void KemlinWordBookViewController::buildBars()
{
    tagButton_ = own<Button>(QString(), Button::Kind::Plain, [this] { buttonChooseTag(); });
    tagButton_->setTitleColor(Color::text);
    tagButton_->setPicture(Picture::named("wb_down_indicator"));
    tagButton_->setPicturePlace(Button::PicturePlace::After);

    toolbar_ = own<Toolbar>(Toolbar::Divider::Slash);
    orderButton_ = toolbar_->addButton({}, "排序", [this] { buttonOrderByDate(); });
    playButton_ = toolbar_->addButton(Toolbar::icon("wb_play"), "播放", [this] { buttonAutoplayPlayPause(); });
    definitionsButton_ = toolbar_->addButton({}, "隐藏", [this] { buttonDisplayIntp(); });
    setToolbar(toolbar_);
}

void KemlinWordBookViewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    // A sync can begin or end while the screen is away, so the header is set from the word book's
    // present state and not from the notifications.
    if (KLWordBook::sharedInstance().isSyncing())
        wordBookSyncStart();
    else
        pullHeader_->refreshScrollViewDataSourceDidFinishedLoading();
    updateBars();
    updateReviewTip();
    asyncRefreshData();
}

void KemlinWordBookViewController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    DictStatistics::logBasicEventWithType(EventType::Show, "tab_wordbook");
    offerFirstSync();
}

void KemlinWordBookViewController::viewWillDisappear(bool animated)
{
    BSBaseViewController::viewWillDisappear(animated);
    menu_->dismiss();
    buttonEndEdit();
}

void KemlinWordBookViewController::viewDidLayoutSubviews()
{
    // The table starts below the tip while it is shown; `updateReviewTip` asks for this layout
    // when that may have changed.
    const double top = reviewTip_->isHidden() ? 0 : reviewTip_->height();
    table_->setFrame(view()->bounds().adjusted(0, top, 0, 0));
}

void KemlinWordBookViewController::registerNotifications()
{
    using NotificationCenter::observe;
    BSBaseViewController::registerNotifications();
    observe(whileActive(), ReviewCheck::kChecked, [this] { updateReviewTip(); });
    observe(whileActive(), WordBookNotification::kSyncStart, [this] { wordBookSyncStart(); });
    observe(whileActive(), WordBookNotification::kSyncDone, [this] { wordBookSyncEnded("同步完成"); });
    observe(whileActive(), WordBookNotification::kSyncFailed, [this] { wordBookSyncEnded("同步失败"); });
}

bool KemlinWordBookViewController::keyPressed(const QKeyEvent& key)
{
    // While a commit runs, Escape goes to the base class, so that the ticks stay until the answer
    // is in.
    if (key.key() == Qt::Key_Escape && selection_ && !committing_) {
        buttonEndEdit();
        return true;
    }
    return BSBaseViewController::keyPressed(key);
}

void KemlinWordBookViewController::scrollToTop()
{
    table_->scrollToTop();
}

void KemlinWordBookViewController::asyncRefreshData()
{
    // Rows are read again only after a change was marked; the review is checked on each call.
    if (KLWordBook::sharedInstance().wordBookIsChanged())
        loadWordsFromDB();
    review_->startReviewTimer();
}

void KemlinWordBookViewController::setFilter(const WordFilter& filter)
{
    filter_ = filter;
    loadWordsFromDB();
}

void KemlinWordBookViewController::loadWordsFromDB()
{
    KLWordBook& wordBook = KLWordBook::sharedInstance();
    // Cleared before the read and not after it, so that a change marked in the meantime is kept
    // for the next `asyncRefreshData`.
    wordBook.setWordBookIsChanged(false);
    loading_.renewLifetime();
    // The same list is replaced whole, since a short one in between would lose the place scrolled to.
    if (loadedFilter_ == filter_)
        return loadAllWordsFromDB();
    wordBook.preloadWordListWithCategory(loading_, filter_, [this](KLWordBook::Preload first) {
        // Set when the rows arrive and not when they are asked for, since title, index and empty
        // view describe what is on screen.
        loadedFilter_ = filter_;
        showWords(std::move(first.groups), first.total);
        table_->scrollToTop(false);
        // A total equal to the limit is already complete; one word more needs the second read.
        // `loading_` is not renewed for it, so both belong to one load.
        if (first.total > KLWordBook::kPreloadedWords)
            loadAllWordsFromDB();
    });
}

void KemlinWordBookViewController::loadAllWordsFromDB()
{
    KLWordBook::sharedInstance().wordListWithCategory(loading_, filter_, [this](WordGroups groups) {
        const int total = countOf(groups);
        showWords(std::move(groups), total);
    });
}

void KemlinWordBookViewController::showWords(WordGroups groups, int total)
{
    words_.setGroups(std::move(groups));
    total_ = total;
    refreshDataAndStatus();
    if (const auto player = player_.lock())
        player->updateWordList(words_.allEntries());
}

void KemlinWordBookViewController::refreshDataAndStatus()
{
    // Before the first answer there is no `loadedFilter_`, and so no message that the wordbook is
    // empty. Later an empty `words_` gets the bookmark hint, and a search without hits the other
    // one.
    const bool showsNothing = loadedFilter_ && words_.shownGroups().isEmpty();
    if (showsNothing && words_.isEmpty())
        emptyView_->showEmpty("bookmark", "查词时点书签，单词就收在这里");
    else if (showsNothing)
        emptyView_->showEmpty("search", "单词本里没有这个单词");
    table_->setTableFooterView(showsNothing ? emptyView_ : nullptr);
    table_->reloadData();
    updateBars();
}

void KemlinWordBookViewController::updateBars()
{
    const bool syncing = KLWordBook::sharedInstance().isSyncing();
    const QString tag = KemlinWordBookTagViewController::titleOfTag(loadedFilter_.value_or(filter_).tag);
    const double widest = selection_ ? kWidestTitleInEdit : kWidestTitle;
    tagButton_->setTitle(loadedFilter_ ? titleWithCount(tag, total_, widest) : tag);
    // Does not depend on the list having words: a tag without words must leave a way to another.
    tagButton_->setEnabled(!syncing && !committing_);
    tagButton_->resize(
        {std::min(tagButton_->sizeThatFits({widest, Metric::navigationBar}).width(), widest), Metric::navigationBar});
    navigationBar()->setTitleView(tagButton_);

    orderButton_->setPicture(Toolbar::icon(filter_.order == WordOrder::ByDate ? "alphabetical_-order" : "Date_order"));
    definitionsButton_->setTitle(showsDefinitions_ ? "隐藏" : "显示");
    definitionsButton_->setPicture(Toolbar::icon(showsDefinitions_ ? "hide" : "display"));
    for (Button* button : {orderButton_, playButton_, definitionsButton_, moreButton_})
        button->setEnabled(!words_.isEmpty() && !syncing && !committing_);
    table_->userInteractionEnabled = !committing_;
    configureNavigationItems();
}

void KemlinWordBookViewController::updateReviewTip()
{
    const qsizetype due = review_->dueWords().size();
    reviewTip_->setCount(due);
    reviewTip_->setHidden(due == 0 || KLWordBook::sharedInstance().isSyncing());
    view()->setNeedsLayout();
}

void KemlinWordBookViewController::buttonOrderByDate()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "wordbook_sort_click");
    setFilter({filter_.tag, filter_.order == WordOrder::ByDate ? WordOrder::Alphabetical : WordOrder::ByDate});
}

void KemlinWordBookViewController::buttonAutoplayPlayPause()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "wordbook_play_click");
    pushPlayViewController(words_.allEntries(), 0, Mode::Playing);
}

void KemlinWordBookViewController::buttonDisplayIntp()
{
    showsDefinitions_ = !showsDefinitions_;
    refreshDataAndStatus();
}

void KemlinWordBookViewController::buttonChooseTag()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "wordbook_category_click");
    KLWordBook::sharedInstance().getTags(whileActive(), [this](const QStringList& tags) {
        // `filter_` is read when the tag is tapped, so the choice keeps the order in force then.
        const auto choose = Owner(this).guard([this](const QString& tag) { setFilter({tag, filter_.order}); });
        present(
            makeScreen<NavigationController>(makeScreen<KemlinWordBookTagViewController>(tags, filter_.tag, choose)));
    });
}

void KemlinWordBookViewController::goToReviewWords()
{
    review_->checkReview(this, [this] {
        // Read after the check, which may have found that nothing is due any more.
        const QList<WordEntry>& due = review_->dueWords();
        if (!due.isEmpty())
            pushPlayViewController(due, 0, Mode::Review);
    });
}

void KemlinWordBookViewController::pushPlayViewController(QList<WordEntry> words, qsizetype index, Mode mode)
{
    const auto player = makeScreen<KLPlayWordsViewController>(std::move(words), index, mode);
    player_ = player;
    navigationController()->popToRoot(false);
    push(player);
}

const WordEntry& KemlinWordBookViewController::entryAt(IndexPath path) const
{
    // The path counts in the shown groups, so it must come from the table as last reloaded, and
    // the reference lasts until `words_` changes.
    return words_.shownGroups()[path.section].words[path.row];
}

int KemlinWordBookViewController::numberOfSections(TableView&)
{
    return int(words_.shownGroups().size());
}

int KemlinWordBookViewController::numberOfRows(TableView&, int section)
{
    return int(words_.shownGroups()[section].words.size());
}

double KemlinWordBookViewController::heightForRow(TableView&, IndexPath)
{
    // Follows the setting and not the entry: a word without a definition takes the tall row too.
    return KLWordbookCell::heightWithDefinition(showsDefinitions_);
}

TableViewCell* KemlinWordBookViewController::cellForRow(TableView& table, IndexPath path)
{
    const WordEntry& entry = entryAt(path);
    auto* cell = table.dequeue<KLWordbookCell>();
    cell->setWord(entry.word, showsDefinitions_ ? entry.definition(" ") : QString());
    // Set in both modes, since a reused cell may still hold the tick of the edit mode.
    cell->setTicked(selection_ ? std::optional(selection_->isTicked(entry.word)) : std::nullopt);
    return cell;
}

QString KemlinWordBookViewController::titleForHeader(TableView&, int section)
{
    return words_.shownGroups()[section].key.trimmed();
}

QStringList KemlinWordBookViewController::sectionIndexTitles(TableView&)
{
    QStringList initials;
    // Four words give no index and five do. It goes by the loaded order, since after a tap on the
    // order button the old rows stay until the new ones arrive.
    if (loadedFilter_ && loadedFilter_->order == WordOrder::Alphabetical && !words_.inSearch() &&
        total_ >= kFewestRowsWithIndex)
        std::ranges::transform(words_.shownGroups(), std::back_inserter(initials), &WordGroup::key);
    return initials;
}

bool KemlinWordBookViewController::canSelectRow(TableView&, IndexPath path)
{
    // Older wordbooks hold a blank word as a placeholder.
    return !KLWordBook::sharedInstance().isSyncing() && entryAt(path).word != u" ";
}

void KemlinWordBookViewController::didSelectRow(TableView&, IndexPath path)
{
    if (selection_)
        return toggleRow(path);
    // The player gets the whole list, even in a search, so the row's place is looked up there: the
    // first hit may be word 40.
    const QList<WordEntry> all = words_.allEntries();
    pushPlayViewController(all, all.indexOf(entryAt(path)), Mode::Browse);
}

void KemlinWordBookViewController::scrollViewWillBeginDragging(ScrollView&)
{
    // Takes the focus from the search field; this is not the edit mode, whose ticks stay.
    view()->endEditing();
}

void KemlinWordBookViewController::scrollViewDidScroll(ScrollView&)
{
    // The table reports to this delegate from its creation, before `buildList` has made the
    // header.
    if (pullHeader_)
        pullHeader_->refreshScrollViewDidScroll();
}

void KemlinWordBookViewController::scrollViewDidEndDragging(ScrollView&, bool)
{
    pullHeader_->refreshScrollViewDidEndDragging();
}
