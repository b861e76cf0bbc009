/*
 * Builds a table row from parts that are created when first asked for, so a plain row carries no
 * unused labels or pictures. Layout takes the picture's room from the left and the accessory's
 * from the right, and the texts share what remains. The delete button lies beside the content
 * view, not in it, and slides over it: it must be prepared before it can be revealed, and brought
 * back to 0 before it can be put away.
 */
#include "ui/lists/TableViewCell.h"

#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"

namespace {

constexpr double kGap = 12;
constexpr double kLineGap = 4;
constexpr double kCheckmark = 18;

} // namespace

// The content is added before the separator, so the line is drawn over the highlight that fills
// the content's background.
TableViewCell::TableViewCell(Style style) : style_(style), content_(add()), separator_(add())
{
    setAccessibleRole(QAccessible::ListItem);
    setBackgroundColor(Color::card);
    separator_->userInteractionEnabled = false;
}

Label* TableViewCell::textLabel()
{
    // Asking makes the label, so code that only wants to know whether there is a text reads the
    // member instead.
    if (!text_)
        text_ = content_->add<Label>();
    return text_;
}

Label* TableViewCell::detailTextLabel()
{
    if (!detail_)
        detail_ =
            content_->add<Label>(QString(), style_ == Style::Subtitle ? Type::detail : Type::value, Color::secondary);
    return detail_;
}

ImageView* TableViewCell::imageView()
{
    if (!image_)
        image_ = content_->add<ImageView>();
    return image_;
}

void TableViewCell::setAccessory(Accessory accessory)
{
    // A new cell starts at None, so setting None on it returns here and makes no view.
    if (std::exchange(accessory_, accessory) == accessory)
        return;
    if (!accessoryView_)
        accessoryView_ = content_->add<ImageView>();
    switch (accessory) {
    // The view stays with an empty picture, for which layout reserves no room.
    case Accessory::None: accessoryView_->setPicture({}); break;
    case Accessory::Chevron:
        accessoryView_->setPicture(Picture::icon("chevron_right", Metric::chevron, Color::off));
        break;
    case Accessory::Checkmark: accessoryView_->setPicture(Picture::icon("checkmark", kCheckmark, Color::accent)); break;
    }
    setNeedsLayout();
}

void TableViewCell::setHighlighted(bool highlighted)
{
    // Acts on a change alone: a new highlightColor set while the row is highlighted shows at the
    // next highlight.
    if (std::exchange(highlighted_, highlighted) != highlighted)
        content_->setBackgroundColor(highlighted ? highlightColor : Color::clear);
}

void TableViewCell::setSeparator(QColor color, double inset)
{
    separator_->setBackgroundColor(color);
    if (std::exchange(separatorInset_, inset) != inset)
        setNeedsLayout();
}

void TableViewCell::prepareDeleteButton(std::function<void()> onDelete)
{
    if (!delete_) {
        delete_ = add<Button>("删除", Button::Kind::Destructive);
        delete_->setCornerRadius(0);
    }
    // Replaced at each call, because the button outlives one use and the cell may serve another
    // row by then.
    delete_->onTap = std::move(onDelete);
    // With nothing revealed, a cell 320 wide has the button at 320, just past its right edge; with
    // all 72 revealed it stands at 248.
    delete_->setFrame(width() - revealed_, 0, kDeleteButtonWidth, height());
    delete_->setHidden(false);
}

void TableViewCell::revealDelete(double uncovered)
{
    // Until a button has been prepared the amount is not recorded either, so it stays 0.
    if (!delete_)
        return;
    revealed_ = uncovered;
    delete_->setOrigin({width() - uncovered, 0});
}

void TableViewCell::putDeleteButtonAway()
{
    // A button that is still partly open stays visible, so a call that comes too early changes
    // nothing.
    if (delete_ && revealed_ == 0)
        delete_->setHidden(true);
}

void TableViewCell::layoutSubviews()
{
    content_->setFrame(bounds());
    separator_->setFrame(separatorInset_, height() - Metric::hairline(), width() - separatorInset_, Metric::hairline());

    // Centres the picture vertically and returns the room it takes: 30 for one 18 wide, gap
    // included, and 0 for an empty one, so that no gap is left for it.
    const auto centre = [this](ImageView* view, double x) {
        const QSizeF size = view->picture().size();
        view->setFrame({{x, Metric::snapped((height() - size.height()) / 2)}, size});
        return size.isEmpty() ? 0 : size.width() + kGap;
    };
    double left = Metric::margin;
    double right = width() - Metric::margin;
    if (image_)
        left += centre(image_, left);
    if (accessoryView_)
        right -= centre(accessoryView_, right - accessoryView_->picture().size().width());
    layOutTexts(left, right);
}

void TableViewCell::layOutTexts(double left, double right)
{
    const bool hasDetail = detail_ && !detail_->text().isEmpty();
    if (style_ == Style::Subtitle) {
        const double first = text_ ? text_->style().lineHeight : 0;
        const double second = hasDetail ? detail_->style().lineHeight : 0;
        // The gap needs both lines and a tall row. If 60 counts as tall, lines of 20 and 16 leave
        // (60 - 20 - 4 - 16) / 2 = 10 above: the title stands at 10 and the detail at 34. Without
        // a detail the title is centred alone, at 20.
        const double gap = first > 0 && second > 0 && height() >= Metric::tallRow ? kLineGap : 0;
        const double top = std::round((height() - first - gap - second) / 2);
        if (text_)
            text_->setFrame(left, top, right - left, first);
        if (detail_)
            detail_->setFrame(left, top + first + gap, right - left, second);
        return;
    }
    if (detail_) {
        const double wanted = hasDetail ? std::ceil(measureText(detail_->text(), detail_->style()).width()) : 0;
        // The detail gets at most half. Of 300, a detail that wants 200 gets 150, and the text
        // keeps 300 - 150 - 12 = 138. An empty detail takes neither width nor gap.
        const double taken = std::min(wanted, std::floor((right - left) / 2));
        detail_->setFrame(right - taken, 0, taken, height());
        right -= hasDetail ? taken + kGap : 0;
    }
    if (text_)
        text_->setFrame(left, 0, right - left, height());
}

QString TableViewCell::shownText() const
{
    return text_ ? text_->text() : QString();
}

QString TableViewCell::accessibleValue() const
{
    return detail_ ? detail_->text() : QString();
}

QAccessible::State TableViewCell::accessibleState() const
{
    QAccessible::State state;
    // Screen readers hear the highlight as the selection, and a checkmark as a checked item.
    state.selected = highlighted_;
    state.checked = accessory_ == Accessory::Checkmark;
    return state;
}
