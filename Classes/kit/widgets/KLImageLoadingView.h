#pragma once

#include "ui/view/View.h"

class ImageView;
class Spinner;

/// Stands in the middle of a picture that has not come: the waiting ring, or a sign that it will not.
class KLImageLoadingView : public View {
public:
    KLImageLoadingView();

    void startAnimate();
    void stopAnimate();
    void loadingFail();

protected:
    void layoutSubviews() override;

private:
    Spinner* ring_;
    ImageView* failed_;
};
