/*
 * Manages two section views that trade roles: one is on show, the other loads a section aside or
 * stands next to the page being dragged. viewFor() finds or loads a section, exchange() swaps the
 * roles, and placeSpare() has to follow each change of role, content or overscroll to put the
 * spare view where it belongs. Preloading chooses a neighbour and turns it to the page that faces
 * the one on show.
 */
#include "reader/paging/SectionViews.h"

#include "readermodel/NRBookInfo.h"

namespace {

/// Far aside a page goes on laying out and drawing, which a hidden one would not.
constexpr double kParkingPlace = -5000;
/// A neighbour is loaded within so many pages of it, and in a long section from the middle on. The pages around the
/// middle belong to neither side, or going to and fro there would load both by turns.
constexpr int kNear = 5;
constexpr int kAroundMiddle = 3;

} // namespace

SectionViews::SectionViews(View& host, NRBookInfo& book, NRBookSectionViewDelegate& delegate,
                           SectionActionDelegate& actions)
    : host_(host), book_(book), views_{host.add<NRBookSectionView>(book, delegate, actions, 0),
                                       host.add<NRBookSectionView>(book, delegate, actions, 1)}
{
    placeSpare();
}

const Section* SectionViews::neighbourOf(const Section* section, int direction) const
{
    // Callers take null as the end of the book.
    return section ? book_.sectionWithSectionIndex(book_.sectionIndexOfSection(section) + direction) : nullptr;
}

NRBookSectionView& SectionViews::viewFor(const Section& section)
{
    const PageLayout layout = NRBookInfo::currentLayout();
    // Section and layout must both match; a view laid out in another size does not count.
    // Otherwise the spare view gives up its content, while the page on show stays untouched.
    for (NRBookSectionView* view : views_) {
        if (view->shows(&section, layout))
            return *view;
    }
    unvisiable().loadSection(section, layout);
    placeSpare();
    return unvisiable();
}

void SectionViews::exchange()
{
    // Only the pointers are swapped, so a reference to either view still means the same view. The
    // new one takes over the parent of the former before placeSpare() moves that to the host.
    std::swap(views_[0], views_[1]);
    visiable().setParentItem(unvisiable().superview());
    visiable().setOrigin({0, 0});
    visiable().setAlpha(1);
    visiable().userInteractionEnabled = true;

    unvisiable().putAway();
    placeSpare();
}

void SectionViews::placeSpare()
{
    NRBookSectionView& spare = unvisiable();
    const double overscroll = visiable().overscroll();
    const int direction = overscroll > 0 ? 1 : -1;
    // The spare view stands beside the page only if it is loaded, in the current layout, and
    // turned to the edge that faces the drag. With a width of 400, an overscroll of 100 puts it at
    // 300, and -100 puts it at -300.
    const bool isBeside = overscroll != 0 && !spare.isLoading() &&
                          spare.shows(neighbourOf(visiable().section(), direction), NRBookInfo::currentLayout()) &&
                          (direction > 0 ? spare.isFirstPageInWebSection() : spare.isLastPageInWebSection());
    if (spare.superview() != &host_)
        host_.addSubview(&spare);
    spare.setOrigin({isBeside ? direction * spare.width() - Metric::snapped(overscroll) : kParkingPlace, 0});
    spare.setAlpha(isBeside ? 1 : 0);
    spare.userInteractionEnabled = false;
}

void SectionViews::preLoad(bool isLastDirectionToFront)
{
    const NRBookSectionView& shown = visiable();
    // In a section of 40 pages the reach is 20 - 3 = 17: pages 0 to 16 load the section before, 23
    // to 39 the next, and those between load nothing. With 10 pages the reach is 5, which leaves
    // no gap.
    const int reach = std::max(kNear, shown.numberOfPages() / 2 - kAroundMiddle);
    const auto distanceTo = [&](int direction) {
        const int pages = direction < 0 ? shown.currentPage() : shown.numberOfPages() - 1 - shown.currentPage();
        // A missing neighbour counts as just out of reach, so it never passes the test below.
        return neighbourOf(shown.section(), direction) ? pages : reach;
    };
    const int heading = isLastDirectionToFront ? -1 : 1;
    // At equal distance the direction of reading wins.
    const int direction = distanceTo(-heading) < distanceTo(heading) ? -heading : heading;
    if (distanceTo(direction) < reach)
        prepareNeighbour(direction);
}

void SectionViews::prepareNeighbour(int direction)
{
    const Section* neighbour = neighbourOf(visiable().section(), direction);
    if (!neighbour)
        return;
    NRBookSectionView& view = viewFor(*neighbour);
    const int edge = direction > 0 ? 0 : view.numberOfPages() - 1;
    // A view that is still loading has no reliable last page; the end of its load leads to another
    // preload, which can set it then.
    if (!view.isLoading() && view.currentPage() != edge)
        view.setCurrentPage(edge);
}
