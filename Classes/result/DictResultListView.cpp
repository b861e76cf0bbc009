/*
 * Presents a DictResult as a table of cells whose web pages draw and report on their own time. A
 * call to show starts the pages, then builds the rows once no page is about to answer or a short
 * deadline passes; later reports adjust single rows. A second result for the same word is held
 * back until the first card is drawn. The rows in items_, the cells in preloadedCells_ and the
 * rapid index must stay in step, which makeItems ensures. Call clear between words, since it
 * resets the drawn flag and the deadlines.
 */
#include "result/DictResultListView.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/NotificationCenter.h"
#include "query/KLDictNoResultCell.h"
#include "result/BasicDictResultCell.h"
#include "result/DictCategory.h"
#include "result/DictResultWebView.h"
#include "result/KLTyposCell.h"
#include "result/RapidIndex.h"
#include "result/SimpleDictResultCell.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Label.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kLongestWaitForPages = 100ms;
constexpr auto kLongestWaitForCard = 1s;
constexpr auto kOneFrame = 17ms;
constexpr double kNoResultHeight = 300;
const QString kNothingFound = "未找到相应释义";
/// The one section that can stand in for the main dictionary in the wordbook.
const QString kWebTransId = "web_trans";

} // namespace

DictResultListView::DictResultListView()
    : table_(add<TableView>(static_cast<TableViewDelegate*>(this))), index_(add<RapidIndex>()),
      mainCell_(new SimpleDictResultCell), typosCell_(new KLTyposCell), missingCell_(new TableViewCell),
      missingText_(missingCell_->contentView()->add<Label>(QString(), Type::value, Color::quiet))
{
    setBackgroundColor(Color::page);
    table_->fillSuperview();
    table_->setBackgroundColor(Color::page);
    table_->setSeparator(Color::clear);
    table_->setAccessibleName("查词结果");
    index_->fillSuperview();
    index_->onSelect = [this](int row) { jumpTo(row); };

    keep(mainCell_);
    listenTo(mainCell_->webview());
    mainCell_->webview()->onDrawn = [this] { didDraw(); };
    mainCell_->onFoldAll = [this](bool fold) { actionFoldAll(fold); };
    keep(missingCell_);
    missingCell_->setBackgroundColor(Color::clear);
    // The text starts level with the text inside the cards, and the same distance is left free on
    // the right.
    constexpr double kTextLeft = Metric::cardMargin + Metric::margin;
    missingText_->setFrame(kTextLeft, Metric::cardMargin, Metric::screenWidth - 2 * kTextLeft,
                           Metric::row - Metric::cardMargin);
    keep(typosCell_);
    typosCell_->onWord = [this](const QString& word) { onTypo(word); };
    NotificationCenter::observe(this, KLWordBook::kWordsRead, [this] { updateWordbookMark(); });
}

void DictResultListView::setFooter(View* footer)
{
    footer_ = footer;
    // The footer may arrive before there are rows, and stays hidden until makeItems finds some.
    footer_->setHidden(items_.empty());
    table_->setTableFooterView(footer_);
}

void DictResultListView::clear()
{
    reloadDeadline_.stop();
    result_ = {};
    wantedAtTop_.clear();
    drawn_ = false;
    // A result still held back belongs to the old word and must not appear after this.
    afterDrawn_ = {};
    drawDeadline_.stop();
    for (DictResultWebView* page : pages())
        page->clear();
    // The result is empty by now, so this removes the rows and hides the footer before the list
    // returns to its top.
    reloadResultTable();
    table_->scrollToTop(false);
}

void DictResultListView::show(const DictResult& result, bool hasGlobalPronounce)
{
    // All pages share one process: a quick server's sections would hold up the card that is being waited for.
    if (!result_.word().isEmpty() && !drawn_) {
        // Keeps a copy of the result, and a newer one replaces it. The first result after clear is
        // not held back, because result_ has no word yet.
        afterDrawn_ = [=, this] { show(result, hasGlobalPronounce); };
        // If the card has not been drawn after this wait, it is treated as drawn, so the held
        // result cannot be stuck.
        drawDeadline_.start(kLongestWaitForCard, [this] { didDraw(); });
        return;
    }
    drawDeadline_.stop();
    result_ = result;
    hasGlobalPronounce_ = hasGlobalPronounce;
    // The pages start before the table is rebuilt, so that quick ones can give their heights in
    // time for the first layout.
    for (const QString& id : result_.orderedKeys())
        render(makeItem(id));
    // Must be started before the check that follows, which stops it again when no page is about to
    // answer.
    reloadDeadline_.start(kLongestWaitForPages, [this] { reloadResultTable(); });
    reloadWhenAnswered();
}

