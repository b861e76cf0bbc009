/*
 * Acts on the app's window as a person would: finds views by the name they show, waits for them,
 * and sends mouse, touch, wheel and key events. Finding rests on `showingViews`, which lists the
 * views from front to back, so the first match is the one on top. Events from `send` carry
 * `inputTime`, which each gesture moves on by hand and which therefore does not follow real time.
 * A wait that runs out goes to `giveUp`, which throws with the names still on the screen.
 */
#include "testui/Person.h"

#include "ui/lists/ScrollView.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QTest>

namespace {

using namespace std::chrono_literals;

/// Input has a clock of its own, so that a loaded machine turns no drag into a flick and no two taps into one.
quint64 inputTime = 1000;

Window& window()
{
    return *Window::shared();
}

[[noreturn]] void giveUp(const QString& what)
{
    // Taken before throwing, while the screen is still as it was. `takePicture` ignores its own
    // waits running out, so it cannot come back here.
    person::takePicture("failure");
    throw std::runtime_error((what + "\nShowing: " + person::everythingSeen().join(" | ")).toStdString());
}

void collect(View& view, QList<View*>& views)
{
    // A hidden or almost transparent view takes everything inside it along.
    if (!view.isVisible() || view.opacity() < 0.01)
        return;
    const QList<View*> inner = view.subviews();
    // Later subviews lie on top, so they are visited first, and a view comes after what is inside
    // it. The window's bounds are checked for each view on its own, as a subview may reach into
    // sight from a parent that is outside.
    for (auto subview = inner.crbegin(); subview != inner.crend(); ++subview)
        collect(**subview, views);
    if (view.frameInWindow().intersects(window().rootView()->bounds()))
        views.append(&view);
}

void send(QInputEvent&& event)
{
    event.setTimestamp(inputTime);
    QCoreApplication::sendEvent(&window(), &event);
}

QPointingDevice* touchScreen()
{
    static QPointingDevice* const screen = QTest::createTouchDevice();
    return screen;
}

void pointer(person::Hand hand, QEventPoint::State state, QPointF point)
{
    const bool pressed = state == QEventPoint::Pressed;
    const bool released = state == QEventPoint::Released;
    if (hand == person::Hand::Mouse) {
        const auto type = pressed    ? QEvent::MouseButtonPress
                          : released ? QEvent::MouseButtonRelease
                                     : QEvent::MouseMove;
        // The event names the button that changed and the buttons still down: a press has left for
        // both, a move has none changed but left held, and a release leaves none held.
        return send(QMouseEvent(type, point, point, window().mapToGlobal(point),
                                pressed || released ? Qt::LeftButton : Qt::NoButton,
                                released ? Qt::NoButton : Qt::LeftButton, {}));
    }
    send(QTouchEvent(pressed    ? QEvent::TouchBegin
                     : released ? QEvent::TouchEnd
                                : QEvent::TouchUpdate,
                     touchScreen(), {}, {QEventPoint(0, state, point, window().mapToGlobal(point))}));
}

bool isReachable(View* view)
{
    // Tests the middle of the view only. A hit inside the view counts, and so does one on a view
    // around it, such as the button around a label. Anything else lies on top and would catch the
    // tap.
    View* hit = window().rootView()->hitTest(view->frameInWindow().center());
    return hit && (hit->isInside(view) || view->isInside(hit));
}

void scrollIntoSight(View* view)
{
    // Goes from the innermost list outwards, so that a list inside another is brought into sight
    // as well.
    for (View* around = view->superview(); around; around = around->superview()) {
        if (auto* list = dynamic_cast<ScrollView*>(around); list && view->isInside(list->content()))
            list->scrollRectToVisible(view->mapRectToItem(list->content(), view->bounds()));
    }
}

/// Also what is scrolled out of sight.
View* findAnywhere(View& view, const QString& name)
{
    if (!view.isShowing())
        return nullptr;
    for (View* subview : view.subviews()) {
        if (View* found = findAnywhere(*subview, name))
            return found;
    }
    return view.accessibleName() == name ? &view : nullptr;
}

} // namespace

void person::pass(std::chrono::milliseconds time)
{
    QElapsedTimer clock;
    clock.start();
    (void)waitUntil([&] { return clock.elapsed() >= time.count(); });
}

QList<View*> person::showingViews()
{
    // Brings the frames up to date, as they decide what lies within the window.
    window().rootView()->layoutIfNeeded();
    QList<View*> views;
    collect(*window().rootView(), views);
    return views;
}

