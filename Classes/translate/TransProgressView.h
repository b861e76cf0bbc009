#pragma once

#include "ui/view/View.h"

class Button;
class Label;
class ProgressView;
class Spinner;

/// Says that a translation is under way: with the ring while nothing is known, then with the count of sentences and a
/// button that stops it.
class TransProgressView : public View {
public:
    explicit TransProgressView(std::function<void()> onStop);

    void showWaiting();
    void showProgress(int sentencesDone, int sentenceCount);

protected:
    void layoutSubviews() override;

private:
    Spinner* ring_;
    Label* label_;
    ProgressView* bar_;
    Button* stop_;
};
