#include "ui/view/ScreenReader.h"

#include "core/MainQueue.h"
#include "ui/controls/Control.h"
#include "ui/controls/TextInput.h"
#include "ui/screens/Window.h"
#include "ui/view/Reach.h"

#include <QAccessibleObject>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QGuiApplication>

#include <private/qguiapplication_p.h>
#include <private/qobject_p_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

namespace {

/// Where a person was told to be.
QPointer<View> place;

// ---- What there is to tell

/// Views that only carry others are left out of what is told.
bool isCarrier(const View& view)
{
    return view.accessibleRole() == QAccessible::Client && !view.isModal && view.accessibleName().isEmpty();
}

/// Qt's own item, which is no view, inside a page or a text input.
QQuickItem* engineItem(const View& view)
{
    const QList<QQuickItem*> items = view.childItems();
    const auto found = std::ranges::find_if_not(items, &View::from);
    return found == items.end() ? nullptr : *found;
}

void gather(const View& around, QList<QObject*>& found)
{
    for (View* view : reachableSubviews(around)) {
        if (isCarrier(*view))
            gather(*view, found);
        else if (view->accessibleRole() != QAccessible::NoRole)
            found.append(view);
    }
    // What a page says is told by the web engine itself.
    if (QQuickItem* page = around.accessibleRole() == QAccessible::WebDocument ? engineItem(around) : nullptr)
        found.append(page);
}

/// What a page has said of itself, as a property of its view.
constexpr char kPageText[] = "pageText";

QString textToRead(const View& view)
{
    return view.accessibleRole() == QAccessible::WebDocument ? view.property(kPageText).toString()
                                                             : view.accessibleName();
}

// ---- How it is told

/// Stands for a view, or for the window with its root view.
class AccessibleView : public QAccessibleObject, public QAccessibleActionInterface {
public:
    AccessibleView(QObject* object, View* view) : QAccessibleObject(object), view_(view) {}

    QWindow* window() const override { return view_->window(); }
    QRect rect() const override
    {
        return window() ? view_->frameInWindow().toRect().translated(window()->mapToGlobal(QPoint())) : QRect();
    }
    QAccessible::Role role() const override { return isWindow() ? QAccessible::Window : view_->accessibleRole(); }

    QString text(QAccessible::Text kind) const override
    {
        if (kind == QAccessible::Name)
            return isWindow() ? window()->title() : view_->accessibleName();
        if (kind == QAccessible::Description && role() == QAccessible::WebDocument)
            return textToRead(*view_);
        return kind == QAccessible::Value || kind == QAccessible::Description ? view_->accessibleValue() : QString();
    }

    QAccessible::State state() const override
    {
        QAccessible::State state = view_->accessibleState();
        const bool isInput = dynamic_cast<TextInput*>(view_);
        state.invisible = !isReachable(*view_);
        state.offscreen = !isInSight(*view_);
        state.focusable = view_->activeFocusOnTab() || isInput || view_ == place;
        state.focused = view_ == place;
        state.editable = isInput;
        state.modal = view_->isModal;
        // Readers follow what happens in an active window only.
        state.active = isWindow() && window()->isActive();
        return state;
    }

    QAccessibleInterface* parent() const override
    {
        if (isWindow())
            return QAccessible::queryAccessibleInterface(qApp);
        const View* around = view_->superview();
        while (around && around->superview() && isCarrier(*around))
            around = around->superview();
        return QAccessible::queryAccessibleInterface(
            around && around->superview() ? const_cast<View*>(around) : static_cast<QObject*>(Window::shared()));
    }
    int childCount() const override { return int(children().size()); }
    QAccessibleInterface* child(int index) const override
    {
        return QAccessible::queryAccessibleInterface(children().value(index));
    }
    int indexOfChild(const QAccessibleInterface* child) const override
    {
        return int(children().indexOf(child->object()));
    }

