#include "ui/web/private/WebPage.h"

#include "core/Http.h"
#include "core/Json.h"
#include "ui/web/WebView.h"
#include "ui/web/private/WebEngine.h"

#include <QCoreApplication>
#include <QTimer>
#include <QUuid>
#include <QWebEngineCertificateError>

namespace {

/// The engine has begun a load by then.
constexpr std::chrono::milliseconds kPatience{300};

/// Marks the console lines that are reports; a foreign page cannot guess it.
///
/// All views share it. The engine never forgets the scripts of a closed page, and now and then runs them in a new page
/// of the same process, beside its own: with a mark of their own they would report to nobody.
const QString& token()
{
    static const QString token = QUuid::createUuid().toString(QUuid::Id128);
    return token;
}

/// Runs in every page, in a world that the page's own scripts cannot see into.
const char kWatcher[] = R"((() => {
    if (typeof tellWhenDrawn === 'function') return
    const own = location.protocol === 'page:'
    const load = own ? history.state?.load ?? /^\?(\d+)&/.exec(location.search)?.[1] : null
    const tell = (kind, value) => console.debug('%1' + JSON.stringify([load, kind, value]))
    const height = () => Math.ceil(document.documentElement.getBoundingClientRect().height)

    // How many frames a change needs to the screen, nobody knows: more with a newer engine, and on a busy machine. But
    // of a text, such as this speck, the engine says when it is there, and all that is laid out now comes with it. Only
    // of a page that has just begun it may say nothing.
    window.tellWhenDrawn = ticket => {
        const speck = document.createElement('div')
        speck.style.cssText = `all: initial; position: fixed; left: 0; top: 0; font: 1px sans-serif;
            color: rgba(128, 128, 128, .01); pointer-events: none`
        speck.ariaHidden = true
        speck.setAttribute('elementtiming', 'speck')
        speck.textContent = '.'
        const finish = () => {
            observer.disconnect()
            cancelAnimationFrame(frame)
            speck.remove()
            tell('drawn', ticket)
        }
        const observer = new PerformanceObserver(painted => {
            if (painted.getEntries().some(entry => entry.element === speck)) finish()
        })
        observer.observe({ type: 'element' })
        document.documentElement?.append(speck)
        let frame
        const wait = frames => frame = requestAnimationFrame(() => frames > 1 ? wait(frames - 1) : finish())
        wait(30)
    }

    // A page moves by whole device pixels. What it leaves out is kept for the next step, unless it is at its end.
    let rest = 0
    window.scrollOnBy = distance => {
        const target = scrollY + rest + distance
        scrollTo({ top: target, behavior: 'instant' })
        rest = Math.abs(target - scrollY) < 1 ? target - scrollY : 0
    }

    // What the right button can offer: something to copy, and somewhere to paste.
    window.editingState = () => ({
        selected: getSelection().toString(),
        canPaste: document.activeElement?.matches(':read-write') === true,
    })

    // A dragged link or selection would start the system's drag and drop, and with it an event loop of its own.
    addEventListener('dragstart', event => event.preventDefault(), true)

    // The app gets a link as it is written: followed as an address, it would arrive changed.
    const reportLink = event => {
        const anchor = event.target.closest?.('a[href]')
        const text = anchor?.getAttribute('href')
        if (!anchor || event.defaultPrevented || text.startsWith('#') || anchor.protocol === 'javascript:') return
        if (!own && ['http:', 'https:'].includes(anchor.protocol)) return
        event.preventDefault()
        tell('link', { text, tapped: event.isTrusted, from: location.href })
    }
    // Added anew for each click, so that it comes after the page's own listeners.
    addEventListener('click', () => {
        removeEventListener('click', reportLink)
        addEventListener('click', reportLink)
    }, true)

    // The engine does not say who sends a page to an address, and a tapped frame of any site may do it. This event
    // comes only when it was the page's own site.
    if (!own) window.navigation?.addEventListener('navigate', event => {
        if (event.destination.sameDocument || /^https?:/.test(event.destination.url)) return
        event.preventDefault()
        tell('going', { text: event.destination.url, from: location.href })
    })

    if (own) addEventListener('load', () => document.fonts.ready.then(() => {
        tell('ready', height())
        new ResizeObserver(() => tell('height', height())).observe(document.documentElement)
    }))
})())";

const char kHost[] = R"((() => {
    if (location.protocol !== 'page:' || window.host) return
    const [, load, query] = /^\?(\d+)&(.*)$/.exec(location.search)
    history.replaceState({ load }, '', location.pathname + (query && '?' + query) + location.hash)
    window.host = {
        tell: (name, value) => console.debug('%1' + JSON.stringify([load, 'message', { name, value }])),
    }
})())";

} // namespace

WebPage::WebPage(WebView& view, bool runsPageScripts) : view_(&view)
{
    item_ = WebEngine::makeView(this, runsPageScripts);
    item_->setParentItem(&view);
    inject(QString(kWatcher).arg(token()), false);
    inject(QString(kHost).arg(token()), runsPageScripts);
    connect(item_, &QQuickItem::childrenChanged, this, [this] {
        if (view_ && surface())
            surface()->installEventFilter(view_);
    });
}

WebPage::~WebPage()
{
    delete item_;
}

// Deleted while it is being drawn, a page can crash the app. So it stops and leaves the window first.
void WebPage::retire()
{
    view_ = nullptr;
    item_->setVisible(false);
    item_->setParentItem(nullptr);
    QTimer::singleShot(1000, this, &QObject::deleteLater);
    WebEngine::adopt(this);
}

