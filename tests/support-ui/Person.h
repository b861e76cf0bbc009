#pragma once

#include "testsupport/Waiting.h"
#include "ui/view/View.h"

/// Uses the window as a person does: finds things by what they say, and touches and types through the window's own
/// input. Whatever looks for something waits until it shows, and throws, failing the test, when it never does.
namespace person {

/// The showing views with this accessible name, front to back. Does not wait.
QList<View*> findAll(const QString& name);
bool sees(const QString& name);
/// Every name that is showing, for a look at what went wrong.
QStringList everythingSeen();

View* waitFor(const QString& name);
/// Waits for a name that contains `part`.
View* waitForPart(const QString& part);
void waitUntilGone(const QString& name);
/// Until nothing moves and the queues are empty.
void waitForRest();
/// For what shows only with time.
void pass(std::chrono::milliseconds time);

/// The frontmost showing view of a class, or null.
template <class T>
T* find();

/// Waits for rest and for the view to be reachable, scrolling it into sight if need be, then clicks its middle.
void tap(const QString& name);
void tap(View* view);
void tapAt(QPointF pointInWindow, int times = 1);
void rightClick(QPointF pointInWindow);
void longPress(QPointF pointInWindow);

enum class Hand { Mouse, Finger };
/// A drag of less than 150 ms ends in a flick; a longer one rests before it lets go.
void drag(QPointF from, QPointF to, std::chrono::milliseconds duration = std::chrono::milliseconds(400),
          Hand hand = Hand::Mouse);
/// A drag in pieces, for a look at what happens under way.
void touchDown(QPointF pointInWindow);
void touchMove(QPointF pointInWindow);
void touchUp(QPointF pointInWindow);
/// Two fingers, left and right of `centre`, go from one distance between them to another.
void pinch(QPointF centre, double fromSpan, double toSpan);
/// Positive scrolls down.
void wheel(QPointF pointInWindow, double points);

/// Letters arrive as keys, Chinese as an input method commits it.
void type(const QString& text);
void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {});

QImage picture();
/// Saves the window as NAME.png into the folder that KEMLIN_PICTURES names; does nothing when it is not set.
void takePicture(const QString& name);

QList<View*> showingViews();

template <class T>
T* find()
{
    for (View* view : showingViews()) {
        if (auto* wanted = dynamic_cast<T*>(view))
            return wanted;
    }
    return nullptr;
}

} // namespace person
