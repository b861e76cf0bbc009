#pragma once

#include "ui/controls/Control.h"

class Label;
struct KLPronounceData;

/// The bubble over the selected pin: language, speaker and votes. All of it is the button that plays the recording.
class PronounceBubble : public Control {
public:
    PronounceBubble();

    /// Shows it, growing out of its pin or at once.
    void open(const KLPronounceData& data, bool animated);
    /// `tip` is the place that the pin stands on.
    void standOver(QPointF tip);

private:
    Label* language_;
    Label* infoLabel_;
    Label* voteLabel_;
    QPointF tip_;
    double grown_ = 1;
    Lifetime growing_;
};
