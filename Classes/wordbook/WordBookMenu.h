#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

/// The dark menu that drops from the wordbook's "more" button. It covers the view that it is added to, and closes at a
/// choice, at a touch beside it and at Escape.
class WordBookMenu : public View {
public:
    WordBookMenu();

    void addEntry(const Picture& icon, const QString& title, std::function<void()> action);
    void open();
    void close() { setHidden(true); }

    bool touchBegan(const Touch&) override;
    bool wheel(const Wheel&) override { return true; }
    bool keyPressed(const QKeyEvent& key) override;

private:
    View* panel_;
    int entries_ = 0;
};
