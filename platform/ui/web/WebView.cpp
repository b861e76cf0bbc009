#include "ui/web/WebView.h"

#include "clipboard/Clipboard.h"
#include "core/Http.h"
#include "core/Json.h"
#include "ui/controls/TextInput.h"
#include "ui/lists/private/Flick.h"
#include "ui/screens/EditMenu.h"
#include "ui/view/ScreenReader.h"
#include "ui/view/private/ScaleInQt.h"
#include "ui/web/private/WebEngine.h"
#include "ui/web/private/WebFiles.h"
#include "ui/web/private/WebPage.h"

#include <QClipboard>
#include <QCursor>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>

using namespace std::chrono_literals;

namespace {

/// A page that takes its process down this often in a row is given up.
constexpr int kMostCrashes = 3;
constexpr auto kCrashMemory = 30s;
constexpr double kKeyStep = 44;
/// After which a page has no use for an Escape.
constexpr auto kEscapePatience = 300ms;
/// Answers false when the page has taken the key.
constexpr auto kOfferEscape = "(document.activeElement ?? document).dispatchEvent(new KeyboardEvent('keydown', "
                              "{ key: 'Escape', code: 'Escape', keyCode: 27, bubbles: true, cancelable: true }))";

bool hasLoaded = false;
/// An Escape that a page has left alone is on its way to the screens.
bool escapeIsReturning = false;

/// Whether a page that has the focus may keep a key that the screen around it would understand too.
bool pageKeeps(const QKeyEvent& key, bool scrolls)
{
    if (key.key() == Qt::Key_Escape || key.matches(QKeySequence::Find))
        return false;
    return scrolls || key.matches(QKeySequence::Copy) || key.matches(QKeySequence::SelectAll) ||
           QList{Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Return, Qt::Key_Enter}.contains(key.key());
}

bool isSameSite(const QUrl& one, const QUrl& other)
{
    return Http::originOf(one) == Http::originOf(other);
}

/// The text for a screen reader. A book's page has others beside it, which are left out.
const char kTextOnPage[] = R"((() => {
    const range = document.createRange()
    const isOnPage = rect => rect.right > 0 && rect.left < innerWidth
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    let said = '', before
    while (said.length < 20000 && texts.nextNode()) {
        const node = texts.currentNode
        range.selectNodeContents(node)
        const lines = [...range.getClientRects()]
        if (!lines.some(isOnPage)) continue
        // What stands apart is said apart.
        if (before && (lines[0].top >= before.bottom || lines[0].left > before.right + 2)) said += ' '
        before = lines.at(-1)
        const isWhole = lines.every(isOnPage)
        let end = 0
        for (const word of isWhole ? [node.data] : node.data.match(/[!-\u2e7f]+|[^]/gu)) {
            range.setStart(node, end)
            range.setEnd(node, end += word.length)
            if (isWhole || isOnPage(range.getBoundingClientRect())) said += word
        }
    }
    return said.replace(/\s+/g, ' ').trim()
})())";

void readOut(WebView& page)
{
    if (QAccessible::isActive())
        page.evaluate(page.currentPage(), kTextOnPage,
                      [&page](const QJsonValue& text) { ScreenReader::pageSays(page, text.toString()); });
}

/// How far a way in the window leads down the page, which may lie on its side.
double downward(const View& page, QPointF way)
{
    return (page.mapFromScene(way) - page.mapFromScene({})).y();
}

} // namespace

void WebView::prepare(const QStringList& linkSchemes)
{
    WebEngine::prepare(linkSchemes);
}

void WebView::warmUp()
{
    auto* view = new WebView;
    WebEngine::adopt(view);
    view->onLoadFinished = view->onLoadFailed = [view] { view->dispose(); };
    view->loadHtml({});
}

bool WebView::isWarm()
{
    return hasLoaded;
}

WebView::WebView(Scripts scripts) : scripts_(scripts), page_(new WebPage(*this, scripts == Scripts::On))
{
    setAccessibleRole(QAccessible::WebDocument);
    // A page that has become shorter shows its old picture for another frame or two.
    setClipsToBounds(true);

    auto* pan = addGesture<PanGesture>(PanGesture::Axis::Vertical,
                                       [this](const PanGesture& pan, Gesture::Phase phase) { followPan(pan, phase); });
    pan->shouldReceive = [this, pan](const Touch&) {
        pan->axis = std::abs(downward(*this, {1, 0})) > 0.5 ? PanGesture::Axis::Horizontal : PanGesture::Axis::Vertical;
        coasting_.renewLifetime();
        return scrollEnabled;
    };
    // A pull at the very top belongs to whatever lies around the page.
    pan->shouldBegin = [this, pan] { return downward(*this, pan->translation()) < 0 || scrollOffset() > 0; };
}

