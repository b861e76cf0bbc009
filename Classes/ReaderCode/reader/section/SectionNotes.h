#pragma once

#include "books/MSSettings.h"
#include "books/model/BookPosition.h"

#include <QPointer>

class NoteEditor;
class NRBookInfo;
class NRBookSectionView;
class View;

/// The notes on the highlights of a section view: their marks at the edge of the page, and the one being written.
class SectionNotes {
public:
    SectionNotes(NRBookSectionView& view, NRBookInfo& book);

    /// Shows a mark for each note whose highlight begins on the current page.
    void refreshNoteView();
    void hideMarks();

    /// Opens the highlight's note, or a new one. `onLeftEmpty` is told when a new one is closed without a word.
    void presentNoteWithTagString(const QString& tag, std::function<void()> onLeftEmpty = {});
    bool notePresenting() const { return presentingMemo_.has_value(); }
    /// Stores what has been written so far. An emptied note keeps its former text.
    bool saveNote();
    /// Stores and closes.
    void dismissNote();
    void discardNote();

    void changeNoteColor(const QString& tag, MSSettings::HighlightColor color);
    void removeNote(const QString& tag);

private:
    std::vector<BookMemo> storedNotes() const;
    std::optional<BookMemo> storedNote(const QString& tag) const;
    /// The start of the highlight in the view; null if that is on another page.
    QRectF anchorOf(const QString& tag, bool anyLine) const;
    void notesChanged(bool stored);

    NRBookSectionView& view_;
    NRBookInfo& book_;
    View* marks_;
    QPointer<NoteEditor> editor_;
    std::optional<BookMemo> presentingMemo_;
    std::function<void()> onLeftEmpty_;
};
