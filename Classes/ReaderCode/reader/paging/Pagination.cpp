/*
 * Translates between the grid's cells, the pages of the section on show and the pages counted
 * through the book. Requests to move become destinations for the jumps; arrived() then aligns the
 * grid, reports the change, answers waiting snapshots and schedules a preload. A finished load
 * first updates the page map, then has remembered places looked up, and only then lets a pending
 * jump go on. During a curl control runs the other way: the grid reports a new page, which becomes
 * steps for the jumps. isAligningGrid_ keeps the two directions from feeding each other.
 */
#include "reader/paging/Pagination.h"

#include "grid/GridView.h"
#include "readerchrome/popups/CustomIndicator.h"
#include "readermodel/NRBookInfo.h"
#include "ui/view/ScreenReader.h"

#include <QScopedValueRollback>

using namespace std::chrono_literals;

namespace {

constexpr auto kPreLoadDelay = 10ms;

PageLayout layout()
{
    return NRBookInfo::currentLayout();
}

} // namespace

Pagination::Pagination(NRBookInfo& book, SectionActionDelegate& actions, View& paper)
    : book_(book), gridView_(add<GridView>()), views_(*this, book, *this, actions), jumps_(views_, book), places_(book)
{
    setFrame(paper.bounds());
    setClipsToBounds(true);
    gridView_->setFrame(bounds());
    gridView_->dataSource = this;
    gridView_->gridViewDelegate = this;
    gridView_->pageView = &paper;
    gridView_->cacheCapacity = 0.9;
    gridView_->gestureEscapeEnable = true;
    gridView_->releaseNoCacheQueueWhenMemoryWarning = false;
    gridView_->setSupportDoubleTap(false);
    resetGridView();

    jumps_.onWaiting = [this] { onChanged(); };
    jumps_.onArrived = [this] { arrived(); };
}

// Each speaks to members of this class, which go before the children of a view do.
Pagination::~Pagination()
{
    endLifetime();
    delete gridView_;
    qDeleteAll(views_.both());
}

// ---- Where the reader is

const Section* Pagination::currentSection() const
{
    return book_.sectionWithPageIndex(currentPage(), layout());
}

int Pagination::pageCount() const
{
    // At least 1, so that clamping to pageCount() - 1 and dividing by the count hold even before
    // any pages are known.
    return std::max(1, book_.pageCountForFontSize(layout()));
}

int Pagination::currentPage() const
{
    // A pending destination counts as the current place. The inner clamp keeps a guessed page
    // inside its section, while the steps may lead out of it, up to the ends of the book: offset
    // 40, page 3 and 2 steps give 45.
    const NRBookSectionView& shown = views_.visiable();
    const Destination place = jumps_.pending().value_or(Destination{shown.section(), shown.currentPage()});
    if (!place.section)
        return 0;
    const PageRange pages = place.section->pages(layout());
    return std::clamp(std::clamp(pages.offset + place.page, pages.offset, pages.last()) + place.steps, 0,
                      pageCount() - 1);
}

bool Pagination::isLoading() const
{
    return std::ranges::any_of(views_.both(), &NRBookSectionView::isLoading);
}

bool Pagination::isAtRest() const
{
    const NRBookSectionView& shown = views_.visiable();
    return !isWaiting() && !shown.isLoading() && !shown.isScrolling() && !gridView_->isAnimation();
}

void Pagination::saveReadProgress()
{
    // A failed section on show stores nothing, unless a jump is already leading away from it.
    const Section* section = currentSection();
    if (!section || !views_.visiable().section() || (views_.visiable().hasFailed() && !isWaiting()))
        return;
    // The page is counted within its section and goes with the font size it was counted in, since
    // it means nothing in another size.
    BookReadInfo info{{.chapterId = section->parentId,
                       .sectionId = section->id,
                       .portraitPage = currentPage() - section->pages(layout()).offset,
                       .fontSize = layout().fontSize}};
    // Its page is only a guess so far.
    if (const auto& pending = jumps_.pending(); pending && pending->isAt<Landmark::Remembered>() && pending->steps == 0)
        static_cast<BookPosition&>(info) = std::get<Landmark::Remembered>(pending->landmark).position;
    // Counts the current page as read: page 0 of 200 gives 0.005, the last page gives 1.
    info.percent = float(double(currentPage() + 1) / pageCount());
    book_.book().saveBookReadInfo(info);
}

