/*
 * Shows up to one page per held item, with the words of the current page below the pictures.
 * items_ is the source: each change to it goes through showItems, which matches the slides, sizes,
 * dots and words to it, and slides_ has the same order and count afterwards. Turning a page, by
 * swipe or by the dots, ends in didTurnTo, which changes the words and logs the page. The height
 * is that of the tallest page.
 */
#include "home/IndexHeaderView.h"

#include "home/FeedStatistics.h"
#include "kit/widgets/KLImageLoadingView.h"
#include "query/IndexTopQueryInputView.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Label.h"
#include "ui/controls/PageControl.h"
#include "ui/controls/RemoteImageView.h"

namespace {

using Kind = IndexDataItem::Type;

constexpr QRectF kStrip{0, 0, Metric::screenWidth, IndexHeaderView::kPictureHeight};
constexpr QRectF kMask{0, 106, Metric::screenWidth, 94};
constexpr QPointF kSearchBar{0, 122};
constexpr QRectF kDots{110, 181, 100, 16};
constexpr double kTextLeft = 25;
constexpr double kTextWidth = Metric::screenWidth - 42;
constexpr double kAroundText = 15;
constexpr double kBetweenTexts = 3;
constexpr int kMostLines = 8;

// Must agree with the labels' line limit and with layoutSubviews. A sentence 40 high and a meaning
// 20 high give 200 + 2 * 15 + 3 + 60 = 293; without words only the picture's 200 remains.
double heightWith(const IndexDataItem& item)
{
    const double words = measureText(item.en_desc, Type::sentence, kTextWidth, kMostLines).height() +
                         measureText(item.cn_desc, Type::meaning, kTextWidth, kMostLines).height();
    return kStrip.height() + (words > 0 ? 2 * kAroundText + kBetweenTexts + words : 0);
}

void logPageShown(const IndexDataItem& item)
{
    DictStatistics::logBasicEventWithType(EventType::Show, "index_" + item.type_name);
}

} // namespace

class IndexHeaderView::Slide : public RemoteImageView {
public:
    Slide() : RemoteImageView(kStrip.size()), waiting_(add<KLImageLoadingView>()) { waiting_->setFrame(kStrip); }

    void show(const QString& url)
    {
        // Without an address there is nothing to wait for, so the waiting view is hidden. It
        // starts before the request, so that even an immediate answer finds it running and can end
        // it.
        waiting_->setHidden(url.isEmpty());
        waiting_->startAnimate();
        setImageUrl(url, {}, [this](bool loaded) { loaded ? waiting_->stopAnimate() : waiting_->loadingFail(); });
    }

private:
    KLImageLoadingView* waiting_;
};

IndexHeaderView::IndexHeaderView() : homepageImage_(add<ScrollView>(Qt::Horizontal))
{
    setBackgroundColor(Color::card);
    homepageImage_->setFrame(kStrip);
    homepageImage_->setBackgroundColor(Color::waiting);
    homepageImage_->pagingEnabled = true;
    homepageImage_->bounces = false;
    homepageImage_->setScrollDelegate(this);

    auto* mask = add<ImageView>(Picture::named("index_top_image_mask"), ImageView::Mode::Stretch);
    mask->setFrame(kMask);
    // The mask lies over the lower part of the pictures and must let swipes and taps through to
    // them.
    mask->userInteractionEnabled = false;

    pageControl_ = add<PageControl>();
    pageControl_->setFrame(kDots);
    // showWords reads the control's current page, so the control must have changed it before
    // reporting. As the page then already matches, the end of the scroll does not count the same
    // turn twice.
    pageControl_->onChanged = [this](int page) {
        homepageImage_->setContentOffset({page * kStrip.width(), 0}, true);
        didTurnTo(page);
    };
    inputView_ = add<IndexTopQueryInputView>();
    inputView_->setOrigin(kSearchBar);
    inputView_->passesTouches = true;

    labelDaily_ = add<Label>(QString(), Type::sentence, Color::text);
    labelDailyCN_ = add<Label>(QString(), Type::meaning, Color::secondary);
    labelDaily_->setNumberOfLines(kMostLines);
    labelDailyCN_->setNumberOfLines(kMostLines);
    addHairline(Qt::BottomEdge, Color::feedSeparator);

    addGesture<TapGesture>([this] {
        // The test also covers an empty header, where page 0 is not below size 0. A copy is handed
        // out, because the receiver may cause items_ to change.
        if (onSelect && pageControl_->currentPage() < items_.size())
            onSelect(IndexDataItem(items_[pageControl_->currentPage()]));
    });
    showItems();
}

