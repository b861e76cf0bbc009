#include "Desktop.h"

#include "core/Http.h"
#include "core/ProcessEnd.h"
#include "core/SerialQueue.h"
#include "core/Signals.h"
#include "kit/browser/Links.h"
#include "process/SingleInstance.h"
#include "process/StartToken.h"
#include "process/Successor.h"
#include "review/ReviewCheck.h"
#include "settings/DictSettings.h"
#include "share/ShareTargets.h"
#include "shell/KemlinDictAppDelegate.h"
#include "ui/web/WebView.h"

#include <QGuiApplication>
#include <QShortcut>

#include <cstdio>

namespace {

/// Ends the event loop, and leaves the reminders to a smaller program.
constexpr int kWindowClosed = 100;

/// The clipboard lookup goes on behind a closed window; without it, closing the window ends the app.
void quitWithWindow(Window& window)
{
    QGuiApplication::setQuitOnLastWindowClosed(false);
    QObject::connect(&window, &QWindow::visibleChanged, qApp, [](bool visible) {
        if (!visible && !DictSettings::sharedInstance().clipboardQuery())
            QCoreApplication::exit(kWindowClosed);
    });
    auto* quit = new QShortcut(QKeySequence(Qt::CTRL | Qt::Key_Q), &window);
    QObject::connect(quit, &QShortcut::activated, qApp, [] { QCoreApplication::exit(); });
}

void open(KemlinDictAppDelegate& app, const QString& argument)
{
    if (argument == ReviewCheck::kArgument)
        app.openNotice({{ReviewCheck::kReminder, true}});
    else
        app.open(argument);
}

int run(int argc, char** argv, const QByteArray& startToken)
{
    QCoreApplication::setApplicationName("Kemlin");
    // For the installation: these follow from the share configuration, so the desktop entry cannot list them.
    if (argc == 2 && qstrcmp(argv[1], "--return-schemes") == 0)
        return std::puts(qPrintable(ShareTargets::returnSchemes().join(' '))) < 0 ? EXIT_FAILURE : EXIT_SUCCESS;

    const bool noDisplay = Desktop::chooseDisplay();
    Window::prepare();
    WebView::prepare(Links::pageSchemes());
    QGuiApplication::setDesktopFileName("kemlin");
    const QGuiApplication application(argc, argv);
    Desktop::restartIfTooLarge(argv, startToken);

    const QString argument = QCoreApplication::arguments().mid(1).join(' ');
    SingleInstance instance;
    if (!instance.claim()) {
        if (instance.handOver(argument, startToken))
            return EXIT_SUCCESS;
        qCritical("The app is running already, and does not answer.");
        return EXIT_FAILURE;
    }

    Signals::onQuit([] { QCoreApplication::exit(); });
    KemlinDictAppDelegate app;
    app.didFinishLaunching();
    if (!startToken.isEmpty())
        app.bringToFront(startToken);
    open(app, argument);
    instance.onArgument = [&app](const QString& handed, const QByteArray& token) {
        app.bringToFront(token);
        open(app, handed);
    };
    quitWithWindow(app.window());
    if (noDisplay)
        Desktop::savePictureAndQuit(app.window());

    const int status = QGuiApplication::exec();
    app.willTerminate();
    Http::shutDown();
    SerialQueue::drainAll(std::chrono::seconds(3));
    return status;
}

} // namespace

int main(int argc, char** argv)
{
    Desktop::takeFittingScale();
    const QByteArray startToken = StartToken::take();
    const Successor successor;
    const int status = run(argc, argv, startToken);
    if (status != kWindowClosed)
        endProcess(status);
    successor.become("kemlin-reminder");
    endProcess(EXIT_SUCCESS);
}
