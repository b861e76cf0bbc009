#include "ui/screens/TabBar.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {
constexpr double kBadgeHeight = 15;
constexpr double kDotSize = 7;
} // namespace

TabBar::TabBar()
{
    setBackgroundColor(Color::bar);
    setAccessibleRole(QAccessible::PageTabList);
    resize({Metric::screenWidth, Metric::tabBar});
    addHairline(Qt::TopEdge, Color::barSeparator);
}

void TabBar::addTab(const QString& title, const QString& icon)
{
    auto* button = add<Button>(title, Button::Kind::Plain, [this, index = int(tabs_.size())] { onTap(index); });
    button->setAccessibleRole(QAccessible::PageTab);
    button->setStyle(Type::tab);
    button->setPicturePlace(Button::PicturePlace::Above, 3);
    button->setContentInsets({0, 2, 0, 0});
    button->setPicture(Picture::icon(icon, Metric::tabIcon, Color::idle));
    button->setPicture(Picture::icon(icon + "_fill", Metric::tabIcon, Color::accent), Button::State::Selected);
    button->setTitleColor(Color::idle);
    button->setTitleColor(Color::accent, Button::State::Selected);

    auto* badge = button->add<Label>(QString(), Type::tab, Color::white);
    badge->setBackdrop({.fill = Color::danger, .radius = kBadgeHeight / 2});
    badge->setAlignment(Qt::AlignCenter);
    badge->setHidden(true);
    View* dot = button->add();
    dot->setBackdrop({.fill = Color::danger, .radius = kDotSize / 2});
    dot->setHidden(true);

    tabs_.append({button, badge, dot});
    setNeedsLayout();
}

void TabBar::setSelectedIndex(int index)
{
    for (qsizetype tab = 0; tab < tabs_.size(); ++tab)
        tabs_[tab].button->setSelected(tab == index);
}

void TabBar::setBadge(int index, int count)
{
    tabs_[index].badge->setText(count > 99 ? "99+" : QString::number(count));
    tabs_[index].badge->setHidden(count <= 0);
    setNeedsLayout();
}

void TabBar::setHasNews(int index, bool hasNews)
{
    tabs_[index].dot->setHidden(!hasNews);
}

void TabBar::layoutSubviews()
{
    const double each = width() / std::max<qsizetype>(1, tabs_.size());
    for (qsizetype index = 0; index < tabs_.size(); ++index) {
        const Tab& tab = tabs_[index];
        tab.button->setFrame(index * each, 0, each, height());
        const double badgeWidth = std::max(kBadgeHeight, measureText(tab.badge->text(), Type::tab).width() + 8);
        tab.badge->setFrame(each / 2 + 5, 3, badgeWidth, kBadgeHeight);
        tab.dot->setFrame(each / 2 + 10, 5, kDotSize, kDotSize);
    }
}
