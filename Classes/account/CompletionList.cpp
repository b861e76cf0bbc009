/*
 * Shows completions as a column of buttons and lets a text field steer them by keyboard.
 * setCompletions rebuilds the rows and drops the mark; handleKey moves the mark or activates the
 * marked row, which ends in onChosen just as a tap does. Its result tells the field whether the
 * key was used up.
 */
#include "account/CompletionList.h"

#include "ui/controls/Button.h"

namespace {

constexpr double kRowHeight = 35;

} // namespace

CompletionList::CompletionList()
{
    setBackdrop({.fill = Color::card, .radius = Metric::cardRadius, .shadow = Shadows::alert});
    setAccessibleRole(QAccessible::List);
    setHidden(true);
}

void CompletionList::setCompletions(const QStringList& completions)
{
    // The member is emptied before the old rows are disposed of, so it never holds a row that is
    // on its way out.
    for (Button* row : std::exchange(rows_, {}))
        row->dispose();
    marked_ = -1;
    for (const QString& completion : completions) {
        auto* row = add<Button>(completion, Button::Kind::Plain, [this, completion] { onChosen(completion); });
        // The row is not in the list yet, so the size is its own index: the third starts at 70,
        // and three rows make a list 105 high.
        row->setFrame(0, double(rows_.size()) * kRowHeight, width(), kRowHeight);
        row->setStyle(Type::meaning);
        row->setTitleColor(Color::text);
        row->setFill(Color::pressed, Button::State::Highlighted);
        row->setFill(Color::accentWash, Button::State::Selected);
        row->setContentAlignment(Qt::AlignLeft);
        row->setContentInsets({Metric::margin, 0, Metric::margin, 0});
        // Tab leads on to the next field.
        row->setActiveFocusOnTab(false);
        if (!rows_.isEmpty())
            row->addHairline(Qt::TopEdge, Color::separator, Metric::margin);
        rows_.append(row);
    }
    resize({width(), double(rows_.size()) * kRowHeight});
    setHidden(rows_.isEmpty());
}

bool CompletionList::handleKey(const QKeyEvent& key)
{
    if (rows_.isEmpty())
        return false;
    switch (key.key()) {
    // Down stops at the last row; Up from the first goes to -1, which means no mark, and Return is
    // then left to the field.
    case Qt::Key_Down: mark(std::min(marked_ + 1, int(rows_.size()) - 1)); return true;
    case Qt::Key_Up: mark(std::max(marked_ - 1, -1)); return true;
    case Qt::Key_Escape: setCompletions({}); return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (marked_ < 0)
            return false;
        rows_[marked_]->activate();
        return true;
    default: return false;
    }
}

void CompletionList::mark(int row)
{
    marked_ = row;
    for (int index = 0; index < rows_.size(); ++index)
        rows_[index]->setSelected(index == row);
}
