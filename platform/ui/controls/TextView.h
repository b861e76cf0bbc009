#pragma once

#include "ui/controls/TextInput.h"

/// Any number of lines, to type or only to read. Scrolls when they do not fit, and keeps the cursor in sight.
class TextView : public TextInput {
public:
    TextView();

    void setEditable(bool editable);

    /// As high as the whole text.
    QSizeF sizeThatFits(QSizeF limit) const override;
    bool wheel(const Wheel& wheel) override;

protected:
    void layoutSubviews() override;
    void editorChanged() override;

private:
    bool scrollBy(double distance);

    double offset_ = 0;
    bool followCursor_ = false;
};
