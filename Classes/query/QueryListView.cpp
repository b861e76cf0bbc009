/*
 * Fills one table with either suggestions or history, depending on whether `input_` is empty;
 * selection, deletion and logging test the same field. `showFor` is the entry: suggestions are
 * looked up and set at once, while history is read on a work queue in two batches that are
 * appended as they come. `rows_` backs all the table's callbacks, so it is changed before the
 * table is told to reload, insert or delete. A deletion leaves the list at once, and the list is
 * read anew if the database refuses.
 */
#include "query/QueryListView.h"

#include "core/NotificationCenter.h"
#include "core/WorkQueues.h"
#include "database/KLDictHistory.h"
#include "lookup/KLDictQuerier.h"
#include "query/KLDictNoResultCell.h"
#include "query/KLSuggestCell.h"
#include "query/KLWikiCell.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "ui/controls/TextField.h"
#include "ui/desktop/OnScreenKeyboard.h"
#include "ui/screens/Toast.h"
#include "util/Notifications.h"

#include <QKeyEvent>

namespace {

constexpr int kFirstWords = 50;

/// When no word begins with the text: what it may stand for.
KLDictQuerier::Words wordsFor(const QString& text)
{
    KLDictQuerier& querier = KLDictQuerier::sharedInstance();
    if (KLDictQuerier::Words words = querier.getSuggestionByInput(text); !words.empty())
        return words;
    // Tried only after the suggestions came back empty; the typo search comes last, when this
    // finds nothing either.
    const std::optional<KLDictWord> meant = querier.definitionOfText(text);
    return meant ? KLDictQuerier::Words{*meant} : querier.typos(text);
}

} // namespace

QueryListView::QueryListView(TextField* field) : field_(field)
{
    setDelegate(this);
    setBackgroundColor(Color::page);
    field_->onKey = [this](const QKeyEvent& key) { return steer(key); };
}

void QueryListView::preloadCells()
{
    // The dummy rows below end in an empty list, so rows already on show must not be touched.
    if (!rows_.empty())
        return;
    KLSuggestCell::warmUp();
    // Rows enough for the current height, rounded up, and one more for a list scrolled to between
    // two rows. The view needs its height before this call.
    setRows(std::vector<Row>(qCeil(height() / Metric::row) + 1));
    layoutIfNeeded();
    setRows({});
}

void QueryListView::showFor(const QString& text)
{
    // Reads started by an earlier call are bound to `loading_`. Renewing it first keeps their rows
    // out of the list that is built now.
    loading_.renewLifetime();
    input_ = text.trimmed();
    if (!input_.isEmpty())
        return showSuggestions();

    showHistory();
}

void QueryListView::showSuggestions()
{
    // The index answers within a frame, so the rows are there with the letter, and no answer can come late.
    const bool hasIndex = DictSettings::sharedInstance().queryLanguage() == QueryLanguage::English;
    std::vector<Row> rows;
    if (hasIndex) {
        for (const KLDictWord& word : wordsFor(input_))
            rows.push_back({Row::Kind::Word, word.word, word.trs});
    }
    // Without an index the typed text is the only word there is to offer, so it appears even if
    // `fillsEmptyList` is false.
    if (rows.empty() && (fillsEmptyList || !hasIndex))
        rows.push_back({Row::Kind::Word, input_});
    // The position after the first row exists only in a list that is not empty. Row 0 is thus
    // always a word, on which `didSelectRow` relies.
    if (!rows.empty() && Servers::isConfigured())
        rows.insert(rows.begin() + 1, {Row::Kind::Wiki, input_});
    setRows(std::move(rows));
}

void QueryListView::showHistory()
{
    // Removes the suggestions at once, and lets the first batch start at row 0.
    setRows({});
    const auto read = [](int skipped, int most) { return [=] { return readHistory(skipped, most); }; };
    const auto add = [this](std::vector<Row> rows) {
        // Taken before the rows are appended: with 50 rows present, the second batch is inserted
        // from row 50.
        const int first = int(rows_.size());
        rows_.insert(rows_.end(), std::move_iterator(rows.begin()), std::move_iterator(rows.end()));
        insertRows({0, first}, int(rows.size()), false);
        sayIfEmpty();
    };
    // After years there are tens of thousands: the first screens do not wait for the rest, which joins them below.
    workQueue().run(loading_, read(0, kFirstWords), add);
    workQueue().run(loading_, read(kFirstWords, KLDictHistory::kAll), add);
}

