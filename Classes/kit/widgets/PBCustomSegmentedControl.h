#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

class Button;

struct PBSegmentInfo {
    QString title;
    Picture picture;
    /// 0 shares what the others leave.
    double width = 0;
    TextStyle style = Type::value;
};

/// Buttons side by side, of which one is chosen.
class PBCustomSegmentedControl : public View {
public:
    struct Colors {
        QColor ground = Color::card;
        QColor ink = Color::accent;
        QColor chosenGround = Color::accent;
        QColor chosenInk = Color::card;
        QColor line = Color::accent;
    };

    PBCustomSegmentedControl();

    /// Only a person's choices are reported.
    std::function<void(int index)> onChanged;

    void insertSegmentWithSegmentInfo(const PBSegmentInfo& info, int index);
    void removeSegments();
    /// -1 while none is chosen.
    int selectedSegmentIndex() const;
    /// An index that is out of range is ignored.
    void setSelectedSegmentIndex(int index);
    void setColors(const Colors& colors);

protected:
    void layoutSubviews() override;

private:
    struct Segment {
        Button* button;
        PBSegmentInfo info;
    };

    QList<Segment> segments_;
    Colors colors_;
};
