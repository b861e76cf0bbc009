/*
 * Shows the account, its balance and the recharge button on a card. The texts are set from outside
 * at any time, and layoutSubviews places the parts from the cell's current size.
 */
#include "store/coins/BalanceCell.h"

#include "store/coins/PayLogTableViewCell.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"

BalanceCell::BalanceCell(std::function<void()> recharge)
    : panel_(contentView()->add()), account_(panel_->add<Label>(QString(), Type::meaning)),
      balance_(panel_->add<Label>(QString(), Type::meaning)),
      btnBuy_(panel_->add<Button>("账户充值", Button::Kind::Secondary, std::move(recharge)))
{
    setBackgroundColor(Color::clear);
    panel_->setBackgroundColor(Color::card);
    panel_->setCornerRadius(Metric::cardRadius);
    // Gives the balance line a text until the real amount arrives.
    updateMoney(0);
}

void BalanceCell::setAccountName(const QString& name)
{
    account_->setText("账户: " + name);
}

void BalanceCell::updateMoney(qint64 balance)
{
    const QString caption = "余额: ";
    const QString number = coinText(balance);
    // The coloured range covers the number alone: the caption has 4 characters, so it starts at 4
    // and is as long as the number's text.
    balance_->setText(caption + number + "金币", {{int(caption.size()), int(number.size()), {}, Color::danger}});
}

void BalanceCell::setRecharging(bool underWay)
{
    btnBuy_->setEnabled(!underWay);
}

void BalanceCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    // The 10 left free below the card, 78 of 88 high, separate it from the next row.
    panel_->setFrame(0, 0, width(), height() - 10);
    btnBuy_->setFrame(width() - Metric::margin - 80, 39, 80, Metric::smallButton);
    account_->setFrame(Metric::margin, 10, width() - 2 * Metric::margin, Type::meaning.lineHeight);
    // Depends on the button's frame being set above: starting at the margin, this width ends at
    // the button's left edge.
    balance_->setFrame(Metric::margin, 39, btnBuy_->x() - Metric::margin, Metric::smallButton);
}
