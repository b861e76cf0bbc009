#pragma once

#include "ui/screens/DismissibleView.h"
#include "ui/view/Picture.h"

/// The dark menu that drops from the wordbook's "more" button. It covers the view that it is added to, and closes at a
/// choice, at a touch beside it and at Escape.
class WordBookMenu : public DismissibleView {
public:
    WordBookMenu();

    void addEntry(const Picture& icon, const QString& title, std::function<void()> action);
    void open();
    void dismiss() override { setHidden(true); }

private:
    View* panel_;
    int entries_ = 0;
};
