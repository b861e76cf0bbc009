/*
 * Builds the shelf's tiles: one for an item, and one that leads to the store. The item's tile
 * creates its parts once in the constructor, and `showItem` then fills them for whichever item it
 * is given. `setProgress` can also be called alone while a download runs. Both tiles place their
 * parts by the same frame and share the update mark, so they line up in the grid.
 */
#include "store/shelf/BSBookCell.h"

#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/ProgressView.h"
#include "ui/controls/RemoteImageView.h"

#include <QPainter>

namespace {

// The card reaches 4 beyond the cover on each side.
constexpr QRectF kFrame = BSBookCell::kCover.adjusted(-4, -4, 4, 4);

ImageView* addUpdateMark(View& tile)
{
    auto* mark = tile.add<ImageView>(Picture::named("material_material_update"));
    mark->setOrigin({kFrame.right() - 2 - mark->width(), 62});
    mark->setAccessibleName("更新");
    mark->setHidden(true);
    return mark;
}

} // namespace

BSBookCell::BSBookCell()
{
    View* frame = add();
    frame->setFrame(kFrame);
    frame->setBackgroundColor(Color::card);
    frame->setCornerRadius(Metric::cardRadius);
    frame->setBorder(Color::separator);

    cover_ = add<RemoteImageView>(kCover.size());
    // The order of adding is the order of stacking: the veil pales the cover, the selection
    // darkens both, and the badge, bar and marks added later stay clear above them.
    veil_ = add();
    veil_->setBackgroundColor(Color::withOpacity(Color::white, 0.7));
    selection_ = add();
    selection_->setBackgroundColor(Color::withOpacity(Color::black, 0.15));
    selection_->setHidden(true);
    for (View* layer : std::initializer_list<View*>{cover_, veil_, selection_})
        layer->setFrame(kCover);

    verified_ = add<ImageView>(Picture::named("VerifiedImage"));
    verified_->setOrigin(kCover.bottomRight() - QPointF(15, 15));
    View* backing = verified_->add();
    backing->setFrame(verified_->bounds().adjusted(4, 4, -4, -4));
    backing->setBackgroundColor(Color::white);
    backing->setCornerRadius(backing->width() / 2);
    // Puts the white disc behind the badge's picture, where it fills the transparent parts,
    // instead of over it.
    backing->setZ(-1);

    name_ = add<Label>(QString(), Type::caption, Color::ink);
    name_->setAlignment(Qt::AlignHCenter);
    name_->setFrame(kFrame.left(), kFrame.bottom() + 2, kFrame.width(), Type::caption.lineHeight);

    progress_ = add<ProgressView>();
    progress_->setTint({.filled = Color::accent, .track = Color::ink});
    progress_->setFrame(kCover.left() + 12, 82, kCover.width() - 24, 3);
    update_ = addUpdateMark(*this);

    close_ = add<Button>(Picture::named("material_material_close").resized({22, 22}), QString(), [this] {
        // The tile may show another item before the call returns.
        if (const auto action = onDelete)
            action();
    });
    // Larger than its picture of 22, and hanging 4 over the card's right edge and 5 over its top.
    close_->setFrame(kFrame.right() - 22, kFrame.top() - 5, 26, 26);
}

// Every mark is set both ways, shown or hidden, because the tile may have shown another item
// before and would keep that one's marks.
void BSBookCell::showItem(const Shelf::Item& item, bool isEditing)
{
    const Book& book = item.book;
    cover_->setImageUrl(book.coverFileURL, Picture::named("default_book_cover"));
    name_->setText(book.displayName);
    verified_->setHidden(!book.isVerifiedAccount());
    update_->setHidden(!item.hasUpdate);
    close_->setHidden(!isEditing);
    close_->setAccessibleName("删除" + book.displayName);
    setProgress(book.progress);
}

void BSBookCell::setProgress(double progress)
{
    progress_->setProgress(progress);
    // At 0.4 both the bar and the veil show; from 1 on both are gone and the cover has its full
    // colours. An item at 0 is veiled as well.
    progress_->setHidden(progress >= 1);
    veil_->setHidden(progress >= 1);
}

void BSBookCell::stateChanged()
{
    Control::stateChanged();
    selection_->setHidden(!isHighlighted());
}

QString BSBookCell::shownText() const
{
    return name_->text();
}

QString BSBookCell::accessibleValue() const
{
    // A running download comes before the update mark, so only one of the two is read out.
    if (!progress_->isHidden())
        return progress_->accessibleValue();
    return update_->isHidden() ? QString() : "有更新";
}

StoreEntranceTile::StoreEntranceTile()
{
    setDrawsContent(true);
    setAccessibleName("去书城");
    add<ImageView>(Picture::icon("plus", Metric::tabIcon, Color::hint))->setCenter(kFrame.center() - QPointF(0, 10));
    auto* title = add<Label>("去书城", Type::detail, Color::hint);
    title->setAlignment(Qt::AlignHCenter);
    title->setFrame(kFrame.left(), kFrame.center().y() + 7, kFrame.width(), Type::detail.lineHeight);
    updateReminder_ = addUpdateMark(*this);
    // Keeps the x from `addUpdateMark` but moves the mark up, to 2 above the card's top.
    updateReminder_->setOrigin({updateReminder_->x(), kFrame.top() - 2});
}

void StoreEntranceTile::setHasNewUpdate(bool hasNewUpdate)
{
    updateReminder_->setHidden(!hasNewUpdate);
}

void StoreEntranceTile::draw(QPainter& painter)
{
    QPen pen(Color::hint, 1, Qt::CustomDashLine, Qt::FlatCap);
    // Dashes are counted in pen widths: 3 drawn, 2 free. The flat cap keeps them so, as a square
    // one would lengthen each dash by a whole width.
    pen.setDashPattern({3, 2});
    painter.setPen(pen);
    painter.setBrush(isHighlighted() ? Color::pressed : Color::clear);
    // A stroke lies half on either side of its path, so the inset of 0.5 keeps the line of 1
    // within the cover's area.
    painter.drawRoundedRect(BSBookCell::kCover.adjusted(0.5, 0.5, -0.5, -0.5), Metric::cardRadius, Metric::cardRadius);
}
