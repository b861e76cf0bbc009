#pragma once

#include "query/IndexQueryInputViewDelegate.h"
#include "ui/view/View.h"

class Button;

/// What an idle search bar shows: the camera, where the app has one, and the prompt that starts a search.
class QueryPrompt : public View {
public:
    static inline const QString kText = QStringLiteral("在此输入要翻译的文本");

    /// `delegate` is the bar's own field, which is read at each press.
    explicit QueryPrompt(IndexQueryInputViewDelegate* const& delegate);

protected:
    void layoutSubviews() override;

private:
    Button* btnCamera_ = nullptr;
    View* divider_ = nullptr;
    Button* btnQuery_;
};
