/*
 * Puts itself between Qt's cursor signal and the IBus module. correct() replaces the direct
 * connection; after that, a change of the cursor's rectangle runs tellInPixels(), which sets a
 * transform in pixels, calls the module and puts the old transform back. Class, signal and slot
 * are matched by name, so if one is called otherwise, Qt's own connection stays.
 */
#include "ui/controls/private/CandidatePlace.h"

#include <QInputMethod>
#include <QWindow>

#include <private/qguiapplication_p.h>
#include <private/qhighdpiscaling_p.h>
#include <qpa/qplatforminputcontext.h>
#include <qpa/qplatformintegration.h>
#include <qpa/qplatformwindow.h>

namespace {

void tellInPixels(QObject* module)
{
    const QWindow* window = QGuiApplication::focusWindow();
    if (!window || !window->handle())
        return;
    QInputMethod* method = QGuiApplication::inputMethod();
    // Setting the transform emits cursorRectangleChanged itself, which would lead back into this
    // function without end.
    const QSignalBlocker onlyForThisCall(method);
    const QTransform place = method->inputItemTransform();
    method->setInputItemTransform(place * CandidatePlace::inPixels(*window));
    QMetaObject::invokeMethod(module, "cursorRectChanged");
    method->setInputItemTransform(place);
}

} // namespace

void CandidatePlace::correct()
{
    QObject* module = QGuiApplicationPrivate::platformIntegration()->inputContext();
    QInputMethod* method = QGuiApplication::inputMethod();
    // The disconnect succeeds only while Qt's own connection stands, so a second call stops here
    // and adds nothing.
    if (module && module->inherits("QIBusPlatformInputContext") &&
        QObject::disconnect(method, SIGNAL(cursorRectangleChanged()), module, SLOT(cursorRectChanged())))
        QObject::connect(method, &QInputMethod::cursorRectangleChanged, module, [module] { tellInPixels(module); });
}

QTransform CandidatePlace::inPixels(const QWindow& window)
{
    const double scale = QHighDpiScaling::factor(&window);
    const QPointF origin = window.mapFromGlobal(window.handle()->mapToGlobalF({0, 0}));
    // Scales first, then moves. Take a window at (100, 50) with scale 2, so at pixel (200, 100):
    // the origin is (100, 50), and a cursor at (10, 20) becomes (120, 90). When the window's place
    // is added, that gives (220, 140), its true pixel.
    return QTransform::fromScale(scale, scale) * QTransform::fromTranslate(origin.x(), origin.y());
}
