/*
 * Joins the parts of one grid into a single object and hands each kind of input from the scroll
 * view to the part that deals with it. Each part but the layout gets a reference to this object,
 * and reaches the others, the scroll view and the delegate through it. Swipes go to the pager,
 * pans to the turns, and a slide has the cells placed again.
 */
#pragma once

#include "grid/GridView.h"
#include "grid/cells/CellCache.h"
#include "grid/cells/CellPlacer.h"
#include "grid/cells/GridArranger.h"
#include "grid/cells/GridEditor.h"
#include "grid/cells/GridLayout.h"
#include "grid/paging/GridPager.h"
#include "grid/paging/ScrollViewForGridView_3_0.h"
#include "grid/touch/GridTouches.h"
#include "grid/touch/MoveOverTracker.h"
#include "grid/turn/PageTurnDriver.h"

/// The inside of a GridView, where its roles find each other and its scroll view's input finds them.
class GridRoles : private ScrollViewForGridViewProtocol {
public:
    explicit GridRoles(GridView& view);
    ~GridRoles() override;

    /// The grid's delegate, or one that gives the default answers.
    GridViewProtocol& delegate() const;
    /// Asks the data source.
    int countCells() const;

    GridView& view;
    ScrollViewForGridView_3_0& scroll;
    // The parts are made in this order, so the constructor of one may store the reference but must
    // not call through it to a later one. They go in reverse order, after the destructor's body
    // has deleted the scroll view.
    GridLayout layout;
    GridArranger arranger{*this};
    CellCache cache{*this};
    CellPlacer placer{*this};
    GridEditor editor{*this};
    GridPager pager{*this};
    GridTouches touches{*this};
    MoveOverTracker moveOver{*this};
    PageTurnDriver turns{*this};

private:
    void scrollViewSwipeAction(GridViewProtocol::Swipe direction) override { pager.swipe(direction); }
    void scrollViewPanGesture(const Touch& touch, Gesture::Phase phase) override { turns.followPan(touch, phase); }
    void scrollViewTrackPanGesture(const Touch& touch, Gesture::Phase phase) override { moveOver.follow(touch, phase); }
    void scrollViewLongGesture(const Touch& touch, Gesture::Phase phase) override;
    void scrollViewTapGesture(const Gesture& gesture) override { touches.doubleTap(gesture); }
    void scrollViewTouch(const Touch& touch, Gesture::Phase phase) override { touches.touch(touch.position, phase); }
    bool scrollViewShouldBegin(const Gesture& gesture, const Gesture* longPress) override;
    void scrollViewDidSlide() override { placer.relayoutCells(); }
};
