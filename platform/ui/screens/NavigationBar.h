#pragma once

#include "ui/view/Picture.h"
#include "ui/view/View.h"

class Button;
class Label;

/// The white bar above a screen: title centred, buttons at the sides. Each screen has its own, and it slides with it.
/// The view reaches up under the status strip; its items stand in the lower 44 points.
class NavigationBar : public View {
public:
    NavigationBar();

    QString title() const;
    void setTitle(const QString& title);
    /// Shown centred at its own size in place of the title. A view as wide as the bar takes the whole of it.
    void setTitleView(View* view);

    /// Replaces what stood there; null leaves the side empty. The bar owns items that have no owner.
    void setLeftItem(View* item);
    void setRightItem(View* item);
    View* leftItem() const { return left_; }
    View* rightItem() const { return right_; }

    /// Buttons in the bar's look, to be set as items.
    static Button* iconButton(const Picture& icon, const QString& name, std::function<void()> onTap);
    static Button* textButton(const QString& title, std::function<void()> onTap);

protected:
    void layoutSubviews() override;

private:
    void replace(View*& slot, View* view);

    Label* title_;
    View* titleView_ = nullptr;
    View* left_ = nullptr;
    View* right_ = nullptr;
};
