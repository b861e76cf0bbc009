/*
 * Shows a dark list that unrolls from zero height and fades out when it closes. The view fills its
 * superview, and the panel with the table stands at popFrame_ inside it. Both show() and hide()
 * turn on open_, so a repeated call does nothing. A tapped row first becomes the chosen one, then
 * the list starts to hide, and onSelect runs last.
 */
#include "kit/widgets/KLDropDown.h"

#include "ui/controls/Label.h"
#include "ui/view/Animation.h"

namespace {

constexpr double kTextLeft = 41;
constexpr double kTextRight = 49;
constexpr double kDot = 10;

class DarkRow : public TableViewCell {
public:
    DarkRow() : dot_(contentView()->add()), line_(addHairline(Qt::TopEdge, Color::darkSeparator))
    {
        setBackgroundColor(Color::clear);
        highlightColor = Color::darkSeparator;
        textLabel()->setStyle(Type::meaning);
        dot_->setBackdrop({.fill = Color::danger, .radius = kDot / 2});
    }

    // Rows are reused, so text, colour, dot and line are set on each call, and nothing stays from
    // the row shown before.
    void show(const QString& title, bool chosen, bool first)
    {
        textLabel()->setText(title);
        textLabel()->setTextColor(chosen ? Color::danger : Color::white);
        dot_->setHidden(!chosen);
        line_->setHidden(first);
    }

    QAccessible::State accessibleState() const override
    {
        QAccessible::State state = TableViewCell::accessibleState();
        state.checked = !dot_->isHidden();
        return state;
    }

private:
    void layoutSubviews() override
    {
        TableViewCell::layoutSubviews();
        textLabel()->setFrame(kTextLeft, 0, width() - kTextLeft - Metric::cardMargin, height());
        dot_->setFrame(Metric::snapped((kTextLeft - kDot) / 2), (height() - kDot) / 2, kDot, kDot);
    }

    View* dot_;
    View* line_;
};

} // namespace

KLDropDown::KLDropDown(const QRectF& popFrame, const QStringList& items)
    : panel_(add()), list_(panel_->add<TableView>(static_cast<TableViewDelegate*>(this))), items_(items)
{
    setAccessibleRole(QAccessible::PopupMenu);
    panel_->setBackdrop(
        {.fill = Color::dark, .radius = Metric::cardRadius, .corners = BottomCorners, .shadow = Shadows::darkList});
    list_->setBackgroundColor(Color::clear);
    list_->setSeparator(Color::clear);
    list_->bounces = false;
    setPopFrame(popFrame);
    setHidden(true);
}

QSizeF KLDropDown::sizeFor(const QStringList& items)
{
    double widest = 0;
    for (const QString& item : items)
        widest = std::max(widest, std::ceil(measureText(item, Type::meaning).width()));
    // With a widest text of 60 and three items this gives 41 + 60 + 49 = 150 across and three rows
    // down.
    return {kTextLeft + widest + kTextRight, Metric::row * items.size()};
}

void KLDropDown::setPopFrame(const QRectF& popFrame)
{
    popFrame_ = popFrame;
    panel_->setFrame(popFrame);
    list_->resize(popFrame.size());
}

void KLDropDown::setItems(const QStringList& items)
{
    // chosen_ keeps its number, so the mark may now stand on a different item.
    items_ = items;
    list_->reloadData();
}

void KLDropDown::setLastSelectdIndex(int index)
{
    chosen_ = index;
    list_->reloadData();
}

void KLDropDown::show()
{
    if (std::exchange(open_, true))
        return;
    fillSuperview();
    bringToFront();
    setHidden(false);
    setAlpha(1);
    userInteractionEnabled = true;
    // The full size comes first, because the scroll to the chosen row depends on how much of the
    // list is visible. Only then is the list folded to zero height for the animation to unroll.
    setPopFrame(popFrame_);
    list_->reloadData();
    list_->scrollToRow({0, std::max(0, chosen_)}, TableView::ScrollPosition::Nearest);

    panel_->resize({popFrame_.width(), 0});
    list_->resize({popFrame_.width(), 0});
    const auto unroll = [this] { setPopFrame(popFrame_); };
    Animation::run(this, Motion::arrive, unroll, [this](bool) { list_->flashScrollIndicators(); });
}

void KLDropDown::hide()
{
    if (!std::exchange(open_, false))
        return;
    userInteractionEnabled = false;
    const auto fade = [this] { setAlpha(0); };
    // If show() is called during the fade, open_ is true again by the time this runs, and the view
    // stays visible.
    Animation::run(this, Motion::leave, fade, [this](bool) { setHidden(!open_); });
    if (onHide)
        onHide();
}

TableViewCell* KLDropDown::cellForRow(TableView& table, IndexPath path)
{
    auto* row = table.dequeue<DarkRow>();
    row->show(items_[path.row], path.row == chosen_, path.row == 0);
    return row;
}

void KLDropDown::didSelectRow(TableView&, IndexPath path)
{
    setLastSelectdIndex(path.row);
    hide();
    // The copy keeps the callback alive while it runs, even if it replaces onSelect.
    if (const auto report = onSelect)
        report(path.row);
}
