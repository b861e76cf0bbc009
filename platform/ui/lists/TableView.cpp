/*
 * Turns a delegate's sections and rows into one flat run of slots, a header slot and then the rows
 * for each section, and keeps views for the slots near the visible part. Counts and heights come
 * in through readSlots, stackSlots turns them into positions and a content size, and the layout
 * pass makes, places and releases views in showSlotsInSight. Insertions and deletions renumber the
 * views already shown and slide them by a temporary shift, or fall back to reloadData. The map of
 * shown views is keyed by slot number, so a change to the slots must renumber or empty it before
 * views are placed again.
 */
#include "ui/lists/TableView.h"

#include "ui/controls/Label.h"
#include "ui/lists/private/LetterIndex.h"
#include "ui/view/Animation.h"

#include <QScopedValueRollback>

namespace {

constexpr double kTitleStrip = 24;
/// Where a screen's own cells wait: out of sight, yet in the window.
constexpr double kParkingX = -5000;
constexpr double kHeaderZ = 1;

class TitleStrip : public View {
public:
    TitleStrip() : title(add<Label>(QString(), Type::meaning, Color::title)) { setBackgroundColor(Color::page); }

    Label* const title;

private:
    void layoutSubviews() override { title->setFrame(bounds().adjusted(Metric::margin, 0, -Metric::margin, 0)); }
};

} // namespace

// Without a title the default gives the header no room. A slot of height 0 gets no view, so a
// delegate that supplies only viewForHeader has to override this too.
double TableViewDelegate::heightForHeader(TableView& table, int section)
{
    return titleForHeader(table, section).isEmpty() ? 0 : kTitleStrip;
}

TableView::TableView(TableViewDelegate* delegate) : pool_(content())
{
    setAccessibleRole(QAccessible::List);
    setBackgroundColor(Color::card);
    setDelegate(delegate);

    auto* swipe = content()->addGesture<PanGesture>(
        PanGesture::Axis::Horizontal, [this](const PanGesture& pan, Gesture::Phase phase) { followSwipe(pan, phase); });
    swipe->shouldBegin = [this, swipe] { return beginSwipe(*swipe); };
}

// Asks the delegate nothing yet: clearing the loaded flag makes the next layout pass reload.
void TableView::setDelegate(TableViewDelegate* delegate)
{
    delegate_ = delegate;
    setScrollDelegate(delegate);
    loaded_ = false;
    setNeedsLayout();
}

void TableView::setSeparator(QColor color, double inset)
{
    separatorColor_ = color;
    separatorInset_ = inset;
    // The separator reaches a cell in makeView alone, so the cells already shown are let go and
    // asked for again.
    releaseAll();
}

// ---- The places of the rows

void TableView::readSlots()
{
    loaded_ = true;
    ++generation_;
    slots_.clear();
    sectionStarts_.clear();
    const int sections = delegate_ ? delegate_->numberOfSections(*this) : 0;
    for (int section = 0; section < sections; ++section) {
        sectionStarts_.push_back(static_cast<int>(slots_.size()));
        // Two sections of 2 and 3 rows give slots 0 to 6 and starts {0, 3}; row 2 of section 1 is
        // then slot 3 + 1 + 2 = 6.
        slots_.push_back({{section, -1}, 0, delegate_->heightForHeader(*this, section)});
        const int rows = delegate_->numberOfRows(*this, section);
        for (int row = 0; row < rows; ++row)
            slots_.push_back({{section, row}, 0, delegate_->heightForRow(*this, {section, row})});
    }
    updateLetterIndex();
}

void TableView::stackSlots(double offsetShift)
{
    double top = header_ ? header_->frame().height() : 0;
    for (Slot& slot : slots_) {
        slot.top = top;
        top += slot.height;
    }
    top += footer_ ? footer_->frame().height() : 0;
    setNeedsLayout();
    // While a deletion closes, the distance is positive and the rows still stand too low, so the
    // content stays that much taller until they arrive. An insertion has a negative distance and
    // gets its final height at once.
    resizeContent({0, top + std::max(0.0, shift_.distance * shift_.remaining)}, {0, offsetShift});
}

int TableView::sectionEnd(int section) const
{
    return section + 1 < numberOfSections() ? sectionStarts_[section + 1] : static_cast<int>(slots_.size());
}

int TableView::numberOfRows(int section) const
{
    // The 1 is the section's header slot. Before the first load there are no sections, so the
    // answer is 0.
    return section < 0 || section >= numberOfSections() ? 0 : sectionEnd(section) - sectionStarts_[section] - 1;
}