QList<View*> person::findAll(const QString& name)
{
    QList<View*> views = showingViews();
    views.removeIf(
        [&](View* view) { return view->accessibleName() != name || view->accessibleRole() == QAccessible::NoRole; });
    return views;
}

bool person::sees(const QString& name)
{
    return !findAll(name).isEmpty();
}

QStringList person::everythingSeen()
{
    QStringList names;
    // Turns front to back into back to front, so the names of the rearmost views come first.
    for (const View* view : showingViews())
        names.prepend(view->accessibleName());
    names.removeAll(QString());
    return names;
}

View* person::waitFor(const QString& name)
{
    View* found = nullptr;
    if (!waitUntil([&] { return (found = findAll(name).value(0)) != nullptr; }))
        giveUp("Never showed: " + name);
    return found;
}

View* person::waitForPart(const QString& part)
{
    View* found = nullptr;
    const auto look = [&] {
        const QList<View*> views = showingViews();
        const auto match =
            std::ranges::find_if(views, [&](View* view) { return view->accessibleName().contains(part); });
        found = match == views.end() ? nullptr : *match;
        return found != nullptr;
    };
    if (!waitUntil(look))
        giveUp("Nothing showed with: " + part);
    return found;
}

void person::waitUntilGone(const QString& name)
{
    // What has only begun to fade in is not seen yet, but it has not gone.
    if (!waitUntil([&] { return Animation::isIdle() && !sees(name); }))
        giveUp("Never went away: " + name);
}

void person::waitForRest()
{
    // Settling may start a new animation, so the wait is repeated until nothing moves after it
    // either.
    do {
        if (!waitUntil(Animation::isIdle))
            giveUp("The screen never came to rest");
        settle();
    } while (!Animation::isIdle());
    window().rootView()->layoutIfNeeded();
}

void person::tap(const QString& name)
{
    View* found = nullptr;
    const auto look = [&] {
        // The middle of a moving view would be out of date by the time of the tap.
        if (!Animation::isIdle())
            return false;
        // A button comes before a heading of the same words.
        QList<View*> views = findAll(name);
        views.removeIf([](View* view) { return !isReachable(view); });
        // The partition is stable, so among views that take taps the one in front still comes
        // first.
        std::stable_partition(views.begin(), views.end(), [](View* view) { return view->takesTaps(); });
        found = views.value(0);
        // A view that is only scrolled away is brought into sight, and the try still fails. The
        // next one finds it in its new place.
        if (View* aside = found ? nullptr : findAnywhere(*window().rootView(), name))
            scrollIntoSight(aside);
        return found != nullptr;
    };
    if (!waitUntil(look))
        giveUp("Could not tap: " + name);
    tapAt(found->frameInWindow().center());
}

void person::tap(View* view)
{
    const QPointer held(view);
    // The view may be deleted while the animations run out. `held` is then null, which ends the
    // wait early and leads to `giveUp` before the pointer is used.
    if (!view || !waitUntil([&] { return !held || Animation::isIdle(); }) || !held)
        giveUp("Could not tap a view that is not there");
    if (!isReachable(view))
        scrollIntoSight(view);
    tapAt(view->frameInWindow().center());
}

void person::tapAt(QPointF point, int times)
{
    // A second lies between two gestures, so they never count as one double tap. Within a call
    // with `times` of 2, the second press follows the first release by 40 ms.
    inputTime += 1000;
    for (int tap = 0; tap < times; ++tap) {
        for (const auto state : {QEventPoint::Pressed, QEventPoint::Released}) {
            pointer(Hand::Mouse, state, point);
            inputTime += 40;
        }
    }
    QCoreApplication::sendPostedEvents();
}

void person::rightClick(QPointF point)
{
    waitForRest();
    // Goes through QTest, since `pointer` presses only the left button.
    QTest::mouseClick(Window::shared(), Qt::RightButton, {}, point.toPoint());
}

void person::longPress(QPointF point)
{
    inputTime += 1000;
    pointer(Hand::Mouse, QEventPoint::Pressed, point);
    // Real time has to pass for a timer to notice the long press, and the input clock is then
    // moved on by the same amount.
    pass(700ms);
    inputTime += 700;
    pointer(Hand::Mouse, QEventPoint::Released, point);
}

