/*
 * Shows the sentence of a day on a card with picture, translation and sound, and below it, a full
 * screen further down, a web page if the item has one. updateView() fills the views from item_,
 * makes or drops the web view and returns to the upper screen; the layout then follows from
 * whether webView_ exists. showMore() and swipeBack() move between the two screens, and showsMore_
 * keeps each from acting twice. Apart from that, the time an item is on screen is measured from
 * appearedAt_ and logged when the item is replaced or the screen disappears.
 */
#include "home/DailySentenseViewController.h"

#include "core/Clock.h"
#include "kit/Routes.h"
#include "pronounce/WebMp3Player.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/lists/ScrollView.h"
#include "ui/screens/Toast.h"
#include "ui/web/WebView.h"
#include "util/KLUtils.h"

namespace {

constexpr double kCardWidth = Metric::screenWidth - 2 * Metric::cardMargin;
constexpr double kPictureHeight = kCardWidth / 1.6;
constexpr double kTextWidth = kCardWidth - 2 * Metric::margin;
constexpr double kDateHeight = 40;
constexpr double kTextGap = 8;
constexpr double kSoundHeight = 46;
constexpr TextStyle kSentence = Type::sentence.withLineHeight(26);

/// Turns to the screen above or below at a notch of the wheel, which a desk has in place of a swipe.
class TwoScreens : public ScrollView {
public:
    std::function<void()> onDown;
    std::function<void()> onUp;

    // A sideways turn moves nothing, but the event still counts as handled.
    bool wheel(const Wheel& wheel) override
    {
        if (wheel.distance.y() != 0)
            (wheel.distance.y() > 0 ? onDown : onUp)();
        return true;
    }
};

} // namespace

DailySentenseViewController::DailySentenseViewController(IndexDataItem item) : item_(std::move(item))
{
    setTitle("每日一句");
    setHidesTabBar(true);
    hideAds();
}

// Takes dates of 8 or 10 characters: in "20240305" the month starts at index 4, in "2024-03-05" at
// index 5, and both give month 3 and day 5. The conversion to numbers drops the leading zero. Any
// other length gives an empty text.
QString DailySentenseViewController::monthAndDay(const QString& date)
{
    if (date.size() != 8 && date.size() != 10)
        return {};
    const int month = date.mid(date.size() == 10 ? 5 : 4, 2).toInt();
    return QString("%1 %2").arg(KLUtils::monthOfYear(month)).arg(date.right(2).toInt());
}

void DailySentenseViewController::setItem(IndexDataItem item)
{
    const bool reading = appearedAt_.has_value();
    // Has to come before item_ is replaced, or the time spent on the old sentence would be logged
    // under the new one's id. It also clears appearedAt_, which is why reading is noted first and
    // the clock started again if the screen is showing.
    logReadingTime();
    if (reading)
        appearedAt_ = Clock::seconds();
    item_ = std::move(item);
    // Before the view loads there are no labels to fill; viewDidLoad() calls updateView() itself
    // once they exist.
    if (isViewLoaded())
        updateView();
}

void DailySentenseViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    navigationBar()->setRightItem(
        NavigationBar::iconButton(Picture::icon("square_arrow_up"), "分享", [this] { actionShare(); }));

    auto* screens = view()->add<TwoScreens>();
    screens->onDown = [this] { showMore(); };
    screens->onUp = [this] { swipeBack(); };
    screens->addGesture<SwipeGesture>(SwipeGesture::Direction::Up, screens->onDown);
    screens->addGesture<SwipeGesture>(SwipeGesture::Direction::Down, screens->onUp);
    scrollView_ = screens;
    // The user cannot drag between the screens, so showsMore_ stays true to what is seen; the
    // offset changes through the gestures, the wheel and the button.
    scrollView_->scrollEnabled = false;
    scrollView_->showsScrollIndicator = false;
    scrollView_->fillSuperview();

    labelMonthAndDay_ = scrollView_->content()->add<Label>(QString(), Type::row, Color::hint);
    buildCard();
    btnMore_ = scrollView_->content()->add<Button>("上滑更多精彩", Button::Kind::Plain, [this] { showMore(); });
    btnMore_->setStyle(Type::value);
    btnMore_->setTitleColor(Color::quiet);
    btnMore_->setPicture(Picture::icon("chevron_up", Metric::chevron, Color::quiet));
    updateView();
}