// ---- Jumping

void Pagination::jumpTo(const Destination& destination)
{
    // The place has to be noted before go(), which may change the page on show at once.
    places_.leave(views_.visiable(), destination.isAt<Landmark::Hit>());
    jumps_.go(destination);
}

std::optional<Destination> Pagination::destinationOfPage(int page) const
{
    // Goes by way of the original section, whose share of the pages survives a new measurement
    // better than a book page would. Page 2 of an original section at offset 50, inside a section
    // at offset 40, gives the guess 12; the landmark keeps page 2 and the original's page count
    // for the exact search.
    const auto place =
        book_.book().pageMap().searchOriginalSectionWithPage(std::clamp(page, 0, pageCount() - 1), layout());
    const Section* section = place ? book_.sectionWithSectionId(place->section->mappingId) : nullptr;
    if (!section)
        return std::nullopt;
    const PageRange pages = place->section->pages(layout());
    return Destination{section, pages.offset + place->page - section->pages(layout()).offset,
                       Landmark::Original{place->section->id, place->page, pages.count}};
}

std::optional<Destination> Pagination::destinationOf(const BookPosition& remembered) const
{
    // Only the copy is converted, to give a page to show while waiting. The landmark keeps the
    // position as it was remembered, to be converted again once the section is measured.
    BookPosition guess = remembered;
    if (!book_.book().toReadersForm(guess, layout().fontSize))
        return std::nullopt;
    return Destination{book_.sectionWithSectionId(guess.sectionId), guess.portraitPage,
                       Landmark::Remembered{remembered}};
}

void Pagination::setCurrentPage(int page)
{
    if (const auto destination = destinationOfPage(page))
        jumpTo(*destination);
}

void Pagination::showOriginalSection(const Section& original)
{
    if (const Section* section = book_.sectionWithSectionId(original.mappingId)) {
        // The landmark's default page 0 resolves to the start of the original section; the
        // difference of offsets is the guess until then.
        const int guess = original.pages(layout()).offset - section->pages(layout()).offset;
        jumpTo({section, guess, Landmark::Original{original.id}});
    }
}

void Pagination::showBookmark(const Bookmark& bookmark)
{
    // Only the id of the argument is used. The position comes from the store, where the page may
    // have been found anew since the caller got its copy.
    const std::vector<Bookmark> stored = book_.book().storedBookmarks();
    const auto found = std::ranges::find(stored, bookmark.indexId, &Bookmark::indexId);
    if (const auto destination = found == stored.end() ? std::nullopt : destinationOf(*found))
        jumpTo(*destination);
}

void Pagination::showSearchResult(const BookSearchResult& hit)
{
    // Set before the jump, because the hit is later looked up by its order among the marked
    // occurrences, in whichever view shows the section.
    for (NRBookSectionView* view : views_.both())
        view->setHighlightKeyword(hit.keyWord);
    if (const Section* section = book_.sectionWithSectionId(hit.sectionId))
        jumpTo({section, 0, Landmark::Hit{hit.order}});
}

void Pagination::jumpBack()
{
    const auto left = places_.goBack();
    // Bypasses jumpTo(), so going back does not record the page it leaves as a new place to return
    // to.
    if (const auto destination = left ? destinationOf(*left) : std::nullopt)
        jumps_.go(*destination);
}

// ---- Moving

void Pagination::openAtReadProgress()
{
    const auto stored = book_.book().storedReadInfo();
    const auto destination = stored ? destinationOf(*stored) : std::nullopt;
    // Without a usable stored place the book opens at its first section, so the list of sections
    // must not be empty. No place to jump back to is recorded.
    jumps_.go(destination.value_or(Destination{book_.sectionsArray().front()}));
}

void Pagination::putAway()
{
    gridView_->finishAnimation();
    views_.visiable().putAway();
}

