#pragma once

#include "reader/section/NRBookSectionView.h"

/// The two section views that serve a whole book. One is on show; the other gets the next section ready out of sight,
/// and comes in beside the first when that is moved beyond its ends.
class SectionViews {
public:
    /// `host` owns them, and holds the one that is not on show.
    SectionViews(View& host, NRBookInfo& book, NRBookSectionViewDelegate& delegate, SectionActionDelegate& actions);

    NRBookSectionView& visiable() const { return *views_[0]; }
    NRBookSectionView& unvisiable() const { return *views_[1]; }
    std::array<NRBookSectionView*, 2> both() const { return views_; }

    /// The section before (-1) or after (1) another; null at the ends of the book.
    const Section* neighbourOf(const Section* section, int direction) const;
    /// The view that has the section in the reader's present layout. If none has, the spare one begins to load it.
    NRBookSectionView& viewFor(const Section& section);

    /// The spare view takes the place of the one on show.
    void exchange();
    /// Keeps the spare view out of sight, or at the edge that the other has uncovered.
    void placeSpare();

    /// Gets the neighbour ready that the reader is near to, or of two the one that they are heading for.
    void preLoad(bool isLastDirectionToFront);
    /// Gets that neighbour ready, on the page that touches the section on show.
    void prepareNeighbour(int direction);

private:
    View& host_;
    NRBookInfo& book_;
    std::array<NRBookSectionView*, 2> views_;
};
