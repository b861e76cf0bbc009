/*
 * Runs the store search as one table whose content depends on mode_. Typing leads through
 * textDidChange to searchRecommend after a pause, and submitting leads through invokeQuery to
 * searchWord and handleSearchResult. The timer and the requests are bound to question_, and
 * abandonQuestion renews it before a new step, so at most one question is open. Answers fill
 * hotSuggestions_, recommendations_ or books_, and show() then switches the table to the matching
 * list.
 */
#include "store/catalogue/BSSearchViewController.h"

#include "kit/widgets/StateView.h"
#include "query/IndexQueryInputView.h"
#include "stats/DictStatistics.h"
#include "store/list/BooksCell.h"
#include "store/parts/StoreFailure.h"
#include "store/parts/StoreItem.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextField.h"
#include "ui/screens/Toast.h"

namespace {

constexpr std::chrono::seconds kTypingPause{2};
constexpr int kResultsAPage = 10;
constexpr qsizetype kMostWords = 50;

/// The server cannot take these characters, however they are escaped.
QString searchable(QString text)
{
    // Works on a copy: the field keeps what was typed, while say "hi" [1] is sent as say hi 1.
    return text.remove('[').remove(']').remove('"');
}

QStringList titlesOf(const QJsonValue& reply)
{
    QStringList titles;
    // Entries without a title are passed over and do not count towards the limit. A reply that is
    // no array gives an empty list, so callers check isArray() first to tell a failure from no
    // words.
    for (const QJsonValue& entry : reply.toArray()) {
        if (const QString title = entry["title"].toString(); !title.isEmpty() && titles.size() < kMostWords)
            titles.append(title);
    }
    return titles;
}

class KLBSearchTableViewCell : public TableViewCell {
public:
    void show(const QString& text, QColor color)
    {
        textLabel()->setStyle(Type::input);
        textLabel()->setText(text);
        textLabel()->setTextColor(color);
    }
};

} // namespace

BSSearchViewController::BSSearchViewController() : failure_(own<StateView>())
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    books_.onChanged = [this] {
        // Downloads can change rows at any time, but the other modes do not draw from books_ and
        // need no reload.
        if (mode_ == Mode::Results)
            tableView()->reloadData();
    };
}

void BSSearchViewController::viewDidLoad()
{
    BSTableViewController::viewDidLoad();
    view()->setBackgroundColor(Color::bar);
    tableView()->setBackgroundColor(Color::page);
    view()->addSubview(failure_);
    inputView_ = view()->add<IndexQueryInputView>(IndexQueryInputView::Kind::WithoutLanguageButton);
    inputView_->setOrigin({0, Metric::statusBar});
    inputView_->delegate = this;
}

void BSSearchViewController::viewDidLayoutSubviews()
{
    const QRectF below = view()->bounds().adjusted(0, inputView_->frame().bottom(), 0, 0);
    tableView()->setFrame(below);
    failure_->setFrame(below);
}

void BSSearchViewController::viewDidAppear(bool animated)
{
    BSTableViewController::viewDidAppear(animated);
    // The exchange clears the flag, so the keyboard comes up on the first appearance and stays
    // down when the screen is returned to from an item.
    if (std::exchange(shouldShowKeyboard_, false))
        inputView_->becomeFirstResponder();
}

void BSSearchViewController::registerNotifications()
{
    BSTableViewController::registerNotifications();
    books_.followDownloads(whileActive());
}

bool BSSearchViewController::keyPressed(const QKeyEvent& key)
{
    // The input view gets the key first; the base class sees it if it was not taken.
    return inputView_->textView()->takeSearchKey(key, wasAsked_) || BSTableViewController::keyPressed(key);
}

// ---- Asking

void BSSearchViewController::requestData()
{
    abandonQuestion();
    startWaiting();
    const QUrl url = BSUtils::actRequestUrl("suggest", {}, BSUtils::Host::Regular);
    StoreClient::getJson(question_, url, [this](const StoreReply& reply) {
        stopWaiting();
        if (!reply.value.isArray())
            return showStoreFailure(*failure_, reply, [this] { requestData(); });
        hotSuggestions_ = titlesOf(reply.value);
        tableView()->reloadData();
    });
}

void BSSearchViewController::abandonQuestion()
{
    // Renewing the lifetime drops the pending timer and replies. A dropped reply cannot run its
    // own stopWaiting, which is why the waiting state is ended here, and why callers start waiting
    // after this call and not before.
    question_.renewLifetime();
    stopWaiting();
    failure_->setHidden(true);
}

void BSSearchViewController::textDidChange(const QString& text)
{
    abandonQuestion();
    wasAsked_ = false;
    // Each change restarts the pause: if "ab" becomes "abc" within two seconds, "abc" alone is
    // looked up. Until the answer comes the list stays as it was.
    if (!text.isEmpty())
        return MainQueue::after(question_, kTypingPause, [this, text] { searchRecommend(text); });
    show(Mode::HotSearches);
    // Hot words are kept once loaded, so clearing the field shows them without a request. They are
    // asked for again if an earlier attempt failed or brought none.
    if (hotSuggestions_.isEmpty())
        requestData();
}

