#include "ui/web/private/WebEngine.h"

#include "ui/view/private/Qml.h"
#include "ui/web/WebView.h"
#include "ui/web/private/CookieMirror.h"
#include "ui/web/private/WebFiles.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QLoggingCategory>
#include <QQmlComponent>
#include <QQuickItem>
#include <QQuickWebEngineProfile>
#include <QTimer>
#include <QWebEngineUrlScheme>
#include <QtWebEngineQuick/qtwebenginequickglobal.h>

#include <unistd.h>

namespace {

const char kViewQml[] = R"(
import QtQuick
import QtWebEngine

WebEngineView {
    required property QtObject page
    required property bool runsPageScripts
    property var sources: []

    function worldOf(inPage) { return inPage ? WebEngineScript.MainWorld : WebEngineScript.ApplicationWorld }
    function ask(script, inPage, ticket) { runJavaScript(script, worldOf(inPage), value => page?.answered(ticket, value ?? "")) }
    function neighbour(step) {
        const list = step < 0 ? history.backItems : history.forwardItems
        return String(list.data(list.index(0, 0), Qt.UserRole) ?? "")
    }
    function inject(source, inPage) {
        sources.push({ name: "script" + sources.length, sourceCode: source, worldId: worldOf(inPage),
                       injectionPoint: WebEngineScript.DocumentCreation })
        userScripts.collection = sources
    }

    settings.javascriptEnabled: runsPageScripts
    settings.errorPageEnabled: false
    settings.showScrollBars: false
    settings.unknownUrlSchemePolicy: WebEngineSettings.DisallowUnknownUrlSchemes
    // A page under another screen runs on, as does one that has been left, until it is deleted.
    audioMuted: !visible || !Window.window
    // Without one, a long touch on text crashes.
    touchHandleDelegate: Item {}

    onNavigationRequested: request => {
        if (!page?.mayNavigate(request.url, request.navigationType === WebEngineNavigationRequest.LinkClickedNavigation,
                               request.navigationType === WebEngineNavigationRequest.RedirectNavigation,
                               request.isMainFrame))
            request.reject()
    }
    onCertificateError: error => { if (page?.trustsDespite(error)) error.acceptCertificate(); else error.rejectCertificate() }
    onNewWindowRequested: request => { if (request.userInitiated) page?.windowWanted(request.requestedUrl) }
    onLoadingChanged: info => {
        if (info.status === WebEngineView.LoadSucceededStatus) page?.loadEnded(info.url, true)
        else if (info.status === WebEngineView.LoadFailedStatus && info.errorCode === 0) page?.loadLost(info.url)
        else if (info.status === WebEngineView.LoadFailedStatus) page?.loadEnded(info.url, false)
        else if (info.status === WebEngineView.LoadStoppedStatus) page?.loadStopped(info.url)
    }
    onLoadProgressChanged: page?.progressed(loadProgress)
    onTitleChanged: page?.placeChanged()
    onUrlChanged: page?.placeChanged()
    onCanGoBackChanged: page?.placeChanged()
    onCanGoForwardChanged: page?.placeChanged()
    onJavaScriptConsoleMessage: (level, text) => page?.heard(text, level === WebEngineView.ErrorMessageLevel)
    onRenderProcessTerminated: page?.processEnded()

    // None of the engine's own menus and dialogs fits into the window.
    onContextMenuRequested: request => request.accepted = true
    onTouchSelectionMenuRequested: request => request.accepted = true
    onTooltipRequested: request => request.accepted = true
    onJavaScriptDialogRequested: request => { request.accepted = true; request.dialogReject() }
    onAuthenticationDialogRequested: request => { request.accepted = true; request.dialogReject() }
    onFileDialogRequested: request => { request.accepted = true; request.dialogReject() }
    onColorDialogRequested: request => { request.accepted = true; request.dialogReject() }
}
)";

const char kFlags[] =
    // One process for all pages of a folder takes a quarter of the memory. That process outlives its pages, and left
    // to itself its script engine is in no hurry to collect the closed ones: it would keep over 100 MB of them.
    "--process-per-site --js-flags=--optimize-for-size "
    // And no process for two sites. A view that goes to another site gets a new frame; where that lies in the process
    // of the old one, the engine forgets the view's scripts along with the old frame, and no later page has them.
    "--site-per-process "
    // Pages this small are drawn sooner in software than a second OpenGL context is made for them. Then nothing needs
    // the process from which one for the graphics card would be forked; pages come from the other, in the sandbox.
    "--disable-gpu --no-unsandboxed-zygote "
    // Most runs see one site only, so no idle process waits for the next.
    "--disable-features=SpareRendererForSitePerProcess ";

