#pragma once

#include "kit/widgets/KLDropDown.h"

/// The list of query languages that drops from the search bar. Add it to the view at whose top the bar stands, and
/// call `open` for the bar's language button. A choice is stored in the settings and handed to the querier.
class QueryLanguageChooser : public KLDropDown {
public:
    QueryLanguageChooser();

    /// Another language than the current one was chosen: the bar needs a layout pass.
    std::function<void()> onLanguageChanged;

    void open();

    /// The current language, as the bar's button names it.
    static QString shortTitle();

private:
    void choose(int index);
};
