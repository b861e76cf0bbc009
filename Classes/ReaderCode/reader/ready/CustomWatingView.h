#pragma once

#include "ui/view/View.h"

class Label;
class ProgressView;

/// A small dark panel for work that takes a while: what is being done, how far it is, and a button to give up.
///
/// Nothing shows it yet.
class CustomWatingView : public View {
public:
    CustomWatingView();

    std::function<void()> waitingCancelButtonPressed;
    /// For its owner's use.
    QVariant userInfo;

    Label* textLabel() const { return textLabel_; }
    ProgressView* progressView() const { return progressView_; }

private:
    Label* textLabel_;
    ProgressView* progressView_;
};
