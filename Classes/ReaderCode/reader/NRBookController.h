#pragma once

#include "reader/screen/SelectionActions.h"
#include "readerchrome/contents/NRBookCatalogController.h"
#include "readerchrome/overlay/NRBookOperateController.h"
#include "readerchrome/search/NRBookSearchController.h"

class BookUpdatePanel;
class PageArea;
class PageFooter;
class Pagination;
class Spinner;

/// The reading screen. It lays out the paper, and passes on what the overlay, the contents and the search ask for.
class NRBookController : public CommonViewController,
                         private NRBookControllerInfoSource,
                         private NRBookOperateDelegate,
                         private NRBookCatalogDelegate,
                         private NRBookSearchDelegate {
public:
    /// Null when the library has no such book, or none that has pages.
    static std::shared_ptr<NRBookController> forBook(const QString& bookId, bool isPreview = false);
    NRBookController(Column column, std::unique_ptr<NRBookInfo> bookInfo);
    ~NRBookController() override;

    NRBookInfo& bookInfo() const { return *bookInfo_; }
    Pagination& pagination() const { return *pagination_; }
    BookUpdatePanel& updatePanel() const { return *viewUpdating_; }

    /// The page with the app's caption below it.
    void shareSnappedImage(Owner owner, std::function<void(const QImage&)> done);

    // ---- Nothing calls these yet

    /// The text on its paper, without title and number.
    void snapGridViewWithBackground(Owner owner, std::function<void(const QImage&)> done);
    /// The page with whatever lies on it.
    void snapViewPage(Owner owner, std::function<void(const QImage&)> done);
    void onShowUserProcotol();
    /// `time` is in milliseconds since 1970.
    static bool isExpired(qint64 time);

    bool allowsSwipeBack() const override { return false; }
    bool goBack() override;

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    void willRelease() override;
    bool keyPressed(const QKeyEvent& key) override;

private:
    NRBookInfo* infoSourceForBookInfo() override { return bookInfo_.get(); }
    const Column& infoSourceForBookColumn() override { return column_; }
    bool infoSourceForIsPreview() override { return bookInfo_->isPreview(); }
    bool infoSourceForIsLoading() override;
    bool infoSourceForIsVisiableLoading() override { return infoSourceForIsLoading(); }
    int infoSourceForCurrentPageIndex() override;
    const Section* infoSourceForCurrentSection() override;
    bool infoSourceCanJumpBack() override;

    void operateControllerBackgroundTouched(Overlay&) override { setPagesFullScreen(true); }
    void operateControllerActionSwipe(Overlay&, SwipeGesture::Direction direction) override;
    void operateControllerActionButtonBack(Overlay&) override { leave(); }
    void operateControllerActionButtonCatalog(Overlay&) override;
    void operateControllerActionButtonSearch(Overlay&) override;
    void operateControllerActionButtonShare(Overlay&) override;
    void operateControllerActionButtonBookDetail(Overlay&) override;
    void operateControllerBookmarkOperated(Overlay&) override;
    void operateControllerJumpToPageIndex(Overlay&, int page) override;
    void operateControllerJumpBack(Overlay&) override;
    void operateControllerDidChangeFontSize(Overlay&, int from, int to) override;
    void operateControllerDidChangePageMode(Overlay&, PageMode, PageMode) override;
    void operateControllerActionThemeChanged(Overlay&, const QString&, const QString&) override { refreshSkin(); }

    bool catalogControllerPageIndexSelected(NRBookCatalogController&, int page, const Section* original) override;
    bool catalogControllerBookmarkSelected(NRBookCatalogController&, const Bookmark& bookmark) override;
    void catalogControllerContinueButtonPressed(NRBookCatalogController&) override { slideCatalog(false); }
    void catalogControllerUpdateButtonPressed(NRBookCatalogController&) override { updateBook("已是最新版本"); }

    NRBookInfo* bookInfoForBookSearchController(NRBookSearchController&) override { return bookInfo_.get(); }
    void bookSearchControllerSearchResultSelected(NRBookSearchController&, const BookSearchResult& hit) override;
    void bookSearchControllerCancelled(NRBookSearchController&) override;

    void makePagination();
    void updateBook(const QString& ifNone);
    void reloadBookIfReplaced();
    void refreshSkin();
    void refreshPageIndexIndicators();
    /// True if the place is one for turning pages.
    bool tappedLocation(QPointF point);
    void turn(int step);
    void setPagesFullScreen(bool fullScreen, bool animated = true);
    void slideCatalog(bool inSight);
    void saveReadProgress();
    void leave();

    Column column_;
    std::unique_ptr<NRBookInfo> bookInfo_;
    SelectionActions actions_;
    std::shared_ptr<NRBookOperateController> controllerOperate_;
    std::shared_ptr<NRBookCatalogController> catalogController_;
    std::shared_ptr<NRBookSearchController> searchController_;

    PageArea* viewPages_ = nullptr;
    /// The page as it curls, and as it is shared.
    View* paper_ = nullptr;
    Pagination* pagination_ = nullptr;
    PageFooter* footer_ = nullptr;
    Spinner* indicatorViewLoading_ = nullptr;
    BookUpdatePanel* viewUpdating_ = nullptr;
    /// A highlight that begins or ends inside a hit cuts it in two, and the later ones are numbered anew.
    bool hitsAreStale_ = false;
    Timer saving_;
};