std::optional<int> TableView::slotOf(IndexPath row) const
{
    if (row.row < 0 || row.row >= numberOfRows(row.section))
        return {};
    return sectionStarts_[row.section] + 1 + row.row;
}

// The first slot that reaches below `y`.
int TableView::slotAt(double y) const
{
    // The search needs bottoms that do not decrease, hence no negative heights. With heights 0,
    // 50, 50 from the top, y = 0 gives slot 1 and y = 50 gives slot 2; a y below everything gives
    // the number of slots.
    const auto found = std::ranges::partition_point(slots_, [y](const Slot& slot) { return slot.bottom() <= y; });
    return static_cast<int>(found - slots_.begin());
}

QRectF TableView::rectForRow(IndexPath row) const
{
    const auto slot = slotOf(row);
    return slot ? QRectF(0, slots_[*slot].top, width(), slots_[*slot].height) : QRectF();
}

std::optional<IndexPath> TableView::rowAt(QPointF point) const
{
    const int slot = slotAt(point.y());
    // Three misses: below the last slot, above the first one (where slotAt still answers 0), and
    // on a section header.
    if (slot >= std::ssize(slots_) || slots_[slot].top > point.y() || slots_[slot].isHeader())
        return {};
    return slots_[slot].path;
}

std::optional<IndexPath> TableView::rowOf(const View* view) const
{
    for (const auto& [slot, shown] : shown_) {
        if (view && shown && view->isInside(shown) && !slots_[slot].isHeader())
            return slots_[slot].path;
    }
    return {};
}

QList<IndexPath> TableView::visibleRows() const
{
    QList<IndexPath> rows;
    const QRectF sight = visibleRect();
    for (int slot = slotAt(sight.top()); slot < std::ssize(slots_) && slots_[slot].top < sight.bottom(); ++slot) {
        if (!slots_[slot].isHeader() && slots_[slot].height > 0)
            rows.append(slots_[slot].path);
    }
    return rows;
}

TableViewCell* TableView::shownCell(std::optional<IndexPath> row) const
{
    // The cast holds because slotOf yields row slots alone, and makeView fills those with cells
    // from the delegate's cellForRow.
    const auto slot = row ? slotOf(*row) : std::nullopt;
    const auto found = slot ? shown_.find(*slot) : shown_.end();
    return found == shown_.end() ? nullptr : static_cast<TableViewCell*>(found->second.data());
}

TableViewCell* TableView::cellForRow(IndexPath row)
{
    // After a scroll the cells may not be made yet, so this does not wait for the layout pass. The
    // test against the visible part is still needed: cells that a screen owns stay in the map when
    // out of sight.
    showSlotsInSight();
    return rectForRow(row).intersects(visibleRect()) ? shownCell(row) : nullptr;
}

void TableView::scrollToRow(IndexPath row, ScrollPosition position, bool animated)
{
    if (!loaded_)
        reloadData();
    if (!slotOf(row))
        return;
    // The section's header will stand over the top of the table.
    const QRectF rect = rectForRow(row).adjusted(0, -slots_[sectionStarts_[row.section]].height, 0, 0);
    // With a row at 500 under a header 24 high, Top scrolls to 476, and the header held there ends
    // just where the row begins.
    switch (position) {
    case ScrollPosition::Nearest: return scrollRectToVisible(rect, animated);
    case ScrollPosition::Top: return setContentOffset({0, rect.top()}, animated);
    case ScrollPosition::Middle: return setContentOffset({0, rectForRow(row).center().y() - height() / 2}, animated);
    case ScrollPosition::Bottom: return setContentOffset({0, rect.bottom() - height()}, animated);
    }
}

// ---- Changes

void TableView::reloadData()
{
    // Must come before the slots are read anew, since the shift refers to the old slot numbers.
    finishShift();
    withdrawDelete(false);
    pressed_ = current_ = std::nullopt;
    releaseAll();
    readSlots();
    stackSlots();
}

void TableView::reloadRow(IndexPath row)
{
    const auto slot = slotOf(row);
    if (!slot)
        return;
    if (deleting_ == row)
        withdrawDelete(false);
    if (const auto node = shown_.extract(*slot))
        release(node.mapped());
    // Needed even though rowHeightChanged follows: that returns early when the height is the same,
    // and the released cell would not be replaced.
    setNeedsLayout();
    rowHeightChanged(row);
}

