#pragma once

#include "query/IndexQueryInputViewDelegate.h"
#include "ui/view/View.h"

class Button;
class TextField;

/// The search bar at the top of a screen, as wide as the screen. Its field refuses emoji and a leading blank.
class IndexQueryInputView : public View {
public:
    enum class Kind {
        /// Reaches up under the status strip. Idle at first; see `switchViews`.
        Full,
        /// Field and cancel button alone, 44 high: for searching the store.
        WithoutLanguageButton,
    };
    static constexpr double kFullHeight = Metric::statusBar + 43;

    explicit IndexQueryInputView(Kind kind = Kind::Full);

    IndexQueryInputViewDelegate* delegate = nullptr;

    /// Editing shows language, field and cancel button; idle shows the prompt. The language's title follows the
    /// setting at every layout pass.
    void switchViews(bool editing);

    TextField* textView() const { return textView_; }
    QString text() const;
    /// Not reported.
    void setText(const QString& text);
    /// What the clear sign does: reports the empty text and keeps the keyboard.
    void clearEditer();
    void becomeFirstResponder();
    void resignFirstResponder() { endEditing(); }

    static bool stringContainsEmoji(const QString& text);

protected:
    void layoutSubviews() override;

private:
    void setUpField();
    void addLanguageButton();
    void textFieldShouldReturn();
    void reportChange();

    TextField* textView_;
    Button* actionBtn_;
    Button* languageButton_ = nullptr;
    View* prompt_ = nullptr;
    /// The text before the change that is being judged.
    QString acceptedText_;
};
