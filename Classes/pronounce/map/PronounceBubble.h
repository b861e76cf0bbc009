#pragma once

#include "ui/controls/Control.h"

class Label;
struct KLPronounceData;

/// The bubble over the selected pin: language, speaker and votes. All of it is the button that plays the recording.
class PronounceBubble : public Control {
public:
    /// The wheel goes on to `map`, which the bubble lies over.
    explicit PronounceBubble(View& map);

    /// Shows it, growing out of its pin or at once.
    void open(const KLPronounceData& data, bool animated);
    /// `tip` is the place that the pin stands on.
    void standOver(QPointF tip);

    bool wheel(const Wheel& wheel) override { return map_.wheel(wheel); }

private:
    View& map_;
    Label* language_;
    Label* infoLabel_;
    Label* voteLabel_;
    QPointF tip_;
    double grown_ = 1;
    Lifetime growing_;
};
