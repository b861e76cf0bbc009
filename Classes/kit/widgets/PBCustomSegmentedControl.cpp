/*
 * Lays out a row of buttons and keeps at most one of them selected through
 * setSelectedSegmentIndex(). The choice is stored in the buttons themselves, and its index is
 * worked out from segments_ when asked for. Colours and tinted pictures are applied during layout,
 * so a change of colours only asks for a new layout.
 */
#include "kit/widgets/PBCustomSegmentedControl.h"

#include "ui/controls/Button.h"

PBCustomSegmentedControl::PBCustomSegmentedControl()
{
    setAccessibleRole(QAccessible::PageTabList);
    setCornerRadius(Metric::buttonRadius);
    resize({200, Metric::smallButton});
}

void PBCustomSegmentedControl::insertSegmentWithSegmentInfo(const PBSegmentInfo& info, int index)
{
    auto* button = add<Button>(info.title);
    button->setAccessibleRole(QAccessible::PageTab);
    button->setStyle(info.style);
    button->onTap = [this, button] {
        if (button->isSelected())
            return;
        // The place is looked up at the tap, because segments inserted later may have moved this
        // button.
        setSelectedSegmentIndex(int(std::ranges::find(segments_, button, &Segment::button) - segments_.begin()));
        if (const auto changed = onChanged)
            changed(selectedSegmentIndex());
    };
    // An index out of range is clamped, so a large one appends and a negative one puts the segment
    // first.
    segments_.insert(std::clamp(index, 0, int(segments_.size())), {button, info});
    setNeedsLayout();
}

void PBCustomSegmentedControl::removeSegments()
{
    for (const Segment& segment : std::exchange(segments_, {}))
        segment.button->dispose();
}

int PBCustomSegmentedControl::selectedSegmentIndex() const
{
    const auto chosen = std::ranges::find_if(segments_, &Button::isSelected, &Segment::button);
    return chosen == segments_.end() ? -1 : int(chosen - segments_.begin());
}

void PBCustomSegmentedControl::setSelectedSegmentIndex(int index)
{
    if (index < 0 || index >= segments_.size())
        return;
    for (qsizetype each = 0; each < segments_.size(); ++each)
        segments_[each].button->setSelected(each == index);
}

void PBCustomSegmentedControl::setColors(const Colors& colors)
{
    colors_ = colors;
    setNeedsLayout();
}

void PBCustomSegmentedControl::layoutSubviews()
{
    // The control's own colour shows between and around the buttons as their lines, so these are whole pixels.
    const double line = Metric::snapped(1);
    const double right = Metric::snapped(width()), bottom = Metric::snapped(height());
    setBackgroundColor(colors_.line);
    double free = right - line * (segments_.size() + 1);
    int sharing = 0;
    for (const Segment& segment : segments_) {
        free -= segment.info.width;
        sharing += segment.info.width == 0;
    }

    double left = line;
    for (const auto& [button, info] : segments_) {
        // A segment of width 0 was counted in sharing, so the divisor is at least 1 here.
        const double wide = info.width > 0 ? info.width : free / sharing;
        const int corners = (button == segments_.first().button ? TopLeftCorner | BottomLeftCorner : 0) |
                            (button == segments_.last().button ? TopRightCorner | BottomRightCorner : 0);
        // Both edges are snapped, not the width, so the gaps stay exactly one line wide. In the
        // example above, at whole pixels, the buttons run 1 to 66, 67 to 133 and 134 to 199.
        const double start = Metric::snapped(left), end = Metric::snapped(left + wide);
        button->setFrame(start, line, end - start, bottom - 2 * line);
        button->setCornerRadius(Metric::buttonRadius - line, corners);
        left += wide + line;
        for (const bool chosen : {false, true}) {
            const auto state = chosen ? Button::State::Selected : Button::State::Normal;
            const QColor ink = chosen ? colors_.chosenInk : colors_.ink;
            button->setFill(chosen ? colors_.chosenGround : colors_.ground, state);
            button->setTitleColor(ink, state);
            button->setPicture(info.picture.tinted(ink), state);
        }
    }
}
