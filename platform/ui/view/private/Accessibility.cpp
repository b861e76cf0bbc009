#include "ui/view/private/Accessibility.h"

#include "ui/controls/Control.h"
#include "ui/controls/TextInput.h"
#include "ui/screens/Window.h"

#include <QAccessibleObject>
#include <QGuiApplication>

namespace {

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
        return kind == QAccessible::Value ? view_->accessibleValue() : QString();
    }

    QAccessible::State state() const override
    {
        QAccessible::State state = view_->accessibleState();
        const auto* input = dynamic_cast<TextInput*>(view_);
        state.invisible = !view_->isShowing();
        state.focusable = view_->activeFocusOnTab() || input;
        state.focused = view_->hasActiveFocus() || (input && input->isEditing());
        state.modal = view_->isModal;
        return state;
    }

    QAccessibleInterface* parent() const override
    {
        View* around = view_->superview();
        QObject* parent = isWindow() ? static_cast<QObject*>(qApp) : around;
        return QAccessible::queryAccessibleInterface(around && !around->superview() ? window() : parent);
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
        for (View* view : view_->subviews()) {
            if (!view->isHidden() && view->accessibleRole() != QAccessible::NoRole)
                found.append(view);
        }
        // What a page says is told by the web engine's own item, which is no view.
        if (view_->accessibleRole() == QAccessible::WebDocument) {
            for (QQuickItem* item : view_->childItems()) {
                if (!View::from(item) && item->inherits("QQuickWebEngineView"))
                    found.append(item);
            }
        }
        return found;
    }

    View* view_;
};

QAccessibleInterface* makeInterface(const QString&, QObject* object)
{
    View* view = object == Window::shared() ? Window::shared()->rootView() : View::from(object);
    return view ? new AccessibleView(object, view) : nullptr;
}

} // namespace

void installAccessibility()
{
    QAccessible::installFactory(makeInterface);
}
