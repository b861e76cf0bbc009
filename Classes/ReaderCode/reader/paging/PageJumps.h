#pragma once

#include "reader/paging/Destination.h"
#include "reader/paging/SectionViews.h"

/// Takes the reader to a destination. The page on show stays until the new one has been loaded, found and drawn, so
/// no blank or wrong page ever shows between the two.
///
/// One jump is pending at most: a new one replaces it, and turns add to it.
class PageJumps {
public:
    PageJumps(SectionViews& views, NRBookInfo& book) : views_(views), book_(book) {}

    /// The destination has changed and cannot be shown yet.
    std::function<void()> onWaiting;
    std::function<void()> onArrived;

    void go(Destination destination);
    /// From where the reader is, or is going.
    void turn(int steps, bool slides);
    /// To the same words in the layout that has just been set.
    void followLayout(PageLayout former);
    /// Goes on with the pending jump if it was waiting for this view.
    void sectionDidLoad(const NRBookSectionView& view);

    const std::optional<Destination>& pending() const { return pending_; }

private:
    void proceed();
    void locate(NRBookSectionView& view);
    /// Now that the section has been measured.
    int pageInside(const Landmark::Original& place) const;
    void locateSameText(NRBookSectionView& view);
    void found(int page);
    /// False if the steps end inside the section.
    bool stepOut(const NRBookSectionView& view);
    void bringIn(NRBookSectionView& view);
    void arrive();

    SectionViews& views_;
    NRBookInfo& book_;
    std::optional<Destination> pending_;
    /// The place in the text that changes of size hold on to, until the reader moves. Taken anew from each layout, it
    /// would creep towards the start of the book.
    std::optional<int> anchor_;
    /// Of what the pending jump is waiting for.
    Lifetime waiting_;
};
