/*
 * Lays the banner's pictures side by side in a paging scroll view and keeps the page dots in step.
 * setPages replaces the whole content and may be called again, while scrolling moves the current
 * dot.
 */
#include "store/catalogue/BSTopCateCell.h"

#include "stats/DictStatistics.h"
#include "store/parts/CoverControl.h"
#include "ui/controls/PageControl.h"

BSTopCateCell::BSTopCateCell()
    : scrollView_(contentView()->add<ScrollView>(Qt::Horizontal)),
      pageControl_(contentView()->add<PageControl>(Color::danger, Color::white))
{
    setBackgroundColor(Color::page);
    scrollView_->setFrame(0, 0, Metric::screenWidth, kHeight);
    scrollView_->pagingEnabled = true;
    scrollView_->bounces = false;
    scrollView_->showsScrollIndicator = false;
    scrollView_->setScrollDelegate(this);
    pageControl_->setFrame(0, kHeight - 25, Metric::screenWidth, 20);
    pageControl_->userInteractionEnabled = false;
}

void BSTopCateCell::setPages(const QList<Page>& pages)
{
    for (View* former : scrollView_->content()->subviews())
        former->dispose();
    QRectF place = scrollView_->bounds();
    for (const Page& page : pages) {
        if (!page.picture.isEmpty())
            scrollView_->content()->add<CoverControl>(place, page.picture, page.name, page.open);
        // The place moves on for a page without a picture too, so page numbers and dots still
        // agree: three pages make a content three widths wide, whatever they hold.
        place.translate(place.width(), 0);
    }
    scrollView_->setContentSize({place.left(), kHeight});
    pageControl_->setNumberOfPages(int(pages.size()));
}

void BSTopCateCell::scrollViewDidScroll(ScrollView&)
{
    // Rounding changes the dot halfway: at 1.4 widths page 1 is current, at 1.6 page 2.
    pageControl_->setCurrentPage(qRound(scrollView_->contentOffset().x() / scrollView_->width()));
}

void BSTopCateCell::scrollViewDidEndDecelerating(ScrollView&)
{
    DictStatistics::logBasicEventWithType(EventType::Action, "scroll_top_category");
}
