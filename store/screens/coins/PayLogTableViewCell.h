#pragma once

#include "ui/lists/TableViewCell.h"

/// One change of the balance.
struct CoinChange {
    QDateTime time;
    qint64 orderId = 0;
    /// In hundredths of a coin; negative for a deduction.
    qint64 amount = 0;
};

/// Hundredths of a coin as "12.34".
QString coinText(qint64 hundredths);

/// A row of the recharge history, in three columns; or their titles.
class PayLogTableViewCell : public TableViewCell {
public:
    static constexpr double kHeight = 46;
    static constexpr double kTitlesHeight = 32;

    PayLogTableViewCell();

    void show(const CoinChange& change);
    void showTitles();

    /// The order number that people see: "KLBS0000042".
    static QString stringFromId(qint64 orderId);

protected:
    void layoutSubviews() override;

private:
    Label* date_;
    Label* time_;
    Label* payId_;
    Label* num_;
    View* line_;
};
