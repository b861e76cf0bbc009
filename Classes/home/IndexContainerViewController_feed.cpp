/*
 * Builds the feed's grid with its header, refresh views and to-top button, and answers the calls
 * of HomeFeed and of the grid. What HomeFeed reports reloads the grid, changes the header or ends
 * a refresh. Scrolling decides whether the floating search bar and the button show, and the status
 * bar is judged again after it. The bar and barChange_ are shared with the search, so
 * addSearchViews must have run before showFloatingBar has anything to change.
 */
#include "home/IndexContainerViewController.h"

#include "ads/animation/KLADWebViewController.h"
#include "home/BasicIndexCell.h"
#include "home/FeedStatistics.h"
#include "home/IndexHeaderView.h"
#include "kit/Routes.h"
#include "kit/widgets/RefreshTableHeaderView.h"
#include "query/IndexQueryInputView.h"
#include "query/IndexTopQueryInputView.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/screens/Toast.h"
#include "ui/view/Animation.h"
#include "util/KLUtils.h"

namespace {

constexpr int kColumns = 2;
/// Offsets of the feed: where the header's search bar begins to leave, and from where the floating one may show.
constexpr double kHeaderBarLeaves = 145;
constexpr double kFloatingBarFrom = kHeaderBarLeaves + 2 * IndexQueryInputView::kFullHeight;
constexpr double kToTopButtonFrom = 232;
/// The way that a drag must go before the bar and the button follow its direction.
constexpr double kDecisiveDrag = 26;
constexpr double kToTopButton = 48;
constexpr double kToTopMargin = 10;

} // namespace

void IndexContainerViewController::addFeedViews()
{
    header_ = new IndexHeaderView;
    header_->inputView()->delegate = this;
    header_->onSelect = [this](const IndexDataItem& item) { select(item); };

    // WaterfallViewDelegate is a private base, so the conversion has to be made here in a member;
    // code inside add could not make it.
    collectionView_ = view()->add<WaterfallView>(static_cast<WaterfallViewDelegate*>(this), kColumns);
    collectionView_->fillSuperview();
    collectionView_->setHeaderView(header_);

    topRefreshView_ = new RefreshTableHeaderView(collectionView_, RefreshTableHeaderView::Direction::Refresh);
    topRefreshView_->onTriggerRefresh = [this] {
        feed_.refresh(HomeFeed::Refresh::PullDown);
        // The route may be unset, so it is tested before the call.
        if (routes().refreshBannerAd)
            routes().refreshBannerAd();
    };
    bottomRefreshView_ = new RefreshTableHeaderView(collectionView_, RefreshTableHeaderView::Direction::LoadMore);
    bottomRefreshView_->onTriggerRefresh = [this] { feed_.loadOlder(); };

    btnScrollToTop_ = view()->add<Button>(Picture::named("dict_to_top_btn"), "回到顶部", [this] { scrollToTop(); });
    btnScrollToTop_->setFrame(view()->width() - kToTopButton - kToTopMargin,
                              view()->height() - kToTopButton - kToTopMargin, kToTopButton, kToTopButton);
    btnScrollToTop_->autoresizing = FlexibleTop;
    btnScrollToTop_->setHidden(true);
}

// ---- What the feed reports

void IndexContainerViewController::feedDidChangeCards()
{
    collectionView_->reloadData();
    // New cards change the height of the content, so the lower refresh view has to look again
    // without waiting for a scroll. The status bar follows because its style depends on whether
    // the header has items.
    bottomRefreshView_->refreshScrollViewDidScroll();
    updateStatusBar();
}

void IndexContainerViewController::feedDidFindHeaderItem(const IndexDataItem& item)
{
    header_->updateHeaderViewWithItem(item);
}

void IndexContainerViewController::feedDidClear()
{
    header_->resetHeaderView();
}

void IndexContainerViewController::feedDidReceive(const QByteArray& answer)
{
    // The ad screen is held weakly; once it is gone, the answer is dropped here.
    if (const auto animationAd = adWebViewController_.lock())
        animationAd->setStrategyWithJsonString(answer);
}

void IndexContainerViewController::feedDidEndRefreshing()
{
    topRefreshView_->refreshScrollViewDataSourceDidFinishedLoading();
}

void IndexContainerViewController::feedDidEndLoadingOlder()
{
    bottomRefreshView_->refreshScrollViewDataSourceDidFinishedLoading();
}

void IndexContainerViewController::feedHasNotice(const QString& text)
{
    if (isActive())
        Toast::show(text);
}