void person::drag(QPointF from, QPointF to, std::chrono::milliseconds duration, Hand hand)
{
    constexpr int kSteps = 12;
    inputTime += 1000;
    pointer(hand, QEventPoint::Pressed, from);
    for (int step = 1; step <= kSteps; ++step) {
        inputTime += duration.count() / kSteps;
        pointer(hand, QEventPoint::Updated, from + (to - from) * step / kSteps);
        QCoreApplication::processEvents();
    }
    // A drag shorter than 150 ms is let go 1 ms after its last move and keeps its speed, so it can
    // become a flick. A slower one rests for 300 ms first and stops where it was left.
    inputTime += duration < 150ms ? 1 : 300;
    pointer(hand, QEventPoint::Released, to);
}

void person::touchDown(QPointF point)
{
    inputTime += 1000;
    pointer(Hand::Mouse, QEventPoint::Pressed, point);
}

void person::touchMove(QPointF point)
{
    inputTime += 40;
    pointer(Hand::Mouse, QEventPoint::Updated, point);
}

void person::touchUp(QPointF point)
{
    inputTime += 300;
    pointer(Hand::Mouse, QEventPoint::Released, point);
}

void person::pinch(QPointF centre, double fromSpan, double toSpan)
{
    constexpr int kSteps = 12;
    const auto touch = [&](QEvent::Type type, double span, const QList<QEventPoint::State>& fingers) {
        QList<QEventPoint> points;
        for (int finger = 0; finger < fingers.size(); ++finger) {
            // The fingers lie half a span to each side of the centre: with a span of 100, finger 0
            // is 50 to the left and finger 1 is 50 to the right.
            const QPointF point = centre + QPointF(span * (finger - 0.5), 0);
            points.append(QEventPoint(finger, fingers[finger], point, window().mapToGlobal(point)));
        }
        inputTime += 30;
        send(QTouchEvent(type, touchScreen(), {}, points));
    };
    inputTime += 1000;
    // The first finger begins the touch alone and the second joins in an update, as on a real
    // screen.
    touch(QEvent::TouchBegin, fromSpan, {QEventPoint::Pressed});
    touch(QEvent::TouchUpdate, fromSpan, {QEventPoint::Stationary, QEventPoint::Pressed});
    for (int step = 1; step <= kSteps; ++step)
        touch(QEvent::TouchUpdate, std::lerp(fromSpan, toSpan, double(step) / kSteps),
              {QEventPoint::Updated, QEventPoint::Updated});
    touch(QEvent::TouchEnd, toSpan, {QEventPoint::Released, QEventPoint::Released});
}

void person::wheel(QPointF point, double points)
{
    inputTime += 1000;
    // A positive number scrolls down, hence the minus. The angle is twice the distance: 30 points
    // give -30 pixels and an angle of -60.
    send(QWheelEvent(point, window().mapToGlobal(point), {0, -qRound(points)}, {0, -qRound(points * 2)}, {}, {},
                     Qt::NoScrollPhase, false));
}

void person::type(const QString& text)
{
    // Goes by whole code points, so that a character made of two UTF-16 units is not torn apart.
    for (const char32_t letter : text.toUcs4()) {
        const QString piece = QString::fromUcs4(&letter, 1);
        if (letter == '\n') {
            press(Qt::Key_Return);
        } else if (letter < 0x80) {
            // Qt's key codes for letters are those of the capitals, so "a" is sent with the code
            // 65 and the text "a".
            for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
                send(QKeyEvent(type, piece.at(0).toUpper().unicode(), {}, piece));
        } else if (QObject* focused = window().focusObject()) {
            // Other characters arrive as from an input method, already composed. Without a focused
            // object they are dropped.
            QInputMethodEvent commit;
            commit.setCommitString(piece);
            QCoreApplication::sendEvent(focused, &commit);
        }
    }
}

void person::press(Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    // Only Return and Space carry text. Other keys pressed this way act as keys and write nothing,
    // which is why `type` sends its own events.
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
        send(QKeyEvent(type, key, modifiers, key == Qt::Key_Return ? "\r" : key == Qt::Key_Space ? " " : ""));
}

QImage person::picture()
{
    return window().grabWindow();
}

void person::takePicture(const QString& name)
{
    const QString folder = qEnvironmentVariable("KEMLIN_PICTURES");
    if (folder.isEmpty())
        return;
    (void)waitUntil(Animation::isIdle, 3s);
    // Pages draw a few frames after they answer.
    pass(300ms);
    QDir().mkpath(folder);
    picture().save(folder + '/' + name + ".png");
}