    void* interface_cast(QAccessible::InterfaceType type) override
    {
        return type == QAccessible::ActionInterface ? static_cast<QAccessibleActionInterface*>(this) : nullptr;
    }
    QStringList actionNames() const override { return view_->takesTaps() ? QStringList{pressAction()} : QStringList(); }
    QStringList keyBindingsForAction(const QString&) const override { return {}; }
    void doAction(const QString&) override
    {
        if (auto* control = dynamic_cast<Control*>(view_))
            control->activate();
        else if (auto* input = dynamic_cast<TextInput*>(view_))
            input->beginEditing();
    }

private:
    bool isWindow() const { return object() != view_; }
    QList<QObject*> children() const
    {
        QList<QObject*> found;
        gather(*view_, found);
        return found;
    }

    View* view_;
};

/// A text is told as the input shows it: a password as its dots.
class AccessibleInput : public AccessibleView, public QAccessibleTextInterface {
public:
    explicit AccessibleInput(TextInput* input) : AccessibleView(input, input), input_(input) {}

    void* interface_cast(QAccessible::InterfaceType type) override
    {
        return type == QAccessible::TextInterface ? static_cast<QAccessibleTextInterface*>(this)
                                                  : AccessibleView::interface_cast(type);
    }
    QString text(QAccessible::Text kind) const override
    {
        return kind == QAccessible::Description ? QString() : AccessibleView::text(kind);
    }

    QString text(int start, int end) const override { return input_->accessibleValue().mid(start, end - start); }
    int characterCount() const override { return int(input_->accessibleValue().size()); }
    int cursorPosition() const override { return number("cursorPosition"); }
    void setCursorPosition(int position) override { engineItem(*input_)->setProperty("cursorPosition", position); }
    void selection(int, int* start, int* end) const override
    {
        *start = number("selectionStart");
        *end = number("selectionEnd");
    }
    int selectionCount() const override { return number("selectionStart") < number("selectionEnd"); }
    void addSelection(int, int) override {}
    void removeSelection(int) override {}
    void setSelection(int, int, int) override {}
    QRect characterRect(int) const override { return rect(); }
    int offsetAtPoint(const QPoint&) const override { return -1; }
    void scrollToSubstring(int, int) override {}
    QString attributes(int, int* start, int* end) const override
    {
        *start = 0;
        *end = characterCount();
        return {};
    }

private:
    int number(const char* property) const { return engineItem(*input_)->property(property).toInt(); }

    TextInput* input_;
};

QAccessibleInterface* makeInterface(const QString&, QObject* object)
{
    View* view = object == Window::shared() ? Window::shared()->rootView() : View::from(object);
    if (auto* input = dynamic_cast<TextInput*>(view))
        return new AccessibleInput(input);
    return view ? new AccessibleView(object, view) : nullptr;
}

// ---- Where a person is

View* frontQuestion(const View& around)
{
    const QList<View*> views = reachableSubviews(around);
    for (auto view = views.crbegin(); view != views.crend(); ++view) {
        if (View* inner = frontQuestion(**view))
            return inner;
        if (isQuestion(**view))
            return *view;
    }
    return nullptr;
}

/// In reading order.
View* firstThat(const View& around, const std::function<bool(const View&)>& fits)
{
    for (View* view : reachableSubviews(around)) {
        if (fits(*view))
            return view;
        if (View* found = firstThat(*view, fits))
            return found;
    }
    return nullptr;
}

/// With the focus, or else at the question in front, or at what one came for: a page's text, a title, at least a tab.
View* currentPlace()
{
    Window& window = *Window::shared();
    if (View* focused = viewAround(window.activeFocusItem()); focused && isReachable(*focused))
        return focused;
    if (View* question = frontQuestion(*window.rootView())) {
        // A menu has no title.
        View* entry = firstThat(*question, [](const View& view) { return !view.accessibleName().isEmpty(); });
        return question->accessibleName().isEmpty() && entry ? entry : question;
    }
    for (const QAccessible::Role role : {QAccessible::WebDocument, QAccessible::Heading, QAccessible::PageTab}) {
        const auto isOne = [role](const View& view) {
            return view.accessibleRole() == role && isInSight(view) && !textToRead(view).isEmpty() &&
                   (role != QAccessible::PageTab || view.accessibleState().selected);
        };
        if (View* found = firstThat(*window.rootView(), isOne))
            return found;
    }
    return nullptr;
}

void tell(QAccessible::Event kind, View& view)
{
    QAccessibleEvent event(&view, kind);
    QAccessible::updateAccessibility(&event);
}

void goTo(View* view)
{
    if (place == view)
        return;
    place = view;
    if (view)
        tell(QAccessible::Focus, *view);
}

/// Also for a view where a person is already, but which says something else now. Readers speak of a thing only once, so
/// it becomes another one.
void goToAnew(View& view)
{
    if (place == &view) {
        QAccessible::deleteAccessibleInterface(QAccessible::uniqueId(QAccessible::queryAccessibleInterface(&view)));
        place = nullptr;
    }
    goTo(&view);
}

} // namespace

