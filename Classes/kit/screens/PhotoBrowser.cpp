/*
 * Lays out a zoomable page for each address in a paging strip and loads pictures only around the
 * one on show. `viewDidLoad` builds the pages and calls `showIndex`; after that, scrolling works
 * out the nearest page and calls it again when the page changes.
 */
#include "kit/screens/PhotoBrowser.h"

#include "kit/widgets/KLImageLoadingView.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/lists/ZoomView.h"

/// One picture, fetched when it comes near.
class PhotoBrowser::Page : public ZoomView {
public:
    Page(const QRectF& frame, QString url)
        : url_(std::move(url)),
          picture_(content()->add<RemoteImageView>(frame.size() * doubleTapZoom, ImageView::Mode::AspectFit)),
          waiting_(add<KLImageLoadingView>())
    {
        setFrame(frame);
        waiting_->fillSuperview();
        picture_->setHidden(true);
    }

    void load()
    {
        // Runs each time the page comes near. A picture that is there already only goes back to
        // its full view; one that failed is asked for again.
        if (picture_->hasLoaded())
            return zoomTo(1);
        waiting_->startAnimate();
        picture_->setImageUrl(url_, {}, [this](bool loaded) {
            loaded ? waiting_->stopAnimate() : waiting_->loadingFail();
            picture_->setHidden(!loaded);
            if (loaded)
                setZoomedView(picture_, picture_->picture().size());
        });
    }

private:
    QString url_;
    RemoteImageView* picture_;
    KLImageLoadingView* waiting_;
};

// Of three addresses, index 7 becomes 2. The inner maximum keeps the upper bound at 0 for an empty
// list, since `std::clamp` needs bounds in order.
PhotoBrowser::PhotoBrowser(QStringList urls, int index)
    : urls_(std::move(urls)), index_(std::clamp<int>(index, 0, std::max<int>(0, urls_.size() - 1)))
{
    setNavigationBarHidden(true);
    setHidesTabBar(true);
    setStatusBarStyle(StatusBarStyle::Hidden);
}

void PhotoBrowser::viewDidLoad()
{
    ViewController::viewDidLoad();
    const QRectF screen = view()->bounds();
    view()->setBackgroundColor(Color::black);

    auto* strip = view()->add<ScrollView>(Qt::Horizontal);
    strip->setFrame(screen);
    strip->pagingEnabled = true;
    // The count before the append is the new page's place: the third page begins two screen widths
    // to the right.
    for (const QString& url : std::as_const(urls_))
        pages_.append(strip->content()->add<Page>(screen.translated(screen.width() * pages_.size(), 0), url));
    strip->setContentSize({screen.width() * pages_.size(), 0});
    strip->setContentOffset({screen.width() * index_, 0});
    // Set after the starting offset, so that no scroll call can reach `showIndex` before
    // `counter_` exists.
    strip->setScrollDelegate(this);

    counter_ = view()->add<Label>(QString(), Type::row, Color::white);
    counter_->setAlignment(Qt::AlignHCenter);
    counter_->setFrame(0, Metric::cardMargin, screen.width(), Metric::touchTarget);
    auto* close =
        view()->add<Button>(Picture::icon("xmark", Metric::barIcon, Color::white), "关闭", [this] { goBack(); });
    close->setFrame(Metric::cardMargin, Metric::cardMargin, Metric::touchTarget, Metric::touchTarget);
    showIndex(index_);
}

void PhotoBrowser::scrollViewDidScroll(ScrollView& strip)
{
    // The page turns half way: at a width of 400, offset 190 is still page 0 and 210 is page 1.
    // The clamp covers a pull beyond either end.
    const int index =
        std::clamp<int>(qRound(strip.contentOffset().x() / strip.width()), 0, std::max<int>(0, pages_.size() - 1));
    // Without this check every small movement would load again and reset the zoom.
    if (index != index_)
        showIndex(index);
}

void PhotoBrowser::showIndex(int index)
{
    index_ = index;
    counter_->setText(pages_.size() > 1 ? QString("%1 / %2").arg(index + 1).arg(pages_.size()) : QString());
    // Loads the page and its neighbours: pages 0 and 1 for index 0, and none for an empty list.
    for (int near = std::max(0, index - 1); near <= index + 1 && near < pages_.size(); ++near)
        pages_[near]->load();
}
