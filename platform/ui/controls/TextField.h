#pragma once

#include "ui/controls/TextInput.h"

class Button;

/// One line of text to type.
class TextField : public TextInput {
public:
    TextField();

    /// After the clear sign has emptied the field and `onChanged` was told.
    std::function<void()> onCleared;

    /// Shows dots, and gives nothing to the clipboard or to screen readers.
    void setSecure(bool secure);
    /// A clear sign at the right while there is text.
    void setShowsClearButton(bool shows);
    /// Page colour, round, with the clear sign; give it a height of `Metric::searchField`.
    void useSearchLook();

    QString accessibleValue() const override;

protected:
    void layoutSubviews() override;
    void editorChanged() override;

private:
    Button* clear_ = nullptr;
    bool secure_ = false;
};
