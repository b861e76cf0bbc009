/*
 * Builds one category's row and fills its sideways strip page by page. Scrolling, a new state or
 * an outside call leads to askIfNeeded, which turns to Loading and fires onMoreWanted; the owner
 * answers with appendBooks or showFailure, and both end in setState, which may ask again at once.
 * The number of ids in idMap_ is also the number of slots, so it decides where the next item, the
 * spinner and the retry button go. onMoreWanted has to be set before the first ask, since calling
 * an empty std::function throws.
 */
#include "store/catalogue/BSCategoryCell.h"

#include "stats/DictStatistics.h"
#include "store/parts/CoverControl.h"
#include "store/parts/StrikeThroughLabel.h"
#include "storecore/model/Book.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Spinner.h"

namespace {

constexpr double kHeaderHeight = 36;
constexpr double kStripHeight = BSCategoryCell::kHeight - kHeaderHeight - Metric::cardMargin;
constexpr double kSlotWidth = 96;
constexpr double kCover = 80;
constexpr double kLine = 16;
constexpr TextStyle kTitleStyle = Type::caption.withLineHeight(17);
constexpr double kTitleWidth = 86;

QRectF coverOfSlot(int slot)
{
    return {Metric::margin + slot * kSlotWidth, 0, kCover, kCover};
}

/// Answers where the label ends.
double placeOnPriceLine(Label* label, double left)
{
    // The label is offered what is left of the slot less 4. A price starting at 15 is offered 77
    // and so may end at 92; a former price would then start at 96, and std::max turns its room of
    // -4 into 0.
    label->setFrame(left, 0, label->sizeThatFits({std::max(0.0, kSlotWidth - 4 - left), kLine}).width(), kLine);
    return label->frame().right();
}

void fillPriceLine(View& line, const BSMsgLibMeta& meta)
{
    // An amount of 0 returns before originAmount is read, so a free item shows no former price.
    if (meta.number("amount") == 0) {
        placeOnPriceLine(line.add<Label>("免费", Type::detail, Color::done), 0);
        return;
    }
    line.add<ImageView>(Picture::named("money").resized({13, 13}).tinted(Color::text))->setOrigin({0, 1.5});
    const double priceEnd = placeOnPriceLine(line.add<Label>(meta.text("amount"), Type::detail), 15);
    if (meta.number("originAmount") > 0) {
        auto* former = line.add<StrikeThroughLabel>(meta.text("originAmount"), Type::tag, Color::secondary);
        former->setStrikeThroughEnabled(true);
        placeOnPriceLine(former, priceEnd + 4);
    }
}

} // namespace

BSCategoryCell::BSCategoryCell(QString id, QString name)
    : cateId(std::move(id)), title(std::move(name)), scrollView_(contentView()->add<ScrollView>(Qt::Horizontal)),
      ring_(scrollView_->content()->add<Spinner>()), retry_(scrollView_->content()->add<Button>("点击重试"))
{
    highlightColor = Color::wash;
    contentView()
        ->add<Label>(title, Type::meaning, Color::ink)
        ->setFrame(Metric::margin, 0, Metric::screenWidth - 4 * Metric::margin, kHeaderHeight);
    contentView()
        ->add<ImageView>(Picture::icon("chevron_right", Metric::chevron, Color::off))
        ->setCenter({Metric::screenWidth - Metric::margin - Metric::chevron / 2, kHeaderHeight / 2});
    View* gap = add();
    gap->setFrame(0, kHeight - Metric::cardMargin, Metric::screenWidth, Metric::cardMargin);
    gap->setBackgroundColor(Color::page);

    scrollView_->setFrame(0, kHeaderHeight, Metric::screenWidth, kStripHeight);
    scrollView_->showsScrollIndicator = false;
    scrollView_->setScrollDelegate(this);
    retry_->setStyle(Type::caption);
    retry_->setTitleColor(Color::accent);
    retry_->setPicture(Picture::icon("arrow_clockwise", Metric::toolbarIcon, Color::accent));
    retry_->setPicturePlace(Button::PicturePlace::Above);
    // MoreToCome is passed through, not stayed in: setState hides the button and calls
    // askIfNeeded, which goes on to Loading while the end of the strip is in sight.
    retry_->onTap = [this] { setState(State::MoreToCome); };
    retry_->setHidden(true);
}

