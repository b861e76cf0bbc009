#pragma once

#include "ui/controls/Control.h"

class RemoteImageView;

/// A cover, banner or screenshot from the web that can be pressed.
class CoverControl : public Control {
public:
    /// `name` is what screen readers say.
    CoverControl(const QRectF& frame, const QString& url, const QString& name, std::function<void()> action);

protected:
    void stateChanged() override;

private:
    RemoteImageView* picture_;
};
