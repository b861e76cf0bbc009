#pragma once

#include "ui/view/View.h"

class Button;
class ImageView;
class Label;
class Slider;

/// A slider through the book, with a bubble that names the place under the thumb, and a button to go back.
class ProgressPanel : public View {
public:
    ProgressPanel();

    /// The book's page count, which changes as sections are measured.
    std::function<int()> pageCount;
    std::function<QString(int page)> titleOfPage;
    /// The thumb was let go.
    std::function<void(int page)> onJump;
    std::function<void()> onJumpBack;

    /// Leaves the thumb alone while it is held.
    void showPage(int page, bool canJumpBack);
    void refreshSkin();

private:
    /// Nothing for a book without pages.
    std::optional<int> pageUnderThumb() const;
    void showBubble(int page);

    View* line_;
    Slider* sliderProgress_;
    Button* buttonJump_;
    View* viewProgressTips_;
    ImageView* background_;
    ImageView* arrow_;
    Label* labelProgressTitle_;
    Label* labelProgressPageIndex_;
};
