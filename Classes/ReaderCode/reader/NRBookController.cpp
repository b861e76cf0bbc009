/*
 * Runs the reading screen of one open book. Taps, swipes and the page area's own turns meet in
 * turn(), which hands them to Pagination; each change reported back through onChanged refreshes
 * the footer, the spinner and the overlay and starts the delayed save. The overlay, the contents
 * and the search are separate controllers that read the state and send their commands through this
 * class. Pagination refers to *bookInfo_, so it must be deleted before the book is exchanged and
 * made again after it, as reloadBookIfReplaced does.
 */
#include "reader/NRBookController.h"

#include "books/DataEngine.h"
#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "reader/paging/Pagination.h"
#include "reader/screen/BookUpdatePanel.h"
#include "reader/screen/PageArea.h"
#include "reader/screen/PageFooter.h"
#include "reader/section/SectionNotes.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/util/BrightnessWindow.h"
#include "readerchrome/util/ViewUtil.h"
#include "settings/Servers.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/NavigationController.h"
#include "ui/screens/Toast.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "util/Notifications.h"

#include <QKeyEvent>
#include <QPainter>

using namespace std::chrono_literals;

namespace {

/// A tap this near to the left or the right edge turns the page.
constexpr double kTurningZone = 100;
/// A page that is looked at for so long is saved, so that not even a crash loses much.
constexpr auto kSavingDelay = 2s;

// The paper, the view behind it, the text and the shared pictures all take this one colour, so no
// seam shows between them.
QColor paperColor()
{
    if (MSSettings::valueForNight())
        return skinColor("colorKdbkPageSlideBackground");
    // The papers are plain, and a colour costs nothing to draw.
    return NRBookInfo::currentThemeImage().toImage(1).pixelColor(0, 0);
}

} // namespace

std::shared_ptr<NRBookController> NRBookController::forBook(const QString& bookId, bool isPreview)
{
    // A book that cannot be opened gives no screen. One that opens but has no local column still
    // gets a screen, with a default Column.
    auto bookInfo = NRBookInfo::open(bookId, isPreview);
    if (!bookInfo)
        return nullptr;
    return makeScreen<NRBookController>(DataEngine::sharedInstance().getColumnFromLocal(bookId).value_or(Column()),
                                        std::move(bookInfo));
}

// The three controllers receive this object while it is still being built, and pagination_ is made
// only in viewDidLoad. The infoSource methods that dereference it must therefore not be called
// before the view has loaded.
NRBookController::NRBookController(Column column, std::unique_ptr<NRBookInfo> bookInfo)
    : column_(std::move(column)), bookInfo_(std::move(bookInfo)), actions_(*this),
      controllerOperate_(makeScreen<NRBookOperateController>(static_cast<NRBookControllerInfoSource&>(*this),
                                                             static_cast<NRBookOperateDelegate*>(this))),
      catalogController_(makeScreen<NRBookCatalogController>(static_cast<NRBookControllerInfoSource&>(*this),
                                                             static_cast<NRBookCatalogDelegate*>(this))),
      searchController_(makeScreen<NRBookSearchController>(static_cast<NRBookSearchDelegate&>(*this)))
{
    setStatusBarStyle(StatusBarStyle::Hidden);
    actions_.onTap = [this](QPointF point) { return tappedLocation(point); };
    actions_.onDownloadSection = [this] { updateBook("书城里的版本也还没有这一章"); };
    // Only marks the hits. They are searched anew when the search is next opened, not after every
    // highlight.
    actions_.onHighlightsChange = [this] { hitsAreStale_ = true; };
}

// The pages go before the book that they show.
NRBookController::~NRBookController()
{
    delete pagination_;
}

// ---- Life

void NRBookController::viewDidLoad()
{
    CommonViewController::viewDidLoad();
    view()->setClipsToBounds(true);
    viewPages_ = view()->add<PageArea>();
    viewPages_->setFrame(0, 0, Metric::screenWidth, Metric::screenHeight);
    viewPages_->onTurn = [this](int step) { turn(step); };
    // Holds the text and the footer. The spinner, the update panel and the overlay are put beside
    // it in viewPages_, so a picture of the paper for sharing leaves them out.
    paper_ = viewPages_->add();
    paper_->setFrame(viewPages_->bounds());
    footer_ = paper_->add<PageFooter>();
    indicatorViewLoading_ = viewPages_->add<Spinner>();
    indicatorViewLoading_->setCenter(viewPages_->bounds().center());
    viewUpdating_ = viewPages_->add<BookUpdatePanel>();
    viewUpdating_->onUpdate = [this] { updateBook("已是最新版本"); };

    // Comes after the footer, the spinner and the paper, because makePagination styles all of them
    // through refreshSkin. The place is opened afterwards, when onChanged is already connected.
    makePagination();
    pagination_->openAtReadProgress();
    if (DataEngine::getBookStatus(column_) == DataEngine::BookStatus::UpdateAvailable)
        viewUpdating_->uiShowAskUpdateView();

    NotificationCenter::observe(this, Notifications::kNight, [this] {
        refreshSkin();
        catalogController_->refreshSkin();
    });
    NotificationCenter::observe(this, Notifications::kWillResignActive, [this] { saveReadProgress(); });
    // The notice may concern another book, so the reload first checks whether the edition shown
    // here is still current.
    NotificationCenter::observe(this, Notifications::kBookBeUploaded, [this] { reloadBookIfReplaced(); });
}

