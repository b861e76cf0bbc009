#include "reader/section/SectionNotes.h"

#include "reader/section/NRBookSectionView.h"
#include "reader/section/NoteEditor.h"
#include "readermodel/NRBookInfo.h"
#include "ui/controls/Button.h"
#include "ui/screens/Toast.h"

namespace {

constexpr double kMarkFromRight = 18;
/// Between two marks. Those of one line stand below each other.
constexpr double kGap = 1;

} // namespace

SectionNotes::SectionNotes(NRBookSectionView& view, NRBookInfo& book) : view_(view), book_(book), marks_(view.add())
{
    marks_->passesTouches = true;
}

std::vector<BookMemo> SectionNotes::storedNotes() const
{
    return view_.section() ? book_.bookMemoArrayWithSectionId(view_.section()->id) : std::vector<BookMemo>();
}

std::optional<BookMemo> SectionNotes::storedNote(const QString& tag) const
{
    const std::vector<BookMemo> notes = storedNotes();
    const auto found = std::ranges::find(notes, tag, &BookMemo::indexId);
    return found == notes.end() ? std::nullopt : std::optional(*found);
}

QRectF SectionNotes::anchorOf(const QString& tag, bool anyLine) const
{
    const QList<QRectF> lines = view_.document().report().rectsOfHighlight(tag);
    for (const QRectF& line : anyLine ? lines : lines.mid(0, 1)) {
        if (const QRectF place = view_.rectOnPage({line}); !place.isNull())
            return view_.mapRectFromScene(place);
    }
    return {};
}

// ---- Marks

void SectionNotes::hideMarks()
{
    for (View* mark : marks_->subviews())
        mark->dispose();
}

void SectionNotes::refreshNoteView()
{
    hideMarks();
    marks_->setFrame(view_.bounds());
    std::vector<std::pair<QRectF, BookMemo>> notes;
    for (const BookMemo& note : storedNotes()) {
        if (const QRectF anchor = anchorOf(note.indexId, false); !anchor.isNull())
            notes.emplace_back(anchor, note);
    }
    std::ranges::sort(notes, {}, [](const auto& note) { return std::pair(note.first.y(), note.first.x()); });

    double next = 0;
    for (auto left = std::ssize(notes); const auto& [anchor, note] : notes) {
        const Picture paper = Picture::named(NoteEditor::paperName(note.color, "_s"));
        const double step = paper.size().height() + kGap;
        const double beside = std::round(anchor.center().y() - paper.size().height() / 2);
        const double top = std::min(std::max(beside, next), view_.height() - double(left--) * step);
        auto* mark = marks_->add<Button>(paper, "备注：" + note.memoString,
                                         [this, tag = note.indexId] { presentNoteWithTagString(tag); });
        mark->setFrame({{view_.width() - kMarkFromRight, top}, paper.size()});
        next = top + step;
    }
}

// ---- Writing

void SectionNotes::presentNoteWithTagString(const QString& tag, std::function<void()> onLeftEmpty)
{
    dismissNote();
    BookMemo fresh{.indexId = tag, .color = int(MSSettings::valueForBookHighlightColor())};
    fresh.sectionId = view_.section()->id;
    fresh.chapterId = view_.section()->parentId;
    presentingMemo_ = storedNote(tag).value_or(fresh);
    onLeftEmpty_ = std::move(onLeftEmpty);

    editor_ = view_.add<NoteEditor>(presentingMemo_->memoString, presentingMemo_->color);
    editor_->onDismiss = [this] { dismissNote(); };
    editor_->open(anchorOf(tag, true).topLeft());
}

bool SectionNotes::saveNote()
{
    if (!notePresenting() || editor_->text().isEmpty() || editor_->text() == presentingMemo_->memoString)
        return true;
    BookMemo written = *presentingMemo_;
    written.memoString = editor_->text();
    const bool stored = book_.saveBookMemo(written);
    if (stored)
        presentingMemo_ = written;
    notesChanged(stored);
    return stored;
}

void SectionNotes::dismissNote()
{
    if (!notePresenting())
        return;
    editor_->endEditing();
    const bool leftEmpty = saveNote() && presentingMemo_->memoString.isEmpty();
    const auto onLeftEmpty = onLeftEmpty_;
    discardNote();
    if (leftEmpty && onLeftEmpty)
        onLeftEmpty();
}

void SectionNotes::discardNote()
{
    presentingMemo_.reset();
    onLeftEmpty_ = {};
    if (NoteEditor* editor = std::exchange(editor_, nullptr)) {
        editor->endEditing();
        editor->dispose();
        view_.document().onChanged();
    }
}

void SectionNotes::changeNoteColor(const QString& tag, MSSettings::HighlightColor color)
{
    if (auto note = storedNote(tag)) {
        note->color = int(color);
        notesChanged(book_.saveBookMemo(*note));
    }
}

void SectionNotes::removeNote(const QString& tag)
{
    notesChanged(book_.removeBookMemoWithIndexId(tag));
}

void SectionNotes::notesChanged(bool stored)
{
    if (!stored)
        Toast::show("备注没能保存，请检查存储空间", Toast::kLasting);
    refreshNoteView();
    view_.document().onChanged();
}
