#include "reader/section/NRBookSectionView.h"

#include "books/page/PageSearch.h"
#include "core/Files.h"
#include "core/Http.h"
#include "reader/section/NRBookWebView.h"
#include "reader/section/PageGesture.h"
#include "reader/section/SectionMenu.h"
#include "reader/section/SectionNotes.h"
#include "readerchrome/pictures/FullPageImageLayer.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readermodel/BookPage.h"
#include "readermodel/NRBookInfo.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/view/Animation.h"

#include <QKeyEvent>

using namespace std::chrono_literals;

namespace {

constexpr double kPageWidth = BookPage::kWidth;
constexpr double kRibbonFromRight = 42;
constexpr double kRibbonTop = -4;
/// Here a click turns the page at once, without waiting to become a double one.
constexpr QMarginsF kBesideText(24, 20, 32, 48);
constexpr double kSlideMsPerPoint = 0.9375;

Timing slideOver(double distance)
{
    return {std::max(150ms, std::chrono::milliseconds(qRound(std::abs(distance) * kSlideMsPerPoint))),
            QEasingCurve::OutCubic};
}

} // namespace

NRBookSectionView::NRBookSectionView(NRBookInfo& book, NRBookSectionViewDelegate& delegate,
                                     SectionActionDelegate& actions, int lane)
    : book_(book), delegate_(delegate), actions_(actions), sheet_(add()), bookWebView_(sheet_->add<NRBookWebView>()),
      fullPageImages_(sheet_->add<FullPageImageLayer>()), failure_(sheet_->add<Label>()),
      imageViewBookmark_(sheet_->add<ImageView>(Picture::named("public_documentAndBook_bookmark_highlighted"))),
      document_(book, *bookWebView_), notes_(std::make_unique<SectionNotes>(*this, book)),
      menu_(std::make_unique<SectionMenu>(*this, book, actions))
{
    setFrame(0, 0, Metric::screenWidth, Metric::screenHeight);
    sheet_->setFrame(bounds());
    for (View* view : std::initializer_list<View*>{bookWebView_, fullPageImages_, failure_})
        view->setFrame(BookPage::kFrame);
    bookWebView_->lane = lane;

    failure_->setText("本章节已损坏或丢失，无法显示\n可以继续阅读其他章节");
    failure_->setStyle(Type::row.withLineHeight(30));
    failure_->setNumberOfLines(0);
    failure_->setAlignment(Qt::AlignCenter);
    failure_->setHidden(true);
    imageViewBookmark_->setAccessibleName("本页的书签");
    imageViewBookmark_->setAlpha(0);

    document_.onLoadEnded = [this] { loadEnded(); };
    document_.onChanged = [this] { delegate_.bookSectionViewDidChange(*this); };
    addPageGesture();
    refreshSkin();
}

NRBookSectionView::~NRBookSectionView() = default;

void NRBookSectionView::addPageGesture()
{
    gesture_ = addGesture<PageGesture>();
    gesture_->onTouchDown = [this] {
        touchClosedSomething_ = menu_->isShowing();
        touchClosedSomething_ |= actions_.closePopups();
    };
    gesture_->onTap = [this](const Touch& touch) { tapped(touch); };
    gesture_->takesDoubleClick = [this](const Touch& touch) { return takesDoubleClick(touch); };
    gesture_->onDrag = [this](Gesture::Phase phase, double way) { followDrag(phase, way); };
    gesture_->onSelect = [this](Gesture::Phase phase, const Touch& touch, bool byWords) {
        finishSliding();
        if (phase == Gesture::Phase::Cancelled)
            return menu_->close();
        menu_->select(touch.start, touch.position, byWords, phase == Gesture::Phase::Ended);
    };
}

// ---- The section

void NRBookSectionView::loadSection(const Section& section, PageLayout layout)
{
    closeEditing();
    currentPage_ = 0;
    fullPageImages_->setImages({});
    document_.load(section, layout);
}

bool NRBookSectionView::shows(const Section* section, PageLayout layout) const
{
    return section && document_.section() == section && document_.layout() == layout;
}

