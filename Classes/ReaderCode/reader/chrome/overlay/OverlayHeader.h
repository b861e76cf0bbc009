#pragma once

#include "ui/view/View.h"

class Button;

/// The overlay's top bar.
class OverlayHeader : public View {
public:
    OverlayHeader();

    Button* const buttonBack;
    Button* const buttonCatalog;
    Button* const buttonSearch;
    Button* const buttonShare;
    /// Selected while the page has a bookmark.
    Button* const buttonBookmark;

    void refreshSkin();

private:
    View* line_;
};
