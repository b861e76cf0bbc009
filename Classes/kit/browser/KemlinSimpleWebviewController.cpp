#include "kit/browser/KemlinSimpleWebviewController.h"

#include "core/Http.h"
#include "core/Percent.h"
#include "kit/Routes.h"
#include "kit/browser/KemlinCommandHost.h"
#include "kit/browser/Links.h"
#include "kit/widgets/ErrorView.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "ui/controls/Button.h"
#include "ui/controls/ProgressView.h"
#include "ui/controls/Toolbar.h"
#include "ui/web/WebView.h"

namespace {

ShareItem shareItemOf(const QString& link, bool tapped)
{
    QHash<QString, QString> fields;
    for (const auto& [name, value] : Percent::parseQuery(link.section('?', 1)))
        fields.insert(name, value);
    const QString url = Http::isWebAddress(QUrl(fields["url"])) ? fields["url"] : QString();
    const QString image = Http::isWebAddress(QUrl(fields["image"])) ? fields["image"] : QString();
    const QString words = fields["content"].isEmpty() ? fields["title"] : fields["content"];
    using enum ShareItem::Kind;
    return {.kind = !url.isEmpty()    ? Link
                    : image.isEmpty() ? Text
                                      : Image,
            .title = words,
            .text = words,
            .url = url,
            .imageUrl = image,
            .typeName = fields["topic"],
            .cnTitle = fields["title"],
            .enTitle = fields["content"],
            .menu = url.isEmpty() ? ShareItem::Menu::Plain : ShareItem::Menu::WebPage,
            .copiesWithoutTarget = tapped};
}

QUrl originOf(const QUrl& url)
{
    return url.adjusted(QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment);
}

} // namespace

KemlinSimpleWebviewController::KemlinSimpleWebviewController()
{
    setHidesTabBar(true);
    buildToolbar();
}

KemlinSimpleWebviewController::~KemlinSimpleWebviewController() = default;

void KemlinSimpleWebviewController::buildToolbar()
{
    const auto icon = [](const char* name) { return Picture::icon(name, Metric::toolbarIcon); };
    auto* toolbar = own<Toolbar>();
    back_ = toolbar->addButton(icon("arrow_left"), {}, [this] { page_->goBack(); }, "后退");
    forward_ = toolbar->addButton(icon("arrow_right"), {}, [this] { page_->goForward(); }, "前进");
    toolbar->addButton(icon("arrow_clockwise"), {}, [this] { load(); }, "刷新");
    toolbar->addButton(
        icon("compass"), {}, [this] { Links::openInSafari(wanted_.toString(QUrl::FullyEncoded)); }, "在浏览器中打开");
    if (routes().saveToNotes)
        save_ = toolbar->addButton(icon("square_pencil"), {}, [this] { saveToNotes(); }, "收藏到 Memvo");
    setToolbar(toolbar);
}

void KemlinSimpleWebviewController::saveToNotes()
{
    save_->setEnabled(false);
    routes().saveToNotes(*this, *page_, [this] { save_->setEnabled(true); });
}

void KemlinSimpleWebviewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    page_ = view()->add<WebView>();
    page_->fillSuperview();
    page_->addScript(
        "function kemlinTakeItem(item) { window.kemlinItem = item; dispatchEvent(new Event('kemlinitem')); }");
    commands_ = std::make_unique<KemlinCommandHost>(*page_);

    error_ = view()->add<ErrorView>([this] { load(); });
    error_->fillSuperview();
    error_->setHidden(true);
    progress_ = view()->add<ProgressView>();
    progress_->setFrame(0, 0, view()->width(), 2);
    progress_->setBackgroundColor(Color::clear);
    progress_->setHidden(true);

    navigationBar()->setRightItem(NavigationBar::iconButton(Picture::icon("square_arrow_up"), "分享", [this] {
        shareOrCopy(*this, {.kind = ShareItem::Kind::Link,
                            .title = navigationBar()->title(),
                            .url = wanted_.toString(QUrl::FullyEncoded),
                            .menu = ShareItem::Menu::WebPage});
    }));
    setCanShare(canShare_);
    watchPage();
    showPlace();
}

void KemlinSimpleWebviewController::watchPage()
{
    page_->onLoadStarted = [this] {
        loading_.start();
        progress_->setProgress(0.1);
        progress_->setHidden(emptied_);
    };
    page_->onProgress = [this](double share) { progress_->setProgress(std::max(0.1, share)); };
    page_->onLoadFinished = [this] { pageEnded(true); };
    page_->onLoadFailed = [this] { pageEnded(false); };
    page_->onPlaceChanged = [this] { showPlace(); };
    page_->shouldLoad = [this](const QUrl& url, bool tapped) {
        if (tapped && !infoId_.isEmpty())
            DictStatistics::logBasicADUrlDirectionEvent(infoId_, url.toString(QUrl::FullyEncoded));
        return true;
    };
    page_->onLink = [this](const WebView::Link& link) {
        // A stranger opens no screen by itself: it could do so again whenever the person comes back.
        const bool isWanted = link.tapped || (link.isFromPage && Servers::isOwn(page_->url()));
        if (!commands_->take(link) && isWanted)
            followLink(link.text, link.tapped);
    };
}

