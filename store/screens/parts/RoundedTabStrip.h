#pragma once

#include "ui/view/View.h"

class Button;

/// The store's tabs: titles side by side in one rounded frame. As a section's header it stays while the rows pass.
class RoundedTabStrip : public View {
public:
    static constexpr double kHeight = 54;

    /// The frame stands `sideMargin` in from both ends of the strip.
    explicit RoundedTabStrip(const QStringList& titles, double sideMargin = 0);

    /// A person has pressed a tab other than the chosen one. It is chosen only by `select`.
    std::function<void(int index)> onPressed;

    void select(int index);
    void setTitle(int index, const QString& title);
    /// The others share its room.
    void setTabHidden(int index, bool hidden);

protected:
    void layoutSubviews() override;

private:
    const double sideMargin_;
    View* frame_;
    QList<Button*> tabs_;
};