void DictResultListView::scrollToTop()
{
    wantedAtTop_.clear();
    table_->scrollToTop();
}

QString DictResultListView::wordbookDefinition() const
{
    // The local definition wins, then the main page's text, then that of the web translations.
    if (result_.info().hasDefinition())
        return result_.info().trs;
    const auto textOf = [](const DictResultWebView* page) { return page->report() ? page->report()->wordbook : ""; };
    const QString main = textOf(mainCell_->webview());
    // Looks the cell up without creating one, as the word may have no such section.
    const auto webTrans = preloadedCells_.find(kWebTransId);
    return main.isEmpty() && webTrans != preloadedCells_.end() ? textOf(webTrans->second->webview()) : main;
}

void DictResultListView::updateWordbookMark()
{
    using enum SimpleDictResultCell::WordbookMark;
    // A word already in the wordbook is marked On even when no definition is at hand; otherwise a
    // definition is needed to offer adding it.
    if (!result_.word().isEmpty() && KLWordBook::sharedInstance().hasWord(result_.word()))
        mainCell_->setWordbookMark(On);
    else
        mainCell_->setWordbookMark(wordbookDefinition().isEmpty() ? Unavailable : Off);
}

void DictResultListView::releasePages()
{
    for (DictResultWebView* page : pages())
        page->releasePage();
}

void DictResultListView::restorePages()
{
    for (DictResultWebView* page : pages()) {
        // Cells outlive the word they were made for, so a page that has been cleared is not loaded
        // again.
        if (page->hasModel())
            page->loadHTMLView();
    }
}

// ---- Cells and their pages

DictResultViewModel DictResultListView::makeItem(const QString& id) const
{
    // Has to come first, because the candidates' id is no dictionary and would otherwise pass for
    // a section.
    if (id == DictResult::kTyposId)
        return {Kind::Typos, id};
    if (DictCategory::isMainCell(id) && result_.hasHeadWord())
        return {Kind::Main, id};
    // The tall "nothing found" row needs a completed search and no candidates. With candidates, or
    // with the server still to answer, the short row takes its place.
    if (DictCategory::isMainCell(id))
        return {result_.isNothingFound() && result_.typoWords().empty() ? Kind::NoResult : Kind::Missing, id};
    return {Kind::Section, id, DictCategory::shared().foldStatus(id)};
}

/// A folded section costs no page until it is opened.
void DictResultListView::render(const DictResultViewModel& item)
{
    if (item.kind == Kind::Main)
        mainCell_->webview()->render(item.id, result_.model(item.id));
    else if (item.kind == Kind::Section && (!item.folded || item.id == kWebTransId))
        sectionCell(item.id)->webview()->render(item.id, result_.model(item.id));
}

BasicDictResultCell* DictResultListView::sectionCell(const QString& id)
{
    // A new key gives a null slot, which is filled below. The cell then serves later words too,
    // because clear empties the pages and keeps the cells.
    BasicDictResultCell*& cell = preloadedCells_[id];
    if (cell)
        return cell;
    cell = new BasicDictResultCell(DictCategory::shared().getCategoryDisplayNameWithId(id));
    keep(cell);
    listenTo(cell->webview());
    cell->onFold = [this, id] { actionFold(id); };
    // Reads the report at the moment of the tap, so the target is that of the word now shown.
    cell->onMore = [this, id, page = cell->webview()] {
        if (page->report() && page->report()->more)
            onMore(id, *page->report()->more);
    };
    return cell;
}

void DictResultListView::keep(TableViewCell* cell)
{
    cell->setParent(this);
    table_->keepInWindow(cell);
}

