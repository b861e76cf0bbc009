#include "kit/widgets/SettingsList.h"

#include "kit/widgets/SettingItemCell.h"
#include "ui/controls/Label.h"
#include "ui/controls/Switch.h"

namespace {
constexpr double kTextLeft = Metric::cardMargin + Metric::margin;
constexpr double kCaptionHeight = 30;
} // namespace

void SettingsList::addGroup(const QString& caption)
{
    Group group{.card = content()->add()};
    group.card->setBackdrop({.fill = Color::card, .radius = Metric::cardRadius});
    if (!caption.isEmpty())
        group.caption = content()->add<Label>(caption, Type::caption, Color::title);
    groups_.append(group);
}

void SettingsList::addRow(View* row)
{
    if (groups_.isEmpty())
        addGroup();
    groups_.last().card->addSubview(row);
    groups_.last().rows.append(row);
    setNeedsLayout();
}

SettingItemCell* SettingsList::addLink(const QString& icon, const QString& title, std::function<void()> onTap)
{
    auto* row = new SettingItemCell(icon, title);
    row->setIndicator(SettingItemCell::Indicator::Chevron);
    row->onTap = std::move(onTap);
    addRow(row);
    return row;
}

SettingItemCell* SettingsList::addSwitch(const QString& icon, const QString& title, bool on,
                                         std::function<void(bool)> onChanged)
{
    auto* row = new SettingItemCell(icon, title);
    row->switchButton()->setOn(on);
    row->switchButton()->onChanged = std::move(onChanged);
    addRow(row);
    return row;
}

SettingItemCell* SettingsList::addValue(const QString& title, const QString& value)
{
    auto* row = new SettingItemCell({}, title);
    row->setContent(value);
    row->userInteractionEnabled = false;
    row->setActiveFocusOnTab(false);
    row->setAccessibleRole(QAccessible::StaticText);
    addRow(row);
    return row;
}

void SettingsList::addNote(const QString& text)
{
    auto* note = content()->add<Label>(text, Type::caption, Color::idle);
    note->setNumberOfLines(0);
    groups_.last().note = note;
    setNeedsLayout();
}

void SettingsList::setFooter(View* footer)
{
    if (footer_)
        footer_->dispose();
    footer_ = footer;
    content()->addSubview(footer);
    setNeedsLayout();
}

void SettingsList::layoutSubviews()
{
    ScrollView::layoutSubviews();
    const double textWidth = width() - 2 * kTextLeft;
    double top = 0;
    for (const Group& group : groups_) {
        const bool empty = std::ranges::all_of(group.rows, &View::isHidden);
        for (View* part : {group.caption, group.card, group.note}) {
            if (part)
                part->setHidden(empty);
        }
        if (empty)
            continue;
        if (group.caption)
            group.caption->setFrame(kTextLeft, top, textWidth, kCaptionHeight);
        top = layOutCard(group, top + (group.caption ? kCaptionHeight : Metric::cardMargin));
        if (group.note) {
            const double height = group.note->sizeThatFits({textWidth, TextBlock::kUnlimited}).height();
            group.note->setFrame(kTextLeft, top + Metric::cardMargin, textWidth, height);
            top += height + 2 * Metric::cardMargin;
        }
    }
    if (footer_) {
        footer_->setFrame(0, top, width(), footer_->height());
        top += footer_->height();
    }
    setContentSize({width(), top + Metric::cardMargin});
}

double SettingsList::layOutCard(const Group& group, double top)
{
    QList<View*> rows = group.rows;
    rows.removeIf([](const View* row) { return row->isHidden(); });
    const double cardWidth = width() - 2 * Metric::cardMargin;
    double height = 0;
    for (View* row : rows) {
        row->setFrame(0, height, cardWidth, row->height());
        height += row->height();
        if (auto* cell = dynamic_cast<SettingItemCell*>(row))
            cell->setPosition(row == rows.first(), row == rows.last());
    }
    group.card->setFrame(Metric::cardMargin, top, cardWidth, height);
    return top + height;
}
