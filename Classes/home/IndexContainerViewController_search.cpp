/*
 * Runs the search that lies over the feed: a tap or a typed key raises the bar from its place in
 * the header, typing fills the list below it, and a chosen word opens the result screen.
 * searching_ marks the time between queryWordTapped and invokeCancel, and the feed's scrolling
 * code leaves the bar alone meanwhile. Every movement uses barChange_, as the floating bar's fades
 * do, and restSearchViews brings the views back to their state of rest.
 */
#include "home/IndexContainerViewController.h"

#include "ads/client/AdSettings.h"
#include "home/IndexHeaderView.h"
#include "kit/Routes.h"
#include "query/IndexQueryInputView.h"
#include "query/IndexTopQueryInputView.h"
#include "query/QueryLanguageChooser.h"
#include "query/QueryListView.h"
#include "result/DictResultViewController.h"
#include "result/KLWikiViewController.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/TextField.h"
#include "ui/screens/Toast.h"
#include "ui/view/Animation.h"

#include <QKeyEvent>

namespace {

constexpr Timing kRise{std::chrono::milliseconds(200), QEasingCurve::OutQuad};

} // namespace

void IndexContainerViewController::addSearchViews()
{
    // The bar is made first because the list needs its text view, but it is added to the screen
    // after the list so that it lies above it. The language chooser comes last, over both.
    inputView_ = own<IndexQueryInputView>();
    inputView_->delegate = this;
    inputView_->textView()->setAccessoryView(keyboardFunction());

    suggestAndHistoryTableView_ = view()->add<QueryListView>(inputView_->textView());
    suggestAndHistoryTableView_->fillsEmptyList = false;
    suggestAndHistoryTableView_->autoresizing = FlexibleHeight;
    suggestAndHistoryTableView_->onWord = [this](const QString& word) { invokeQuery(word); };
    suggestAndHistoryTableView_->onWiki = [this](const QString& term) { KLWikiViewController::search(*this, term); };
    view()->addSubview(inputView_);

    languageDropDownBox_ = view()->add<QueryLanguageChooser>();
    languageDropDownBox_->onLanguageChanged = [this] {
        inputView_->setNeedsLayout();
        // The same text may have other suggestions in another language, so the list is asked
        // again.
        textDidChange(inputView_->text());
    };
    restSearchViews();
}

// The list keeps one height wherever the bar stands, so a rise only moves it; at top 0 it ends
// exactly at the lower edge of the screen. A floating bar stays opaque while the list fades, since
// it was visible before the search and remains after it.
void IndexContainerViewController::placeSearchViews(double top, double alpha)
{
    constexpr double kBarHeight = IndexQueryInputView::kFullHeight;
    inputView_->setFrame(0, top, view()->width(), kBarHeight);
    suggestAndHistoryTableView_->setFrame(0, top + kBarHeight, view()->width(), view()->height() - kBarHeight);
    suggestAndHistoryTableView_->setAlpha(alpha);
    inputView_->setAlpha(floatingBarShown_ ? 1 : alpha);
}

// As they stand while the feed shows.
void IndexContainerViewController::restSearchViews()
{
    // placeSearchViews sets the bar's alpha too. Keeping the old value lets showFloatingBar start
    // its fade from what is on screen instead of from a jump.
    const double barAlpha = inputView_->alpha();
    placeSearchViews(0, 0);
    inputView_->setAlpha(barAlpha);
    inputView_->switchViews(false);
    inputView_->setHidden(!floatingBarShown_);
    suggestAndHistoryTableView_->setHidden(true);
}

void IndexContainerViewController::queryWordTapped()
{
    // A second tap during the search only returns the focus; running the rest again would measure
    // searchOrigin_ anew.
    if (std::exchange(searching_, true))
        return inputView_->becomeFirstResponder();
    if (!std::exchange(hasSearched_, true))
        DictStatistics::beginTimingEvent("first_lauch_query");
    barChange_.renewLifetime();
    collectionView_->userInteractionEnabled = false;
    collectionView_->setContentOffset(collectionView_->contentOffset());
    btnScrollToTop_->setHidden(true);

    // The place of the header's bar on the screen. If its top is 122 in the header, an offset of
    // 100 gives 22, and an offset of 300 gives 0, so the bar only fades in at the top.
    // invokeCancel returns to this value, which is why the feed must not scroll meanwhile.
    searchOrigin_ = std::max(0.0, header_->inputView()->frame().top() - collectionView_->contentOffset().y());
    placeSearchViews(searchOrigin_, 0);
    inputView_->setHidden(false);
    inputView_->switchViews(true);
    suggestAndHistoryTableView_->setHidden(false);
    suggestAndHistoryTableView_->showFor({});
    // Hidden under the list, the feed is out of reach for Tab and screen readers too.
    Animation::run(
        barChange_, kRise, [this] { placeSearchViews(0, 1); }, [this](bool) { collectionView_->setHidden(true); });
    // At once: what is typed while the bar rises must not be lost.
    inputView_->becomeFirstResponder();
    updateStatusBar();
}

void IndexContainerViewController::invokeCancel()
{
    if (!std::exchange(searching_, false))
        return;
    // Renewed before the feed is shown again, because the end of the rise hides the feed. The feed
    // has to be visible before the animation starts, as the list fades away over it.
    barChange_.renewLifetime();
    languageDropDownBox_->hide();
    inputView_->resignFirstResponder();
    inputView_->setText({});
    collectionView_->setHidden(false);
    collectionView_->userInteractionEnabled = true;
    Animation::run(
        barChange_, Motion::move, [this] { placeSearchViews(searchOrigin_, 0); }, [this](bool) { restSearchViews(); });
    updateStatusBar();
}

// At a desk, one simply starts to type.
bool IndexContainerViewController::keyPressed(const QKeyEvent& key)
{
    if (!TextInput::entersText(key) && !key.matches(QKeySequence::Find))
        return false;
    // The search opens first so that the text view can take the very key that opened it; otherwise
    // the first letter would be lost.
    queryWordTapped();
    return inputView_->textView()->takeSearchKey(key);
}

void IndexContainerViewController::textDidChange(const QString& text)
{
    suggestAndHistoryTableView_->showFor(text);
}

void IndexContainerViewController::clearEdit()
{
    inputView_->clearEditer();
}

void IndexContainerViewController::invokeLanguageSelection()
{
    languageDropDownBox_->open();
}

void IndexContainerViewController::invokeQuery(const QString& word)
{
    if (switchesWatchAdMode(word))
        return;
    dictController().directQueryDict(word);
    push(dictController_, false);
}

// Takes two exact phrases as switches instead of words: the first turns the setting on, the
// second, with 不, turns it off. True means that the input is used up, and invokeQuery then opens
// no result.
bool IndexContainerViewController::switchesWatchAdMode(const QString& word)
{
    const bool willing = word == "我要看广告";
    if (!willing && word != "我不要看广告")
        return false;
    AdSettings::willingForWatchAd.set(willing);
    Toast::show(QString("看广告模式: %1").arg(willing ? "开" : "关"));
    return true;
}

void IndexContainerViewController::btnCameraTapped()
{
    DictStatistics::logBasicEventWithType(EventType::Action, "ocr_open");
    if (routes().openCamera)
        routes().openCamera(*this);
}