void TableView::rowHeightChanged(IndexPath row)
{
    const auto index = slotOf(row);
    if (!index)
        return;
    const double height = delegate_->heightForRow(*this, row);
    Slot& slot = slots_[*index];
    if (height == slot.height)
        return;
    // Heights in thirds of a point do not add up exactly: a row that ends at the top edge may seem to reach past it.
    const bool above = contentOffset().y() > 0 && slot.bottom() < contentOffset().y() + Metric::hairline();
    // Whether the row lies above the edge is settled before its height changes. If it does,
    // growing from 44 to 60 passes 16 on as the offset's shift, so the rows in sight keep their
    // place.
    const double change = height - std::exchange(slot.height, height);
    stackSlots(above ? change : 0);
}

void TableView::insertRows(IndexPath first, int count, bool animated)
{
    if (count > 0)
        spliceSlots(first, count, animated);
}

void TableView::deleteRow(IndexPath row, bool animated)
{
    spliceSlots(row, -1, animated);
}

// A positive change inserts that many rows at `first`; -1 deletes the row there. The delegate must
// already report the new counts.
void TableView::spliceSlots(IndexPath first, int change, bool animated)
{
    const int rows = numberOfRows(first.section);
    // With 5 rows, an insertion may start at row 0 to 5, the last being an append, and a deletion
    // at 0 to 4. The tests for a loaded table and a delegate stand first because the later ones
    // ask the delegate.
    const bool asAnnounced = loaded_ && delegate_ && first.section >= 0 && first.section < numberOfSections() &&
                             first.row >= 0 && first.row <= std::min(rows, rows + change) &&
                             delegate_->numberOfSections(*this) == numberOfSections() &&
                             delegate_->numberOfRows(*this, first.section) == rows + change;
    if (!asAnnounced)
        return reloadData();

    finishShift();
    // What a person does with a row above goes on.
    if (deleting_ >= first)
        withdrawDelete(false);
    // Paths compare by section, then row, and an empty optional is less than any path. So rows
    // before the change stay marked, and those from it on, later sections included, are forgotten.
    for (std::optional<IndexPath>* row : {&pressed_, &current_}) {
        if (*row >= first)
            row->reset();
    }
    // Worked out by hand because slotOf refuses the row just past the end, where an append goes.
    // The slot before it exists in any case, being the header at the least.
    const int at = sectionStarts_[first.section] + 1 + first.row;
    const double top = slots_[at - 1].bottom();
    const double before = slots_.back().bottom() - slots_.front().top;
    const bool above = contentOffset().y() > top && (change > 0 || slots_[at].bottom() <= contentOffset().y());
    const auto expected = std::ssize(slots_) + change;

    auto formerlyShown = std::exchange(shown_, {});
    readSlots();
    // Another section may have changed its count as well. The views go back into the map first, so
    // that reloadData finds and releases them.
    if (std::ssize(slots_) != expected) {
        shown_ = std::move(formerlyShown);
        return reloadData();
    }
    QPointer<View> leaving;
    for (const auto& [slot, view] : formerlyShown) {
        // Inserting 2 at slot 5 leaves slot 4 alone and moves the view of 5 to 7. Deleting slot 5
        // takes its view out of the map and moves 6 to 5.
        if (change < 0 && slot == at)
            leaving = view;
        else
            shown_[slot < at ? slot : slot + change] = view;
    }
    updateHighlights();

    // All heights were read again, so this is the change of the whole run and not just of the
    // spliced rows.
    double growth = -before;
    for (const Slot& slot : slots_)
        growth += slot.height;
    // Every row that slides past needs a cell: thousands of search results at once would be thousands of cells.
    if (above || !animated || std::abs(growth) > height()) {
        release(leaving);
        return stackSlots(above ? growth : 0);
    }
    if (leaving)
        leaving->setZ(-1);
    // Inserting 2 rows of 50 at slot 5 gives first 7 and distance -100: the later rows start where
    // they stood and slide down while slots 5 and 6 fade in. Deleting one row of 50 gives first 5
    // and distance 50.
    shift_ = {at + std::max(0, change), -growth, std::max(0, change), leaving, 1};
    stackSlots();
    const auto step = [this](double progress) {
        shift_.remaining = 1 - progress;
        if (shift_.fadingOut)
            shift_.fadingOut->setOpacity(shift_.remaining);
        stackSlots();
    };
    Animation::tween(shifting_, Motion::move, step, [this] { finishShift(); });
}

