/*
 * Adds a password mode, a clear button and a search look to the one-line input. The button exists
 * while clear_ is set: editorChanged() hides it when there is no text, yet layoutSubviews() keeps
 * its width free, so the editor does not change its size as typing begins.
 */
#include "ui/controls/TextField.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

namespace {
constexpr double kClearWidth = 30;
constexpr double kClearIcon = 15;
// The values of the editor's EchoMode.
constexpr int kPlainEcho = 0;
constexpr int kPasswordEcho = 2;
} // namespace

TextField::TextField() : TextInput(Lines::One) {}

void TextField::setSecure(bool secure)
{
    secure_ = secure;
    editor()->setProperty("echoMode", secure ? kPasswordEcho : kPlainEcho);
}

void TextField::setShowsClearButton(bool shows)
{
    if (shows && !clear_) {
        clear_ = add<Button>(Picture::icon("xmark_circle_fill", kClearIcon, Color::off), "清除", [this] {
            // Goes through edit() and not setText(), so that onChanged hears of it, and does so
            // before onCleared.
            edit({});
            beginEditing();
            if (const auto cleared = onCleared)
                cleared();
        });
        clear_->setActiveFocusOnTab(false);
    } else if (!shows && clear_) {
        // clear_ is null before dispose() runs, so nothing called on the way can reach the old
        // button.
        std::exchange(clear_, nullptr)->dispose();
    }
    // A new button has to take its hidden state from the present text, not from the next change.
    editorChanged();
    setNeedsLayout();
}

void TextField::useSearchLook()
{
    setBackdrop({.fill = Color::page, .radius = Metric::searchField / 2});
    setInsets({12, 0, 0, 0});
    setShowsClearButton(true);
}

QString TextField::accessibleValue() const
{
    // Tells how long the password is but not what it says: “abc” becomes three dots.
    return secure_ ? QString(text().size(), u'•') : text();
}

void TextField::layoutSubviews()
{
    QRectF area = textArea();
    if (clear_) {
        clear_->setFrame(area.right() - kClearWidth, 0, kClearWidth, height());
        area.setRight(area.right() - kClearWidth);
    }
    editor()->setPosition(area.topLeft());
    editor()->setSize(area.size());
    // The placeholder may have the button's width too, as the button is hidden while the text is
    // empty.
    placeholderLabel()->setFrame(textArea());
}

void TextField::editorChanged()
{
    TextInput::editorChanged();
    if (clear_)
        clear_->setHidden(text().isEmpty());
}
