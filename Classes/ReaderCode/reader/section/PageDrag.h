#pragma once

/// Judges a drag along a row of pages. It turns one page at most: if it has gone more than a tenth of the page's width,
/// and has not come back more than a few points from its furthest.
class PageDrag {
public:
    explicit PageDrag(double pageWidth) : threshold_(pageWidth / 10) {}

    /// `way` is measured from the start of the drag, and is positive towards the next page.
    void moveTo(double way);
    /// What letting go now would turn: -1, 0 or 1.
    int step() const { return needFlipPage_ ? direction_ : 0; }

private:
    double threshold_;
    int direction_ = 0;
    bool needFlipPage_ = false;
    /// Where it last changed its mind, or the furthest that it has gone since.
    double topPoint_ = 0;
};