void IndexHeaderView::updateHeaderViewWithItem(const IndexDataItem& item)
{
    FeedStatistics::logHeaderItemIsShown(item);
    // An item with a known id is renewed on the page it has, without clearing older frames or
    // logging its page again.
    if (const auto known = std::ranges::find(items_, item.item_id, &IndexDataItem::item_id); known != items_.end()) {
        *known = item;
        return showItems();
    }
    // Frames belong to their day. The sentence stays until there is a newer one.
    items_.removeIf([&](const IndexDataItem& held) { return held.isFrame() && held.date != item.date; });
    place(item);
    showItems();
}

// An item whose page does not exist yet goes last, and so does a frame that has to give its page up.
void IndexHeaderView::place(const IndexDataItem& item)
{
    // Any type other than the second and third frame belongs on page 0. If the third frame comes
    // first, it is appended at 0, and the second goes behind it. The daily sentence then takes
    // page 0 and sends the third frame to the end, which gives sentence, second, third. A
    // displaced item that is no frame, such as an older sentence, is dropped.
    const int page = item.type == Kind::ThirdFrame ? 2 : item.type == Kind::SecondFrame ? 1 : 0;
    if (page >= items_.size())
        items_.append(item);
    else if (const IndexDataItem displaced = std::exchange(items_[page], item); displaced.isFrame())
        items_.append(displaced);
    // The sentence lands on page 0, which needs no turning to be seen, so its arrival is logged
    // here.
    if (item.type == Kind::Daily)
        logPageShown(item);
}

void IndexHeaderView::resetHeaderView()
{
    items_.clear();
    showItems();
}

void IndexHeaderView::showItems()
{
    while (slides_.size() > items_.size())
        slides_.takeLast()->dispose();
    while (slides_.size() < items_.size()) {
        slides_.append(homepageImage_->content()->add<Slide>());
        // The new slide is already counted, so its place is the count less one: the third starts
        // two widths in.
        slides_.last()->setFrame(kStrip.translated(kStrip.width() * (slides_.size() - 1), 0));
    }
    double tallest = kStrip.height();
    for (int page = 0; page < items_.size(); ++page) {
        slides_[page]->show(items_[page].img_url);
        tallest = std::max(tallest, heightWith(items_[page]));
    }
    homepageImage_->setContentSize({kStrip.width() * items_.size(), 0});
    pageControl_->setNumberOfPages(items_.size());
    pageControl_->setHidden(items_.size() < 2);
    // Read from the strip only after the new content size and number of pages are set, so that
    // dots and words follow the page really in view.
    pageControl_->setCurrentPage(qRound(homepageImage_->contentOffset().x() / kStrip.width()));
    resize({kStrip.width(), tallest});
    showWords();
}

void IndexHeaderView::showWords()
{
    // value() gives an empty item for a page that does not exist, which clears both labels after a
    // reset.
    const IndexDataItem item = items_.value(pageControl_->currentPage());
    labelDaily_->setText(item.en_desc);
    labelDailyCN_->setText(item.cn_desc);
    setNeedsLayout();
}

void IndexHeaderView::scrollViewDidEndDecelerating(ScrollView& strip)
{
    const int page = qRound(strip.contentOffset().x() / kStrip.width());
    if (page == pageControl_->currentPage())
        return;
    pageControl_->setCurrentPage(page);
    didTurnTo(page);
}

void IndexHeaderView::didTurnTo(int page)
{
    showWords();
    DictStatistics::logBasicEventWithType(EventType::Action, "frame_slide");
    logPageShown(items_.value(page));
}

void IndexHeaderView::layoutSubviews()
{
    // The meaning hangs from the sentence's real height, so a longer sentence pushes it down. With
    // heights of 40 and 20 they start at 215 and 258.
    labelDaily_->setFrame(kTextLeft, kStrip.bottom() + kAroundText, kTextWidth,
                          labelDaily_->heightForWidth(kTextWidth));
    labelDailyCN_->setFrame(kTextLeft, labelDaily_->frame().bottom() + kBetweenTexts, kTextWidth,
                            labelDailyCN_->heightForWidth(kTextWidth));
}
