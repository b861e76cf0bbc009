#pragma once

#include "core/MainQueue.h"
#include "translate/TransControllerView.h"
#include "translate/Translation.h"

class TransProgressView;
class WebView;

/// A translation with its buttons. While the next one takes long, its progress stands in place of the buttons.
class TransResultView : public View {
public:
    explicit TransResultView(TransControllerViewDelegate& buttons);

    /// A word of the page was tapped.
    std::function<void(const QString& word)> onWord;
    std::function<void()> onStop;

    /// Empty while none is shown.
    const Translation& translation() const { return translation_; }
    void setTextToView(const Translation& translation);
    void clear();

    /// What is shown stays until `setTextToView`.
    void beginWaiting();
    void showProgress(int sentencesDone, int sentenceCount);

    void scrollToTop();
    /// In the window.
    double buttonsTop() const;

protected:
    void layoutSubviews() override;

private:
    void load(const Translation& translation, const QString& html);
    void setWaiting(bool waiting);

    WebView* page_;
    TransControllerView* buttons_;
    TransProgressView* progress_;
    Translation translation_;
    Timer patience_;
};
