#pragma once

#include "lookup/KLDictWord.h"
#include "ui/view/View.h"

class Button;

/// The meaning of a word beside where it stands in the book, to hear and to keep.
class DictionaryPopup : public View {
public:
    explicit DictionaryPopup(std::optional<KLDictWord> word);

    /// Below the rectangle of its superview, or above it where there is no room, and all on the screen.
    void placeBeside(const QRectF& selection);

    bool touchBegan(const Touch&) override { return true; }
    bool wheel(const Wheel&) override { return true; }

private:
    QList<Button*> addSpeechButtons();
    Button* addWordBookButton();
    void showSaved();
    void actionWBButtonPressed();

    const std::optional<KLDictWord> def_;
    Button* wordBookButton_ = nullptr;
};
