#pragma once

#include "kit/screens/BSTableViewController.h"
#include "store/list/BookRows.h"

class RefreshTableHeaderView;
class StateView;
struct StoreReply;

/// Which items a list shows, and what stands above them. All may be empty.
struct BookListing {
    QString bookCategory;
    QString navigationTitle;
    /// Shown under the picture, if there is one.
    QString bookDescription;
    QString imageHrefs;
};

/// The items of one category, twenty at a time.
class BSBookListViewController : public BSTableViewController {
public:
    explicit BSBookListViewController(BookListing listing);

    /// What a row's item can be made to do without its page. Nothing calls them yet: a row leads to the page.
    void download(const Book& book);
    void openBook(const Book& book);

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void requestData() override;

private:
    int numberOfRows(TableView&, int) override { return books_.size(); }
    double heightForRow(TableView&, IndexPath) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;
    void scrollViewDidScroll(ScrollView&) override;
    void scrollViewDidEndDragging(ScrollView&, bool) override;

    void receive(const StoreReply& reply);
    void showPage(bool hasMore);
    void showFailure(const StoreReply& reply);
    void endLoading(bool canPull);
    View* makeHeader();

    const BookListing listing_;
    BookRows books_;
    /// The entries that have come, which may be more than the rows.
    int nextStart_ = 0;
    bool isLoading_ = false;
    StateView* state_ = nullptr;
    RefreshTableHeaderView* bottomView_ = nullptr;
    View* retry_ = nullptr;
};
