#include "kit/Links.h"
#include "testsupport/TestMain.h"
#include "ui/Animation.h"
#include "ui/DesktopNotifier.h"
#include "ui/WebView.h"
#include "ui/Window.h"

#include <QGuiApplication>

// Windows stay off the screen, unless KEMLIN_TEST_DISPLAY asks for the real display and OpenGL.
int main(int argc, char** argv)
{
    return testMain(argc, argv, [&] {
        if (!qEnvironmentVariableIsSet("KEMLIN_TEST_DISPLAY")) {
            qputenv("QT_QPA_PLATFORM", "offscreen");
            qputenv("QT_QUICK_BACKEND", "software");
        }
        Window::prepare();
        WebView::prepare(Links::pageSchemes());
        const QGuiApplication application(argc, argv);
        QGuiApplication::setQuitOnLastWindowClosed(false);
        Animation::setSpeed(4);
        DesktopNotifier::setPresenter([](const DesktopNotice&) {});
        return runTestCase();
    });
}
