#include "reader/section/NoteEditor.h"

#include "books/MSSettings.h"
#include "readerchrome/skin/NRFontManager.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/TextView.h"

#include <QKeyEvent>

namespace {

constexpr double kGap = 5;
/// A slip that has no room above its line stands below it.
constexpr double kLineHeight = 34;
constexpr QMarginsF kInsets(12, 10, 12, 10);

} // namespace

QString NoteEditor::paperName(int color, const QString& size)
{
    const QString light = MSSettings::valueForNight() ? "_night" : "";
    return QString("book_color%1_paper").arg(std::clamp(color, 1, 6)) + size + light;
}

QString NoteEditor::limited(const QString& before, const QString& after)
{
    qsizetype over = after.size() - kLongestText;
    if (over <= 0)
        return after;
    const qsizetype head = std::ranges::mismatch(before, after).in2 - after.begin();
    qsizetype end = after.size();
    for (qsizetype old = before.size(); old > head && end > head && before[old - 1] == after[end - 1]; --old)
        --end;
    if (over < end - head && after[end - over].isLowSurrogate())
        ++over;
    return over > end - head ? before : QString(after).remove(end - over, over);
}

NoteEditor::NoteEditor(const QString& text, int color)
    : noteInputView_(add<ImageView>(Picture::named(paperName(color)), ImageView::Mode::Stretch)),
      noteInputTextView_(noteInputView_->add<TextView>()), accepted_(text)
{
    noteInputTextView_->setFrame(noteInputView_->bounds() - kInsets);
    noteInputTextView_->setInsets({});
    noteInputTextView_->setStyle(NRFontManager::sharedManager().inCurrentFace(Type::value));
    noteInputTextView_->setTextColor(skinColor("colorkdnrZhushiText"));
    noteInputTextView_->setAccessibleName("备注内容");
    noteInputTextView_->setText(text);
    noteInputTextView_->onChanged = [this] {
        accepted_ = limited(accepted_, noteInputTextView_->text());
        noteInputTextView_->setText(accepted_);
    };
    noteInputTextView_->onReturn = [this] { dismiss(); };
    noteInputTextView_->onKey = [this](const QKeyEvent& key) { return DismissibleView::keyPressed(key); };
}

void NoteEditor::open(QPointF anchor)
{
    fillSuperview();
    const QSizeF size = noteInputView_->size();
    const double above = anchor.y() - kGap - size.height();
    noteInputView_->setOrigin({std::round(std::clamp(anchor.x() - size.width() / 2, 0.0, width() - size.width())),
                               std::round(above >= 0 ? above : anchor.y() + kLineHeight)});
    noteInputTextView_->beginEditing();
}

QString NoteEditor::text() const
{
    return noteInputTextView_->text();
}
