/*
 * Wraps a QML editor in a view and turns its signals into callbacks that tell a person's changes
 * from the program's. A change of the text arrives in textChanged(), which compares it with
 * accepted_, may undo it, and reports it if setText() was not the cause. Focus arrives in
 * editingChanged(), and keys pass eventFilter() before the editor gets them. Touches go the other
 * way, from the view to the editor.
 */
#include "ui/controls/TextInput.h"

#include "clipboard/Clipboard.h"
#include "ui/controls/Label.h"
#include "ui/controls/private/MissedKeys.h"
#include "ui/screens/EditMenu.h"
#include "ui/screens/Window.h"
#include "ui/view/Reach.h"
#include "ui/view/ScreenReader.h"
#include "ui/view/TextFont.h"
#include "ui/view/private/Qml.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QScopedValueRollback>

namespace {

// Centred by the main font alone: the editor's own centring lifts a line as soon as it has a Chinese character.
constexpr auto kOneLine = R"(
    clip: true
    height: 0
    FontMetrics { id: metrics; font: editor.font }
    topPadding: Math.round((height - metrics.height) / 2)
    bottomPadding: -metrics.height
)";

// Builds the source for both editor types. The id `editor` is what the caret and the lines in
// `more` refer to, so it must stay the same in all of them. The caret lights up again whenever it
// moves, so it can be seen while one types.
QByteArray editorSource(const QByteArray& type, const QByteArray& more)
{
    return "import QtQuick; " + type + R"( {
        id: editor
        property color cursorColor
        activeFocusOnTab: true
        selectByMouse: true
        renderType: Text.NativeRendering
        inputMethodHints: Qt.ImhNoAutoUppercase
        cursorDelegate: Rectangle {
            id: caret
            width: 1.5
            color: editor.cursorColor
            visible: editor.cursorVisible && !editor.readOnly && editor.selectedText === ""
            Timer { id: blink; interval: 530; repeat: true; running: caret.visible; onTriggered: caret.opacity = 1 - caret.opacity }
            onXChanged: { opacity = 1; if (blink.running) blink.restart() }
            onVisibleChanged: opacity = 1
        }
        )" +
           more + "}";
}

} // namespace

TextInput::TextInput(Lines lines)
    : lines_(lines),
      editor_(Qml::create(lines == Lines::One
                              ? editorSource("TextInput", kOneLine)
                              : editorSource("TextEdit", "wrapMode: TextEdit.Wrap; textFormat: TextEdit.PlainText"))),
      placeholder_(add<Label>(QString(), style_, Color::prompt))
{
    setAccessibleRole(QAccessible::EditableText);
    placeholder_->userInteractionEnabled = false;
    placeholder_->setAccessibleRole(QAccessible::NoRole);
    // The first parent owns the editor and deletes it; the second gives it its place in the scene.
    editor_->setParent(this);
    editor_->setParentItem(this);
    editor_->setProperty("cursorColor", Color::accent);
    editor_->setProperty("selectionColor", Color::withOpacity(Color::accent, 0.25));
    editor_->installEventFilter(this);
    // It would look at whatever is copied anywhere, only to know whether it could be pasted.
    QObject::disconnect(QGuiApplication::clipboard(), nullptr, editor_, nullptr);
    setStyle(style_);
    setTextColor(Color::text);

    Qml::onSignal(editor_, SIGNAL(textChanged()), this, [this] { textChanged(); });
    Qml::onSignal(editor_, SIGNAL(preeditTextChanged()), this, [this] { editorChanged(); });
    Qml::onSignal(editor_, SIGNAL(cursorRectangleChanged()), this, [this] { editorChanged(); });
    Qml::onSignal(editor_, SIGNAL(cursorPositionChanged()), this, [this] { ScreenReader::cursorMoved(*this); });
    // Not the active focus: editing goes on while another window is in front.
    connect(editor_, &QQuickItem::focusChanged, this, [this] { editingChanged(); });
}

TextInput::~TextInput()
{
    // The editor is a child and is deleted after this body, when the members that its signals and
    // the filter use are already gone. Both ties are therefore cut here.
    editor_->disconnect();
    editor_->removeEventFilter(this);
    if (editing_ && Window::shared())
        Window::shared()->dockInputBar(nullptr);
}

QString TextInput::text() const
{
    return editor_->property("text").toString();
}