void Pagination::turn(int step)
{
    isLastDirectionToFront_ = step < 0;
    places_.readOn();
    // Sliding pages are turned by the jumps alone, and so is any turn during a wait, which is
    // added to the pending jump.
    if (!curls() || isWaiting())
        return jumps_.turn(step, !curls());
    // First, since the pages may be numbered anew at the end of the turn before.
    gridView_->finishAnimation();
    // Waiting is checked again, since finishing the former curl may have started a jump. An
    // animated setPage() comes back through gridViewPageScrolledFrom(), which does the actual
    // turn; a step outside the grid's cells has no such report and goes straight to the jumps.
    if (const int page = gridPage_ + step; page >= 0 && page < cellCount_ && !isWaiting())
        gridView_->setPage(page, true);
    else
        jumps_.turn(step, false);
}

void Pagination::bookSectionViewReadableJump(NRBookSectionView&, const QString& originalId)
{
    // Goes on in the direction of the last turn, so a reader paging backwards is not thrown
    // forward again.
    const PageMap& map = book_.book().pageMap();
    const auto page = isLastDirectionToFront_ ? map.getAvailablePageBeforeOriginalSection(originalId, layout())
                                              : map.getAvailablePageAfterOriginalSection(originalId, layout());
    if (const auto destination = page ? destinationOfPage(*page) : std::nullopt)
        jumps_.go(*destination);
    else
        CustomIndicator::showIndicatorOnTimerWithType(CustomIndicator::Type::Text, "已无可读章节");
}

void Pagination::arrived()
{
    // The grid goes first, so that listeners and snapshots find the view seated in the current
    // cell.
    alignGrid();
    onChanged();
    // A new section's page was drawn, and has told its text, before it came in.
    ScreenReader::placeChanged();
    answerSnapshots();
    preLoadSoon();
}

// ---- Settings

void Pagination::didChangeFontSize(int former)
{
    // Ends a curl first, so that followLayout() starts from the page it was leading to.
    gridView_->finishAnimation();
    jumps_.followLayout({former});
}

void Pagination::didChangePageMode()
{
    gridView_->finishAnimation();
    // Both kinds of movement are ended before the grid changes its model; alignGrid() would leave
    // the cells alone while one is still animating.
    views_.visiable().finishSliding();
    resetGridView();
    alignGrid();
}

void Pagination::refreshSkin(QColor paper)
{
    gridView_->filpViewClearColorRGB = paper;
    gridView_->beforeFirstTexturePath = gridView_->afterLastTexturePath = NRBookInfo::currentThemeImagePath();
    gridView_->needShadow = !MSSettings::valueForNight();
    for (NRBookSectionView* view : views_.both())
        view->refreshSkin();
    gridView_->reflushFlipView();
}

void Pagination::refreshBookmark()
{
    views_.visiable().uiRefreshImageViewBookmarkAnimated(!curls());
    gridView_->reflushFlipView();
}

void Pagination::removeHighlightKeyword()
{
    for (NRBookSectionView* view : views_.both())
        view->removeHighlightKeyword();
}

// ---- The section views

void Pagination::bookSectionViewDidFinishedLoad(NRBookSectionView& view)
{
    // The order matters: a pending jump reads the page counts of original sections, which this
    // call has just brought up to date. A load without a pending jump, such as a preload, still
    // goes through arrived(), as it may have changed the numbering.
    updateBookPagesUseSectionView(view);
    places_.findIn(view, [this, &view] { isWaiting() ? jumps_.sectionDidLoad(view) : arrived(); });
}

void Pagination::updateBookPagesUseSectionView(const NRBookSectionView& view)
{
    // The trouble may pass, and with its pages counted as one, the section would lose the places saved in it.
    if (view.hasFailed())
        return;
    // The first page of each original section inside this one, in the order of originalIds.
    QList<int> starts;
    for (const QString& id : view.section()->originalIds)
        starts.append(view.jsPageIndexForString(id));
    book_.updateSectionPagesWithOriginalIds(view.section()->id, starts, view.numberOfPages(), view.layout());
}

void Pagination::bookSectionViewDidChange(NRBookSectionView& view)
{
    if (&view == &views_.visiable())
        gridView_->reflushFlipView();
}

void Pagination::bookSectionViewDidScroll(NRBookSectionView& view)
{
    if (&view != &views_.visiable())
        return;
    // A positive overscroll is past the last page and calls for the next section, a negative one
    // for the section before. The neighbour is prepared before placeSpare() decides whether it can
    // stand beside the page.
    if (view.overscroll() != 0 && !isWaiting())
        views_.prepareNeighbour(view.overscroll() > 0 ? 1 : -1);
    views_.placeSpare();
}

