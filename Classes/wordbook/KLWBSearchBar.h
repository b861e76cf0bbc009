#pragma once

#include "ui/view/View.h"

class TextField;

/// The search field above the wordbook's list.
class KLWBSearchBar : public View {
public:
    KLWBSearchBar();

    /// After every edit, and when the clear button is pressed.
    std::function<void(const QString&)> onTextChanged;

    void beginEditing();

private:
    void actionClear();

    TextField* field_;
};
