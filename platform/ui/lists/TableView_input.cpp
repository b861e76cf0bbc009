#include "ui/lists/TableView.h"

#include "ui/view/Animation.h"
#include "ui/view/ScreenReader.h"

#include <QKeyEvent>

namespace {

/// Points a second at which a short swipe still counts.
constexpr double kSwipeSpeed = 200;

} // namespace

// ---- Choosing a row

void TableView::updateHighlights()
{
    for (const auto& [slot, view] : shown_) {
        if (!view || slots_[slot].isHeader())
            continue;
        auto* cell = static_cast<TableViewCell*>(view.data());
        const bool highlighted = pressed_ == slots_[slot].path || current_ == slots_[slot].path;
        if (cell->isHighlighted() != highlighted)
            cell->setHighlighted(highlighted);
    }
}

void TableView::willBeginDragging()
{
    withdrawDelete(true);
}

bool TableView::touchBegan(const Touch& touch)
{
    if (deleting_) {
        withdrawDelete(true);
        return true;
    }
    const auto row = rowOf(touch.view);
    if (!row || !delegate_->canSelectRow(*this, *row))
        return false;
    pressed_ = row;
    current_.reset();
    updateHighlights();
    return true;
}

void TableView::touchEnded(const Touch& touch)
{
    const auto row = std::exchange(pressed_, {});
    updateHighlights();
    if (row && rectForRow(*row).contains(touch.in(content())))
        delegate_->didSelectRow(*this, *row);
}

void TableView::touchCancelled(const Touch&)
{
    pressed_.reset();
    updateHighlights();
}

void TableView::setCurrentRow(std::optional<IndexPath> row)
{
    withdrawDelete(true);
    current_ = row && slotOf(*row) ? row : std::nullopt;
    if (current_)
        scrollToRow(*current_, ScrollPosition::Nearest);
    updateHighlights();
    if (TableViewCell* cell = current_ && QAccessible::isActive() ? cellForRow(*current_) : nullptr)
        ScreenReader::moveTo(*cell);
}

// Only to a row that is in sight or next to it: a long row that cannot be chosen is scrolled through, not jumped over.
bool TableView::moveCurrentRow(int direction)
{
    const QList<IndexPath> inSight = visibleRows();
    if (inSight.isEmpty())
        return false;
    const bool continues = current_ && inSight.contains(*current_);
    if (!continues && direction < 0 && contentOffset().y() <= minimumOffset().y())
        return false;
    int slot = continues ? *slotOf(*current_) + direction : *slotOf(direction > 0 ? inSight.first() : inSight.last());
    const QRectF reach = visibleRect().adjusted(0, -height() / 2, 0, height() / 2);
    for (; slot >= 0 && slot < std::ssize(slots_); slot += direction) {
        const Slot candidate = slots_[slot];
        if (candidate.top > reach.bottom() || candidate.bottom() < reach.top())
            break;
        if (!candidate.isHeader() && candidate.height > 0 && delegate_->canSelectRow(*this, candidate.path)) {
            setCurrentRow(candidate.path);
            return true;
        }
    }
    return false;
}

bool TableView::keyPressed(const QKeyEvent& key)
{
    if (!delegate_ || (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)))
        return false;
    switch (key.key()) {
    case Qt::Key_Up:
    case Qt::Key_Down: return moveCurrentRow(key.key() == Qt::Key_Up ? -1 : 1) || ScrollView::keyPressed(key);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (deleting_)
            confirmDelete();
        else if (current_)
            delegate_->didSelectRow(*this, *current_);
        else
            return false;
        return true;
    case Qt::Key_Delete: return !key.isAutoRepeat() && deleteByKey();
    case Qt::Key_Escape:
        if (!deleting_)
            return false;
        withdrawDelete(true);
        return true;
    default: return ScrollView::keyPressed(key);
    }
}

// ---- Deleting a row

bool TableView::deleteByKey()
{
    if (deleting_)
        confirmDelete();
    else if (current_ && delegate_->canDeleteRow(*this, *current_))
        offerDelete(*current_);
    else
        return false;
    return true;
}

bool TableView::beginSwipe(const PanGesture& pan)
{
    const auto row = rowOf(pan.touch().view);
    if (!row || (row != deleting_ && (pan.translation().x() > 0 || !delegate_->canDeleteRow(*this, *row))))
        return false;
    if (row != deleting_)
        withdrawDelete(true);
    deleting_ = row;
    shownCell(row)->prepareDeleteButton([this] { confirmDelete(); });
    return true;
}

void TableView::followSwipe(const PanGesture& pan, Gesture::Phase phase)
{
    TableViewCell* cell = shownCell(deleting_);
    if (!cell)
        return;
    constexpr double kFull = TableViewCell::kDeleteButtonWidth;
    if (phase == Gesture::Phase::Began || phase == Gesture::Phase::Changed)
        return cell->revealDelete(std::clamp(cell->revealed_ - pan.step().x(), 0.0, kFull));
    const double speed = -pan.velocity().x();
    const bool opens = std::abs(speed) > kSwipeSpeed ? speed > 0 : cell->revealed_ > kFull / 2;
    if (phase == Gesture::Phase::Ended && opens)
        offerDelete(*deleting_);
    else
        withdrawDelete(true);
}

void TableView::offerDelete(IndexPath row)
{
    TableViewCell* cell = cellForRow(row);
    if (!cell)
        return;
    deleting_ = row;
    cell->prepareDeleteButton([this] { confirmDelete(); });
    Animation::run(cell, Motion::flip, [cell] { cell->revealDelete(TableViewCell::kDeleteButtonWidth); });
}

void TableView::withdrawDelete(bool animated)
{
    if (TableViewCell* cell = shownCell(std::exchange(deleting_, {}))) {
        Animation::runIf(
            animated, cell, Motion::flip, [cell] { cell->revealDelete(0); },
            [cell](bool) { cell->putDeleteButtonAway(); });
    }
}

void TableView::confirmDelete()
{
    const auto row = deleting_;
    if (!row)
        return;
    const bool byKeys = current_ == row;
    withdrawDelete(false);
    const Owner alive(this);
    delegate_->commitDelete(*this, *row);
    if (byKeys && alive.alive() && !current_)
        setCurrentRow(IndexPath{row->section, std::min(row->row, numberOfRows(row->section) - 1)});
}