void TextInput::setText(const QString& text)
{
    if (text == this->text())
        return;
    // textChanged() runs within the next statement and reads this flag, so neither shouldChange
    // nor onChanged is called. The old value comes back on return, which keeps nested calls right.
    const QScopedValueRollback quiet(settingText_, true);
    editor_->setProperty("text", text);
    // The cursor goes behind the last character. Text that is only read keeps it at the start, or
    // a view that follows the cursor would open at the end.
    editor_->setProperty("cursorPosition", editor_->property("readOnly").toBool() ? 0 : editor_->property("length"));
}

void TextInput::edit(const QString& text)
{
    // settingText_ is left alone, so shouldChange may refuse this text and onChanged hears of it.
    editor_->setProperty("text", text);
}

bool TextInput::isComposing() const
{
    return !editor_->property("preeditText").toString().isEmpty();
}

void TextInput::textChanged()
{
    const QString now = text();
    // Undoing a change below sets the text and so leads back here; by then it equals accepted_,
    // and the round ends.
    if (now == accepted_)
        return;
    if (!settingText_ && shouldChange && !shouldChange(now)) {
        // Finds where the cursor was before the change. If “12” became “1x2” with the cursor at 2,
        // the text grew by 1, so it goes back to 1. This has to be set after setText(), which
        // moves the cursor to the end.
        const int cursor = editor_->property("cursorPosition").toInt() - int(now.size() - accepted_.size());
        setText(accepted_);
        editor_->setProperty("cursorPosition", std::clamp(cursor, 0, int(accepted_.size())));
        return;
    }
    // accepted_ holds the new text before onChanged is called, so a callback that sets the text
    // again starts from the right state.
    ScreenReader::textChanged(*this, std::exchange(accepted_, now), now);
    // fontFor() looks at the text as well as the style, so the font is chosen anew with each
    // change.
    editor_->setProperty("font", fontFor(style_, now));
    editorChanged();
    if (const auto changed = onChanged; changed && !settingText_)
        changed();
}

void TextInput::editorChanged()
{
    // A word being composed is already visible but not yet part of accepted_, so it has to be
    // asked for separately.
    placeholder_->setHidden(!accepted_.isEmpty() || isComposing());
}

void TextInput::editingChanged()
{
    // Stores the new state and compares the old one with it, so a signal without a real change
    // tells nobody.
    if (std::exchange(editing_, editor_->hasFocus()) == editor_->hasFocus())
        return;
    // Null takes the bar down. accessory_ turns null by itself when the bar is deleted, so a bar
    // that is gone is not docked.
    if (Window* window = Window::shared())
        window->dockInputBar(editing_ ? accessory_.get() : nullptr);
    editorChanged();
    if (const auto tell = editing_ ? onBeginEditing : onEndEditing)
        tell();
}

bool TextInput::isEditing() const
{
    return editing_;
}

void TextInput::beginEditing()
{
    editor_->forceActiveFocus();
}

bool TextInput::entersText(const QKeyEvent& key)
{
    // Trimming empties the text of Space, Tab and Return, so these do not count as typing. “a”
    // does; Ctrl+A does not, because of its modifier, while a paste is let through by the first
    // test below.
    const QString text = key.text().trimmed();
    const bool isCommand = key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
    return key.matches(QKeySequence::Paste) || (!text.isEmpty() && text.front().isPrint() && !isCommand);
}

void TextInput::takeKey(const QKeyEvent& key)
{
    beginEditing();
    if (MissedKeys::offer(key))
        return;
    // The key is const and was meant for another receiver, so the editor gets a new event with the
    // same content. It passes eventFilter() like a key pressed in the editor, so onKey and
    // onReturn apply to it too.
    QKeyEvent again(QEvent::KeyPress, key.key(), key.modifiers(), key.text());
    QCoreApplication::sendEvent(editor_, &again);
}

bool TextInput::takeSearchKey(const QKeyEvent& key, bool beginsAnew)
{
    const bool finds = key.matches(QKeySequence::Find);
    if (!finds && !entersText(key))
        return false;
    // The order matters: the old text has to be selected before the key arrives, so that the key
    // replaces it. Ctrl+F itself is not passed on.
    beginEditing();
    if (finds || beginsAnew)
        selectAll();
    if (!finds)
        takeKey(key);
    return true;
}

