#pragma once

#include "ui/lists/TableViewCell.h"

class Button;

/// The panel at the top of the recharge history: whose account it is, what is in it, and the way to add to it.
class BalanceCell : public TableViewCell {
public:
    static constexpr double kHeight = 88;

    explicit BalanceCell(std::function<void()> recharge);

    void setAccountName(const QString& name);
    /// In hundredths of a coin.
    void updateMoney(qint64 balance);
    void setRecharging(bool underWay);

protected:
    void layoutSubviews() override;

private:
    View* panel_;
    Label* account_;
    Label* balance_;
    Button* btnBuy_;
};