void NRBookController::makePagination()
{
    pagination_ = paper_->add<Pagination>(*bookInfo_, actions_, *paper_);
    pagination_->onChanged = [this] { refreshPageIndexIndicators(); };
    // A new Pagination is added above the footer, which would otherwise be covered, also after a
    // reload.
    footer_->bringToFront();
    footer_->setTitle(column_.title);
    refreshSkin();
}

void NRBookController::viewWillAppear(bool animated)
{
    CommonViewController::viewWillAppear(animated);
    BrightnessWindow::initGlobalInstance();
    // It may have been deleted on the page of its details.
    reloadBookIfReplaced();
    // If the book is still not current after the reload, no new edition could be opened and there
    // is nothing left to read.
    if (!bookInfo_->book().isCurrent())
        leave();
}

void NRBookController::viewWillDisappear(bool animated)
{
    CommonViewController::viewWillDisappear(animated);
    actions_.closePopups();
    pagination_->putAway();
    saveReadProgress();
}

/// The reader's brightness holds for its search and its browser too, and for nothing else.
void NRBookController::viewDidDisappear(bool animated)
{
    CommonViewController::viewDidDisappear(animated);
    const Window* window = Window::shared();
    // The cast gives null for another kind of screen and for none at all, and both end the
    // reader's brightness. viewWillAppear sets it up again.
    if (window && !dynamic_cast<CommonViewController*>(window->visibleScreen()))
        BrightnessWindow::uninitGlobalInstance();
}

void NRBookController::willRelease()
{
    // Without a loaded view there is no pagination_ to save from.
    if (isViewLoaded())
        saveReadProgress();
    CommonViewController::willRelease();
}

void NRBookController::saveReadProgress()
{
    // The position is saved right here, so the delayed save is no longer needed. Unlike that one,
    // this also saves the note of the visible section.
    saving_.stop();
    pagination_->visiableSectionView().notes().saveNote();
    pagination_->saveReadProgress();
}

bool NRBookController::goBack()
{
    // Going back first closes an open popup and stays in the book. Only when there was none to
    // close does it leave.
    if (!actions_.closePopups())
        leave();
    return true;
}

void NRBookController::leave()
{
    setPagesFullScreen(true);
    view()->userInteractionEnabled = false;
    // Popped later and not at once, since viewWillAppear calls this too, while the screen is still
    // on its way in. Input is switched off above so that nothing is tapped in the meantime.
    MainQueue::post(this, [this] {
        if (NavigationController* stack = navigationController())
            stack->popToRoot();
    });
}

void NRBookController::updateBook(const QString& ifNone)
{
    // Without a route nothing happens. The text is handed on for the case that there is no newer
    // edition.
    if (routes().updateBook)
        routes().updateBook(*this, bookInfo_->bookId(), ifNone);
}

/// A new edition has come while the book is open, and the pages of the old one are gone.
void NRBookController::reloadBookIfReplaced()
{
    // Null when the open edition is still current and also when no new one can be opened. In both
    // cases the screen stays as it is, and viewWillAppear decides whether to leave.
    auto edition = bookInfo_->book().isCurrent() ? nullptr : NRBookInfo::open(column_.entryId, bookInfo_->isPreview());
    if (!edition)
        return;
    // The order matters. The progress is saved while the old pages can still tell it, and the
    // pages are deleted before the book to which they refer. New ones are then made on the new
    // edition, and they open at the saved progress.
    saveReadProgress();
    actions_.closePopups();
    viewUpdating_->hide();
    delete pagination_;
    bookInfo_ = std::move(edition);
    // Keeps the former column when the library has none for the book.
    column_ = DataEngine::sharedInstance().getColumnFromLocal(column_.entryId).value_or(column_);
    makePagination();
    pagination_->openAtReadProgress();
    catalogController_->reloadDataAndNeedJump(true);
    searchController_->reloadData();
    Toast::show("已更新到新的版本");
}

// ---- The page

