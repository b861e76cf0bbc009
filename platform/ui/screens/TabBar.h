#pragma once

#include "ui/view/View.h"

class Button;
class Label;

/// The row of tabs at the bottom of the window.
class TabBar : public View {
public:
    TabBar();

    std::function<void(int index)> onTap;

    /// `icon` is a line icon that has a filled twin.
    void addTab(const QString& title, const QString& icon);
    void setSelectedIndex(int index);
    /// A number in a red pill; 0 is none.
    void setBadge(int index, int count);
    /// A red dot, for news that has no number.
    void setHasNews(int index, bool hasNews);

    bool touchBegan(const Touch&) override { return true; }

protected:
    void layoutSubviews() override;

private:
    struct Tab {
        Button* button;
        Label* badge;
        View* dot;
    };

    QList<Tab> tabs_;
};