QQuickItem* WebPage::surface() const
{
    const QList<QQuickItem*> children = item_->childItems();
    return children.isEmpty() ? nullptr : children.last();
}

QUrl WebPage::neighbourInHistory(int step) const
{
    QVariant address;
    QMetaObject::invokeMethod(item_, "neighbour", Q_RETURN_ARG(QVariant, address), Q_ARG(QVariant, step));
    return address.toUrl();
}

// Now and then the engine drops a page that it was asked for while another was coming, and rests at that one.
void WebPage::insist()
{
    MainQueue::after(view_->load_, kPatience, [this] {
        if (!view_->isLoading())
            return;
        if (!item_->property("loading").toBool() &&
            !view_->url().matches(view_->wanted_, QUrl::RemoveQuery | QUrl::RemoveFragment)) {
            // By a new number: should the dropped page come after all, nobody listens to it.
            view_->want(view_->wantedUrl());
            item_->setProperty("url", view_->wanted_);
        }
        insist();
    });
}

void WebPage::inject(const QString& source, bool inPageWorld)
{
    QMetaObject::invokeMethod(item_, "inject", Q_ARG(QVariant, source), Q_ARG(QVariant, inPageWorld));
}

void WebPage::ask(const QString& script, bool inPageWorld, int ticket)
{
    QMetaObject::invokeMethod(item_, "ask", Q_ARG(QVariant, script), Q_ARG(QVariant, inPageWorld),
                              Q_ARG(QVariant, ticket));
}

// The engine must not be entered again from its own calls, and whoever hears of the page may do anything to it.
void WebPage::later(std::function<void(WebView&)> step)
{
    if (view_)
        MainQueue::post(view_->load_, Owner(view_).guard([view = view_, step = std::move(step)] { step(*view); }));
}

bool WebPage::mayNavigate(const QUrl& url, bool tapped, bool redirected, bool mainFrame)
{
    if (!view_)
        return false;
    if (redirected && mainFrame && !Http::isWebAddress(url)) {
        later([url](WebView& view) { view.endLoadWithLink(url); });
        return false;
    }
    // The engine takes a script that sets the address for a tap too. An own page's real taps get this far only from its
    // frames.
    tapped = tapped && !(view_->showsOwnPage() && mainFrame) && std::exchange(view_->wasPressed_, false);
    return view_->mayNavigate(url, tapped, mainFrame);
}

bool WebPage::trustsDespite(const QVariant& certificateError) const
{
    const auto* error = static_cast<const QWebEngineCertificateError*>(certificateError.constData());
    return certificateError.metaType() == QMetaType::fromType<QWebEngineCertificateError>() &&
           error->type() == QWebEngineCertificateError::CertificateAuthorityInvalid &&
           Http::isAlsoTrusted(error->certificateChain().value(0), error->url().host());
}

void WebPage::windowWanted(const QUrl& url)
{
    later([url](WebView& view) {
        // The engine does not say which frame wants the window.
        if (view.mayNavigate(url, true, Http::isWebAddress(url)))
            view.loadUrl(url);
    });
}

void WebPage::loadEnded(const QUrl& url, bool loaded)
{
    askedAgain_.clear();
    later([url, loaded](WebView& view) { view.engineEndedLoad(url, loaded); });
}

// What is left of a former failure may end the load after it.
void WebPage::loadLost(const QUrl& url)
{
    later([this, url](WebView& view) {
        const bool isFromWeb = !view.showsOwnPage() && view.isLoading();
        if (isFromWeb && url == view.wanted_ && std::exchange(askedAgain_, url) != url)
            item_->setProperty("url", url);
        else if (isFromWeb && url == view.url() && !view.isWanted(url))
            awaitTarget();
        else
            view.engineEndedLoad(url, false);
    });
}

void WebPage::loadStopped(const QUrl& url)
{
    later([this, url](WebView& view) {
        // Another load, if that was why, begins at once.
        MainQueue::after(view.load_, kPatience, [this, &view, url] {
            if (!view.showsOwnPage() && !item_->property("loading").toBool())
                view.engineEndedLoad(url, false);
        });
    });
}

// Now and then the engine takes a redirect for the end of the load. The target comes all the same, but unannounced.
void WebPage::awaitTarget()
{
    MainQueue::after(view_->load_, kPatience, [this] {
        if (!view_->isLoading())
            return;
        if (!item_->property("loading").toBool() && view_->isWanted(view_->url()))
            view_->endLoad(true);
        else
            awaitTarget();
    });
}

void WebPage::progressed(int percent)
{
    later([percent](WebView& view) {
        if (view.onProgress && view.isLoading())
            view.onProgress(percent / 100.0);
    });
}

void WebPage::placeChanged()
{
    later([](WebView& view) {
        if (view.onPlaceChanged)
            view.onPlaceChanged();
    });
}

void WebPage::answered(int ticket, const QString& json)
{
    later([ticket, json](WebView& view) { view.resolve(ticket, Json::parse(json.toUtf8())[0]); });
}

void WebPage::heard(const QString& text, bool isError)
{
    if (view_ && isError && view_->showsOwnPage())
        qWarning().noquote() << "page:" << text;
    if (!text.startsWith(token()))
        return;
    later([report = Json::parse(text.sliced(token().size()).toUtf8())](WebView& view) {
        // An own page names the load that it comes from.
        const bool current =
            view.showsOwnPage() ? report[0] == view.wanted_.query().section('&', 0, 0) : report[0].isNull();
        if (current)
            view.hear(report[1].toString(), report[2]);
    });
}

void WebPage::processEnded()
{
    later([](WebView& view) { view.recover(); });
}
