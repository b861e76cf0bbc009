#pragma once

#include "ui/view/View.h"

class TransControllerViewDelegate {
public:
    virtual ~TransControllerViewDelegate() = default;

    virtual void pronounce() {}
    virtual void doCopy() {}
    virtual void enterFullScreen() {}
    virtual void shareTranslation() {}
};

/// The four buttons under a translation, at the right end of the view.
class TransControllerView : public View {
public:
    explicit TransControllerView(TransControllerViewDelegate& delegate);

    void setButtonsEnabled(bool enabled);

protected:
    void layoutSubviews() override;
};
