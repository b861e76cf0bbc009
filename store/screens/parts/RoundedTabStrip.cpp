/*
 * Draws a row of tab buttons inside one rounded frame and reports presses on them. A tap doesn't
 * change the selection: it calls `onPressed` with the tab's index, and the owner answers with
 * `select`, so the strip and the owner's page can't drift apart. Hiding a tab only asks for a new
 * layout, which then divides the width among the tabs still shown.
 */
#include "store/parts/RoundedTabStrip.h"

#include "ui/controls/Button.h"

namespace {
constexpr double kTop = 6;
constexpr double kFrameHeight = 38;
constexpr double kRadius = 10;
} // namespace

RoundedTabStrip::RoundedTabStrip(const QStringList& titles, double sideMargin) : sideMargin_(sideMargin), frame_(add())
{
    setAccessibleRole(QAccessible::PageTabList);
    setBackgroundColor(Color::page);
    // The frame's colour shows between and around the tabs as their lines.
    frame_->setBackgroundColor(Color::idle);
    frame_->setCornerRadius(kRadius);

    for (const QString& title : titles) {
        auto* tab = frame_->add<Button>(title);
        tab->setAccessibleRole(QAccessible::PageTab);
        tab->setFill(Color::card);
        tab->setFill(Color::idle, Button::State::Selected);
        tab->setTitleColor(Color::white, Button::State::Selected);
        // The index is the tab's place among all titles, fixed here before the append, so it stays
        // the same while other tabs are hidden.
        tab->onTap = [this, tab, index = int(tabs_.size())] {
            if (!tab->isSelected() && onPressed)
                onPressed(index);
        };
        tabs_.append(tab);
    }
}

void RoundedTabStrip::select(int index)
{
    for (qsizetype each = 0; each < tabs_.size(); ++each)
        tabs_[each]->setSelected(each == index);
}

void RoundedTabStrip::setTitle(int index, const QString& title)
{
    tabs_[index]->setTitle(title);
}

void RoundedTabStrip::setTabHidden(int index, bool hidden)
{
    tabs_[index]->setHidden(hidden);
    setNeedsLayout();
}

void RoundedTabStrip::layoutSubviews()
{
    frame_->setFrame(sideMargin_, kTop, width() - 2 * sideMargin_, kFrameHeight);
    QList<Button*> shown = tabs_;
    shown.removeIf([](const Button* tab) { return tab->isHidden(); });

    const double line = Metric::snapped(1);
    // One line's width is taken off first, for the left edge. With a frame 301 wide, a line of 1
    // and three tabs, the step is 100 and the tabs cover 1–100, 101–200 and 201–300, which leaves
    // 1 free around each.
    const double step = (frame_->width() - line) / shown.size();
    for (qsizetype each = 0; each < shown.size(); ++each) {
        const double left = Metric::snapped(line + each * step);
        // A tab that is alone in sight is both first and last, and gets all four corners.
        const int corners = (each == 0 ? TopLeftCorner | BottomLeftCorner : 0) |
                            (each == shown.size() - 1 ? TopRightCorner | BottomRightCorner : 0);
        shown[each]->setFrame(left, line, Metric::snapped((each + 1) * step) - left, kFrameHeight - 2 * line);
        shown[each]->setCornerRadius(kRadius - line, corners);
    }
}
