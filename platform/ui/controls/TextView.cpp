/*
 * Makes a many-line editor scroll within the text area. The editor is at least as high as its text
 * and is shifted up by offset_, while the view clips what sticks out. Wheel, pan and cursor all
 * end in scrollBy(), which keeps offset_ in range. editorChanged() merely notes that the cursor is
 * to be followed; layoutSubviews() does so once width and height are settled.
 */
#include "ui/controls/TextView.h"

#include "ui/controls/Label.h"

#include <QQuickTextDocument>
#include <QTextBlock>
#include <QTextCursor>

namespace {

/// The editor has no line height of its own, and forgets this one whenever its whole text is replaced.
void keepLineHeight(QQuickItem& editor, int lineHeight)
{
    QTextDocument* document = editor.property("textDocument").value<QQuickTextDocument*>()->textDocument();
    // Leaves the document untouched when the height is right. Setting it may move the cursor
    // rectangle and so ask for another layout, which then ends here.
    if (document->firstBlock().blockFormat().lineHeight() == lineHeight)
        return;
    QTextBlockFormat format;
    format.setLineHeight(lineHeight, QTextBlockFormat::FixedHeight);
    QTextCursor cursor(document);
    cursor.select(QTextCursor::Document);
    cursor.mergeBlockFormat(format);
    // Otherwise the next undo would take back the line height. All earlier steps are lost with it.
    document->clearUndoRedoStacks();
}

} // namespace

TextView::TextView() : TextInput(Lines::Many)
{
    setClipsToBounds(true);
    placeholderLabel()->setNumberOfLines(0);
    placeholderLabel()->setAlignment(Qt::AlignTop);
    addGesture<PanGesture>(PanGesture::Axis::Vertical, [this](const PanGesture& pan, Gesture::Phase) {
        // A step of -10, a finger moving up, adds 10 to offset_, so the text goes along with the
        // finger.
        scrollBy(-pan.step().y());
    })->shouldBegin = [this] { return editor()->implicitHeight() > textArea().height(); };
}

void TextView::setEditable(bool editable)
{
    editor()->setProperty("readOnly", !editable);
    setAccessibleRole(editable ? QAccessible::EditableText : QAccessible::StaticText);
}

QSizeF TextView::sizeThatFits(QSizeF limit) const
{
    // What the insets take: a size of 200 × 100 with a text area of 180 × 84 gives 20 × 16.
    const QSizeF around = size() - textArea().size();
    const QSizeF text = measureText(this->text(), style(), limit.width() - around.width());
    // Empty text still gets the height of one line, and nothing exceeds the limit.
    return (text.expandedTo(QSizeF(0, style().lineHeight)) + around).boundedTo(limit);
}

bool TextView::wheel(const Wheel& wheel)
{
    return scrollBy(wheel.distance.y());
}

bool TextView::scrollBy(double distance)
{
    // Text 300 high in an area of 100 scrolls by 200 at most: from 190, a distance of 30 ends at
    // 200. At the end nothing moves and the result is false.
    const double most = std::max(0.0, editor()->implicitHeight() - textArea().height());
    const double former = std::exchange(offset_, std::clamp(offset_ + distance, 0.0, most));
    editor()->setY(Metric::snapped(textArea().top() - offset_));
    return offset_ != former;
}

void TextView::editorChanged()
{
    TextInput::editorChanged();
    followCursor_ = true;
    setNeedsLayout();
}

void TextView::layoutSubviews()
{
    const QRectF area = textArea();
    placeholderLabel()->setFrame(area);
    editor()->setX(area.left());
    editor()->setWidth(area.width());
    // Width and line height both decide implicitHeight, so they must be set before it is read
    // below.
    keepLineHeight(*editor(), style().lineHeight);
    editor()->setHeight(std::max(area.height(), editor()->implicitHeight()));

    double distance = 0;
    if (std::exchange(followCursor_, false)) {
        // The cursor now counts from the top of the area. From 150 to 170 with an offset of 40, it
        // lies at 110 to 130; in an area of 100 that means scrolling on by 30.
        const QRectF cursor = editor()->property("cursorRectangle").toRectF().translated(0, -offset_);
        distance = cursor.top() < 0 ? cursor.top() : std::max(0.0, cursor.bottom() - area.height());
    }
    // Needed even for a distance of 0: it places the editor, and pulls offset_ back when the text
    // has become shorter.
    scrollBy(distance);
}
