/*
 * Runs each case with a QGuiApplication, on windows that are not shown unless the environment asks
 * for it, with faster animations and a notifier that presents nothing.
 */
#include "kit/browser/Links.h"
#include "notices/DesktopNotifier.h"
#include "testsupport/TestMain.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/view/PictureTable.h"
#include "ui/web/WebView.h"

#include <QGuiApplication>

#include <gtest/gtest.h>

// Windows stay off the screen, unless KEMLIN_TEST_DISPLAY asks for the real display and OpenGL.
int main(int argc, char** argv)
{
    return testMain(argc, argv, [&] {
        if (!qEnvironmentVariableIsSet("KEMLIN_TEST_DISPLAY")) {
            // Qt picks its platform when the application object is constructed, so this has to
            // come before it.
            qputenv("QT_QPA_PLATFORM", "offscreen");
            qputenv("QT_QUICK_BACKEND", "software");
        }
        Window::prepare();
        WebView::prepare(Links::pageSchemes());
        const QGuiApplication application(argc, argv);
        // Otherwise closing a test's last window would quit the application.
        QGuiApplication::setQuitOnLastWindowClosed(false);
        Animation::setSpeed(4);
        DesktopNotifier::setPresenter([](const DesktopNotice&) {});
        // Fails the running case without ending it.
        PictureTable::onMissing = [](const QString& name) { ADD_FAILURE() << "no picture " << name.toStdString(); };
        return runTestCase();
    });
}
