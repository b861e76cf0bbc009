#pragma once

#include "readerchrome/NRBookControllerInfoSource.h"
#include "readerchrome/util/CommonViewController.h"
#include "ui/lists/TableView.h"

#include <variant>

class Button;
class Label;
class NRBookCatalogController;
class PBCustomSegmentedControl;
class StateView;

class NRBookCatalogDelegate {
public:
    virtual ~NRBookCatalogDelegate() = default;

    /// A section was chosen, which is null if the book no longer has it. True closes the screen, as it does for a
    /// bookmark, by `catalogControllerContinueButtonPressed`.
    virtual bool catalogControllerPageIndexSelected(NRBookCatalogController&, int page, const Section* originalSection)
    {
        return false;
    }
    virtual bool catalogControllerBookmarkSelected(NRBookCatalogController&, const Bookmark&) { return false; }
    /// Take the screen away: its button, a swipe to the left, Escape, or a jump.
    virtual void catalogControllerContinueButtonPressed(NRBookCatalogController&) {}
    virtual void catalogControllerUpdateButtonPressed(NRBookCatalogController&) {}
};

/// A book's table of contents, and its bookmarks.
///
/// The reading screen slides `frameView()` in itself, between `beginAppearance` and `endAppearance`. Every appearance
/// begins with the contents, at the section being read.
class NRBookCatalogController : public CommonViewController, private TableViewDelegate {
public:
    enum class ShowType { Contents, Bookmarks };

    NRBookCatalogController(NRBookControllerInfoSource& infoSource, NRBookCatalogDelegate* catalogDelegate);

    ShowType showType() const { return showType_; }
    void setShowType(ShowType type);
    /// `jump` brings the section being read to the middle. This and `refreshSkin` cost nothing before the first show.
    void reloadDataAndNeedJump(bool jump);
    void refreshSkin();

    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;

private:
    /// A copy, so that the list outlives a change of the book until it is reloaded.
    struct Row {
        std::variant<Section, Bookmark> place;
        /// Counted through the book.
        int page = 0;
        bool isBeingRead = false;
    };

    int numberOfRows(TableView&, int section) override { return int(rows_.size()); }
    double heightForRow(TableView&, IndexPath) override;
    TableViewCell* cellForRow(TableView&, IndexPath) override;
    void didSelectRow(TableView&, IndexPath) override;

    void buildTop();
    void showUpdateOffer();
    bool select(const Row& row);
    void listContents(const NRBookInfo& book, PageLayout layout);
    void listBookmarks(const NRBookInfo& book, PageLayout layout);

    NRBookControllerInfoSource& infoSource_;
    NRBookCatalogDelegate& catalogDelegate_;
    ShowType showType_ = ShowType::Contents;
    std::vector<Row> rows_;

    Label* title_ = nullptr;
    Button* buttonContinue_ = nullptr;
    Button* buttonRefresh_ = nullptr;
    Button* buttonUpdate_ = nullptr;
    PBCustomSegmentedControl* segmentControl_ = nullptr;
    TableView* tableView_ = nullptr;
    StateView* noBookmarkView_ = nullptr;
};
