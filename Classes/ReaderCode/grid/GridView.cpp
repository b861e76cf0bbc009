/*
 * Turns the public calls of a grid into calls on its parts, which do the work. Changes of cells go
 * through the editor, held cells through the cache and the placer, pages through the pager,
 * pictures and drawn turns through the turn driver. What is settled here is the order between the
 * parts: a running turn ends before the model or the axis changes, and a release of cells also
 * drops the pictures of other pages. The parts must exist before any of these calls.
 */
#include "grid/GridView.h"

#include "core/NotificationCenter.h"
#include "grid/GridRoles.h"

GridView::GridView()
{
    // Not in the initialiser: they add a subview, and `itemChange` looks for them.
    roles_ = std::make_unique<GridRoles>(*this);
    applyModel();
    NotificationCenter::observe(this, kMemoryWarning, [this] { memoryWarning(); });
}

GridView::GridView(const QRectF& frame) : GridView()
{
    setFrame(frame);
    roles_->arranger.expectSize = frame.size();
    roles_->editor.expectData();
}

GridView::~GridView()
{
    endLifetime();
    // With both pointers null, the parts get default answers and a count of 0 while they are torn
    // down, so neither the data source nor the delegate hears from a dying grid.
    dataSource = nullptr;
    gridViewDelegate = nullptr;
    // The pointer is null before the parts are destroyed, so an `itemChange` that arrives
    // meanwhile passes them by.
    roles_.reset();
}

// ---- Cells

void GridView::reloadDataToPage(int page)
{
    roles_->editor.reloadDataToPage(page);
}

void GridView::reloadDataWithPageAnimation(PageAnimation animation, int passCount, int page)
{
    if (animation == PageAnimation::None)
        return reloadDataToPage(page);
    // The former turn ends first, with its notice to the delegate. Then the cells out of sight go,
    // queued ones included, so that the new turn starts with only the visible ones.
    finishAnimation();
    releaseCacheQueueNoDisplay();
    roles_->turns.reloadWith(animation, passCount, page);
}

void GridView::reflushWithLoad(bool load, bool reload)
{
    roles_->editor.reflush(load, reload);
}

void GridView::insertCellAtIndexs(const QList<int>& newIndexes, bool animated)
{
    roles_->editor.insertCells(newIndexes, animated);
}

void GridView::deleteCellAtIndexs(const QList<int>& oldIndexes, bool animated)
{
    roles_->editor.deleteCells(oldIndexes, animated);
}

void GridView::reloadCellAtIndexs(const QList<int>& indexes, bool animated)
{
    roles_->editor.reloadCells(indexes, animated);
}

void GridView::moveCellFromIndex(int from, int to, bool animated)
{
    roles_->editor.moveCell(from, to, animated, GridEditor::Mover::Data);
}

int GridView::numberOfCells() const
{
    return roles_->layout.numberOfCells;
}

GridViewCell* GridView::getCellIndex(int index)
{
    // Not const, because a queued cell comes back into use and becomes opaque when it is asked
    // for. A negative index gives null as well.
    return index < numberOfCells() ? roles_->cache.take(index) : nullptr;
}

int GridView::cellIndexAtPoint(QPointF point) const
{
    // The point is checked against the grid before it is mapped, since the stage may have cells
    // beyond the grid's edges.
    return bounds().contains(point) ? roles_->layout.indexAt(mapToItem(contentScrollView(), point)) : -1;
}

QList<int> GridView::indexsForVisibleCells() const
{
    QList<int> indexes = indexsForCacheCells();
    // The cache also lists cells kept ready off the screen and queued ones. A cell that is held by
    // a finger counts as in sight wherever its place is.
    indexes.removeIf([this](int index) { return !roles_->placer.isInSight(index); });
    return indexes;
}

QList<int> GridView::indexsForCacheCells() const
{
    return roles_->cache.indexes();
}

GridViewCell* GridView::dequeueReusableCellWithIdentifier(const QString& identifiy)
{
    return roles_->cache.dequeue(identifiy);
}

int GridView::reuseCountForIdentifiy(const QString& identifiy) const
{
    return roles_->cache.reuseCount(identifiy);
}

int GridView::reuseCount() const
{
    return roles_->cache.reuseCount();
}

// ---- Pages

int GridView::numberOfPages() const
{
    return roles_->layout.numberOfPages();
}

int GridView::getCurPage() const
{
    return roles_->pager.curPage();
}

void GridView::setPage(int page, bool animated)
{
    roles_->pager.setPage(page, animated);
}

bool GridView::isAnimation() const
{
    return roles_->pager.isAnimation();
}

void GridView::finishAnimation()
{
    roles_->pager.finishAnimation();
}

void GridView::setFlipPageModel(FlipPageModel model)
{
    // A running animation has to end under the model that started it. Setting the same model again
    // leaves it running.
    if (model != flipPageModel_)
        finishAnimation();
    flipPageModel_ = model;
    applyModel();
    // Only the drawn models need pictures ahead of time; the others give the renderer back.
    if (isDrawnTurn(model))
        roles_->turns.pictureAhead();
    else
        releaseFilpView();
}

