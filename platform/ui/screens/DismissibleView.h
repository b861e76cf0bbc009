#pragma once

#include "ui/view/View.h"

/// The ground under a menu or a popup. It covers what lies behind, and closes at Escape and at any touch that nothing
/// inside it takes.
class DismissibleView : public View {
public:
    DismissibleView() { isModal = true; }

    virtual void dismiss() = 0;

    bool touchBegan(const Touch&) override;
    bool wheel(const Wheel&) override { return true; }
    bool keyPressed(const QKeyEvent& key) override;
};
