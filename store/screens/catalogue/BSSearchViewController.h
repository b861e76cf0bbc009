#pragma once

#include "kit/screens/BSTableViewController.h"
#include "query/IndexQueryInputViewDelegate.h"
#include "store/list/BookRows.h"

class IndexQueryInputView;
class StateView;
struct StoreReply;

/// Searches the store. Its list shows what others look for, then suggestions for what is typed, then the results.
///
/// Whatever a person does drops the answers to what they did before.
class BSSearchViewController : public BSTableViewController, private IndexQueryInputViewDelegate {
public:
    BSSearchViewController();

    bool keyPressed(const QKeyEvent& key) override;

protected:
    void viewDidLoad() override;
    void viewDidAppear(bool animated) override;
    void viewDidLayoutSubviews() override;
    void registerNotifications() override;
    void requestData() override;

private:
    enum class Mode { HotSearches, Suggestions, Results, NoResult };
    /// A suggestion stands for one item, so its search opens that.
    enum class Search { List, OpenFirst };

    void show(Mode mode);
    void abandonQuestion();
    void searchRecommend(const QString& text);
    void searchWord(const QString& word, Search search);
    void handleSearchResult(const QList<BSMsgLibInfo>& found, Search search);
    void viewBookDetail(const BSMsgLibInfo& info);
    const QStringList& words() const { return mode_ == Mode::HotSearches ? hotSuggestions_ : recommendations_; }

    void textDidChange(const QString& text) override;
    void invokeQuery(const QString& text) override;
    void invokeCancel() override;

    int numberOfRows(TableView&, int) override;
    double heightForRow(TableView&, IndexPath) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    QString titleForHeader(TableView&, int) override;
    bool canSelectRow(TableView&, IndexPath) override { return mode_ != Mode::NoResult; }
    void didSelectRow(TableView&, IndexPath path) override;
    void scrollViewWillBeginDragging(ScrollView&) override;

    IndexQueryInputView* inputView_ = nullptr;
    StateView* failure_;
    Mode mode_ = Mode::HotSearches;
    QStringList hotSuggestions_;
    QStringList recommendations_;
    BookRows books_;
    bool shouldShowKeyboard_ = true;
    /// The store was searched for the text, so that the next word takes its place.
    bool wasAsked_ = false;
    /// The words or the results that are being waited for.
    Lifetime question_;
};