void DictResultListView::listenTo(DictResultWebView* page)
{
    // Asks the page for its id at each report instead of capturing it, because the main page can
    // change from one dictionary to another.
    page->onReport = [this, page] { pageDidReport(page->dictId()); };
    page->onLink = [this, page](const QString& link) { onLink(page->dictId(), link); };
}

QList<DictResultWebView*> DictResultListView::pages() const
{
    QList<DictResultWebView*> all{mainCell_->webview()};
    for (const auto& [id, cell] : preloadedCells_)
        all.append(cell->webview());
    return all;
}

std::optional<int> DictResultListView::rowOf(const QString& id) const
{
    const auto item = std::ranges::find(items_, id, &DictResultViewModel::id);
    return item == items_.end() ? std::nullopt : std::optional<int>(item - items_.begin());
}

// ---- Rows

void DictResultListView::reloadWhenAnswered()
{
    // A page that is still about to answer leaves the rebuild to its own report or to the
    // deadline.
    if (std::ranges::none_of(pages(), &DictResultWebView::isAboutToAnswer))
        reloadResultTable();
}

void DictResultListView::reloadResultTable()
{
    reloadDeadline_.stop();
    // The old rows are measured before makeItems replaces items_; afterwards the row numbers may
    // mean other sections.
    const std::optional<IndexPath> first = table_->rowAt(table_->contentOffset() + QPointF(0, Metric::hairline()));
    // At the very top no section is remembered, so new ones may push the content down.
    const QString firstId = first && table_->contentOffset().y() > 0 ? items_[first->row].id : QString();
    const double firstTop = first ? table_->rectForRow(*first).top() : 0;

    makeItems();
    table_->reloadData();
    // What is being read stays in its place when the server's sections join above it.
    if (const std::optional<int> row = rowOf(firstId)) {
        // If the section's top moves from 300 to 460, an offset of 320 becomes 480 and the view
        // stays 20 into that section.
        if (const double shift = table_->rectForRow({0, *row}).top() - firstTop; shift != 0)
            table_->setContentOffset(table_->contentOffset() + QPointF(0, shift));
    }
    // Without a head word there is no main card whose drawing could be awaited, so the finished
    // rows count as drawn.
    if (!items_.empty() && !result_.hasHeadWord())
        didDraw();
}

void DictResultListView::makeItems()
{
    items_.clear();
    QStringList titles;
    for (const QString& id : result_.orderedKeys()) {
        const DictResultViewModel& item = items_.emplace_back(makeItem(id));
        // Also creates the cell when the section was folded and render passed it by; the height
        // and cell lookups rely on its being there.
        if (item.kind == Kind::Section)
            sectionCell(id)->setFolded(item.folded);
        // One title is added for each row, so a position in the index is also a position in
        // items_.
        titles.append(item.kind == Kind::Typos ? KLTyposCell::kTitle
                                               : DictCategory::shared().getCategoryDisplayNameWithId(id));
    }
    const bool hasSections = std::ranges::count(items_, Kind::Section, &DictResultViewModel::kind) > 0;
    // With no section beside the main dictionary and the candidates, an empty list leaves nothing
    // to jump to.
    index_->setTitles(hasSections ? titles : QStringList());
    mainCell_->setWord(result_.info(), hasGlobalPronounce_);
    mainCell_->setShowsFoldButtons(hasSections);
    mainCell_->setFoldButtonsEnabled(true, true);
    missingText_->setText(result_.isNothingFound() ? kNothingFound : "本地词典未收录");
    typosCell_->setTypos(result_.typoWords());
    updateWordbookMark();
    if (footer_)
        footer_->setHidden(items_.empty());
}

void DictResultListView::pageDidReport(const QString& id)
{
    // Before the first layout a report only decides whether the rows can be built now. Later it
    // changes the height of its own row.
    if (reloadDeadline_.isActive())
        return reloadWhenAnswered();
    const std::optional<int> row = rowOf(id);
    // A report may come from a page whose section has no row. Without a head word the reported
    // heights are not followed either.
    if (!row || !result_.hasHeadWord())
        return;
    cellForRow(*table_, {0, *row})->setNeedsLayout();
    table_->rowHeightChanged({0, *row});
    updateWordbookMark();
    // Heights above the wanted section may just have changed, so its position is sought again.
    scrollToWantedRow();
}