std::vector<QueryListView::Row> QueryListView::readHistory(int skipped, int most)
{
    std::vector<Row> rows;
    for (const DictQueryHistoryItem& item : KLDictHistory::sharedInstance().getDictHistory(skipped, most)) {
        // Encyclopedia terms share the history with words and are told apart by this prefix, which
        // `commitDelete` puts back.
        if (item.displayWord.startsWith(kWikiTermPrefix))
            rows.push_back({Row::Kind::Wiki, item.displayWord.mid(kWikiTermPrefix.size())});
        else
            rows.push_back({Row::Kind::Word, item.displayWord, item.definition});
    }
    return rows;
}

void QueryListView::sayIfEmpty()
{
    if (rows_.empty() && fillsEmptyList)
        setRows({{Row::Kind::NoHistory}});
}

void QueryListView::setRows(std::vector<Row> rows)
{
    rows_ = std::move(rows);
    setContentInset({0, 0, 0, OnScreenKeyboard::isShowing() ? Metric::inputBar : 0});
    // `sayIfEmpty` sets the NoHistory row alone, so a look at the first row is enough.
    const bool saysEmpty = !rows_.empty() && rows_.front().kind == Row::Kind::NoHistory;
    setSeparator(saysEmpty ? Color::clear : Color::pageSeparator, 0);
    reloadData();
    scrollToTop(false);
}

bool QueryListView::steer(const QKeyEvent& key)
{
    const bool moves = key.key() == Qt::Key_Up || key.key() == Qt::Key_Down;
    // Without a current row Return is not taken here.
    const bool chooses = (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) && currentRow();
    // While text is being composed, arrows and Return belong to the input method. `keyPressed`
    // stands last because it acts on the list.
    return isShowing() && !field_->isComposing() && (moves || chooses) && keyPressed(key);
}

double QueryListView::heightForRow(TableView&, IndexPath path)
{
    // The notice takes the whole visible height above the inset, as the only row.
    return rows_[path.row].kind == Row::Kind::NoHistory ? height() - contentInset().bottom() : Metric::row;
}

TableViewCell* QueryListView::cellForRow(TableView&, IndexPath path)
{
    const Row& row = rows_[path.row];
    if (row.kind == Row::Kind::NoHistory)
        return dequeue<KLDictNoResultCell>("clock", "无任何查词历史");
    if (row.kind == Row::Kind::Wiki) {
        auto* cell = dequeue<KLWikiCell>();
        cell->showTerm(row.text);
        return cell;
    }
    auto* cell = dequeue<KLSuggestCell>();
    // With "apple" typed, "Apple" counts as the exact match and is set in bold.
    cell->showWord(row.text, row.definition, row.text.compare(input_, Qt::CaseInsensitive) == 0);
    return cell;
}

bool QueryListView::canSelectRow(TableView&, IndexPath path)
{
    return rows_[path.row].kind != Row::Kind::NoHistory;
}

void QueryListView::didSelectRow(TableView&, IndexPath path)
{
    // A copy, since a handler called below may refill the list and invalidate a reference into
    // `rows_`.
    const Row row = rows_[path.row];
    const bool isWiki = row.kind == Row::Kind::Wiki;
    NotificationCenter::post(Notifications::kSignificantEvent);
    field_->endEditing();
    if (!input_.isEmpty()) {
        DictStatistics::logBasicEventWithType(EventType::Action, "dict_suggest_click", isWiki ? "wiki" : "dict");
        if (isWiki)
            DictStatistics::logBasicQueryEvent(row.text, "wiki_query", "suggest");
    }
    // Applies to suggestions only; the first row of the history goes to `onWord` or `onWiki`.
    if (path.row == 0 && !input_.isEmpty() && onFirstSuggestion)
        onFirstSuggestion(row.text);
    else if (const auto& open = isWiki ? onWiki : onWord)
        open(row.text);
}

bool QueryListView::canDeleteRow(TableView& table, IndexPath path)
{
    return input_.isEmpty() && canSelectRow(table, path);
}

void QueryListView::commitDelete(TableView&, IndexPath path)
{
    const Row& row = rows_[path.row];
    // Built before the erase below, which invalidates `row`. The prefix is restored so that the
    // item names the entry as it is stored.
    const DictQueryHistoryItem item{row.kind == Row::Kind::Wiki ? kWikiTermPrefix + row.text : row.text, {}};
    workQueue().run(
        this, [item] { return item.deleteFromDB(); },
        [this](bool deleted) {
            if (deleted)
                return;
            Toast::show("删除失败");
            // The row has already left the list by now; reading the history anew brings it back.
            showFor(input_);
        });
    // The row count must have dropped before the table hears of the deletion.
    rows_.erase(rows_.begin() + path.row);
    deleteRow(path);
    // Once the last entry is gone, the notice takes its place.
    sayIfEmpty();
}

void QueryListView::scrollViewWillBeginDragging(ScrollView&)
{
    // A real keyboard is in nobody's way, and the word may not be finished.
    if (OnScreenKeyboard::isShowing())
        field_->endEditing();
}
