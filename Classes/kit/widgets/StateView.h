#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

class Button;
class ImageView;
class Label;

/// What a screen shows in place of its content: a drawing, what happened, what helps, and maybe something to do.
class StateView : public View {
public:
    StateView();

    /// One sentence under a line icon such as "tray".
    void showEmpty(const QString& icon, const QString& sentence, const QString& buttonTitle = {},
                   std::function<void()> action = {});
    void showFailure(const QString& what, const QString& help, std::function<void()> retry);

protected:
    void layoutSubviews() override;

private:
    void show(const Picture& drawing, const QString& what, QColor color, const QString& help,
              const QString& buttonTitle, std::function<void()> action);

    ImageView* drawing_;
    Label* what_;
    Label* help_;
    Button* button_;
};
