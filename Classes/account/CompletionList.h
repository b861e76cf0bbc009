#pragma once

#include "ui/view/View.h"

class Button;

/// A few completions that float under a text field. It is as high as its rows, and hidden without any.
class CompletionList : public View {
public:
    CompletionList();

    std::function<void(const QString&)> onChosen;

    void setCompletions(const QStringList& completions);
    /// For the field's keys: the arrows move a mark, Return chooses the marked row, Escape closes the list.
    bool handleKey(const QKeyEvent& key);

private:
    void mark(int row);

    QList<Button*> rows_;
    int marked_ = -1;
};