QList<QByteArray> ownSchemes;

struct Engine {
    Engine() : component(&Qml::engine()), cookies(*QQuickWebEngineProfile::defaultProfile()->cookieStore())
    {
        // A link by an own scheme is reported only when the scheme has a handler, though that never serves it.
        for (const QByteArray& scheme : std::as_const(ownSchemes))
            QQuickWebEngineProfile::defaultProfile()->installUrlSchemeHandler(scheme, &files);
        // With an address, Qt would make a folder in which to cache it.
        component.setData(kViewQml, {});
        age.start();
    }

    /// Ended while it starts, the engine of Qt 6.8 crashes. Once it has loaded a page, it has started for sure.
    void awaitStart() const
    {
        constexpr int kLongestStart = 1000;
        QTimer pulse;
        pulse.start(10);
        while (!WebView::isWarm() && age.elapsed() < kLongestStart)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }

    QElapsedTimer age;
    QQmlComponent component;
    WebFiles files;
    CookieMirror cookies;
    QObject adopted;
};

Engine* running = nullptr;

Engine& engine()
{
    if (!running) {
        running = new Engine;
        // Such routines run in reverse: the pages go before the profile that Qt has just made for them.
        qAddPostRoutine([] {
            // A screen that was popped at the last moment, and its page with it, is still held by a queued call.
            QCoreApplication::removePostedEvents(QCoreApplication::instance(), QEvent::MetaCall);
            while (!running->adopted.children().isEmpty())
                delete running->adopted.children().first();
            running->awaitStart();
            delete std::exchange(running, nullptr);
        });
    }
    return *running;
}

void registerScheme(const QByteArray& name, QWebEngineUrlScheme::Syntax syntax, QWebEngineUrlScheme::Flags flags)
{
    if (ownSchemes.contains(name))
        return;
    QWebEngineUrlScheme scheme(name);
    scheme.setSyntax(syntax);
    scheme.setFlags(flags);
    QWebEngineUrlScheme::registerScheme(scheme);
    ownSchemes.append(name);
}

/// The engine's account of its own start says nothing that a user could act on, and only some of it has a category.
void silenceStartUpTalk()
{
    QLoggingCategory::setFilterRules("qt.webenginecontext=false");
    static const QtMessageHandler former =
        qInstallMessageHandler([](QtMsgType type, const QMessageLogContext& context, const QString& text) {
            const bool idle = (text.startsWith("QWebEngine") && text.contains("as a QML type")) ||
                              text.startsWith("No suitable graphics backend");
            if (!idle)
                former(type, context, text);
        });
}

} // namespace

void WebEngine::prepare(const QStringList& linkSchemes)
{
    registerScheme(WebFiles::kScheme, QWebEngineUrlScheme::Syntax::Host, QWebEngineUrlScheme::CorsEnabled);
    // With the syntax of a path, a link keeps its capitals, and a malformed one leaves the page standing.
    for (const QString& name : linkSchemes)
        registerScheme(name.toLower().toLatin1(), QWebEngineUrlScheme::Syntax::Path, {});

    qputenv("QTWEBENGINE_CHROMIUM_FLAGS", (kFlags + qgetenv("QTWEBENGINE_CHROMIUM_FLAGS")).trimmed());
    // Not that it tells screen readers of its pages always, but that it does so from the moment that one listens.
    qputenv("QTWEBENGINE_ENABLE_LINUX_ACCESSIBILITY", "1");
    // The sandbox refuses to start for root; everyone else keeps it.
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    silenceStartUpTalk();
    QtWebEngineQuick::initialize();
}

QQuickItem* WebEngine::makeView(QObject* page, bool runsPageScripts)
{
    QQmlComponent& component = engine().component;
    auto* view = qobject_cast<QQuickItem*>(component.createWithInitialProperties(
        {{"page", QVariant::fromValue(page)}, {"runsPageScripts", runsPageScripts}}));
    if (!view)
        qFatal("The web engine is not installed properly: %s", qPrintable(component.errorString()));
    return view;
}

void WebEngine::adopt(QObject* object)
{
    object->setParent(&engine().adopted);
}

WebFiles& WebEngine::files()
{
    return engine().files;
}
