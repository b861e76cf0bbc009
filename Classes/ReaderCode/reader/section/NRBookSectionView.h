#pragma once

#include "reader/section/NRBookSectionViewDelegate.h"
#include "reader/section/PageDrag.h"
#include "reader/section/SectionDocument.h"
#include "ui/view/View.h"

class FullPageImageLayer;
class ImageView;
class Label;
class PageGesture;
class SectionMenu;
class SectionNotes;

/// One section of a book as a row of pages, of which one is on show. It is as high as the screen and has no paper.
///
/// The current page changes inside the call that asks for it; the slide follows.
class NRBookSectionView : public View {
public:
    /// Views of different `lane` do not slow each other down.
    NRBookSectionView(NRBookInfo& book, NRBookSectionViewDelegate& delegate, SectionActionDelegate& actions, int lane);
    ~NRBookSectionView() override;

    // ---- The section

    void loadSection(const Section& section, PageLayout layout);
    /// Null before the first load.
    const Section* section() const { return document_.section(); }
    /// Whether it has, or is loading, this section in this layout.
    bool shows(const Section* section, PageLayout layout) const;
    PageLayout layout() const { return document_.layout(); }
    bool isLoading() const { return document_.state() == SectionDocument::State::Loading; }
    /// It has one page, which says so.
    bool hasFailed() const { return document_.state() == SectionDocument::State::Failed; }

    SectionDocument& document() { return document_; }
    NRBookWebView& bookWebView() const { return *bookWebView_; }
    SectionMenu& menu() const { return *menu_; }
    SectionNotes& notes() const { return *notes_; }

    // ---- Pages

    int numberOfPages() const { return document_.report().pages; }
    int currentPage() const { return currentPage_; }
    bool isFirstPageInWebSection() const { return currentPage_ == 0; }
    bool isLastPageInWebSection() const { return currentPage_ + 1 == numberOfPages(); }
    bool isPageFullImage() const;
    /// The page on which an original section begins.
    int jsPageIndexForString(const QString& id) const { return document_.report().pageOfId.value(id); }

    /// Kept within the section.
    void setCurrentPage(int page, bool animated = false);
    /// Slides the current page into its place from `distance` to the right of it.
    void slideIn(double distance);
    /// Brings a slide to its end now.
    void finishSliding();
    /// Ends whatever a person was doing on the page, and keeps what they have written.
    void putAway();
    bool isScrolling() const { return isSliding_ || drag_; }
    /// How far the row has been moved beyond its last page, or, if negative, before its first.
    double overscroll() const;
    /// False leaves drags to the views around it.
    void setTurnsByDragging(bool turns);

    /// Those of `rects`, in the row of pages, that lie on the current page: the rectangle around them, in the window.
    QRectF rectOnPage(const QList<QRectF>& rects) const;

    // ---- What is shown on the pages

    /// Marks every occurrence, in this section and in those that are loaded later.
    void setHighlightKeyword(const QString& keyword);
    void removeHighlightKeyword();
    const QString& highlightedKeyword() const { return highlightKeyword_; }

    void refreshSkin();
    void uiRefreshImageViewBookmarkAnimated(bool animated);

    bool keyPressed(const QKeyEvent& key) override;
    bool secondaryClick(QPointF point) override;

private:
    void addPageGesture();
    void loadEnded();
    void followDrag(Gesture::Phase phase, double way);
    bool takesDoubleClick(const Touch& touch) const;
    void tapped(const Touch& touch);
    bool follow(const SectionLink& link);
    void scrollTo(double offset, bool isLastStep);
    void closeEditing();
    void comeToRest();

    NRBookInfo& book_;
    NRBookSectionViewDelegate& delegate_;
    SectionActionDelegate& actions_;
    /// All that slides as one when the row has no further page.
    View* sheet_;
    NRBookWebView* bookWebView_;
    FullPageImageLayer* fullPageImages_;
    Label* failure_;
    ImageView* imageViewBookmark_;
    PageGesture* gesture_ = nullptr;

    SectionDocument document_;
    std::unique_ptr<SectionNotes> notes_;
    std::unique_ptr<SectionMenu> menu_;

    int currentPage_ = 0;
    double offset_ = 0;
    bool isSliding_ = false;
    std::optional<PageDrag> drag_;
    double startOfDragging_ = 0;
    bool touchClosedSomething_ = false;
    QString highlightKeyword_;
    Lifetime sliding_;
};
