#include "ui/view/Reach.h"

#include "ui/lists/ScrollView.h"

#include <QQuickWindow>

namespace {

bool scrolls(const View& view)
{
    const auto* list = dynamic_cast<ScrollView*>(view.superview());
    return list && list->content() == &view;
}

/// What is parked lies beyond the edges, of a list's content too.
bool isWithinEdges(const View& view)
{
    const View* around = view.superview();
    while (around->superview() && !around->clip() && !scrolls(*around))
        around = around->superview();
    // One without a size may still carry others.
    const QRectF area({}, view.size().isEmpty() ? QSizeF(1, 1) : view.size());
    return view.mapRectToItem(around, area).intersects(around->bounds());
}

QRectF seenPart(const View& view)
{
    return view.window() ? view.frameInWindow() & QRectF({}, view.window()->size()) : QRectF();
}

/// Whether `view`, or something in it, hides what lies behind it in `area`, or takes its keys and touches.
bool covers(const View& view, const QRectF& area)
{
    if (view.isHidden() || view.alpha() < 1 || !view.frameInWindow().contains(area))
        return false;
    const Backdrop& backdrop = view.backdrop();
    return isQuestion(view) || (backdrop.isPlain() && backdrop.fill.alpha() == 255) ||
           std::ranges::any_of(view.subviews(), [&](const View* inner) { return covers(*inner, area); });
}

} // namespace

bool isReachable(const View& view)
{
    const View* around = view.superview();
    return around ? isReachable(*around) && reachableSubviews(*around).contains(&view) : view.window() != nullptr;
}

QList<View*> reachableSubviews(const View& around)
{
    const QList<View*> backToFront = around.subviews();
    const auto isBehindAnother = [&](const View* view) {
        const QRectF area = seenPart(*view);
        const auto inFront = std::ranges::find(backToFront, view) + 1;
        return !area.isEmpty() &&
               std::any_of(inFront, backToFront.end(), [&](const View* other) { return covers(*other, area); });
    };
    QList<View*> reachable;
    // Not back to front: a list's headers lie in front of its rows, and are read before them.
    for (QQuickItem* item : around.childItems()) {
        const View* view = View::from(item);
        if (view && !view->isHidden() && view->alpha() >= 0.01 && isWithinEdges(*view) && !isBehindAnother(view))
            reachable.append(View::from(item));
    }
    return reachable;
}

bool isInSight(const View& view)
{
    return !seenPart(view).isEmpty();
}

bool isQuestion(const View& view)
{
    // One that is closing takes no touches any more.
    return view.isModal && view.userInteractionEnabled;
}

View* viewAround(QQuickItem* item)
{
    while (item && !View::from(item))
        item = item->parentItem();
    return View::from(item);
}

void moveFocus(QQuickItem& from, bool forward)
{
    const auto isThere = [](QQuickItem* item) {
        const View* view = viewAround(item);
        return view && isReachable(*view);
    };
    QQuickItem* const first = from.nextItemInFocusChain(forward);
    QQuickItem* next = first;
    while (next && !isThere(next)) {
        next = next->nextItemInFocusChain(forward);
        if (next == first)
            return;
    }
    if (next)
        next->forceActiveFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
}
