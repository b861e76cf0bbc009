/*
 * Draws a balance change, or the column titles, in three columns: date over time, order number and
 * signed amount. The texts are set first, and the layout then depends on whether there is a time.
 */
#include "store/coins/PayLogTableViewCell.h"

#include "ui/controls/Label.h"

namespace {
constexpr double kOrderX = 104;
constexpr double kAmountX = 202;
} // namespace

QString coinText(qint64 hundredths)
{
    // 1234 becomes "12.34", and 5 becomes "0.05".
    return QString::number(double(hundredths) / 100, 'f', 2);
}

PayLogTableViewCell::PayLogTableViewCell()
    : date_(contentView()->add<Label>(QString(), Type::caption)),
      time_(contentView()->add<Label>(QString(), Type::detail, Color::secondary)),
      payId_(contentView()->add<Label>(QString(), Type::caption)),
      num_(contentView()->add<Label>(QString(), Type::caption))
{
    num_->setAlignment(Qt::AlignRight);
    line_ = addHairline(Qt::TopEdge, Color::separator, Metric::margin);
}

QString PayLogTableViewCell::stringFromId(qint64 orderId)
{
    // 42 is padded to "KLBS0000042", and a number longer than seven digits stays whole. A negative
    // id is not padded, as zeros would land before its minus sign: -5 gives "KLBS-5".
    return "KLBS" + QString::number(orderId).rightJustified(orderId < 0 ? 0 : 7, '0');
}

void PayLogTableViewCell::show(const CoinChange& change)
{
    date_->setText(change.time.toString("yyyy-MM-dd"));
    time_->setText(change.time.toString("HH:mm:ss"));
    payId_->setText(stringFromId(change.orderId));
    // The minus sign comes from the number itself, so just the plus is added: -50 reads "-0.50金币",
    // while zero reads "+0.00金币".
    num_->setText((change.amount < 0 ? "" : "+") + coinText(change.amount) + "金币");
    num_->setTextColor(change.amount < 0 ? Color::done : Color::danger);
}

void PayLogTableViewCell::showTitles()
{
    line_->setHidden(true);
    date_->setText("时间");
    payId_->setText("订单号");
    num_->setText("充值金额");
    for (Label* title : {date_, payId_, num_})
        title->setTextColor(Color::secondary);
}

void PayLogTableViewCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    const double wide = kOrderX - Metric::margin;
    // The titles row has no time, so its date label takes the full height and is centred like the
    // other columns.
    if (time_->text().isEmpty())
        date_->setFrame(Metric::margin, 0, wide, height());
    else
        date_->setFrame(Metric::margin, 6, wide, 18);
    time_->setFrame(Metric::margin, 24, wide, 16);
    payId_->setFrame(kOrderX, 0, kAmountX - kOrderX, height());
    num_->setFrame(kAmountX, 0, width() - Metric::margin - kAmountX, height());
}
