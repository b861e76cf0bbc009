#pragma once

#include "ui/view/View.h"

class Button;

/// The overlay's bottom bar.
class OverlayFooter : public View {
public:
    OverlayFooter();

    /// These two are selected while their panel shows.
    Button* const buttonSetting;
    Button* const buttonProgress;
    /// Selected at night.
    Button* const buttonMode;
    Button* const buttonBookDetail;
    Button* const buttonFeedback;

    void refreshSkin();

private:
    View* line_;
};