void TableView::finishShift()
{
    shifting_.renewLifetime();
    // An empty shift makes the loop and the release below do nothing, so callers need not check
    // whether one is under way.
    const Shift ended = std::exchange(shift_, {});
    // placeView sets the opacity just for slots within the shift. Once that is cleared, a new row
    // cut short halfway would stay half transparent.
    for (int slot = ended.first - ended.fadingIn; slot < ended.first; ++slot) {
        if (const auto found = shown_.find(slot); found != shown_.end() && found->second)
            found->second->setOpacity(1);
    }
    release(ended.fadingOut);
    setNeedsLayout();
}

void TableView::setTableHeaderView(View* header)
{
    replaceEdgeView(header_, header);
}

void TableView::setTableFooterView(View* footer)
{
    replaceEdgeView(footer_, footer);
}

// The former one is only taken out: callers swap between a few that they keep.
void TableView::replaceEdgeView(QPointer<View>& place, View* view)
{
    // Setting the same view again skips the removal but still restacks, which is how a new height
    // is taken up.
    if (place && place != view)
        place->removeFromSuperview();
    place = view;
    if (view && view->superview() != content())
        content()->addSubview(view);
    stackSlots();
}

void TableView::updateLetterIndex()
{
    const QStringList titles = delegate_ ? delegate_->sectionIndexTitles(*this) : QStringList();
    if (!letters_ && !titles.isEmpty()) {
        letters_ = add<LetterIndex>([this](int index) {
            const int section = delegate_->sectionForIndexTitle(*this, index);
            // The delegate's answer is checked, as it may name a section that is not there.
            if (section >= 0 && section < numberOfSections())
                setContentOffset({0, slots_[sectionStarts_[section]].top});
        });
    }
    if (letters_) {
        letters_->setTitles(titles);
        showsScrollIndicator = titles.isEmpty();
    }
}

// ---- The views of the rows

void TableView::layoutSubviews()
{
    // Comes first because it may reload, and the footer below is placed by the slots that this
    // yields.
    showSlotsInSight();
    if (header_)
        header_->setFrame(0, 0, width(), header_->frame().height());
    if (footer_) {
        const double top = !slots_.empty() ? slots_.back().bottom() : header_ ? header_->frame().height() : 0;
        footer_->setFrame(0, Metric::snapped(top + shift_.distance * shift_.remaining), width(),
                          footer_->frame().height());
    }
    if (letters_)
        letters_->setFrame(width() - LetterIndex::kColumnWidth, 0, LetterIndex::kColumnWidth, height());
}

void TableView::showSlotsInSight()
{
    // A delegate that is being asked for a cell may call cellForRow, which leads back here.
    if (showingSlots_)
        return;
    if (!loaded_)
        reloadData();
    const QScopedValueRollback guard(showingSlots_, true);

    // During a shift a row can stand this far from its slot, so slots just outside the visible
    // part may still show.
    const double slack = std::abs(shift_.distance);
    const double bottom = visibleRect().bottom() + slack;
    std::vector<int> wanted;
    for (int slot = slotAt(visibleRect().top() - slack); slot < std::ssize(slots_) && slots_[slot].top < bottom;
         ++slot) {
        // The section's header may have scrolled out, yet it is held at the top. With starts {0,
        // 3} and slot 5 first in sight, the list begins 3, 5. Adding the header first also keeps
        // the list ascending, as the binary search below requires.
        const int header = sectionStarts_[slots_[slot].path.section];
        if (wanted.empty() && header != slot && slots_[header].height > 0)
            wanted.push_back(header);
        if (slots_[slot].height > 0)
            wanted.push_back(slot);
    }

    std::erase_if(shown_, [&](const auto& entry) {
        const auto& [slot, view] = entry;
        // Its screen may have deleted a cell meanwhile, or placed it elsewhere.
        if (!view || view->superview() != content())
            return true;
        // A cell that a screen owns keeps its slot out of sight, so it is neither released nor
        // asked for again.
        if (std::ranges::binary_search(wanted, slot) || (isKept(view) && !slots_[slot].isHeader()))
            return false;
        if (deleting_ == slots_[slot].path)
            deleting_.reset();
        release(view);
        return true;
    });

    const int generation = generation_;
    for (const int slot : wanted) {
        if (shown_.contains(slot))
            continue;
        View* view = makeView(slot);
        // The delegate changed the slots while making the cell, so the remaining numbers mean
        // nothing now. The new view is let go and another pass starts afresh.
        if (generation != generation_) {
            release(view);
            return setNeedsLayout();
        }
        if (view) {
            // A delegate may hand out its own cell for a different row than before; one view must
            // not stand under two slots.
            std::erase_if(shown_, [view](const auto& entry) { return entry.second == view; });
            shown_[slot] = view;
        }
    }

    View* above = nullptr;
    for (const auto& [slot, view] : shown_) {
        placeView(slot, view);
        // Tab and screen readers go by the order of the children.
        if (above)
            view->stackAfter(above);
        above = view;
    }
    updateHighlights();
}

