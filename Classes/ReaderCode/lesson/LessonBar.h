#pragma once

#include "ui/view/View.h"

class Button;
class Label;

/// The dark bar above a lesson, reaching up under the status strip: the way back, the title, and the page's number
/// between the buttons that turn it.
class LessonBar : public View {
public:
    LessonBar(const QString& title, std::function<void()> onBack, std::function<void(int step)> onPreviousOrNext);

    /// `index` counts from 0.
    void showPage(int index, int count);

private:
    Button* addButton(const char* icon, const QString& name, double x, std::function<void()> onTap);

    Button* previous_;
    Button* next_;
    Label* pageNumberLbl_;
};
