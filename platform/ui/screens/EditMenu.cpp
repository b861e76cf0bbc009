#include "ui/screens/EditMenu.h"

#include "clipboard/Clipboard.h"
#include "ui/controls/Button.h"
#include "ui/screens/Toast.h"
#include "ui/screens/Window.h"
#include "ui/view/Animation.h"
#include "ui/view/TextBlock.h"

#include <QPainter>
#include <QPainterPath>

namespace {

constexpr double kRow = 36;
constexpr double kPadding = 12;
constexpr double kArrow = 7;
constexpr double kGap = 3;
constexpr double kRadius = 8;
constexpr double kWidest = Metric::screenWidth - 2 * Metric::cardMargin;

EditMenu* shown = nullptr;

double widthFor(const EditMenu::Item& item)
{
    return std::ceil(measureText(item.title, Type::value).width()) + 2 * kPadding;
}

} // namespace

EditMenu* EditMenu::show(Owner owner, const QRectF& target, const QList<Item>& items)
{
    hide();
    if (items.isEmpty() || !owner.alive())
        return nullptr;
    shown = new EditMenu(owner, items);
    shown->pointAt(target);
    shown->setAlpha(0);
    Animation::run(shown, Motion::flip, [] { shown->setAlpha(1); });
    return shown;
}

EditMenu* EditMenu::showAtPointer(Owner owner, QPointF point, const QList<Item>& items)
{
    constexpr double kLine = Type::input.lineHeight;
    return show(owner, {point.x(), point.y() - kLine / 2, 0, kLine}, items);
}

void EditMenu::hide()
{
    if (shown)
        shown->close();
}

bool EditMenu::isOpen()
{
    return shown;
}

bool EditMenu::mayPaste()
{
    const bool may = Clipboard::isAnswered();
    if (!may)
        Toast::show("复制内容的程序没有响应，无法粘贴", Toast::kLasting);
    return may;
}

EditMenu::EditMenu(Owner owner, const QList<Item>& items) : owner_(owner), strip_(add())
{
    setAccessibleRole(QAccessible::PopupMenu);
    setDrawsContent(true);
    layOutItems(items);
    Window::shared()->layer(Window::Layer::Overlay)->addSubview(this);
    Window::shared()->installEventFilter(this);
    hook_ = owner_.whenEnded([this] { close(); });
}

EditMenu::~EditMenu()
{
    owner_.forget(hook_);
    if (shown == this)
        shown = nullptr;
}

/// In one row where they fit, and else in even rows of equal columns.
void EditMenu::layOutItems(const QList<Item>& items)
{
    double total = 0;
    double widest = 0;
    for (const Item& item : items) {
        total += widthFor(item);
        widest = std::min(kWidest, std::max(widest, widthFor(item)));
    }
    const int count = int(items.size());
    const int rows = total <= kWidest ? 1 : qCeil(count / std::floor(kWidest / widest));
    const int columns = (count + rows - 1) / rows;

    double left = 0;
    for (int index = 0; index < count; ++index) {
        auto* button = strip_->add<Button>(items[index].title, Button::Kind::Plain, [this, item = items[index]] {
            close();
            if (item.action)
                item.action();
        });
        button->setAccessibleRole(QAccessible::MenuItem);
        button->setStyle(Type::value);
        button->setTitleColor(Color::white);
        if (index % columns == 0)
            left = 0;
        else
            button->addHairline(Qt::LeftEdge, Color::darkSeparator);
        if (index >= columns)
            button->addHairline(Qt::TopEdge, Color::darkSeparator);
        button->setFrame(left, index / columns * kRow, rows == 1 ? widthFor(items[index]) : widest, kRow);
        left = button->frame().right();
    }
    strip_->resize({rows == 1 ? total : columns * widest, rows * kRow});
}

void EditMenu::pointAt(const QRectF& target)
{
    const QSizeF size = strip_->size() + QSizeF(0, kArrow);
    const bool above = target.top() - kGap - size.height() >= Metric::statusBar;
    const double top = above ? target.top() - kGap - size.height() : target.bottom() + kGap;
    const double left = std::clamp(target.center().x() - size.width() / 2, Metric::cardMargin,
                                   Metric::cardMargin + kWidest - size.width());
    setFrame({{left, std::clamp(top, Metric::statusBar, Metric::screenHeight - size.height())}, size});
    strip_->setOrigin({0, above ? 0 : kArrow});
    tip_ = {std::clamp(target.center().x() - left, kRadius + kArrow, size.width() - kRadius - kArrow),
            above ? size.height() : 0};
}

void EditMenu::close()
{
    if (shown != this)
        return;
    shown = nullptr;
    dispose();
}

void EditMenu::draw(QPainter& painter)
{
    QPainterPath outline;
    outline.setFillRule(Qt::WindingFill);
    outline.addRoundedRect(strip_->frame(), kRadius, kRadius);
    const double base = tip_.y() > 0 ? -kArrow : kArrow;
    outline.addPolygon({{tip_, tip_ + QPointF(-kArrow, base), tip_ + QPointF(kArrow, base)}});
    // Opaque: the text beneath would shine through between its titles.
    painter.fillPath(outline, QColor(Color::dark.rgb()));
}

bool EditMenu::eventFilter(QObject*, QEvent* event)
{
    const QEvent::Type type = event->type();
    const bool isKey = type == QEvent::KeyPress;
    const bool isPointer = type == QEvent::MouseButtonPress || type == QEvent::TouchBegin || type == QEvent::Wheel;
    if (shown != this || (!isKey && !isPointer))
        return false;
    const int key = isKey ? static_cast<QKeyEvent*>(event)->key() : 0;
    if (isPointer && contains(mapFromGlobal(static_cast<QPointerEvent*>(event)->point(0).globalPosition())))
        return false;
    // Whoever presses Ctrl is about to copy what the menu points at.
    if (key == Qt::Key_Control || key == Qt::Key_Shift)
        return false;
    close();
    if (onDismissed && owner_.alive())
        onDismissed();
    return key == Qt::Key_Escape;
}