void DictResultListView::didDraw()
{
    // The exchange lets onDrawn run once until clear resets the flag, however often drawing is
    // reported.
    if (!std::exchange(drawn_, true) && onDrawn)
        onDrawn();
    // After the frame that shows the card.
    if (afterDrawn_)
        drawDeadline_.start(kOneFrame, std::exchange(afterDrawn_, {}));
}

double DictResultListView::heightForRow(TableView&, IndexPath path)
{
    const DictResultViewModel& item = items_[path.row];
    switch (item.kind) {
    case Kind::Main: return mainCell_->rowHeight();
    // Relies on makeItems having created a cell for each section row.
    case Kind::Section: return preloadedCells_.at(item.id)->rowHeight();
    case Kind::Typos: return typosCell_->rowHeight();
    case Kind::Missing: return Metric::row;
    case Kind::NoResult: break;
    }
    return kNoResultHeight;
}

TableViewCell* DictResultListView::cellForRow(TableView&, IndexPath path)
{
    const DictResultViewModel& item = items_[path.row];
    switch (item.kind) {
    case Kind::Main: return mainCell_;
    case Kind::Section: return preloadedCells_.at(item.id);
    case Kind::Typos: return typosCell_;
    case Kind::Missing: return missingCell_;
    case Kind::NoResult: break;
    }
    return table_->dequeue<KLDictNoResultCell>("doc_text_search", kNothingFound);
}

// ---- Folding and jumping

void DictResultListView::setFolded(int row, bool folded)
{
    DictResultViewModel& item = items_[row];
    // Other rows cannot fold, which lets actionFoldAll pass every row without checking.
    if (item.kind != Kind::Section)
        return;
    item.folded = folded;
    // Saved at once, because makeItem reads the stored state again at the next rebuild.
    DictCategory::saveFoldStatus(item.id, folded);
    sectionCell(item.id)->setFolded(folded);
    // Needs the new state in item: opening a section starts the page that render left out while it
    // was folded.
    render(item);
    table_->rowHeightChanged({0, row});
    // After a single change both directions are possible again.
    mainCell_->setFoldButtonsEnabled(true, true);
}

void DictResultListView::actionFold(const QString& id)
{
    const std::optional<int> row = rowOf(id);
    if (!row)
        return;
    const bool fold = !items_[*row].folded;
    DictStatistics::logBasicEventWithType(EventType::Action, fold ? "dict_fold" : "dict_unfold", id);
    setFolded(*row, fold);
    // Opening a section brings it to the top; folding one drops any earlier wish and leaves the
    // list where it is.
    wantedAtTop_ = fold ? QString() : id;
    scrollToWantedRow();
}

void DictResultListView::actionFoldAll(bool fold)
{
    DictStatistics::logBasicEventWithType(EventType::Action, fold ? "dict_fold_all" : "dict_unfold_all");
    wantedAtTop_.clear();
    for (int row = 0; row < std::ssize(items_); ++row)
        setFolded(row, fold);
    // Must follow the loop, since each setFolded enables both buttons. After folding all, the
    // first flag is off and the second on.
    mainCell_->setFoldButtonsEnabled(!fold, fold);
}

void DictResultListView::jumpTo(int row)
{
    if (row >= std::ssize(items_))
        return;
    DictStatistics::logBasicEventWithType(EventType::Action, "dict_rapid_index_select", items_[row].id);
    // Opened before scrolling, so that the jump leads to a section with its page and not to a bare
    // title.
    if (items_[row].folded)
        setFolded(row, false);
    wantedAtTop_ = items_[row].id;
    scrollToWantedRow();
}

/// Again after each change of a height, until every page has told its own.
void DictResultListView::scrollToWantedRow()
{
    if (const std::optional<int> row = rowOf(wantedAtTop_))
        table_->scrollToRow({0, *row}, TableView::ScrollPosition::Top, true);
    // A page with a model but no report may still change its height, so the wish is kept for
    // another round. Pages without a model have nothing to report and do not hold it up.
    if (std::ranges::all_of(pages(), [](DictResultWebView* page) { return !page->hasModel() || page->report(); }))
        wantedAtTop_.clear();
}