void DailySentenseViewController::buildCard()
{
    card_ = scrollView_->content()->add();
    card_->setBackdrop({.fill = Color::card, .radius = Metric::cardRadius});
    imageView_ = card_->add<RemoteImageView>(QSizeF(kCardWidth, kPictureHeight));
    imageView_->setCornerRadius(Metric::cardRadius, TopCorners);

    labelContainer_ = card_->add<ScrollView>();
    labelContainer_->bounces = false;
    labelEN_ = labelContainer_->content()->add<Label>(QString(), kSentence, Color::ink);
    labelCN_ = labelContainer_->content()->add<Label>(QString(), Type::meaning, Color::quiet);
    labelEN_->setNumberOfLines(0);
    labelCN_->setNumberOfLines(0);

    btnSound_ = card_->add<Button>(QString(), Button::Kind::Plain, [this] { actionSound(); });
    btnSound_->setStyle(Type::meaning);
    btnSound_->setTitleColor(Color::quiet);
    btnSound_->setPicture(Picture::icon("speaker_2_fill", Metric::toolbarIcon, Color::softBlue));
    btnSound_->addHairline(Qt::TopEdge);
}

void DailySentenseViewController::updateView()
{
    // The sentences that come with the app are for any day; their date only files them behind all others.
    const bool isPackaged = item_.img_url.startsWith("packaged:");
    labelMonthAndDay_->setText(monthAndDay(isPackaged ? Clock::now().toString("yyyyMMdd") : item_.date));
    imageView_->setImageUrl(item_.img_url, {}, [this](bool loaded) {
        if (!loaded)
            imageView_->setPicture(Picture::named("home_item_default_bg"));
    });
    labelEN_->setText(item_.en_desc);
    labelCN_->setText(item_.cn_desc);
    // A size that is missing, not a number or below 1 is left out of the title; "35" gives "(35
    // KB)".
    btnSound_->setTitle(item_.data_size.toDouble() < 1 ? "整句发音" : QString("整句发音(%1 KB)").arg(item_.data_size));
    btnSound_->setHidden(item_.target_url.isEmpty());

    // The old page goes with its item, even if the new item has one too. The pointer is cleared as
    // the view is disposed of, so that nothing below finds a dead one.
    if (webView_)
        std::exchange(webView_, nullptr)->dispose();
    if (!item_.ad_url.isEmpty()) {
        webView_ = scrollView_->content()->add<WebView>();
        webView_->loadUrl(item_.ad_url);
    }
    btnMore_->setHidden(!webView_);
    // The flag and the offset are reset together. If the flag stayed true, showMore() would do
    // nothing for the new item.
    showsMore_ = false;
    scrollView_->scrollToTop(false);
    view()->setNeedsLayout();
}

void DailySentenseViewController::viewDidLayoutSubviews()
{
    const QRectF screen = view()->bounds();
    labelMonthAndDay_->setFrame(Metric::cardMargin + Metric::margin, 0, kTextWidth, kDateHeight);
    btnMore_->setFrame(0, screen.height() - Metric::row, screen.width(), Metric::row);
    layOutCard(screen.adjusted(Metric::cardMargin, kDateHeight, -Metric::cardMargin,
                               webView_ ? -Metric::row : -Metric::cardMargin));
    // The web page is as large as the screen and starts where it ends: on a screen 600 high it
    // covers 600 to 1200, and the content is 1200 high.
    if (webView_)
        webView_->setFrame(screen.translated(0, screen.height()));
    scrollView_->setContentSize({0, screen.height() * (webView_ ? 2 : 1)});
}

