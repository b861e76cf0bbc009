#pragma once

#include "ui/view/View.h"

class Label;
class Spinner;

/// The waiting ring and a few words, centred. Each time it is shown it stays blank for a moment, so that a short wait
/// shows nothing.
class WaitingLine : public View {
public:
    explicit WaitingLine(const QString& text);

protected:
    void layoutSubviews() override;
    void itemChange(ItemChange change, const ItemChangeData& data) override;

private:
    void restart();

    Spinner* ring_;
    Label* label_;
    Timer delay_;
};