void ScreenReader::install()
{
    QAccessible::installFactory(makeInterface);
}

// Qt asks the desktop only once, at the start. Its own object that did so is made to ask again at every change.
void ScreenReader::waitForOne()
{
    const QDBusConnection bus = QDBusConnection::sessionBus();
    auto* bridge = dynamic_cast<QObject*>(QGuiApplicationPrivate::platformIntegration()->accessibility());
    if (!bridge || !bus.isConnected() || QAccessible::isActive())
        return;
    const auto* connections = QObjectPrivate::get(bridge)->connections.loadRelaxed();
    const auto* link = connections ? connections->senders : nullptr;
    while (link && link->sender->metaObject()->indexOfSlot("serviceRegistered()") < 0)
        link = link->next;
    if (!link)
        return;
    QObject* asker = link->sender;
    QDBusConnection(bus).connect({}, "/org/a11y/bus", "org.freedesktop.DBus.Properties", "PropertiesChanged", asker,
                                 SLOT(serviceRegistered()));
    // On X11 it believes that it has told of a reader already, until it hears that there is none.
    if (bus.interface()->isServiceRegistered("org.a11y.Bus"))
        QMetaObject::invokeMethod(asker, "serviceRegistered");
}

void ScreenReader::placeChanged()
{
    if (!QAccessible::isActive())
        return;
    static Lifetime settling;
    settling.renewLifetime();
    MainQueue::post(settling, [] {
        if (Window::shared())
            goTo(currentPlace());
    });
}

void ScreenReader::moveTo(View& view)
{
    if (QAccessible::isActive())
        goToAnew(view);
}

// Qt passes on no event that is made for this; of notices, readers speak those that come to show.
void ScreenReader::announce(View& notice, const QString& text)
{
    notice.setAccessibleRole(QAccessible::Notification);
    notice.setAccessibleName(text);
    if (QAccessible::isActive() && !text.isEmpty())
        tell(QAccessible::ObjectShow, notice);
}

void ScreenReader::pageSays(View& page, const QString& text)
{
    const bool isNew = page.property(kPageText).toString() != text;
    page.setProperty(kPageText, text);
    const bool isAtRow = place && place->accessibleRole() == QAccessible::ListItem;
    if (isNew && !isAtRow && page.window() && currentPlace() == &page)
        goToAnew(page);
}

void ScreenReader::textChanged(TextInput& input, QString before, QString now)
{
    if (!QAccessible::isActive())
        return;
    if (input.isEditing())
        goTo(&input);
    // Only a field has an echo mode, and any but the first hides a password.
    if (engineItem(input)->property("echoMode").toInt()) {
        before.fill(u'•');
        now.fill(u'•');
    }
    const auto same = std::ranges::mismatch(before, now);
    const auto start = same.in1 - before.begin();
    const auto end = std::mismatch(before.rbegin(), before.rend() - start, now.rbegin(), now.rend() - start);
    QAccessibleTextUpdateEvent event(&input, int(start), before.sliced(start, end.first.base() - same.in1),
                                     now.sliced(start, end.second.base() - same.in2));
    QAccessible::updateAccessibility(&event);
}

void ScreenReader::cursorMoved(TextInput& input)
{
    if (!QAccessible::isActive())
        return;
    QAccessibleTextCursorEvent event(&input, engineItem(input)->property("cursorPosition").toInt());
    QAccessible::updateAccessibility(&event);
}