// ---- Cards

double IndexContainerViewController::heightForCell(WaterfallView&, int index)
{
    return BasicIndexCell::heightFor(feed_.at(index));
}

Control* IndexContainerViewController::cellAt(WaterfallView& grid, int index)
{
    // A reload can ask for cells while the screen is not active. Those cards are neither marked
    // nor logged as shown.
    if (isActive()) {
        feed_.markShown(index);
        FeedStatistics::logItemIsShown(feed_.at(index), feed_.updateType());
    }
    auto* card = grid.dequeue<BasicIndexCell>();
    card->show(feed_.at(index));
    return card;
}

void IndexContainerViewController::didSelectCell(WaterfallView&, int index)
{
    // A copy, so that the item stays whole even if opening it changes the feed. A daily sentence
    // needs no address; other cards without a valid one ignore the tap.
    const IndexDataItem item = feed_.at(index);
    if (item.type == IndexDataItem::Type::Daily || KLUtils::isURLVaild(item.target_url))
        select(item);
}

// ---- Scrolling

void IndexContainerViewController::scrollViewWillBeginDragging(ScrollView& grid)
{
    lastPosition_ = grid.contentOffset().y();
}

void IndexContainerViewController::scrollViewDidScroll(ScrollView& grid)
{
    topRefreshView_->refreshScrollViewDidScroll();
    bottomRefreshView_->refreshScrollViewDidScroll();
    if (searching_)
        return;

    const double y = grid.contentOffset().y();
    // From kHeaderBarLeaves to kFloatingBarFrom the bar keeps its state, so small moves around one
    // limit cannot make it flicker. Nearer the top it goes without a fade, since the header's own
    // bar is there.
    if (y < kHeaderBarLeaves)
        showFloatingBar(false, false);
    // lastPosition_ moves only when a step counts, so slow scrolling adds up. With 900 as the last
    // position, 880 changes nothing; at 870 the way is 30, which is at least 26, so the feed is
    // returning, both controls show and 870 becomes the new reference. Offsets beyond the maximum
    // are left out, because springing back from the end would look like a return.
    if (y > kFloatingBarFrom && y <= grid.maximumOffset().y() && std::abs(y - lastPosition_) >= kDecisiveDrag) {
        const bool returning = y < std::exchange(lastPosition_, y);
        btnScrollToTop_->setHidden(!returning);
        showFloatingBar(returning, true);
    } else if (y < kToTopButtonFrom) {
        btnScrollToTop_->setHidden(true);
    }
    updateStatusBar();
}

void IndexContainerViewController::scrollViewDidEndDragging(ScrollView&, bool)
{
    topRefreshView_->refreshScrollViewDidEndDragging();
    bottomRefreshView_->refreshScrollViewDidEndDragging();
}

void IndexContainerViewController::scrollToTop()
{
    if (searching_)
        return;
    collectionView_->scrollToTop();
    DictStatistics::logBasicEventWithType(EventType::Action, "index_goto_top");
}

// Does nothing if the bar is already in the wanted state. Otherwise barChange_ is renewed first,
// which parts this change from one still under way. restSearchViews hides a bar that is to go, so
// it must be unhidden again for the fade; the second restSearchViews, at the end, hides it for
// good.
void IndexContainerViewController::showFloatingBar(bool shown, bool animated)
{
    if (std::exchange(floatingBarShown_, shown) == shown)
        return;
    barChange_.renewLifetime();
    restSearchViews();
    inputView_->setHidden(false);
    Animation::runIf(
        animated, barChange_, shown ? Motion::arrive : Motion::leave, [&] { inputView_->setAlpha(shown); },
        [this](bool) { restSearchViews(); });
}

// White on the picture, dark on a bar or the bare page, and gone where it would lie over cards.
void IndexContainerViewController::updateStatusBar()
{
    const double y = collectionView_->contentOffset().y();
    StatusBarStyle style = StatusBarStyle::Hidden;
    // The order matters: an open search, a floating bar, a feed pulled down or an empty header win
    // over the picture. After that, Light holds until the header's search bar reaches the top
    // edge.
    if (searching_ || floatingBarShown_ || y < -Metric::statusBar / 2 || header_->items().isEmpty())
        style = StatusBarStyle::Dark;
    else if (y < header_->inputView()->frame().top())
        style = StatusBarStyle::Light;
    // This runs with each scroll step, so the style is set only when it differs.
    if (style != statusBarStyle())
        setStatusBarStyle(style);
}
