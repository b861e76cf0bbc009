#include "kit/screens/PhotoBrowser.h"

#include "kit/widgets/KLImageLoadingView.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"

namespace {

constexpr double kLargestZoom = 3;
constexpr double kDoubleTapZoom = 2;

} // namespace

/// One picture, fitted into the screen or enlarged.
class PhotoBrowser::Page : public ScrollView {
public:
    Page(const QRectF& frame, QString url)
        : ScrollView(Qt::Horizontal | Qt::Vertical), url_(std::move(url)),
          picture_(content()->add<RemoteImageView>(frame.size() * kDoubleTapZoom, ImageView::Mode::AspectFit)),
          waiting_(add<KLImageLoadingView>())
    {
        bounces = false;
        showsScrollIndicator = false;
        setFrame(frame);
        waiting_->fillSuperview();
        picture_->setHidden(true);
        doubleTap_ =
            addGesture<TapGesture>([this] { zoomTo(zoom_ > 1 ? 1 : kDoubleTapZoom, doubleTap_->location()); }, 2);
        addGesture<PinchGesture>([this](double factor, QPointF centre) { zoomTo(zoom_ * factor, centre); });
    }

    void load()
    {
        if (picture_->hasLoaded())
            return zoomTo(1, {});
        waiting_->startAnimate();
        picture_->setImageUrl(url_, {}, [this](bool loaded) {
            loaded ? waiting_->stopAnimate() : waiting_->loadingFail();
            picture_->setHidden(!loaded);
            zoomTo(1, {});
        });
    }

private:
    /// What is under `anchor` stays there.
    void zoomTo(double zoom, QPointF anchor)
    {
        if (!picture_->hasLoaded())
            return;
        const double before = std::exchange(zoom_, std::clamp(zoom, 1.0, kLargestZoom));
        const QPointF inPicture = (contentOffset() + anchor - picture_->frame().topLeft()) * (zoom_ / before);
        const QSizeF shown = picture_->picture().size().scaled(size() * zoom_, Qt::KeepAspectRatio);
        const QSizeF margins = (shown.expandedTo(size()) - shown) / 2;
        picture_->setFrame({QPointF(std::round(margins.width()), std::round(margins.height())), shown});
        setContentSize(shown);
        setContentOffset(picture_->frame().topLeft() + inPicture - anchor);
    }

    QString url_;
    RemoteImageView* picture_;
    KLImageLoadingView* waiting_;
    TapGesture* doubleTap_;
    double zoom_ = 1;
};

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
    for (const QString& url : std::as_const(urls_))
        pages_.append(strip->content()->add<Page>(screen.translated(screen.width() * pages_.size(), 0), url));
    strip->setContentSize({screen.width() * pages_.size(), 0});
    strip->setContentOffset({screen.width() * index_, 0});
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
    const int index =
        std::clamp<int>(qRound(strip.contentOffset().x() / strip.width()), 0, std::max<int>(0, pages_.size() - 1));
    if (index != index_)
        showIndex(index);
}

void PhotoBrowser::showIndex(int index)
{
    index_ = index;
    counter_->setText(pages_.size() > 1 ? QString("%1 / %2").arg(index + 1).arg(pages_.size()) : QString());
    for (int near = std::max(0, index - 1); near <= index + 1 && near < pages_.size(); ++near)
        pages_[near]->load();
}