void NRBookController::refreshSkin()
{
    // Touches the paper, the footer, the spinner and the pages, so all of them must exist. That is
    // why makePagination calls it last.
    paper_->setBackgroundColor(paperColor());
    view()->setBackgroundColor(paperColor());
    footer_->refreshSkin();
    indicatorViewLoading_->setColors(skinColor("colorKdbkPageNumberText"),
                                     Color::withOpacity(skinColor("colorKdbkPageNumberText"), 0.3));
    pagination_->refreshSkin(paperColor());
}

void NRBookController::refreshPageIndexIndicators()
{
    const NRBookSectionView& shown = pagination_->visiableSectionView();
    if (!pagination_->isWaiting())
        indicatorViewLoading_->stop();
    else if (!indicatorViewLoading_->isSpinning())
        indicatorViewLoading_->start();
    // The number belongs to the text above it, which stays until the next is ready.
    if (!pagination_->isWaiting())
        footer_->setPage(pagination_->currentPage(), pagination_->pageCount());
    // A picture that fills the page is shown without the title and number over it. Alpha hides the
    // footer but leaves it in place for the next page.
    footer_->setAlpha(shown.isPageFullImage() ? 0 : 1);

    controllerOperate_->uiRefreshReadProgressWithForcePageIndex(-1);
    controllerOperate_->uiRefreshBookmarkStateAnimated();
    // Saves only the position. The note waits for saveReadProgress, which runs when the screen is
    // left or the app steps back.
    saving_.start(kSavingDelay, [this] { pagination_->saveReadProgress(); });
}

bool NRBookController::tappedLocation(QPointF point)
{
    const double x = viewPages_->mapFromScene(point).x();
    // On a page 400 wide, x = 60 turns back, x = 350 turns forward and x = 200 brings up the
    // overlay. The borders themselves, 100 and 300, still belong to the middle. The answer is true
    // only for a tap in a turning zone.
    const int step = x < kTurningZone ? -1 : x > viewPages_->width() - kTurningZone ? 1 : 0;
    step == 0 ? setPagesFullScreen(false) : turn(step);
    return step != 0;
}

void NRBookController::turn(int step)
{
    // While the contents are active the pages are pushed aside, and a turn would go unseen.
    if (catalogController_->isActive())
        return;
    // Needed although setPagesFullScreen closes popups as well, because that one returns early
    // when the overlay is already away.
    actions_.closePopups();
    setPagesFullScreen(true);
    pagination_->turn(step);
}

bool NRBookController::keyPressed(const QKeyEvent& key)
{
    if (catalogController_->isActive())
        return false;
    if (key.matches(QKeySequence::Find))
        operateControllerActionButtonSearch(*controllerOperate_);
    else if (key.key() == Qt::Key_Return || key.key() == Qt::Key_Menu)
        setPagesFullScreen(controllerOperate_->isPresented());
    else
        return false;
    return true;
}

void NRBookController::shareSnappedImage(Owner owner, std::function<void(const QImage&)> done)
{
    // The picture is taken from the paper with a watermark, while snapViewPage takes the whole
    // page area with whatever lies on it.
    ViewUtil::snapImageFromView(owner, *paper_, skinImage("imageKdnrWaterMarkLogo"),
                                skinColor("colorKdnrWaterMarkLogoTitle"), paperColor(), true, std::move(done));
}

void NRBookController::snapGridViewWithBackground(Owner owner, std::function<void(const QImage&)> done)
{
    // The colour is fetched now and kept by the callback, so a change of theme before the picture
    // arrives does not alter it.
    pagination_->snapshot(owner, [paper = paperColor(), done = std::move(done)](QImage text) {
        if (!text.isNull()) {
            QPainter painter(&text);
            // Paints behind what is already there: the paper fills the transparent parts and the
            // letters stay as they are. A null picture skips this and is passed on, so the caller
            // is always answered once the snapshot arrives.
            painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
            painter.fillRect(text.rect(), paper);
        }
        done(text);
    });
}

void NRBookController::snapViewPage(Owner owner, std::function<void(const QImage&)> done)
{
    viewPages_->snapshot(owner, std::move(done));
}

bool NRBookController::isExpired(qint64 time)
{
    // The time is in milliseconds, and the very moment given does not yet count as expired.
    return Clock::milliseconds() > time;
}

void NRBookController::onShowUserProcotol()
{
    actions_.needPresentWebPage(Servers::url(Server::Reading, "/agree/iphone"));
}

// ---- The overlay

void NRBookController::setPagesFullScreen(bool fullScreen, bool animated)
{
    // The full screen and the overlay exclude each other, so equality here means that the wanted
    // state already holds. Popups are then left open.
    if (fullScreen == !controllerOperate_->isPresented())
        return;
    actions_.closePopups();
    if (fullScreen)
        controllerOperate_->uiDismissAndRemoveFromSuperViewAnimated(animated);
    else
        controllerOperate_->uiPresentAndAddToSuperView(viewPages_, animated);
}

