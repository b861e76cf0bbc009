#include "ui/screens/NavigationBar.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

NavigationBar::NavigationBar() : title_(add<Label>(QString(), Type::title))
{
    setBackgroundColor(Color::bar);
    setAccessibleRole(QAccessible::ToolBar);
    resize({Metric::screenWidth, Metric::statusBar + Metric::navigationBar});
    addHairline(Qt::BottomEdge, Color::barSeparator);
    title_->setAlignment(Qt::AlignHCenter);
    title_->setAccessibleRole(QAccessible::Heading);
}

QString NavigationBar::title() const
{
    return title_->text();
}

void NavigationBar::setTitle(const QString& title)
{
    title_->setText(title);
    setTitleView(nullptr);
}

void NavigationBar::setTitleView(View* view)
{
    replace(titleView_, view);
    title_->setHidden(view != nullptr);
    if (view)
        connect(view, &QQuickItem::widthChanged, this, &View::setNeedsLayout, Qt::UniqueConnection);
}

void NavigationBar::setLeftItem(View* item)
{
    replace(left_, item);
}

void NavigationBar::setRightItem(View* item)
{
    replace(right_, item);
}

void NavigationBar::replace(View*& slot, View* view)
{
    // What leaves is not deleted: a screen may put it back.
    if (View* former = std::exchange(slot, view); former && former != view && former->superview() == this)
        former->removeFromSuperview();
    if (view)
        addSubview(view);
    setNeedsLayout();
}

Button* NavigationBar::iconButton(const Picture& icon, const QString& name, std::function<void()> onTap)
{
    auto* button = new Button(icon, name, std::move(onTap));
    button->resize({Metric::navigationBar + 4, Metric::navigationBar});
    return button;
}

Button* NavigationBar::textButton(const QString& title, std::function<void()> onTap)
{
    auto* button = new Button(title, Button::Kind::Plain, std::move(onTap));
    button->setContentInsets({Metric::margin, 0, Metric::margin, 0});
    button->sizeToFit();
    button->resize({button->width(), Metric::navigationBar});
    return button;
}

void NavigationBar::layoutSubviews()
{
    const QRectF row(0, height() - Metric::navigationBar, width(), Metric::navigationBar);
    if (left_)
        left_->setCenter({left_->width() / 2, row.center().y()});
    if (right_)
        right_->setCenter({width() - right_->width() / 2, row.center().y()});
    if (titleView_)
        titleView_->setCenter(row.center());
    const double side = std::max({Metric::margin, left_ ? left_->width() : 0, right_ ? right_->width() : 0});
    title_->setFrame(row.adjusted(side, 0, -side, 0));
}