WebView::~WebView()
{
    load_.endLifetime();
    page_->retire();
}

// ---- Loading

void WebView::loadFile(const QString& folder, const QString& file, const QString& rest)
{
    source_.renewLifetime();
    const QUrl place(rest);
    QUrl url = WebEngine::files().addressOfFile({folder, scripts_ == Scripts::Off, lane, showsWebPictures}, file);
    url.setQuery(place.query(QUrl::FullyEncoded));
    url.setFragment(place.fragment(QUrl::FullyEncoded));
    open(url);
}

void WebView::loadHtml(const QString& html, const QString& folder, const QString& base)
{
    source_.renewLifetime();
    open(WebEngine::files().addressOfText(source_, html, {folder, scripts_ == Scripts::Off, lane, showsWebPictures},
                                          base));
}

void WebView::loadUrl(const QUrl& url)
{
    source_.renewLifetime();
    if (Http::isWebAddress(url))
        return open(url);
    stopLoading();
    wanted_.clear();
    beginLoad();
    MainQueue::post(load_, [this] { endLoad(false); });
}

void WebView::open(const QUrl& url)
{
    leavingSite_ |= Http::isWebAddress(this->url()) && this->url().authority() != url.authority();
    want(url);
    // The engine takes the address that it has for nothing new. After a failure it does not, and a page that is
    // reloaded then would leave no way back to itself.
    const bool again = this->url() == wanted_ && state_ != State::Stopped;
    beginLoad();
    if (again)
        QMetaObject::invokeMethod(page_->item(), "reload");
    else
        page_->item()->setProperty("url", wanted_);
    if (showsOwnPage())
        page_->insist();
}

/// An own page's address begins its query with the number of the load. The page drops it before its own scripts run.
void WebView::want(const QUrl& url)
{
    wanted_ = url;
    if (showsOwnPage())
        wanted_.setQuery(QString::number(++lastTicket_) + '&' + url.query(QUrl::FullyEncoded));
}

QUrl WebView::wantedUrl() const
{
    QUrl url = wanted_;
    if (showsOwnPage())
        url.setQuery(url.query(QUrl::FullyEncoded).section('&', 1));
    return url;
}

void WebView::reload()
{
    if (!wanted_.isEmpty())
        open(wantedUrl());
}

void WebView::stopLoading()
{
    if (!isLoading())
        return;
    state_ = State::Stopped;
    abandonAnswers();
    QMetaObject::invokeMethod(page_->item(), "stop");
}

void WebView::beginLoad()
{
    load_.renewLifetime();
    abandonAnswers();
    wasPressed_ = false;
    state_ = State::Loading;
    MainQueue::post(load_, [this] {
        if (onLoadStarted)
            onLoadStarted();
    });
}

bool WebView::isWanted(const QUrl& url) const
{
    return url.matches(wanted_, QUrl::RemoveFragment | QUrl::StripTrailingSlash);
}

// Refused links end a load too, by the engine's account; and an own page says by itself when it is ready.
void WebView::engineEndedLoad(const QUrl& url, bool loaded)
{
    if (showsOwnPage() ? !loaded && isWanted(url) : Http::isWebAddress(url) && (loaded || isWanted(url)))
        endLoad(loaded);
}

void WebView::endLoad(bool loaded)
{
    if (!isLoading())
        return;
    state_ = loaded ? State::Loaded : State::Stopped;
    if (loaded) {
        hasLoaded = true;
        readOut(*this);
        leavingSite_ = false;
        for (const auto& step : std::exchange(waitingForLoad_, {}))
            step();
    } else {
        abandonAnswers();
    }
    if (const auto report = loaded ? onLoadFinished : onLoadFailed)
        report();
}

// A server has answered with a link to the app. The page that stood before goes on.
void WebView::endLoadWithLink(const QUrl& link)
{
    const bool isFromPage = !leavingSite_ && isSameSite(wanted_, url());
    const Owner load(load_);
    if (Http::isWebAddress(url()))
        wanted_ = url();
    endLoad(true);
    if (load.alive())
        reportLink({link.toEncoded(), false, isFromPage});
}

