#pragma once

#include "ui/view/View.h"

class Button;

/// A button at the bottom of a screen that opens a dark list of entries above itself. Its frame is the button's.
class KLPopUpMenuView : public View {
public:
    KLPopUpMenuView();

    /// With the entry's number; the list closes after it.
    std::function<void(int index)> onClick;
    /// A person has opened or closed the list with the main button.
    std::function<void(bool open)> onToggled;

    QString titleText() const;
    void setTitle(const QString& title);
    void setButtonHeight(double height);
    /// Adds entries that are numbered by their place in `titles`.
    void setButtons(const QStringList& titles);
    void addButton(const QString& title, int index);
    void removeLastButton();
    void hide() { setOpen(false); }

    bool keyPressed(const QKeyEvent& key) override;

protected:
    void layoutSubviews() override;

private:
    void setOpen(bool open);

    Button* main_;
    View* list_;
    QList<Button*> entries_;
    double buttonHeight_ = Metric::row;
};
