#include "store/item/BSPreviewImagesViewController.h"

#include "ui/controls/PageControl.h"
#include "ui/controls/RemoteImageView.h"

namespace {
constexpr QSizeF kPicture{0.75 * Metric::screenWidth, 0.75 * Metric::screenWidth * 960 / 540};
constexpr double kGap = 16;
constexpr double kPageWidth = kPicture.width() + kGap;
constexpr double kTop = 20;
} // namespace

BSPreviewImagesViewController::BSPreviewImagesViewController(QStringList images, int index)
    : images_(std::move(images)), index_(index < images_.size() ? index : 0)
{
    setTitle("应用截图");
    setHidesTabBar(true);
}

void BSPreviewImagesViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::card);
    view()->setClipsToBounds(true);

    auto* pages = view()->add<ScrollView>(Qt::Horizontal);
    pages->pagingEnabled = true;
    pages->showsScrollIndicator = false;
    pages->setClipsToBounds(false);
    pages->setFrame((view()->width() - kPageWidth) / 2, kTop, kPageWidth, kPicture.height());
    pages->setContentSize({kPageWidth * images_.size(), 0});
    for (qsizetype page = 0; page < images_.size(); ++page) {
        auto* picture = pages->content()->add<RemoteImageView>(kPicture, ImageView::Mode::AspectFit);
        picture->setFrame({QPointF(page * kPageWidth + kGap / 2, 0), kPicture});
        picture->setImageUrl(images_[page], Picture::named("default_book_cover"));
        View* edge = picture->add();
        edge->fillSuperview();
        edge->setBorder(Color::pageSeparator);
    }

    pageControl_ = view()->add<PageControl>(Color::danger, Color::off);
    pageControl_->setFrame(0, pages->frame().bottom() + Metric::cardMargin, view()->width(), 20);
    pageControl_->setNumberOfPages(int(images_.size()));
    pageControl_->userInteractionEnabled = false;

    pages->setScrollDelegate(this);
    pages->setContentOffset({index_ * kPageWidth, 0});
}

void BSPreviewImagesViewController::scrollViewDidScroll(ScrollView& pages)
{
    pageControl_->setCurrentPage(qRound(pages.contentOffset().x() / kPageWidth));
}
