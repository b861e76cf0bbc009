#pragma once

#include "ui/view/View.h"

class Button;
class ForeignPage;

/// A publisher's text that stands among other views and is as high as it needs. Of a very long one, only the beginning
/// is drawn here, and a button leads to the whole.
class ForeignText : public View {
public:
    explicit ForeignText(double width);

    ForeignPage& page() { return *page_; }
    void show(const QString& fragment);

    std::function<void()> onHeightChanged;
    /// The button was pressed: a ForeignTextViewController shows everything.
    std::function<void()> onWholeWanted;

private:
    void fit();

    ForeignPage* page_;
    View* fade_;
    Button* btnWhole_;
};
