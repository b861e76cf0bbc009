#pragma once

#include "query/IndexQueryInputViewDelegate.h"
#include "ui/view/View.h"

/// The white search bar on the picture of the home screen's header; it only reports presses. Made as wide as the
/// screen and 78 high, with the bar in the middle.
class IndexTopQueryInputView : public View {
public:
    IndexTopQueryInputView();

    IndexQueryInputViewDelegate* delegate = nullptr;

protected:
    void layoutSubviews() override;

private:
    View* prompt_;
};