void BSSearchViewController::searchRecommend(const QString& text)
{
    const QUrl url = BSUtils::actRequestUrl("suggest", {{"q", searchable(text)}}, BSUtils::Host::Regular);
    StoreClient::getJson(question_, url, [this](const StoreReply& reply) {
        // Suggestions are an extra, so a failure gives a passing message and leaves the list in
        // place, unlike requestData and searchWord, which cover the list and offer to try again.
        if (!reply.value.isArray())
            return Toast::show(describeStoreFailure(reply));
        recommendations_ = titlesOf(reply.value);
        show(recommendations_.isEmpty() ? Mode::NoResult : Mode::Suggestions);
    });
}

void BSSearchViewController::invokeQuery(const QString& text)
{
    searchWord(text, Search::List);
    wasAsked_ = true;
    inputView_->resignFirstResponder();
}

void BSSearchViewController::searchWord(const QString& word, Search search)
{
    abandonQuestion();
    startWaiting();
    // Opening a suggestion needs just the first hit, so one item is requested; a list asks for 10.
    // The same number caps what is read from the reply.
    const int length = search == Search::OpenFirst ? 1 : kResultsAPage;
    const BSRequestMethod method{"search", {{"q", searchable(word)}, {"start", "0"}, {"len", QString::number(length)}}};
    const auto receive = [=, this](const StoreReply& reply) {
        stopWaiting();
        if (reply.value.isObject())
            handleSearchResult(BSMsgDomain(reply.value).items(length), search);
        else
            showStoreFailure(*failure_, reply, [=, this] { searchWord(word, search); });
    };
    StoreClient::call(question_, method, receive, BSUtils::Host::Regular);
}

void BSSearchViewController::handleSearchResult(const QList<BSMsgLibInfo>& found, Search search)
{
    if (found.isEmpty())
        show(Mode::NoResult);
    else if (search == Search::List)
        books_.replace(found, Owner(question_).guard([this] { show(Mode::Results); }));
    else if (isActive())
        viewBookDetail(found.first());
}

void BSSearchViewController::invokeCancel()
{
    dissmissSelfAnimated();
}

void BSSearchViewController::viewBookDetail(const BSMsgLibInfo& info)
{
    DictStatistics::logBasicCarvileEventWithType(EventType::Action, "listtoBookinfo", {}, info.id());
    openStoreItem(*this, info);
}

// ---- The list

void BSSearchViewController::show(Mode mode)
{
    // The mode is set before the reload, because the row count, heights, header and cells are all
    // chosen by it.
    mode_ = mode;
    tableView()->reloadData();
    tableView()->scrollToTop(false);
}

int BSSearchViewController::numberOfRows(TableView&, int)
{
    // NoResult has one row, which carries the message. canSelectRow refuses it, so didSelectRow
    // does not look up a word that may not exist.
    return mode_ == Mode::NoResult ? 1 : mode_ == Mode::Results ? books_.size() : int(words().size());
}

double BSSearchViewController::heightForRow(TableView&, IndexPath)
{
    return mode_ == Mode::Results ? BooksCell::kHeight : Metric::row;
}

QString BSSearchViewController::titleForHeader(TableView&, int)
{
    return mode_ == Mode::HotSearches && !hotSuggestions_.isEmpty() ? "大家都在找" : "";
}

TableViewCell* BSSearchViewController::cellForRow(TableView& table, IndexPath path)
{
    if (mode_ == Mode::Results) {
        auto* cell = table.dequeue<BooksCell>();
        // The handler takes a copy of info, so that a later change to books_ cannot make the
        // button open another item.
        cell->showRow(books_[path.row], [this, info = books_[path.row].info] { viewBookDetail(info); });
        return cell;
    }
    auto* cell = table.dequeue<KLBSearchTableViewCell>();
    if (mode_ == Mode::NoResult)
        cell->show("没有您要搜索的结果", Color::hint);
    else
        cell->show(words()[path.row], Color::text);
    return cell;
}

void BSSearchViewController::didSelectRow(TableView&, IndexPath path)
{
    if (mode_ == Mode::Results)
        return viewBookDetail(books_[path.row].info);
    const QString word = words()[path.row];
    if (mode_ == Mode::Suggestions)
        return searchWord(word, Search::OpenFirst);
    // The text goes in before the query. textDidChange abandons the open question and clears
    // wasAsked_, so a change reported after invokeQuery would undo the search.
    inputView_->setText(word);
    invokeQuery(word);
}

void BSSearchViewController::scrollViewWillBeginDragging(ScrollView&)
{
    inputView_->resignFirstResponder();
}