WebView* KemlinSimpleWebviewController::simpleWebview()
{
    view();
    return page_;
}

void KemlinSimpleWebviewController::openURL(const QString& address, const QJsonObject& item)
{
    wanted_ = QUrl(address.trimmed());
    item_ = item;
    itemOrigin_ = originOf(wanted_);
    view();
    setTitle({});
    signing_.renewLifetime();
    if (!signInToPartner())
        load();
}

bool KemlinSimpleWebviewController::signInToPartner()
{
    const auto open = [this](const QString& address) {
        wanted_ = QUrl(address);
        load();
    };
    const auto& sign = routes().signPartnerLink;
    if (infoId_.isEmpty() || !sign || !sign(signing_, wanted_.toString(QUrl::FullyEncoded), open))
        return false;
    page_->onLoadStarted();
    return true;
}

void KemlinSimpleWebviewController::load()
{
    emptied_ = false;
    error_->setHidden(true);
    loading_.start();
    page_->loadUrl(wanted_);
}

void KemlinSimpleWebviewController::setIndexItem(const QString& infoId)
{
    infoId_ = infoId;
    timesLoad_ = !infoId.isEmpty();
}

void KemlinSimpleWebviewController::setCanShare(bool canShare)
{
    canShare_ = canShare;
    if (View* share = navigationBar()->rightItem())
        share->setHidden(!canShare);
    if (save_)
        save_->setHidden(!canShare);
}

void KemlinSimpleWebviewController::setMagicUrl(const QString& address, Owner owner, std::function<void()> done)
{
    magicUrl_ = address;
    loginInWebViewDone_ = owner.guard(std::move(done));
}

void KemlinSimpleWebviewController::pageEnded(bool loaded)
{
    progress_->setHidden(true);
    if (emptied_)
        return;
    error_->setHidden(loaded);
    showPlace();
    if (loaded)
        handOverItem();
    if (loaded && std::exchange(timesLoad_, false)) {
        DictStatistics::logBasicTimingEventWithInfoId(EventType::Other, loading_.elapsed() / 1000.0, "infoline_load",
                                                      infoId_);
    }
    if (onPageEnded)
        onPageEnded(loaded, std::chrono::milliseconds(loading_.elapsed()));
    if (loaded && !magicUrl_.isEmpty() && page_->url() == QUrl(magicUrl_)) {
        MainQueue::post(this, [this] {
            dissmissSelfAnimated();
            loginInWebViewDone_();
        });
    }
}

void KemlinSimpleWebviewController::handOverItem()
{
    const QUrl origin = originOf(page_->url());
    if (!item_.isEmpty() && origin == itemOrigin_ && (origin.scheme() == "https" || Servers::isOwn(origin)))
        page_->call(this, "kemlinTakeItem", {item_});
}

void KemlinSimpleWebviewController::showPlace()
{
    back_->setEnabled(page_->canGoBack());
    forward_->setEnabled(page_->canGoForward());
    const bool failed = !error_->isHidden();
    const QUrl place = failed ? page_->wantedUrl() : page_->url();
    if (emptied_ || !Http::isWebAddress(place))
        return;
    wanted_ = place;
    // Until a page has a title the engine answers its address, which may carry a session.
    const QString title = failed ? QString() : page_->title();
    setTitle(title.isEmpty() || title.contains(wanted_.host()) ? wanted_.host() : title);
}

void KemlinSimpleWebviewController::followLink(const QString& link, bool tapped)
{
    // A page that is out of sight opens nothing.
    if (!isActive())
        return;
    if (link.startsWith("kldict://share?"))
        shareOrCopy(*this, shareItemOf(link, tapped));
    else
        Links::follow(*this, link);
}

void KemlinSimpleWebviewController::scrollToTop()
{
    page_->scrollToTop();
}

void KemlinSimpleWebviewController::viewWillAppear(bool animated)
{
    BSBaseViewController::viewWillAppear(animated);
    if (emptied_)
        load();
}

void KemlinSimpleWebviewController::viewDidDisappear(bool animated)
{
    BSBaseViewController::viewDidDisappear(animated);
    if (doNotCache_) {
        emptied_ = true;
        page_->loadHtml({});
    }
}
