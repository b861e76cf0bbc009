#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

class Button;

struct PBSegmentInfo {
    QString title;
    Picture picture;
    /// 0 shares what the others leave.
    double width = 0;
};

/// Buttons side by side, of which one is chosen.
class PBCustomSegmentedControl : public View {
public:
    PBCustomSegmentedControl();

    /// Only a person's choices are reported.
    std::function<void(int index)> onChanged;

    void insertSegmentWithSegmentInfo(const PBSegmentInfo& info, int index);
    void removeSegments();
    /// -1 while none is chosen.
    int selectedSegmentIndex() const;
    /// An index that is out of range is ignored.
    void setSelectedSegmentIndex(int index);
    /// For the reader's skins: the ink and the chosen segment's fill, and the ground and the chosen segment's ink.
    void setColors(QColor accent, QColor ground);

protected:
    void layoutSubviews() override;

private:
    struct Segment {
        Button* button;
        PBSegmentInfo info;
    };

    QList<Segment> segments_;
    QColor accent_ = Color::accent;
    QColor ground_ = Color::card;
};