void WebView::recover()
{
    crashMemory_.start(kCrashMemory, [this] { crashes_ = 0; });
    if (++crashes_ <= kMostCrashes)
        return reload();
    state_ = State::Loading;
    endLoad(false);
}

bool WebView::showsOwnPage() const
{
    return wanted_.scheme() == WebFiles::kScheme;
}

/// A link has failed, and the page that it stood on is still there.
bool WebView::coversPageByFailure() const
{
    return state_ == State::Stopped && !showsOwnPage() && Http::isWebAddress(url()) &&
           !url().matches(wanted_, QUrl::StripTrailingSlash);
}

bool WebView::canGoBack() const
{
    return coversPageByFailure() || (!showsOwnPage() && page_->item()->property("canGoBack").toBool() &&
                                     Http::isWebAddress(page_->neighbourInHistory(-1)));
}

bool WebView::canGoForward() const
{
    return !showsOwnPage() && page_->item()->property("canGoForward").toBool() &&
           Http::isWebAddress(page_->neighbourInHistory(1));
}

void WebView::goBack()
{
    if (coversPageByFailure()) {
        wanted_ = url();
        beginLoad();
        MainQueue::post(load_, [this] { endLoad(true); });
    } else if (canGoBack()) {
        QMetaObject::invokeMethod(page_->item(), "goBack");
    }
}

void WebView::goForward()
{
    if (canGoForward())
        QMetaObject::invokeMethod(page_->item(), "goForward");
}

QUrl WebView::url() const
{
    return page_->item()->property("url").toUrl();
}

QString WebView::title() const
{
    return page_->item()->property("title").toString();
}

// ---- Links

bool WebView::mayNavigate(const QUrl& url, bool tapped, bool mainFrame)
{
    if (mainFrame && isLoading() && url.matches(wanted_, QUrl::StripTrailingSlash))
        return true;
    if (url.scheme() == WebFiles::kScheme)
        return mayOpenFile(url, mainFrame);
    if (!mainFrame && !showsOwnPage() &&
        (Http::isWebAddress(url) || QStringList{"about", "data", "blob"}.contains(url.scheme())))
        return true;
    if (showsOwnPage() || !Http::isWebAddress(url)) {
        // A page from the web has reported its own links itself, so that they never get here.
        const Link link{url.toEncoded(), tapped, showsOwnPage() && !leavingSite_, !mainFrame};
        MainQueue::post(load_, [this, link] { reportLink(link); });
        return false;
    }
    const Owner load(load_);
    if ((shouldLoad && !shouldLoad(url, tapped)) || !load.alive())
        return false;
    wanted_ = url;
    if (!isLoading())
        beginLoad();
    return true;
}

bool WebView::mayOpenFile(const QUrl& url, bool mainFrame)
{
    if (!onFileWanted || !showsOwnPage() || leavingSite_ || url.host() != wanted_.host())
        return false;
    if (mainFrame) {
        const QString rest = url.toEncoded(QUrl::RemoveScheme | QUrl::RemoveAuthority | QUrl::RemovePath);
        MainQueue::post(load_, [report = onFileWanted, url, rest] { report(url.path().mid(1), rest); });
    }
    return !mainFrame;
}

void WebView::reportLink(const Link& link)
{
    if (const auto report = onLink)
        report(link);
}

// ---- Scripts

void WebView::addScript(const QString& source)
{
    page_->inject(source, scripts_ == Scripts::On);
}

void WebView::call(Owner owner, const QString& function, const QJsonArray& arguments, Answer answer)
{
    static const QRegularExpression name(
        QRegularExpression::anchoredPattern(R"([A-Za-z_$][\w$]*(\.[A-Za-z_$][\w$]*)*)"));
    const int ticket = expect(owner, std::move(answer));
    if (!name.match(function).hasMatch())
        return MainQueue::post(this, [this, ticket] { resolve(ticket, QJsonValue::Undefined); });
    ask(ticket, function + "(..." + Json::write(arguments) + ')');
}

void WebView::evaluate(Owner owner, const char* expression, Answer answer)
{
    ask(expect(owner, std::move(answer)), expression);
}

void WebView::ask(int ticket, const QString& expression)
{
    const QString script = "(value => JSON.stringify(value === undefined ? [] : [value]))(" + expression + ')';
    whenLoaded(ticket, [=, this] { page_->ask(script, scripts_ == Scripts::On, ticket); });
}

