#pragma once

#include "ui/view/Gesture.h"

/// Tells apart what a hand does on a page, by what comes first. Moved sideways, it turns. Rested, it selects the word
/// and whatever it is then moved over. A mouse also selects when it starts slowly, as one does to aim at a letter, or
/// goes up or down; and its double click takes the word.
class PageGesture : public Gesture {
public:
    /// False leaves a drag to the side to the views around the page, and any drag that takes the page by its edge.
    bool takesDrags = true;

    std::function<void()> onTouchDown;
    /// Whether a second click at the place of this touch would mean the word there.
    std::function<bool(const Touch&)> takesDoubleClick;
    std::function<void(const Touch&)> onTap;
    /// With the way to the right since the drag began.
    std::function<void(Phase, double way)> onDrag;
    /// From the start of the touch to where it is.
    std::function<void(Phase, const Touch&, bool byWords)> onSelect;

private:
    enum class Kind { Undecided, Drag, Letters, Words };

    bool touchBegan() override;
    void touchMoved() override;
    void touchEnded() override;
    void touchCancelled() override;

    void decide();
    void begin(Kind kind);
    void report(Phase phase);

    Kind kind_ = Kind::Undecided;
    qint64 startTime_ = 0;
    bool isOnGrip_ = false;
    Timer resting_;
};
