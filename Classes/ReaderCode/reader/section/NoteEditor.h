#pragma once

#include "ui/screens/DismissibleView.h"

class ImageView;
class TextView;

/// A slip of coloured paper to write on, over the whole page.
class NoteEditor : public DismissibleView {
public:
    static constexpr qsizetype kLongestText = 400;

    /// The picture of a slip in one of the highlights' colours, which are dimmed at night; "_s" is its mark at the edge
    /// of the page.
    static QString paperName(int color, const QString& size = {});
    /// `after` is `before` with one stretch replaced. Of that, as much as there is room for.
    static QString limited(const QString& before, const QString& after);

    NoteEditor(const QString& text, int color);

    std::function<void()> onDismiss;

    /// Covers its superview, with the slip above `anchor`, and takes the keyboard.
    void open(QPointF anchor);
    QString text() const;

    void dismiss() override { onDismiss(); }

private:
    View* noteInputView_;
    TextView* noteInputTextView_;
    QString accepted_;
};