void WebView::whenDrawn(Owner owner, std::function<void()> drawn)
{
    const int ticket = expect(owner, [drawn = std::move(drawn)](const QJsonValue& value) {
        if (!value.isUndefined())
            drawn();
    });
    whenLoaded(ticket, [=, this] { page_->ask(QStringLiteral("tellWhenDrawn(%1), ''").arg(ticket), false, 0); });
}

int WebView::expect(Owner owner, Answer answer)
{
    ++lastTicket_;
    if (answer)
        answers_[lastTicket_] = owner.guard(std::move(answer));
    return lastTicket_;
}

void WebView::whenLoaded(int ticket, std::function<void()> step)
{
    if (isLoaded())
        step();
    else if (isLoading())
        waitingForLoad_.push_back(std::move(step));
    else
        MainQueue::post(this, [this, ticket] { resolve(ticket, QJsonValue::Undefined); });
}

void WebView::resolve(int ticket, const QJsonValue& value)
{
    if (const auto waiting = answers_.extract(ticket))
        waiting.mapped()(value);
}

void WebView::abandonAnswers()
{
    waitingForLoad_.clear();
    for (const auto& [ticket, answer] : std::exchange(answers_, {}))
        MainQueue::post(this, [answer] { answer(QJsonValue::Undefined); });
}

void WebView::hear(const QString& kind, const QJsonValue& value)
{
    if (kind == "drawn") {
        readOut(*this);
        resolve(value.toInt(), true);
    } else if (kind == "link" || kind == "going") {
        // A page's last reports may come after the next page has taken its place.
        const bool isFromPage = !leavingSite_ && (showsOwnPage() || isSameSite(QUrl(value["from"].toString()), url()));
        const bool wasPressed = std::exchange(wasPressed_, false);
        const QString text = value["text"].toString();
        reportLink(kind == "link" ? Link{text, value["tapped"].toBool(), isFromPage}
                                  : Link{QUrl(text).toEncoded(), wasPressed, isFromPage});
    } else if (kind == "message") {
        if (const auto report = onMessage)
            report(value["name"].toString(), value["value"]);
    } else if (kind == "ready" || kind == "height") {
        const Owner load(load_);
        if (std::exchange(contentHeight_, value.toDouble()) != contentHeight_ && onContentHeightChanged)
            onContentHeightChanged();
        if (kind == "ready" && load.alive())
            endLoad(true);
    }
}

// ---- Size and scrolling

void WebView::geometryChange(const QRectF& now, const QRectF& before)
{
    View::geometryChange(now, before);
    // At once, since the picture waits for it; and never nothing, since such a page draws no frames. Since Qt 6.8, a
    // page gets every point of the screen that its item touches: one more, with which its lines may break anew,
    // whenever the window lies between two points. An item that is almost a point smaller never touches it.
    constexpr double kLess = 0.99;
    page_->item()->setSize(
        {std::max(std::ceil(now.width()), 1.0) - kLess, std::max(std::ceil(now.height()), 1.0) - kLess});
}

void WebView::setPageColor(QColor color)
{
    page_->item()->setProperty("backgroundColor", color);
}

double WebView::scrollOffset() const
{
    return page_->item()->property("scrollPosition").toPointF().y() / scaleInQt();
}

void WebView::scrollToTop()
{
    coasting_.renewLifetime();
    page_->ask("scrollTo({top: 0, behavior: 'smooth'})", false, 0);
}

void WebView::scrollBy(double distance)
{
    // Until its first page has begun, a view shows a blank one without any of our scripts.
    page_->ask(QStringLiteral("window.scrollOnBy?.(%1)").arg(distance), false, 0);
}

void WebView::followPan(const PanGesture& pan, Gesture::Phase phase)
{
    const QPointF velocity(0, -downward(*this, pan.velocity()));
    if (phase == Gesture::Phase::Changed)
        scrollBy(-downward(*this, pan.step()));
    else if (phase == Gesture::Phase::Ended && Flick::isFastEnough(velocity))
        Flick::run(coasting_, velocity, [this](QPointF way) { scrollBy(way.y()); });
}

// ---- Input

bool WebView::touchBegan(const Touch& touch)
{
    if (!page_->surface())
        return false;
    forwardTouch(page_->surface(), QEvent::MouseButtonPress, touch);
    return true;
}

void WebView::touchMoved(const Touch& touch)
{
    // A finger that wobbles must not select.
    if (page_->surface() && touch.isMouse)
        forwardTouch(page_->surface(), QEvent::MouseMove, touch);
}

