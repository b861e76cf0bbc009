#pragma once

#include "ui/screens/ViewController.h"

/// The base of the reader's screens: the whole window, without the app's bars. It logs how long it was on show, less
/// the time in which the window was not the active one.
class CommonViewController : public ViewController {
public:
    CommonViewController();

    /// The screen's name in the log; without one nothing is logged.
    QString interfaceId;

    void residentTimeReset();
    void residentTimeFlush();

protected:
    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;

private:
    std::optional<double> startTime_;
    double backgroundHangOnTime_ = 0;
    std::optional<double> inactiveSince_;
};