void BSCategoryCell::askIfNeeded()
{
    // The strip asks once its right edge passes count() * 96. With 5 items that is 480, so a strip
    // 375 wide asks when scrolled beyond 105. An empty strip asks straight away.
    const double visibleEnd = scrollView_->contentOffset().x() + scrollView_->width();
    if (state_ != State::MoreToCome || visibleEnd <= count() * kSlotWidth)
        return;
    // Loading is set before the callback, so that scrolling in the meantime, or an answer given
    // within the call, does not start a second request.
    setState(State::Loading);
    onMoreWanted();
}

void BSCategoryCell::appendBooks(const QList<BSMsgLibInfo>& books, bool isLastPage)
{
    const int before = count();
    for (const BSMsgLibInfo& book : books) {
        if (!idMap_.contains(book.id()))
            addSlot(book);
    }
    if (count() == 0)
        scrollView_->add<Label>("还没有上架的资源", Type::value, Color::hint)->setFrame(Metric::margin, 0, 200, kCover);
    // A page that brings nothing new ends the strip even when isLastPage is false. Otherwise the
    // end would stay in sight and setState would ask for the same page over and over.
    setState(isLastPage || count() == before ? State::Complete : State::MoreToCome);
}

void BSCategoryCell::showFailure()
{
    setState(State::Failed);
}

// Every change of state after construction goes through here, because the spinner, the retry
// button and the content width all depend on both the state and count(). While more may come, the
// content is one slot wider than the items, to hold the spinner or the button; when Complete that
// slot is dropped.
void BSCategoryCell::setState(State state)
{
    state_ = state;
    const QRectF endSlot = coverOfSlot(count());
    ring_->setCenter(endSlot.center());
    if (state == State::Loading)
        ring_->start();
    else
        ring_->stop();
    retry_->setFrame(endSlot);
    retry_->setHidden(state != State::Failed);
    scrollView_->setContentSize({endSlot.left() + (state == State::Complete ? 0 : kSlotWidth), kStripHeight});
    // This may call setState again, but one level deep: in Loading, askIfNeeded returns at once.
    // It lets a page too short to fill the screen fetch the next without any scrolling.
    askIfNeeded();
}

void BSCategoryCell::addSlot(const BSMsgLibInfo& book)
{
    const BSMsgLibMeta meta = book.meta();
    View* slot = scrollView_->content()->add();
    // The place is worked out before the id is inserted, as the insertion raises count(). The
    // first item thus gets slot 0 at the margin, the second starts 96 further on.
    slot->setFrame({coverOfSlot(count()).topLeft(), QSizeF(kSlotWidth, kStripHeight)});
    idMap_.insert(book.id());

    // The handler holds its own copy of the book, since the reference points into the caller's
    // list.
    slot->add<CoverControl>(QRectF(0, 0, kCover, kCover), meta.coverHref(), meta.text("title"),
                            [this, book] { onItemPressed(book); });
    auto* name = slot->add<Label>(meta.text("title"), kTitleStyle, Color::ink);
    name->setNumberOfLines(2);
    name->setFrame(0, kCover + 5, kTitleWidth, name->heightForWidth(kTitleWidth));
    auto* type = slot->add<Label>(meta.text("typeName"), Type::tag, Color::secondary);
    type->setFrame(0, name->frame().bottom() + 1, kCover, kLine);

    if (type->text() == Book::kAccountDomain) {
        // The badge replaces the price line. At 69 and 16 wide it reaches 85, so it hangs 5 over
        // the corner of the cover.
        slot->add<ImageView>(Picture::named("VerifiedImage").resized({16, 16}))->setOrigin({kCover - 11, kCover - 11});
    } else {
        View* priceLine = slot->add();
        priceLine->setFrame(0, type->frame().bottom(), kSlotWidth, kLine);
        fillPriceLine(*priceLine, meta);
    }
}

void BSCategoryCell::scrollViewWillBeginDragging(ScrollView&)
{
    DictStatistics::logBasicEventWithType(EventType::Action, "scroll_category", title);
}