void TextInput::setAccessoryView(View* bar)
{
    accessory_ = bar;
    // A bar without a parent is given this one, so that somebody owns it.
    if (bar && !bar->parent())
        bar->setParent(this);
    // When editing has already begun, editingChanged() will not run again for the new bar, so it
    // is docked here.
    if (editing_ && Window::shared())
        Window::shared()->dockInputBar(bar);
}

void TextInput::setPlaceholder(const QString& placeholder)
{
    placeholder_->setText(placeholder);
}

void TextInput::setPlaceholderColor(QColor color)
{
    placeholder_->setTextColor(color);
}

void TextInput::setStyle(TextStyle style)
{
    style_ = style;
    editor_->setProperty("font", fontFor(style, text()));
    placeholder_->setStyle(style);
    setNeedsLayout();
}

void TextInput::setTextColor(QColor color)
{
    editor_->setProperty("color", color);
    editor_->setProperty("selectedTextColor", color);
}

void TextInput::setInsets(const QMarginsF& insets)
{
    insets_ = insets;
    setNeedsLayout();
}

void TextInput::selectAll()
{
    QMetaObject::invokeMethod(editor_, "selectAll");
}

QString TextInput::shownText() const
{
    return placeholder_->text();
}

bool TextInput::touchBegan(const Touch& touch)
{
    forwardTouch(editor_, QEvent::MouseButtonPress, touch);
    return true;
}

void TextInput::touchMoved(const Touch& touch)
{
    forwardTouch(editor_, QEvent::MouseMove, touch);
}

void TextInput::touchEnded(const Touch& touch)
{
    forwardTouch(editor_, QEvent::MouseButtonRelease, touch);
}

void TextInput::touchCancelled(const Touch& touch)
{
    // The editor has seen a press and would take the button to be still down, so a cancelled touch
    // must reach it as a release.
    touchEnded(touch);
}

bool TextInput::secondaryClick(QPointF point)
{
    beginEditing();
    const bool writable = !editor_->property("readOnly").toBool();
    // Only a field has an echo mode, and any but the first hides a password.
    const bool selected =
        !editor_->property("selectedText").toString().isEmpty() && !editor_->property("echoMode").toInt();
    // The clipboard is not looked at for text that cannot be changed.
    const QMimeData* copied = writable ? Clipboard::content() : nullptr;
    QList<EditMenu::Item> items;
    // `operation` names a method of the editor that is called when the item is chosen. It is kept
    // as a bare pointer, so pass string literals, which outlive the menu.
    const auto offer = [&](bool possible, const QString& title, const char* operation) {
        if (possible)
            items.append({title, [this, operation] { QMetaObject::invokeMethod(editor_, operation); }});
    };
    offer(selected && writable, "剪切", "cut");
    offer(selected, "复制", "copy");
    offer(copied && copied->hasText(), "粘贴", "paste");
    // Offered while something is left to select: with 3 of 10 characters selected it is, with all
    // 10 or in an empty field it is not.
    offer(editor_->property("selectedText").toString().size() < text().size(), "全选", "selectAll");
    EditMenu::showAtPointer(this, point, items);
    return true;
}

bool TextInput::eventFilter(QObject*, QEvent* event)
{
    // While a word is being composed, keys such as Return belong to the input method and must not
    // set off onReturn or move the focus.
    if (event->type() != QEvent::KeyPress || isComposing())
        return false;
    auto* key = static_cast<QKeyEvent*>(event);
    const bool isReturn = key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter;
    const bool isTab = key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab;
    key->accept();
    // The order decides who wins: a forbidden paste ends here before onKey sees it, and onKey
    // comes before Return and Tab, so it can take those for itself. True keeps a key from the
    // editor.
    if (key->matches(QKeySequence::Paste) && !EditMenu::mayPaste())
        return true;
    if (const auto look = onKey; look && look(*key))
        return true;
    // In a box plain Return falls through to the editor and makes a new line. Where it finishes
    // the input, it is swallowed even if onReturn is empty.
    if (isReturn && (lines_ == Lines::One || key->modifiers().testFlag(Qt::ControlModifier))) {
        if (const auto finish = onReturn)
            finish();
        return true;
    }
    if (isTab) {
        // Shift+Tab arrives as Key_Backtab, which makes the second argument false. Tab always
        // moves the focus and never types a tab, in a box as well.
        moveFocus(*editor_, key->key() == Qt::Key_Tab);
        return true;
    }
    return false;
}
