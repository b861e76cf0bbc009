#pragma once

#include "ui/view/View.h"

class Label;

/// A strip at the foot of the page that offers a newer edition of the book, or says that one is on its way. Nothing
/// shows it yet: a book is updated on its page in the store.
class BookUpdatePanel : public View {
public:
    BookUpdatePanel();

    std::function<void()> onUpdate;

    void uiShowAskUpdateView();
    void uiShowUpdatingViewWithTitle(const QString& title);
    void hide() { setHidden(true); }

    bool touchBegan(const Touch&) override { return true; }

private:
    void show(const QString& text, bool asks);

    Label* label_;
    View* answers_;
};