void WebView::touchEnded(const Touch& touch)
{
    wasPressed_ = true;
    if (page_->surface())
        forwardTouch(page_->surface(), QEvent::MouseButtonRelease, touch);
}

// A page does not notice that it has lost a press. Released outside, the press ends without a click.
void WebView::touchCancelled(const Touch& touch)
{
    Touch outside = touch;
    outside.position = mapToScene({-1, -1});
    touchEnded(outside);
    wasPressed_ = false;
}

bool WebView::selectsTextAt(QPointF) const
{
    return page_->surface() && page_->surface()->cursor().shape() == Qt::IBeamCursor;
}

bool WebView::wheel(const Wheel& wheel)
{
    if (!scrollEnabled || !page_->surface() || (wheel.distance.y() < 0 && scrollOffset() <= 0))
        return false;
    coasting_.renewLifetime();
    // The engine goes by the angle, of which a notch of 120 makes 60 points.
    const QPointF place = mapFromScene(wheel.position);
    QWheelEvent event(place, mapToGlobal(place), (-wheel.distance).toPoint(), (-2 * wheel.distance).toPoint(),
                      Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(page_->surface(), &event);
    return true;
}

bool WebView::secondaryClick(QPointF point)
{
    if (!isLoaded())
        return false;
    const int ticket = expect(load_, [this, point](const QJsonValue& state) {
        const auto paste = [this] {
            if (EditMenu::mayPaste())
                page_->ask("document.execCommand('insertText', false, " + Json::write(Clipboard::text()) + "), ''",
                           false, 0);
        };
        QList<EditMenu::Item> items;
        if (const QString selected = state["selected"].toString(); !selected.isEmpty())
            items.append({"复制", [selected] { QGuiApplication::clipboard()->setText(selected); }});
        if (state["canPaste"].toBool())
            items.append({"粘贴", paste});
        EditMenu::showAtPointer(load_, point, items);
    });
    page_->ask("JSON.stringify([editingState()])", false, ticket);
    return true;
}

// The page may have something open that Escape closes. It answers later, and only then do the screens get the key.
bool WebView::offerEscape()
{
    const QQuickItem* surface = page_->surface();
    if (escapeIsReturning || !isLoaded() || scripts_ == Scripts::Off || !surface || !surface->hasActiveFocus())
        return false;
    const auto giveBack = [window = window()] {
        const QScopedValueRollback returning(escapeIsReturning, true);
        QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
        QCoreApplication::sendEvent(window, &escape);
    };
    escapeWait_.start(kEscapePatience, giveBack);
    evaluate(load_, kOfferEscape, [this, giveBack](const QJsonValue& isLeft) {
        if (!escapeWait_.isActive())
            return;
        escapeWait_.stop();
        if (isLeft.toBool(true))
            giveBack();
    });
    return true;
}

bool WebView::keyPressed(const QKeyEvent& key)
{
    if (key.key() == Qt::Key_Escape)
        return offerEscape();
    const double page = std::max(kKeyStep, height() - kKeyStep);
    const QHash<int, double> steps = {
        {Qt::Key_Up, -kKeyStep}, {Qt::Key_Down, kKeyStep}, {Qt::Key_PageUp, -page}, {Qt::Key_PageDown, page}};
    if (!scrollEnabled || !steps.contains(key.key()) ||
        !frameInWindow().intersects(window()->contentItem()->boundingRect()))
        return false;
    scrollBy(steps[key.key()]);
    return true;
}

// Refused here, a key goes on to the window and from there to the views.
bool WebView::eventFilter(QObject*, QEvent* event)
{
    const bool isAnnounced = event->type() == QEvent::ShortcutOverride;
    if (!isAnnounced && event->type() != QEvent::KeyPress)
        return false;
    const QKeyEvent& key = *static_cast<QKeyEvent*>(event);
    if (key.matches(QKeySequence::Paste)) {
        // Once the engine has heard of it, it pastes with whatever key comes next.
        if (isAnnounced)
            mayPaste_ = EditMenu::mayPaste();
        if (!mayPaste_)
            return true;
    }
    if (isAnnounced)
        return false;
    wasPressed_ |= key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    // Pages without scripts are there to be read: what is typed over them is meant for the screen.
    if (pageKeeps(key, scrollEnabled) && !(scripts_ == Scripts::Off && TextInput::entersText(key)))
        return false;
    event->ignore();
    return true;
}
