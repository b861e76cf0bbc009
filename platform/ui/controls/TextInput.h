#pragma once

#include "ui/view/View.h"

#include <QMarginsF>
#include <QPointer>

class Label;

/// What the text field and the text box share. Qt's own editor works inside, because it knows input methods.
class TextInput : public View {
public:
    ~TextInput() override;

    /// A person has changed the text. A word that an input method is still composing counts once it is committed.
    std::function<void()> onChanged;
    std::function<void()> onBeginEditing;
    std::function<void()> onEndEditing;
    /// Return in a field; Ctrl+Return in a box.
    std::function<void()> onReturn;
    /// Asked with the text as a person's change would leave it; false undoes the change.
    std::function<bool(const QString& proposed)> shouldChange;
    /// Sees each key first; true takes it.
    std::function<bool(const QKeyEvent&)> onKey;

    QString text() const;
    /// Not reported. Throws away a word that is being composed, unless the text is the same.
    void setText(const QString& text);
    bool isComposing() const;
    void setPlaceholder(const QString& placeholder);
    void setPlaceholderColor(QColor color);
    TextStyle style() const { return style_; }
    void setStyle(TextStyle style);
    void setTextColor(QColor color);
    void setInsets(const QMarginsF& insets);
    void selectAll();

    bool isEditing() const;
    void beginEditing();
    /// A key that would put text in: at a desk one simply starts to type or to paste, without a click first.
    static bool entersText(const QKeyEvent& key);
    /// Begins editing with a key that was pressed outside.
    void takeKey(const QKeyEvent& key);
    /// For a field that searches the screen around it: begins editing with text, a paste or Ctrl+F. False for other
    /// keys. Ctrl+F selects the old text; the others go on with it, unless they begin anew.
    bool takeSearchKey(const QKeyEvent& key, bool beginsAnew = false);

    /// The bar that docks at the bottom of the screen while this input is being edited. It keeps its owner.
    void setAccessoryView(View* bar);

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    bool secondaryClick(QPointF point) override;
    bool selectsTextAt(QPointF) const override { return true; }
    bool takesTaps() const override { return true; }
    QString accessibleValue() const override { return text(); }

protected:
    enum class Lines { One, Many };
    explicit TextInput(Lines lines);

    QQuickItem* editor() const { return editor_; }
    Label* placeholderLabel() const { return placeholder_; }
    QRectF textArea() const { return bounds().marginsRemoved(insets_); }
    /// The text, the cursor or the focus has changed, by whomever.
    virtual void editorChanged();
    /// Replaces the text as a person's change.
    void edit(const QString& text);

    QString shownText() const override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void textChanged();
    void editingChanged();

    Lines lines_;
    QQuickItem* editor_;
    Label* placeholder_;
    QPointer<View> accessory_;
    QMarginsF insets_;
    TextStyle style_ = Type::input;
    QString accepted_;
    bool settingText_ = false;
    bool editing_ = false;
};
