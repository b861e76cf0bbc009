#pragma once

#include "books/model/BookSearchResult.h"
#include "grid/GridViewProtocol.h"
#include "reader/paging/PageJumps.h"
#include "reader/paging/RememberedPlaces.h"

/// A book as pages: keeps the grid, the two section views and the book's page map in step.
///
/// Where the reader is, is what the section view on show says; the grid is told. Only while a page curls does the grid
/// lead, and then its moves are taken as turns from the present page, whatever it calls the pages.
class Pagination : public View,
                   private NRBookSectionViewDelegate,
                   private GridViewDataSourceProtocol,
                   private GridViewProtocol {
public:
    /// `paper` holds this view and the lines below the text: it is what curls.
    Pagination(NRBookInfo& book, SectionActionDelegate& actions, View& paper);
    ~Pagination() override;

    /// The current page, its number or the number of pages has changed, or a wait has begun or ended.
    std::function<void()> onChanged;

    // ---- Where the reader is, or is going

    /// Counted through the whole book.
    int currentPage() const;
    int pageCount() const;
    const Section* currentSection() const;
    /// The page on show is not yet the current one.
    bool isWaiting() const { return jumps_.pending().has_value(); }
    /// Either view is.
    bool isLoading() const;
    /// The current page is in its place, and nothing moves.
    bool isAtRest() const;
    NRBookSectionView& visiableSectionView() const { return views_.visiable(); }
    NRBookSectionView& unvisiableSectionView() const { return views_.unvisiable(); }

    /// Stores the current page. Nothing is stored until the page that was stored before has been found, nor on a
    /// section that cannot be shown.
    void saveReadProgress();

    // ---- Jumping, from where one can jump back once

    /// To the chapter that has the page, though that may have been only estimated.
    void setCurrentPage(int page);
    void showOriginalSection(const Section& original);
    void showBookmark(const Bookmark& bookmark);
    void showSearchResult(const BookSearchResult& hit);
    bool canJumpBack() const { return places_.canGoBack(); }
    void jumpBack();

    // ---- Moving

    void openAtReadProgress();
    /// Ends whatever is moving or being edited. A page that is still held falls back.
    void putAway();
    /// The page before (-1) or the next (1), with the movement of the page mode.
    void turn(int step);

    // ---- Settings, once they are stored

    void didChangeFontSize(int former);
    void didChangePageMode();
    void refreshSkin(QColor paper);
    void refreshBookmark();
    void removeHighlightKeyword();

private:
    void bookSectionViewDidFinishedLoad(NRBookSectionView& view) override;
    void bookSectionViewDidChange(NRBookSectionView& view) override;
    void bookSectionViewDidScroll(NRBookSectionView& view) override;
    void bookSectionViewWantsTurn(NRBookSectionView&, int step) override { turn(step); }
    void bookSectionViewDidEndScrollAnimation(NRBookSectionView&) override { preLoadSoon(); }
    void bookSectionViewReadableJump(NRBookSectionView&, const QString& originalId) override;

    int numberOfCellsInGridView(GridView&) override { return cellCount_; }
    GridViewCell* gridViewCellAtIndex(GridView&, int index) override;
    void gridViewLayoutCell(GridView&, GridViewCell& cell, int index) override;
    int gridViewMaxReuseCountForIdentifiy(GridView&, const QString&) override { return 0; }
    float plotratioXInGridView(GridView&) override { return 1e8; }
    float plotratioYInGridView(GridView&) override { return 1e8; }
    bool gridViewSupportLongPressAtIndex(GridView&, int) override { return false; }
    void gridViewPageScrolledFrom(GridView&, int oldPage, int newPage) override;
    void animationFinished(GridView&) override;
    /// A corner may be held for a while before it is pulled.
    bool gridViewShouldRecognizeSimultaneously(GridView&, const Gesture&, const Gesture&) override { return true; }
    void snapshotGridView(GridView&, std::function<void(QImage)> answer) override;

    static bool curls();
    void resetGridView();
    void alignGrid();
    void seatVisiableView();
    void jumpTo(const Destination& destination);
    std::optional<Destination> destinationOfPage(int page) const;
    std::optional<Destination> destinationOf(const BookPosition& remembered) const;
    void arrived();
    void answerSnapshots();
    void updateBookPagesUseSectionView(const NRBookSectionView& view);
    void preLoadSoon();

    NRBookInfo& book_;
    GridView* gridView_;
    SectionViews views_;
    PageJumps jumps_;
    RememberedPlaces places_;
    /// As the grid knows them. They are left alone during a curl, though a section may be measured meanwhile.
    int cellCount_ = 0;
    int gridPage_ = 0;
    bool isAligningGrid_ = false;
    bool isLastDirectionToFront_ = false;
    std::vector<std::function<void(QImage)>> snapshotsWanted_;
    Timer preLoading_;
};
