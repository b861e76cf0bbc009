/*
 * Declares a progress bar built from two views without any painting of its own: the view itself is
 * the track, and a subview is the filled part.
 */
#pragma once

#include "ui/view/View.h"

/// A bar, 3 thick, that fills from 0 to 1.
class ProgressView : public View {
public:
    ProgressView();

    double progress() const { return progress_; }
    void setProgress(double progress);
    void setTint(const Tint& tint);

    QString accessibleValue() const override;

protected:
    void layoutSubviews() override;

private:
    View* filled_;
    double progress_ = 0;
};
