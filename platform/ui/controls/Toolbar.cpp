/*
 * Shares the width equally among the buttons that are not hidden and draws dividers between them.
 * Layout and drawing both count with shownButtons(), so the lines meet the edges of the buttons.
 * When a button appears or goes, a new layout follows, and that asks for a new drawing.
 */
#include "ui/controls/Toolbar.h"

#include "ui/controls/Button.h"

#include <QPainter>

Toolbar::Toolbar(Divider divider) : divider_(divider)
{
    setBackgroundColor(Color::bar);
    // draw() tells Slash from the rest but does not know None, so None has to be kept from it
    // here.
    setDrawsContent(divider != Divider::None);
    setAccessibleRole(QAccessible::ToolBar);
    resize({Metric::screenWidth, Metric::toolbar});
    addHairline(Qt::TopEdge, Color::barSeparator);
}

Picture Toolbar::icon(const QString& name)
{
    return Picture::named(name).resized({Metric::toolbarIcon, Metric::toolbarIcon});
}

Button* Toolbar::addButton(const Picture& icon, const QString& title, std::function<void()> onTap, const QString& name)
{
    auto* button = add<Button>(icon, name, std::move(onTap));
    button->setTitle(title);
    button->setStyle(Type::meaning);
    button->setPicturePlace(Button::PicturePlace::Before, 8);
    buttons_.append(button);
    // A hidden button gives up its share, so the others have to be laid out again.
    connect(button, &QQuickItem::visibleChanged, this, &View::setNeedsLayout);
    setNeedsLayout();
    return button;
}

QList<Button*> Toolbar::shownButtons() const
{
    QList<Button*> shown = buttons_;
    shown.removeIf([](const Button* button) { return button->isHidden(); });
    return shown;
}

void Toolbar::layoutSubviews()
{
    const QList<Button*> shown = shownButtons();
    // Three buttons in a width of 360 start at 0, 120 and 240. With none shown the loop does not
    // run, so nothing is divided by zero.
    for (qsizetype index = 0; index < shown.size(); ++index)
        shown[index]->setFrame(index * width() / shown.size(), 0, width() / shown.size(), height());
    setNeedsDisplay();
}

void Toolbar::draw(QPainter& painter)
{
    const bool slanted = divider_ == Divider::Slash;
    // From the middle of a divider to one end. The slash runs from 8 below and 2.5 left to 8 above
    // and 2.5 right; the upright line is 20 high.
    const QPointF half = slanted ? QPointF(2.5, -8) : QPointF(0, -10);
    painter.setPen(QPen(Color::separator, slanted ? 1 : Metric::hairline()));
    // The slash needs smoothing, whereas an upright hairline would be blurred by it.
    painter.setRenderHint(QPainter::Antialiasing, slanted);
    const qsizetype count = shownButtons().size();
    // Begins at 1 because dividers stand between buttons: three have two, one has none.
    for (qsizetype index = 1; index < count; ++index) {
        const QPointF middle(index * width() / count, height() / 2);
        painter.drawLine(middle - half, middle + half);
    }
}
