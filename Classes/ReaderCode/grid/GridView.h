#pragma once

#include "grid/FlipPageModel.h"
#include "grid/GridViewProtocol.h"

#include <QMarginsF>

class EAGLView;
class GridRoles;
class ScrollView;

/// Cells from a data source, in rows and columns on pages that slide, flip or curl.
///
/// It shows nothing before its first reload. The current page and its cells always change inside the call that asks
/// for it; what a person sees follows, and ends with the delegate's `animationFinished`.
///
/// The reader turns a book's pages with it: pages of one cell, reloads, moves to a page, swipes and drawn turns. The
/// rest is complete, but so far only tests and the gallery use it: rows, columns and custom layouts, changes of single
/// cells and their reuse, cells prepared ahead, pulls beyond the ends, and cells that are tapped or dragged.
class GridView : public GridViewCell {
public:
    static inline const QString kMemoryWarning = "MemoryWarning";

    GridView();
    /// Asks for its cells at the first layout pass, without a reload.
    explicit GridView(const QRectF& frame);
    /// Tells the delegate nothing, not even in the middle of a turn.
    ~GridView() override;

    GridViewDataSourceProtocol* dataSource = nullptr;
    GridViewProtocol* gridViewDelegate = nullptr;

    // ---- Cells

    void reloadData() { reloadDataToPage(0); }
    /// Drops every cell and cuts any turn short.
    void reloadDataToPage(int page);
    /// `passCount` pages, seven at most, are seen to pass. The reload waits for a picture of the old page.
    void reloadDataWithPageAnimation(PageAnimation animation, int passCount, int page = 0);
    /// Lays out anew at the next layout pass; `load` then prepares the neighbours, `reload` drops the cells now.
    void reflushWithLoad(bool load, bool reload);
    void setNeedReflush() { reflushWithLoad(false, false); }
    void reflushIfNeeded() { layoutIfNeeded(); }

    /// The data source must answer the new count already; if it does not add up, the grid reloads where it is. The
    /// current page keeps its number, and a turn goes on.
    void insertCellAtIndexs(const QList<int>& newIndexes, bool animated = false);
    void deleteCellAtIndexs(const QList<int>& oldIndexes, bool animated = false);
    void reloadCellAtIndexs(const QList<int>& indexes, bool animated = false);
    void moveCellFromIndex(int from, int to, bool animated = false);

    int numberOfCells() const;
    /// Null unless the grid holds a cell for the index.
    GridViewCell* getCellIndex(int index);
    int indexOfCell(const GridViewCell& cell) const { return cell.indexNumber; }
    /// -1 beside the cells. The point is in the grid.
    int cellIndexAtPoint(QPointF point) const;
    QList<int> indexsForVisibleCells() const;
    QList<int> indexsForCacheCells() const;

    GridViewCell* dequeueReusableCellWithIdentifier(const QString& identifiy);
    int reuseCountForIdentifiy(const QString& identifiy) const;
    int reuseCount() const;

    // ---- Pages

    int numberOfPages() const;
    int getCurPage() const;
    /// Kept within the pages. An animated move first brings a running one to its end, so no call is lost. A jump
    /// happens beneath a drawn turn and lets it go on. A page that has not been pictured yet changes without a turn.
    void setPage(int page, bool animated = false);
    /// A slide or a turn is under way.
    bool isAnimation() const;
    /// Brings it to its end now, with its `animationFinished`. A page that is still held falls back.
    void finishAnimation();

    FlipPageModel flipPageModel() const { return flipPageModel_; }
    void setFlipPageModel(FlipPageModel model);
    bool extendsHorizontal() const { return extendsHorizontal_; }
    void setExtendsHorizontal(bool horizontal);
    bool canBounce() const { return canBounce_; }
    void setCanBounce(bool bounces);
    /// The grid slides by itself, and a short drag is enough to turn a page.
    bool responseQuickly() const { return responseQuickly_; }
    void setResponseQuickly(bool quickly);
    /// Swipes wait until the neighbours of a new page are prepared.
    bool gestureEscapeEnable = false;

    // ---- Drawn turns

    /// What turns as a page: the grid, unless this names a view around it that holds the paper and the page number too.
    /// The turn is drawn right above it, in its superview.
    View* pageView = nullptr;
    /// Shows where a page is transparent, and beyond the first and the last page unless pictures are named for that.
    QColor filpViewClearColorRGB = Color::white;
    /// Files, or names of the table of pictures.
    QString beforeFirstTexturePath;
    QString afterLastTexturePath;
    /// The look of the pages that a flip passes over, instead of the packaged one.
    QString excessiveTexturePath;
    bool needShadow = true;

    /// The pages look different now. The grid pictures a page as soon as it rests, so that a turn starts at once.
    void reflushFlipView();
    void releaseFilpView();
    /// Null until a turn has been drawn.
    EAGLView* flipView() const;
    /// The current page, and the one that the last turn showed with it. Null when stale.
    QImage getTopImage() const;
    QImage getBottomImage() const;
    /// A picture of the next page from someone who has one already.
    void reloadBottomTextureWithImage(const QImage& image);

    // ---- Layout

    ScrollView* scrollView() const;
    /// The superview of the cells. Other views may be parked in it.
    View* contentScrollView() const;

    /// The delegate places the cells, instead of rows and columns.
    bool customLayout = false;
    /// The side views cover the pages.
    bool layerContentUnderTLBR = false;
    QMarginsF contentInsets;
    /// Margins of the cells on each page. Without them the cells are centred.
    void setCenterContentInsets(const QMarginsF& insets);
    /// False lays out for the expected size instead of the frame.
    void setAutoLayout(bool automatic);
    void setExpectSize(QSizeF size);
    void setClipCenterContentBounds(bool clips);
    void setShowsScrollIndicator(bool shows);

    // ---- Cells that are kept ready

    /// How many page lengths around the middle of the visible page.
    double cacheCapacity = 1;
    /// Only in the direction of travel.
    bool cacheSingle = false;
    /// So many cells at the start of each page are not kept off the screen.
    int noCacheCountForPage = 0;
    /// False makes them one at a time, with pauses for whatever else the main thread has to do.
    bool prepareCellsSync = true;
    std::chrono::milliseconds intervalForPrepareCell{0};
    bool releaseNoCacheQueueWhenMemoryWarning = true;
    bool releaseCacheQueueNoDisplayWhenMemoryWarning = false;
    /// Logs every move of a cell between cache and queues.
    bool trackCaches = false;

    void startPrepareCells();
    void stopPrepareCells();
    void prepareCells();
    void memoryWarning();
    void releaseNoCacheCells();
    void releaseCacheQueueNoDisplay();

    // ---- Touches

    void setSupportDoubleTap(bool supports);
    /// A long press picks a cell up.
    bool canDragging = false;
    bool canDragToOtherPage = true;
    /// The other cells make room while it is dragged.
    bool changePostionRuntime = true;
    /// How far a pull must go beyond the ends before the delegate hears of it.
    double bouncesLen = 20;
    /// Pulls are measured in the window, for a grid that moves with them.
    bool useWindowCoordination = false;
    /// In the window: the last long press that held no cell.
    QPointF pt() const;

protected:
    void layoutSubviews() override;
    void geometryChange(const QRectF& now, const QRectF& before) override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;

private:
    void applyModel();

    FlipPageModel flipPageModel_ = FlipPageModel::Paging;
    bool extendsHorizontal_ = true;
    bool canBounce_ = true;
    bool responseQuickly_ = false;
    std::unique_ptr<GridRoles> roles_;
};
