#pragma once

#include "ui/view/View.h"

class Button;
class TextView;

/// The box for the text to translate, with the button that clears or pastes, and the bar that docks while it is edited.
class TransInputView : public View {
public:
    /// Laying out much more than this would hold up the window, so a longer text is refused before it gets in.
    static constexpr int kLongestText = 20000;
    /// Each line costs the editor far more than its letters do.
    static constexpr int kMostLines = 1000;

    TransInputView();

    /// Never with an empty text.
    std::function<void(const QString& text)> onTranslate;
    std::function<void()> onCleared;
    std::function<void()> onEditingChanged;

    /// False, with a word to the learner, when the text is too long.
    bool setText(const QString& text);
    bool isEditing() const;
    QString text() const;
    /// Begins editing with a key that was pressed outside.
    void takeKey(const QKeyEvent& key, bool replacesText);

    bool touchBegan(const Touch& touch) override;

protected:
    void layoutSubviews() override;

private:
    View* makeActionBar();
    bool admits(const QString& text) const;
    void translate();
    void clearEdit();
    void pasteStr();
    void clipboardChanged();
    void updateButtons();

    TextView* box_;
    Button* clear_;
    Button* paste_;
    bool hasTextToPaste_ = false;
};
