#pragma once

#include "ui/controls/Control.h"

class ImageView;
class Label;
class Switch;

/// A row of a settings card: icon, title, then a value, a red dot and a chevron, or a switch.
class SettingItemCell : public Control {
public:
    enum class Indicator { None, Chevron, Check, RadioOff, RadioOn };

    SettingItemCell(const QString& icon, const QString& title);

    void setTitle(const QString& title);
    /// The value at the right.
    void setContent(const QString& content);
    void setIndicator(Indicator indicator);
    void setHasNews(bool hasNews);
    /// Made at the first call. A tap anywhere on the row flips it.
    Switch* switchButton();
    /// Which corners follow the card's, and whether a line parts the row from the one above.
    void setPosition(bool first, bool last);

    void activate() override;
    QString accessibleValue() const override;
    QAccessible::State accessibleState() const override;

protected:
    void layoutSubviews() override;
    void stateChanged() override;
    QString shownText() const override;

private:
    ImageView* icon_ = nullptr;
    Label* title_;
    Label* content_;
    ImageView* indicator_;
    View* news_;
    View* line_;
    Switch* switch_ = nullptr;
};
