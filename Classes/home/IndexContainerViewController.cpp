#include "home/IndexContainerViewController.h"

#include "ads/boot/BootAdPull.h"
#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "home/DailySentenseViewController.h"
#include "home/FeedStatistics.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "kit/browser/Links.h"
#include "query/QueryListView.h"
#include "result/DictResultViewController.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "stats/StatManager.h"
#include "ui/screens/Toast.h"
#include "ui/screens/Window.h"
#include "util/KLUtils.h"
#include "util/Notifications.h"

IndexContainerViewController::IndexContainerViewController() : feed_(*this)
{
    setNavigationBarHidden(true);
    setStatusBarStyle(StatusBarStyle::Light);
}

IndexContainerViewController::~IndexContainerViewController() = default;

void IndexContainerViewController::viewDidLoad()
{
    KemlinHideInputViewContoller::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    addFeedViews();
    addSearchViews();
    observeRequests();
    bootAdPull_ = std::make_unique<BootAdPull>(*collectionView_, *view());
}

void IndexContainerViewController::observeRequests()
{
    NotificationCenter::observe(this, Notifications::kClearCache, [this] { feed_.clearCache(); });
    NotificationCenter::observe(this, Servers::kChanged, [this] { feed_.followServer(); });
    NotificationCenter::observe(this, Notifications::kCancelIndexInput, [this] { invokeCancel(); });
    NotificationCenter::observe(this, Notifications::kQueryWordButtonClicked, [this] { queryWordTapped(); });
    NotificationCenter::observe(this, Notifications::kCameraButtonClicked, [this] { btnCameraTapped(); });
    NotificationCenter::observe(this, Notifications::kAdUrlClicked, [this](const Notification& notice) {
        pushSimpleWebViewWithURL(notice.userInfo.value("AdContentUrlKey").toString());
    });
}

void IndexContainerViewController::viewWillAppear(bool animated)
{
    KemlinHideInputViewContoller::viewWillAppear(animated);
    feed_.loadIfEmpty();
}

void IndexContainerViewController::viewDidAppear(bool animated)
{
    KemlinHideInputViewContoller::viewDidAppear(animated);
    DictStatistics::logBasicEventWithType(EventType::Show, "tab_dict");
}

// Filled anew while nobody looks, a card that has just been opened turns grey.
void IndexContainerViewController::viewDidDisappear(bool animated)
{
    KemlinHideInputViewContoller::viewDidDisappear(animated);
    feedDidChangeCards();
}

bool IndexContainerViewController::goBack()
{
    const bool wasSearching = searching_;
    invokeCancel();
    return wasSearching;
}

void IndexContainerViewController::updateHomepageBackground()
{
    view();
    feed_.refresh(HomeFeed::Refresh::Background);
}

// ---- Words

DictResultViewController& IndexContainerViewController::dictController()
{
    if (!dictController_)
        dictController_ = makeScreen<DictResultViewController>();
    return *dictController_;
}

void IndexContainerViewController::preloadLookup()
{
    view();
    // The page first: its process starts while the rows are made.
    dictController().preloadResultCells();
    suggestAndHistoryTableView_->preloadCells();
}

void IndexContainerViewController::queryWord(const QString& word)
{
    dictController().directQueryDict(word);
    push(dictController_, isActive() && Window::shared()->hasDrawn());
}

// ---- Items of the feed

void IndexContainerViewController::processPushInfo(const IndexDataItem& item)
{
    view();
    feed_.loadIfEmpty();
    feed_.addPushed(item);
    if (item.type == IndexDataItem::Type::Daily)
        openDailySentence(item);
    else
        pushSimpleWebview(item);
}

void IndexContainerViewController::select(const IndexDataItem& item)
{
    FeedStatistics::logItemIsSelected(item);
    feed_.markViewed(item.item_id);
    switch (item.type) {
    case IndexDataItem::Type::Daily: return openDailySentence(item);
    case IndexDataItem::Type::App: Links::openInSafari(item.target_url); return;
    default: break;
    }
    pushSimpleWebview(item);
}

void IndexContainerViewController::openDailySentence(const IndexDataItem& item)
{
    for (const auto& screen : navigationController()->screens()) {
        if (const auto page = std::dynamic_pointer_cast<DailySentenseViewController>(screen)) {
            page->setItem(item);
            return push(page);
        }
    }
    push(makeScreen<DailySentenseViewController>(item));
}

void IndexContainerViewController::pushSimpleWebview(const IndexDataItem& item)
{
    if (item.target_url.contains("tag=external")) {
        Links::openInSafari(item.target_url);
    } else if (item.injectJS) {
        const QString commonParam = StatManager::sharedInstance().commonParam();
        pushBrowser(item.target_url, item.item_id,
                    {{"id", item.item_id}, {"version", item.version}, {"commonParam", commonParam}});
    } else {
        pushBrowser(item.target_url, item.item_id);
    }
}

void IndexContainerViewController::pushSimpleWebViewWithURL(const QString& url)
{
    pushBrowser(url);
}

// A browser of its own for each visit: it neither shows the former page for a moment nor leads back to it.
void IndexContainerViewController::pushBrowser(const QString& url, const QString& infoId, const QJsonObject& item)
{
    if (url.isEmpty() || Links::follow(*navigationController()->top(), url))
        return;
    if (!Http::isWebAddress(url))
        return Toast::show("无法打开这个链接");
    auto browser = simpleWebView_.lock();
    if (!navigationController()->contains(browser.get()))
        simpleWebView_ = browser = makeScreen<KemlinSimpleWebviewController>();
    browser->setIndexItem(infoId);
    browser->openURL(url, item);
    push(browser);
}