View* TableView::makeView(int slot)
{
    const IndexPath path = slots_[slot].path;
    View* view = nullptr;
    if (path.row >= 0) {
        TableViewCell* cell = delegate_->cellForRow(*this, path);
        if (cell) {
            cell->setSeparator(separatorColor_, separatorInset_);
            // The order matters: putDeleteButtonAway hides the button only when nothing of it is
            // revealed.
            cell->revealDelete(0);
            cell->putDeleteButtonAway();
            cell->setNeedsLayout();
        }
        view = cell;
    } else if (view = delegate_->viewForHeader(*this, path.section); !view) {
        const QString title = delegate_->titleForHeader(*this, path.section);
        if (title.isEmpty())
            return nullptr;
        auto* strip = pool_.take<TitleStrip>({});
        strip->title->setText(title);
        view = strip;
    }
    if (!view)
        return nullptr;
    // The delegate may return the very cell that is fading out. Left in the shift, it would go on
    // fading and be released at the end, though it now shows a row.
    if (shift_.fadingOut == view)
        shift_.fadingOut = nullptr;
    if (view->superview() != content())
        content()->addSubview(view);
    // Undoes what an earlier use may have left behind: release disables a parked cell, and a
    // deletion lowers its opacity and its Z.
    view->setHidden(false);
    view->setOpacity(1);
    view->QQuickItem::setEnabled(true);
    view->setZ(path.row < 0 ? kHeaderZ : 0);
    return view;
}

void TableView::placeView(int index, View* view)
{
    const Slot& slot = slots_[index];
    double top = slot.top + (index >= shift_.first ? shift_.distance * shift_.remaining : 0);
    if (slot.isHeader()) {
        // A header of 24 at 100 whose section ends at 400 has 376 as its lowest place. An offset
        // of 50 leaves it at 100, 200 holds it at 200, and at 390 it stays at 376, pushed out by
        // its section's end.
        const double lowest = slots_[sectionEnd(slot.path.section) - 1].bottom() - slot.height;
        top = std::max(top, std::min(contentOffset().y(), lowest));
    } else if (index < shift_.first && index >= shift_.first - shift_.fadingIn) {
        view->setOpacity(1 - shift_.remaining);
    }
    // Past any animation that happens to be under way around the table: rows never fly in from where a cell last was.
    // It ends where the next one begins, in whole pixels: a line along its lower edge would else be under that one.
    const double snappedTop = Metric::snapped(top);
    // A screen's own cell whose row has shrunk to height 0 is still in the map, and waits out of
    // sight here.
    view->setPosition({slot.height > 0 ? 0 : kParkingX, snappedTop});
    view->setSize({width(), Metric::snapped(top + slot.height) - snappedTop});
}

bool TableView::isKept(const View* view) const
{
    // The superview says where a view is drawn, the parent who owns it. An owner other than the
    // content means that the table must not dispose of the view.
    return view->parent() != content();
}

void TableView::keepInWindow(TableViewCell* cell)
{
    if (cell->superview() == content())
        return;
    content()->addSubview(cell);
    // Gives the parked cell the table's width, so that its content is laid out at the size it will
    // have in its row. It stays disabled until makeView takes it.
    cell->setWidth(width());
    cell->setX(kParkingX);
    cell->QQuickItem::setEnabled(false);
}

void TableView::release(View* view)
{
    // A view that its screen has meanwhile placed elsewhere is left alone. The entry in the map is
    // the caller's to remove.
    if (!view || view->superview() != content())
        return;
    if (pool_.made(view)) {
        pool_.putBack(view);
    } else if (!isKept(view)) {
        view->dispose();
    } else if (dynamic_cast<TableViewCell*>(view)) {
        view->setX(kParkingX);
        view->setOpacity(1);
        view->QQuickItem::setEnabled(false);
    } else {
        view->removeFromSuperview();
    }
}

// From the bottom up, so that each row gets its former cell again and what has not changed is not drawn anew.
void TableView::releaseAll()
{
    const auto views = std::exchange(shown_, {});
    for (auto entry = views.rbegin(); entry != views.rend(); ++entry)
        release(entry->second);
    setNeedsLayout();
}
