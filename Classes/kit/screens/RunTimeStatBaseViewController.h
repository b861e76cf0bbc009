#pragma once

#include "kit/screens/BSBaseViewController.h"

/// A screen that measures how long it was on show, leaving out the time that the app spent in the background.
class RunTimeStatBaseViewController : public BSBaseViewController {
public:
    /// Seconds since the latest appearance; complete once this class's `viewDidDisappear` has run.
    double duration() const { return duration_; }

protected:
    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;

private:
    void pageResume();
    void pageInterupt();

    std::optional<double> startTime_;
    double duration_ = 0;
};