/// Not while pages move: the spare view may be part of that.
void Pagination::preLoadSoon()
{
    // The conditions are checked when the timer fires, as a jump or a drag may have begun by then.
    preLoading_.start(kPreLoadDelay, [this] {
        if (!isWaiting() && views_.visiable().overscroll() == 0)
            views_.preLoad(isLastDirectionToFront_);
    });
}

// ---- The grid

bool Pagination::curls()
{
    return MSSettings::valueForBookPageMode() == MSSettings::PageMode::PageByPage;
}

void Pagination::resetGridView()
{
    // Reports from the grid while it is being set up must not be taken for turns of the reader.
    const QScopedValueRollback aligning(isAligningGrid_, true);
    gridView_->setFlipPageModel(curls() ? FlipPageModel::BookCurl : FlipPageModel::ReportedSwipes);
    gridView_->setResponseQuickly(!curls());
    for (NRBookSectionView* view : views_.both())
        view->setTurnsByDragging(!curls());
    // Makes the next alignGrid() see a changed count and reload the cells for the new mode.
    cellCount_ = 0;
}

/// A cell for each page where they curl, else one for each section.
void Pagination::alignGrid()
{
    // During a wait the view on show is not at the current page, so the grid would be given a
    // number that does not match it; arrived() calls again.
    if (isAligningGrid_ || isWaiting())
        return;
    // While a curl runs, only the view is seated; animationFinished() comes back for the numbers.
    if (!gridView_->isAnimation()) {
        const QScopedValueRollback aligning(isAligningGrid_, true);
        const int count = curls() ? pageCount() : int(book_.sectionsArray().size());
        gridPage_ = curls() ? currentPage() : book_.sectionIndexOfSection(views_.visiable().section());
        // A changed count needs a reload, which also sets the page. With the same count, moving to
        // the page is enough.
        if (std::exchange(cellCount_, count) != count)
            gridView_->reloadDataToPage(gridPage_);
        else if (gridView_->getCurPage() != gridPage_)
            gridView_->setPage(gridPage_);
    }
    seatVisiableView();
}

void Pagination::seatVisiableView()
{
    // The current cell may not exist yet; gridViewLayoutCell() then seats the view when the cell
    // is laid out.
    GridViewCell* cell = gridView_->getCellIndex(gridView_->getCurPage());
    if (cell && views_.visiable().superview() != cell)
        cell->addSubview(&views_.visiable());
}

GridViewCell* Pagination::gridViewCellAtIndex(GridView&, int)
{
    return new GridViewCell("CellIdentifier");
}

void Pagination::gridViewLayoutCell(GridView&, GridViewCell& cell, int index)
{
    if (index == gridView_->getCurPage())
        cell.addSubview(&views_.visiable());
}

void Pagination::gridViewPageScrolledFrom(GridView&, int, int newPage)
{
    if (isAligningGrid_)
        return;
    seatVisiableView();
    // Only the difference counts: a report of page 11 after gridPage_ 10 is one step forward, even
    // if the book's numbering has changed since the curl began.
    if (const int steps = newPage - std::exchange(gridPage_, newPage); steps != 0) {
        isLastDirectionToFront_ = steps < 0;
        places_.readOn();
        // The turn may arrive at once, and arrived() would then realign the grid in the middle of
        // its own report.
        const QScopedValueRollback following(isAligningGrid_, true);
        jumps_.turn(steps, false);
    }
}

void Pagination::animationFinished(GridView&)
{
    alignGrid();
}

void Pagination::snapshotGridView(GridView&, std::function<void(QImage)> answer)
{
    snapshotsWanted_.push_back(std::move(answer));
    answerSnapshots();
}

/// The grid pictures the paper itself, once it hears that the current page is on it.
void Pagination::answerSnapshots()
{
    // Requests stay queued during a wait or a load, until arrived() calls again.
    if (isWaiting() || views_.visiable().isLoading())
        return;
    // The list is emptied before the answers run, so one that asks for another snapshot does not
    // change the list being walked.
    for (const auto& answer : std::exchange(snapshotsWanted_, {}))
        answer({});
}