void NRBookSectionView::loadEnded()
{
    failure_->setHidden(!hasFailed());
    bookWebView_->setAlpha(hasFailed() ? 0 : 1);

    QList<FullPageImageLayer::Image> images;
    for (const FullPageImage& image : document_.fullPageImages())
        images.append({jsPageIndexForString(image.tagId), image.name});
    fullPageImages_->setImages(images, book_.pages()->pageFolder(), book_.pages()->bookFolder());

    if (!highlightKeyword_.isEmpty())
        setHighlightKeyword(highlightKeyword_);
    setCurrentPage(currentPage_);
    delegate_.bookSectionViewDidFinishedLoad(*this);
}

// ---- Pages

bool NRBookSectionView::isPageFullImage() const
{
    return fullPageImages_->isPageFullImage(currentPage_);
}

void NRBookSectionView::setCurrentPage(int page, bool animated)
{
    sliding_.renewLifetime();
    drag_.reset();
    page = std::clamp(page, 0, numberOfPages() - 1);
    if (page != currentPage_)
        closeEditing();
    currentPage_ = page;
    fullPageImages_->checkFullScreenImagePage(page);
    uiRefreshImageViewBookmarkAnimated(animated);

    isSliding_ = animated;
    if (!animated)
        return comeToRest();
    notes_->hideMarks();
    Animation::tween(
        sliding_, slideOver(page * kPageWidth - offset_),
        [this, from = offset_, to = page * kPageWidth](double progress) {
            scrollTo(std::lerp(from, to, progress), false);
        },
        [this] { finishSliding(); });
}

void NRBookSectionView::slideIn(double distance)
{
    scrollTo(currentPage_ * kPageWidth - distance, false);
    setCurrentPage(currentPage_, true);
}

void NRBookSectionView::finishSliding()
{
    if (!isSliding_)
        return;
    sliding_.renewLifetime();
    isSliding_ = false;
    comeToRest();
    delegate_.bookSectionViewDidEndScrollAnimation(*this);
}

void NRBookSectionView::putAway()
{
    closeEditing();
    setCurrentPage(currentPage_);
}

void NRBookSectionView::closeEditing()
{
    notes_->dismissNote();
    menu_->close();
}

void NRBookSectionView::comeToRest()
{
    scrollTo(currentPage_ * kPageWidth, true);
    notes_->refreshNoteView();
    // Whoever asks later, to bring this page in without a wrong frame, need not wait then.
    document_.whenDrawn(this, [] {});
}

double NRBookSectionView::overscroll() const
{
    return offset_ - std::clamp(offset_, 0.0, (numberOfPages() - 1) * kPageWidth);
}

void NRBookSectionView::scrollTo(double offset, bool isLastStep)
{
    offset_ = offset;
    const double inRow = offset - overscroll();
    document_.moveTo(inRow, isLastStep || inRow != offset);
    fullPageImages_->setOffset(inRow);
    sheet_->setOrigin({-Metric::snapped(overscroll()), 0});
    delegate_.bookSectionViewDidScroll(*this);
}

void NRBookSectionView::setTurnsByDragging(bool turns)
{
    gesture_->takesDrags = turns;
}

void NRBookSectionView::followDrag(Gesture::Phase phase, double way)
{
    if (phase == Gesture::Phase::Began) {
        sliding_.renewLifetime();
        isSliding_ = false;
        drag_.emplace(kPageWidth);
        // The page starts from where it is instead of jumping by the way that made this a drag.
        startOfDragging_ = offset_ + way;
        notes_->hideMarks();
    } else if (!drag_) {
        return;
    } else if (phase == Gesture::Phase::Changed) {
        drag_->moveTo(-way);
        scrollTo(std::clamp(startOfDragging_ - way, (currentPage_ - 1) * kPageWidth, (currentPage_ + 1) * kPageWidth),
                 false);
    } else {
        if (const int step = drag_->step(); step != 0 && phase == Gesture::Phase::Ended)
            delegate_.bookSectionViewWantsTurn(*this, step);
        if (drag_)
            setCurrentPage(currentPage_, true);
    }
}