// The card is as high as its texts ask, and they scroll when the screen is too low for that.
void DailySentenseViewController::layOutCard(const QRectF& room)
{
    labelEN_->setFrame(Metric::margin, Metric::margin, kTextWidth, labelEN_->heightForWidth(kTextWidth));
    labelCN_->setFrame(Metric::margin, labelEN_->frame().bottom() + kTextGap, kTextWidth,
                       labelCN_->heightForWidth(kTextWidth));
    // The frames are set from top to bottom, since each takes its place from the one before it;
    // this sum is the full height of the texts with their margins.
    const double textHeight = labelCN_->frame().bottom() + Metric::margin;
    const double soundHeight = btnSound_->isHidden() ? 0 : kSoundHeight;

    imageView_->setFrame(0, 0, kCardWidth, kPictureHeight);
    // In a room 500 high, with a picture of 200 and a sound button of 46, the texts get 254 at
    // most. Texts 180 high get just 180 and the card is shorter; texts 300 high keep their full
    // content size and scroll within the 254.
    labelContainer_->setFrame(0, kPictureHeight, kCardWidth,
                              std::min(textHeight, room.height() - kPictureHeight - soundHeight));
    labelContainer_->setContentSize({0, textHeight});
    btnSound_->setFrame(0, labelContainer_->frame().bottom(), kCardWidth, soundHeight);
    // A hidden sound button has a height of 0, so its lower edge is that of the texts and the card
    // closes right below them.
    card_->setFrame(room.x(), room.y(), kCardWidth, btnSound_->frame().bottom());
}

void DailySentenseViewController::viewDidAppear(bool animated)
{
    BSBaseViewController::viewDidAppear(animated);
    appearedAt_ = Clock::seconds();
}

void DailySentenseViewController::viewDidDisappear(bool animated)
{
    BSBaseViewController::viewDidDisappear(animated);
    logReadingTime();
}

void DailySentenseViewController::logReadingTime()
{
    // Taking the start time also clears it, so a stretch of reading is logged once at most,
    // whether setItem() or the disappearing screen comes first.
    const auto since = std::exchange(appearedAt_, {});
    if (since && !item_.item_id.isEmpty()) {
        DictStatistics::logBasicTimingEventWithType(EventType::Other, Clock::seconds() - *since,
                                                    "read_infoline_duration", {}, item_.item_id);
    }
}

void DailySentenseViewController::actionSound()
{
    Toast::show("正在获取发音...");
    WebMp3Player::sharedInstance().playCounted(whileActive(), item_.target_url);
    DictStatistics::logBasicEventWithType(EventType::Action, "index_daily_pronounce");
}

void DailySentenseViewController::actionShare()
{
    // Without a share menu the text is copied, which needs no picture.
    if (routes().share && !imageView_->hasLoaded())
        return Toast::show("分享失败");
    DictStatistics::logBasicEventWithType(EventType::Action, "index_daily_share");
    // The same call serves both ways out: the picture's address is for the share menu, and the
    // title joins the sentence and its translation into one text.
    shareOrCopy(*this, {.kind = ShareItem::Kind::Image,
                        .title = item_.en_desc + ' ' + item_.cn_desc,
                        .imageUrl = item_.img_url,
                        .typeName = "每日1句",
                        .cnTitle = item_.cn_desc,
                        .enTitle = item_.en_desc,
                        .statisName = "index_daily_share"});
}

void DailySentenseViewController::showMore()
{
    // Without a web page the flag is not touched, because the first test already ends the
    // condition. With one, the first call sets it and later calls return, so the view is logged
    // once for each move down.
    if (!webView_ || std::exchange(showsMore_, true))
        return;
    scrollView_->setContentOffset(webView_->frame().topLeft(), true);
    DictStatistics::logBasicEventWithType(EventType::Show, "lookup_ad");
}

void DailySentenseViewController::swipeBack()
{
    // On the upper screen the flag is false already, so a swipe down there does nothing.
    if (std::exchange(showsMore_, false))
        scrollView_->scrollToTop();
}

void DailySentenseViewController::scrollToTop()
{
    // Scrolls within the web page and does not go back to the card, which is left to swipeBack().
    if (webView_)
        webView_->scrollToTop();
}
