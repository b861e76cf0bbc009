/*
 * Lays suggested covers side by side in a horizontal scroll view, three to a screen's width, each
 * with a badge on its corner. The tiles are added on each setup and none are removed, which is why
 * setup may run only once.
 */
#include "storeready/BSBookSuggestCell.h"

#include "store/parts/CoverControl.h"
#include "ui/controls/ImageView.h"
#include "ui/lists/ScrollView.h"
#include "ui/view/Animation.h"

namespace {

constexpr int kSlotsInSight = 3;
constexpr double kSlotWidth = Metric::screenWidth / kSlotsInSight;
constexpr QSizeF kCover{92, 92};
constexpr QSizeF kBadge{48, 21};
constexpr std::chrono::milliseconds kSlideDelay{150};

Picture badgeFor(const QString& reason)
{
    static const QHash<QString, QString> badges{
        {"权威推荐", "authority"}, {"编辑精选", "editor"}, {"应试必备", "exam"}, {"新书上架", "newbooks"}};
    // Any other reason, an empty one included, gets the "hot" badge.
    return Picture::named("carvile_category_" + badges.value(reason, "hot"));
}

} // namespace

BSBookSuggestCell::BSBookSuggestCell() : scrollView_(contentView()->add<ScrollView>(Qt::Horizontal))
{
    setBackgroundColor(Color::page);
    scrollView_->setFrame(0, 0, Metric::screenWidth, kHeight);
    scrollView_->showsScrollIndicator = false;
}

void BSBookSuggestCell::setupSuggestBooks(const QList<Book>& books, std::function<void(const Book&)> didSelectBook)
{
    scrollView_->setContentSize({books.size() * kSlotWidth, kHeight});
    for (int slot = 0; slot < books.size(); ++slot) {
        const Book& book = books[slot];
        // Centres the cover in its slot. On a screen 360 wide a slot is 120, so the cover of 92
        // starts 14 in, and the second one at 134.
        const QPointF place(std::round(slot * kSlotWidth + (kSlotWidth - kCover.width()) / 2),
                            (kHeight - kCover.height()) / 2);
        auto* cover = scrollView_->content()->add<CoverControl>(QRectF(place, kCover), book.coverFileURL,
                                                                book.displayName, [=] { didSelectBook(book); });
        cover->setShadow(Shadows::roundButton);
        // The badge sticks out 4 to the right of the cover and 6 above it.
        cover->add<ImageView>(badgeFor(book.recommendReason), ImageView::Mode::Stretch)
            ->setFrame({QPointF(kCover.width() - kBadge.width() + 4, -6), kBadge});

        if (slot < kSlotsInSight) {
            // Starts just past the right edge and leaves after 0, 150 or 300 ms by slot. Covers
            // further on are out of sight and stand in place at once.
            cover->setOrigin({Metric::screenWidth, place.y()});
            Animation::run(this, {Motion::arrive.duration, Motion::arrive.curve, slot * kSlideDelay},
                           [=] { cover->setOrigin(place); });
        }
    }
}