QRectF NRBookSectionView::rectOnPage(const QList<QRectF>& rects) const
{
    QRectF around;
    for (const QRectF& rect : rects) {
        if (int(rect.center().x() / kPageWidth) == currentPage_)
            around |= rect.translated(-currentPage_ * kPageWidth, 0);
    }
    return around.isNull() ? around : bookWebView_->mapRectToScene(around);
}

// ---- Taps and keys

bool NRBookSectionView::takesDoubleClick(const Touch& touch) const
{
    return touch.isMouse && (bounds() - kBesideText).contains(touch.in(this)) && !actions_.isPagingAt(touch.position);
}

void NRBookSectionView::tapped(const Touch& touch)
{
    const QPointF point = touch.position;
    if (touchClosedSomething_)
        return;
    const QPointF inRow = bookWebView_->mapFromScene(point) + QPointF(offset_, 0);
    const SectionLink* link = isScrolling() ? nullptr : document_.report().linkAt(inRow);
    if (!link || !follow(SectionLink(*link)))
        actions_.tappedLocation(point, touch.tapCount == 1 && takesDoubleClick(touch));
}

/// False if the tap is still to be had.
bool NRBookSectionView::follow(const SectionLink& link)
{
    const QRectF place = rectOnPage(link.rects);
    switch (link.kind) {
    case SectionLink::Kind::Highlight: menu_->showForHighlight(link.value); break;
    case SectionLink::Kind::Footnote: actions_.needPresentAnnotation(link.value, place); break;
    case SectionLink::Kind::ReadOn: delegate_.bookSectionViewReadableJump(*this, link.value); break;
    case SectionLink::Kind::Download: actions_.downloadSection(link.value); break;
    case SectionLink::Kind::Inside: break;
    case SectionLink::Kind::Web:
        if (const QUrl url(link.value); Http::isWebAddress(url))
            actions_.needPresentWebPage(url);
        break;
    case SectionLink::Kind::Picture:
        if (const auto path = Files::inside(book_.pages()->bookFolder(), link.value.mid(1)))
            actions_.needPresentImage(*path, place, link.title);
        // A page that is all picture must turn like any other.
        return false;
    }
    return true;
}

bool NRBookSectionView::keyPressed(const QKeyEvent& key)
{
    if (!key.matches(QKeySequence::Copy) || menu_->selectedText().isEmpty())
        return false;
    menu_->menuAction(MenuAction::Copy);
    return true;
}

bool NRBookSectionView::secondaryClick(QPointF point)
{
    actions_.closePopups();
    finishSliding();
    menu_->select(point, point, true, true);
    return true;
}

// ---- What is shown on the pages

void NRBookSectionView::setHighlightKeyword(const QString& keyword)
{
    highlightKeyword_ = keyword;
    document_.change(this, "markKeyword", {searchPattern(keyword), BookSearchResult::kMostShown});
}

void NRBookSectionView::removeHighlightKeyword()
{
    if (!highlightKeyword_.isEmpty())
        setHighlightKeyword({});
}

void NRBookSectionView::refreshSkin()
{
    failure_->setTextColor(skinColor("colorKdbkPageNumberText"));
    document_.refreshLook();
    fullPageImages_->refreshSkin();
    if (!isScrolling())
        notes_->refreshNoteView();
}

void NRBookSectionView::uiRefreshImageViewBookmarkAnimated(bool animated)
{
    const bool marked =
        section() && book_.isBookmarkEnableInSectionWithSectionId(section()->id, currentPage_, document_.layout());
    const QPointF place(kPageWidth - kRibbonFromRight, kRibbonTop - (marked ? 0 : imageViewBookmark_->height()));
    if (place == imageViewBookmark_->frame().topLeft())
        return;
    imageViewBookmark_->setOrigin({place.x(), imageViewBookmark_->y()});
    Animation::runIf(animated, this, Motion::leave, [&] {
        imageViewBookmark_->setOrigin(place);
        imageViewBookmark_->setAlpha(marked ? 1 : 0);
    });
}
