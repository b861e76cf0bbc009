#include "readerchrome/browser/CustomWebViewController.h"

#include "books/MSSettings.h"
#include "kit/browser/Links.h"
#include "kit/widgets/ErrorView.h"
#include "readerchrome/popups/CustomIndicator.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "readerchrome/skin/SkinPalette.h"
#include "readerchrome/util/ViewUtil.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Spinner.h"
#include "ui/screens/Alert.h"
#include "ui/view/Animation.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

constexpr double kBarHeight = Metric::statusBar + Metric::navigationBar;
constexpr double kPullToClose = 80;
/// The page follows the finger less than all the way, as a list does past its end.
constexpr double kPullShare = 0.6;

bool isAppStore(const QUrl& url)
{
    return ('.' + url.host()).endsWith(".itunes.apple.com");
}

} // namespace

void CustomWebViewController::showInContext(ViewController* context, const QUrl& url)
{
    if (isAppStore(url))
        return;
    auto browser = makeScreen<CustomWebViewController>(url);
    if (context)
        context->present(std::move(browser));
    else
        ViewUtil::addCustomWindowOpenController(std::move(browser));
}

CustomWebViewController::CustomWebViewController(QUrl url) : url_(std::move(url)), wanted_(url_)
{
    setStatusBarStyle(MSSettings::valueForNight() ? StatusBarStyle::Light : StatusBarStyle::Dark);
}

void CustomWebViewController::viewDidLoad()
{
    CommonViewController::viewDidLoad();
    const QColor ground = skinColor("colorKdpContentBackground");
    view()->setBackgroundColor(ground);
    sheet_ = view()->add();
    sheet_->setFrame(view()->bounds().adjusted(0, kBarHeight, 0, 0));
    // A page that names no background expects white, whatever the skin.
    webView_ = sheet_->add<WebView>();
    centerLogoView_ = sheet_->add<ImageView>(skinImage("imageKdpCenterLogo"));
    failure_ = sheet_->add<ErrorView>([this] { reload(); });
    for (View* part : sheet_->subviews())
        part->fillSuperview();
    centerLogoView_->setBackgroundColor(ground);
    failure_->setBackgroundColor(ground);

    buildTopBar();
    addPullToClose();
    watchPage();
    showHistory();
    reload();
}

void CustomWebViewController::buildTopBar()
{
    View* bar = view()->add();
    bar->setAccessibleRole(QAccessible::ToolBar);
    bar->setFrame(0, 0, view()->width(), kBarHeight);
    bar->add<ImageView>(skinImage("imageKdpNavigationBarBackground"), ImageView::Mode::Stretch)->fillSuperview();

    const SkinPalette skin;
    const auto addButton = [&](double left, const char* picture, const char* name, std::function<void()> action) {
        auto* button = bar->add<Button>(Picture(), name, std::move(action));
        skin.dress(*button, skinImage(picture));
        button->setFrame(left, Metric::statusBar, Metric::touchTarget, Metric::navigationBar);
        return button;
    };
    constexpr double kEdge = 4;
    constexpr double kStep = Metric::touchTarget;
    const double right = bar->width() - kEdge;
    backButton_ = addButton(kEdge, "imageKdpwvBackButtonNormal", "后退", [this] { webView_->goBack(); });
    forwardButton_ =
        addButton(kEdge + kStep, "imageKdpwvForwardButtonNormal", "前进", [this] { webView_->goForward(); });
    addButton(kEdge + 2 * kStep, "imageKdpwvRefreshButtonNormal", "刷新", [this] { reload(); });
    addButton(right - 2 * kStep, "imageKdpwvShareButtonNormal", "更多", [this] { moreButtonPressed(); });
    addButton(right - kStep, "imageKdpwvCloseButtonNormal", "关闭", [this] { closeViewAnimated(true); });

    indicatorView_ = bar->add<Spinner>();
    indicatorView_->setCenter({bar->width() / 2 + kStep / 2, Metric::statusBar + Metric::navigationBar / 2});
    ViewUtil::setIndicatorStyle(ViewUtil::IndicatorStyle(NRSkinManager::sharedManager().activityIndicatorViewStyle()),
                                *indicatorView_);
}

/// The page keeps every drag but one downwards from its very top.
void CustomWebViewController::addPullToClose()
{
    auto* pull =
        view()->addGesture<PanGesture>(PanGesture::Axis::Vertical, [this](const PanGesture& pan, Gesture::Phase phase) {
            const double pulled = std::max(0.0, pan.translation().y() * kPullShare);
            if (phase == Gesture::Phase::Began || phase == Gesture::Phase::Changed)
                sheet_->setOrigin({0, kBarHeight + pulled});
            else if (phase == Gesture::Phase::Ended && pulled > kPullToClose)
                closeViewAnimated(true);
            else
                Animation::run(this, Motion::arrive, [this] { sheet_->setOrigin({0, kBarHeight}); });
        });
    pull->shouldBegin = [pull] { return pull->translation().y() > 0; };
}

// ---- The page

void CustomWebViewController::watchPage()
{
    webView_->shouldLoad = [this](const QUrl& url, bool) {
        if (!isAppStore(url)) {
            wanted_ = url;
            return true;
        }
        isSentToAppStore_ = true;
        MainQueue::post(this, [this] { closeIfSentToAppStore(); });
        return false;
    };
    webView_->onLoadStarted = [this] { indicatorView_->start(); };
    webView_->onLoadFinished = [this] { pageEnded(true); };
    webView_->onLoadFailed = [this] { pageEnded(false); };
    webView_->onPlaceChanged = [this] { showHistory(); };
}

void CustomWebViewController::reload()
{
    if (!failure_->isHidden())
        centerLogoView_->setHidden(false);
    failure_->setHidden(true);
    indicatorView_->start();
    if (webView_->isLoaded())
        webView_->reload();
    else
        webView_->loadUrl(wanted_);
}

void CustomWebViewController::pageEnded(bool loaded)
{
    indicatorView_->stop();
    centerLogoView_->setHidden(true);
    failure_->setHidden(loaded);
    showHistory();
}

void CustomWebViewController::showHistory()
{
    backButton_->setEnabled(webView_->canGoBack());
    forwardButton_->setEnabled(webView_->canGoForward());
}

void CustomWebViewController::moreButtonPressed()
{
    const QString address = url_.toString(QUrl::FullyEncoded);
    const auto copy = [address] {
        QGuiApplication::clipboard()->setText(address);
        CustomIndicator::showIndicatorOnTimerWithType(CustomIndicator::Type::Text, "已复制至剪切板");
    };
    Alert::showSheet(this, {},
                     {{.title = "在浏览器中打开", .action = [address] { Links::openInSafari(address); }},
                      {.title = "复制链接", .action = copy},
                      {.title = "取消", .role = Choice::Role::Cancel}});
}

// ---- Closing

void CustomWebViewController::viewDidAppear(bool animated)
{
    CommonViewController::viewDidAppear(animated);
    isViewAppeared_ = true;
    MainQueue::post(this, [this] { closeIfSentToAppStore(); });
}

void CustomWebViewController::closeIfSentToAppStore()
{
    if (isViewAppeared_ && isSentToAppStore_)
        closeViewAnimated(false);
}

void CustomWebViewController::closeViewAnimated(bool animated)
{
    webView_->onLoadFailed = nullptr;
    webView_->stopLoading();
    if (!ViewUtil::removeCustomWindowController(*this, animated))
        dismiss(animated);
}

bool CustomWebViewController::goBack()
{
    closeViewAnimated(true);
    return true;
}
