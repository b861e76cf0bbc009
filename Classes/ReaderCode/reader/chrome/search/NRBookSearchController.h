#pragma once

#include "readerchrome/util/CommonViewController.h"
#include "readermodel/NRBookInfo.h"
#include "ui/lists/TableView.h"

class Button;
class Label;
class NRBookSearchController;
class TextField;

class NRBookSearchDelegate {
public:
    virtual ~NRBookSearchDelegate() = default;

    virtual NRBookInfo* bookInfoForBookSearchController(NRBookSearchController&) = 0;
    /// The screen dismisses itself after this one, and before the next.
    virtual void bookSearchControllerSearchResultSelected(NRBookSearchController&, const BookSearchResult&) {}
    virtual void bookSearchControllerCancelled(NRBookSearchController&) {}
};

/// Searches the whole book on a worker and lists the hits as they come. To be presented, and kept: it shows its last
/// hits again.
///
/// Hits name sections, not pages, so measuring a section or changing the font size is no reason to search again.
class NRBookSearchController : public CommonViewController, private TableViewDelegate {
public:
    explicit NRBookSearchController(NRBookSearchDelegate& searchDelegate);

    /// Searches anew for what stands in the field, when the book's text has changed.
    void reloadData();
    void refreshSkin();
    /// The hits so far stay; asking for the same words again starts over.
    void stopSearch();

    const std::vector<BookSearchResult>& resultArray() const { return resultArray_; }
    bool isSearching() const { return isSearching_; }

    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    bool keyPressed(const QKeyEvent& key) override;

private:
    int numberOfRows(TableView&, int section) override { return int(resultArray_.size()); }
    double heightForRow(TableView&, IndexPath) override;
    TableViewCell* cellForRow(TableView&, IndexPath) override;
    void didSelectRow(TableView&, IndexPath) override;
    void scrollViewWillBeginDragging(ScrollView&) override;

    void buildTopBar();
    void editKeyword();
    void returnPressed();
    void localSearch();
    void localSearchInBackground(std::shared_ptr<const SectionPages> pages, const QString& keyword);
    void appendResults(const std::vector<BookSearchResult>& hits);
    /// Without `isWhole`, the book has more hits than are listed.
    void searchFinished(bool isWhole = true);
    void webButtonAction();

    NRBookSearchDelegate& searchDelegate_;
    /// The keyword of the hits on show.
    std::optional<QString> searchingString_;
    std::vector<BookSearchResult> resultArray_;
    bool isSearching_ = false;

    View* topBar_ = nullptr;
    View* topLine_ = nullptr;
    TextField* searchField_ = nullptr;
    Button* cancelButton_ = nullptr;
    Button* localButton_ = nullptr;
    Button* webButton_ = nullptr;
    TableView* tableview_ = nullptr;
    Label* countLabel_ = nullptr;
    Lifetime search_;
};