/// A neighbour that loads out of sight keeps nobody waiting.
bool NRBookController::infoSourceForIsLoading()
{
    return pagination_->isWaiting();
}

int NRBookController::infoSourceForCurrentPageIndex()
{
    return pagination_->currentPage();
}

const Section* NRBookController::infoSourceForCurrentSection()
{
    return pagination_->currentSection();
}

bool NRBookController::infoSourceCanJumpBack()
{
    return pagination_->canJumpBack();
}

void NRBookController::operateControllerActionSwipe(Overlay&, SwipeGesture::Direction direction)
{
    // The page follows the finger: a swipe to the left brings the next one.
    turn(direction == SwipeGesture::Direction::Left ? 1 : -1);
}

void NRBookController::operateControllerActionButtonShare(Overlay&)
{
    setPagesFullScreen(true);
    shareSnappedImage(this, [this](const QImage& page) {
        const QString title = QString("我正在读《%1》").arg(column_.title);
        // The picture comes through a callback, and by then another screen may be in front.
        // Nothing is shared in that case.
        if (isActive())
            shareOrCopy(*this, {.kind = ShareItem::Kind::Image, .title = title, .image = page, .cnTitle = title});
    });
}

void NRBookController::operateControllerActionButtonBookDetail(Overlay&)
{
    setPagesFullScreen(true);
    if (routes().openBookDetails)
        routes().openBookDetails(*this, bookInfo_->bookId());
}

void NRBookController::operateControllerBookmarkOperated(Overlay&)
{
    pagination_->refreshBookmark();
}

void NRBookController::operateControllerJumpToPageIndex(Overlay&, int page)
{
    pagination_->setCurrentPage(page);
}

void NRBookController::operateControllerJumpBack(Overlay&)
{
    pagination_->jumpBack();
}

void NRBookController::operateControllerDidChangeFontSize(Overlay&, int from, int)
{
    pagination_->didChangeFontSize(from);
}

void NRBookController::operateControllerDidChangePageMode(Overlay&, PageMode, PageMode)
{
    pagination_->didChangePageMode();
}

// ---- The contents and the search

void NRBookController::operateControllerActionButtonCatalog(Overlay&)
{
    setPagesFullScreen(true);
    View* contents = catalogController_->frameView();
    // Starts one page width to the left of the screen. It is added to the outer view and not to
    // viewPages_, since the two move side by side, and the outer view clips what lies beyond its
    // bounds.
    contents->setOrigin({-viewPages_->width(), 0});
    view()->addSubview(contents);
    slideCatalog(true);
}

void NRBookController::slideCatalog(bool inSight)
{
    View* contents = catalogController_->frameView();
    // The contents are placed in the view by hand, so their appearance calls are made here as
    // well, the first before the slide and the second when it has finished.
    catalogController_->beginAppearance(inSight, true);
    Animation::run(
        this, Motion::move,
        [&] {
            // With a width of 400, sliding in moves the contents from -400 to 0 and the pages from
            // 0 to 400. Sliding out goes the other way.
            contents->setOrigin({inSight ? 0 : -viewPages_->width(), 0});
            viewPages_->setOrigin({inSight ? viewPages_->width() : 0, 0});
        },
        [=, this](bool finished) {
            // A slide that was cut short neither ends the appearance nor removes the contents. The
            // values are captured by copy, as this runs when the function has long returned.
            if (!finished)
                return;
            catalogController_->endAppearance(true);
            if (!inSight)
                contents->removeFromSuperview();
        });
}

bool NRBookController::catalogControllerPageIndexSelected(NRBookCatalogController&, int page, const Section* original)
{
    // An original section takes precedence, and the page number is then ignored.
    original ? pagination_->showOriginalSection(*original) : pagination_->setCurrentPage(page);
    return true;
}

bool NRBookController::catalogControllerBookmarkSelected(NRBookCatalogController&, const Bookmark& bookmark)
{
    pagination_->showBookmark(bookmark);
    return true;
}

void NRBookController::operateControllerActionButtonSearch(Overlay&)
{
    pagination_->removeHighlightKeyword();
    // Reads the mark and clears it in one step, so the search is repeated once after a change and
    // its list is otherwise kept.
    if (std::exchange(hitsAreStale_, false))
        searchController_->reloadData();
    present(searchController_);
}

void NRBookController::bookSearchControllerSearchResultSelected(NRBookSearchController&, const BookSearchResult& hit)
{
    // The search can be opened from the overlay without dismissing it, so the overlay may still
    // lie over the page that holds the hit.
    setPagesFullScreen(true, false);
    pagination_->showSearchResult(hit);
}

void NRBookController::bookSearchControllerCancelled(NRBookSearchController&)
{
    // A keyword marked in the page would otherwise stay after the search has been given up.
    pagination_->removeHighlightKeyword();
}