void GridView::setExtendsHorizontal(bool horizontal)
{
    finishAnimation();
    extendsHorizontal_ = horizontal;
    applyModel();
    // Lays out at once, so the cells stand along the new axis when the call returns.
    roles_->editor.layoutPass();
}

void GridView::setCanBounce(bool bounces)
{
    canBounce_ = bounces;
    applyModel();
}

void GridView::setResponseQuickly(bool quickly)
{
    responseQuickly_ = quickly;
    applyModel();
}

void GridView::applyModel()
{
    roles_->scroll.setFlipPageModel(flipPageModel_, extendsHorizontal_, canBounce_);
    // This can only clear paging, not set it, so it has to follow the call above. Every setter
    // that touches one of these four values therefore comes through here and applies them all
    // again.
    roles_->scroll.pagingEnabled &= !responseQuickly_;
}

// ---- Drawn turns

void GridView::reflushFlipView()
{
    roles_->turns.pagesChanged();
}

void GridView::releaseFilpView()
{
    roles_->turns.releaseRenderer();
}

EAGLView* GridView::flipView() const
{
    return roles_->turns.renderer();
}

QImage GridView::getTopImage() const
{
    return roles_->turns.pictures().of(getCurPage());
}

QImage GridView::getBottomImage() const
{
    return roles_->turns.pictures().otherThan(getCurPage());
}

void GridView::reloadBottomTextureWithImage(const QImage& image)
{
    // Filed under the number of the page after the current one: on page 4 it becomes the picture
    // of page 5.
    roles_->turns.pictures().keep(getCurPage() + 1, image);
}

// ---- Layout

ScrollView* GridView::scrollView() const
{
    return &roles_->scroll;
}

View* GridView::contentScrollView() const
{
    return roles_->scroll.stage();
}

void GridView::setCenterContentInsets(const QMarginsF& insets)
{
    roles_->arranger.centerContentInsets = insets;
    roles_->editor.rebuild();
}

void GridView::setAutoLayout(bool automatic)
{
    // Only noted here; unlike the expected size and the margins it does not rebuild the cells.
    roles_->arranger.autoLayout = automatic;
}

void GridView::setExpectSize(QSizeF size)
{
    // With automatic layout the size is dropped, not remembered, so `setAutoLayout(false)` has to
    // come first.
    if (roles_->arranger.autoLayout)
        return;
    roles_->arranger.expectSize = size;
    roles_->editor.rebuild();
}

void GridView::setClipCenterContentBounds(bool clips)
{
    roles_->scroll.setClipsToBounds(clips);
}

void GridView::setShowsScrollIndicator(bool shows)
{
    roles_->scroll.showsScrollIndicator = shows;
}

void GridView::layoutSubviews()
{
    roles_->editor.layoutPass();
}

void GridView::geometryChange(const QRectF& now, const QRectF& before)
{
    View::geometryChange(now, before);
    // Whoever changes the size goes on to ask for cells and pages.
    if (now.size() != before.size())
        updatePolish();
}

void GridView::itemChange(ItemChange change, const ItemChangeData& data)
{
    View::itemChange(change, data);
    // Only what shows can be pictured.
    if (roles_ && (change == ItemSceneChange || change == ItemVisibleHasChanged))
        roles_->turns.pagesChanged();
}

// ---- Cells that are kept ready

void GridView::startPrepareCells()
{
    roles_->placer.startPrepareCells();
}

void GridView::stopPrepareCells()
{
    roles_->placer.stopPrepareCells();
}

void GridView::prepareCells()
{
    roles_->placer.prepareCells();
}

void GridView::memoryWarning()
{
    stopPrepareCells();
    // Preparing was just cut off and will not report its end. Without this, swipes that wait for
    // the neighbours could go on waiting when both release flags are off.
    roles_->pager.neighboursArePrepared();
    if (releaseNoCacheQueueWhenMemoryWarning)
        releaseNoCacheCells();
    if (releaseCacheQueueNoDisplayWhenMemoryWarning)
        releaseCacheQueueNoDisplay();
}

void GridView::releaseNoCacheCells()
{
    roles_->placer.releaseNoCacheCells();
    // Pictures take memory too, so only the current page keeps its own.
    roles_->turns.pictures().keepOnly(getCurPage());
}

void GridView::releaseCacheQueueNoDisplay()
{
    // Goes further than `releaseNoCacheCells`: even the cells that are kept ready around the page
    // go, and have to be made again.
    roles_->placer.releaseCacheQueueNoDisplay();
    roles_->turns.pictures().keepOnly(getCurPage());
}

// ---- Touches

void GridView::setSupportDoubleTap(bool supports)
{
    roles_->scroll.setSupportDoubleTap(supports);
}

QPointF GridView::pt() const
{
    return roles_->touches.pt();
}
