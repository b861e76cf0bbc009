#pragma once

#include "ui/view/View.h"

class TextField;

/// The search field above the wordbook's list.
class KLWBSearchBar : public View {
public:
    KLWBSearchBar();

    /// After every edit, and when the clear button is pressed.
    std::function<void(const QString&)> onTextChanged;

    /// True for a key that starts to search.
    bool keyPressed(const QKeyEvent& key) override;

private:
    void actionClear();

    TextField* field_;
};
