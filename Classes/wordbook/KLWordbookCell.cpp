/*
 * Shows a word over its definition, with a tick that has three states: absent, unticked and
 * ticked. `setTicked` stores the state and asks for a layout; `layoutSubviews` and
 * `accessibleState` then read it back.
 */
#include "wordbook/KLWordbookCell.h"

#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kTextBesideTick = 48;
/// Leaves room for the letter index.
constexpr double kRightMargin = 20;

} // namespace

KLWordbookCell::KLWordbookCell() : TableViewCell(Style::Subtitle), tick_(contentView()->add<ImageView>())
{
    textLabel()->setStyle(Type::title);
    detailTextLabel()->setStyle(Type::detail);
    setTicked(std::nullopt);
}

void KLWordbookCell::setWord(const QString& word, const QString& definition)
{
    // Line breaks and runs of spaces become single spaces, and a definition of nothing but spaces
    // hides its label.
    const QString line = definition.simplified();
    textLabel()->setText(word);
    detailTextLabel()->setText(line);
    detailTextLabel()->setHidden(line.isEmpty());
}

void KLWordbookCell::setTicked(std::optional<bool> ticked)
{
    ticked_ = ticked;
    // Tests for presence and not for the value, so that false still shows the unchecked picture.
    tick_->setHidden(!ticked);
    if (ticked)
        tick_->setPicture(Picture::named(*ticked ? "checked" : "unchecked"));
    highlightColor = ticked ? Color::clear : Color::pressed;
    setNeedsLayout();
}

QAccessible::State KLWordbookCell::accessibleState() const
{
    QAccessible::State state = TableViewCell::accessibleState();
    state.checkable = ticked_.has_value();
    state.checked = ticked_.value_or(false);
    return state;
}

void KLWordbookCell::layoutSubviews()
{
    TableViewCell::layoutSubviews();
    const double left = ticked_ ? kTextBesideTick : Metric::margin;
    tick_->setFrame(0, 0, kTextBesideTick, height());
    // In a row 320 wide, edit mode leaves the texts 320 - 48 - 20 = 252.
    textLabel()->setFrame(left, 8, width() - left - kRightMargin, Type::title.lineHeight);
    detailTextLabel()->setFrame(left, 36, width() - left - kRightMargin, Type::detail.lineHeight);
}
