/*
 * Brings one pending destination to the screen in passes through proceed(), which runs again after
 * a load, a script's answer or a crossing into another section. A pass has a fixed order: get the
 * section loaded, resolve the landmark to a page, spend the steps, then show the page. Whatever
 * has to be waited for leaves pending_ in place, so that a later callback can take it up. arrive()
 * clears it and starts the turns that were collected meanwhile.
 */
#include "reader/paging/PageJumps.h"

#include "readermodel/NRBookInfo.h"

void PageJumps::go(Destination destination)
{
    // The anchor outlives only changes of size, so several in a row all look for the same words.
    if (!destination.isAt<Landmark::SameText>())
        anchor_.reset();
    // proceed() may arrive before it returns, which leaves nothing pending and no wait to
    // announce.
    pending_ = std::move(destination);
    proceed();
    if (pending_)
        onWaiting();
}

void PageJumps::turn(int steps, bool slides)
{
    // The pass under way spends the added steps in stepOut(), or arrive() turns them into a new
    // jump.
    if (pending_) {
        pending_->steps += steps;
        return onWaiting();
    }
    views_.visiable().finishSliding();
    go({.section = views_.visiable().section(),
        .page = views_.visiable().currentPage(),
        .steps = steps,
        .slides = slides});
}

void PageJumps::followLayout(PageLayout former)
{
    // A pending jump keeps its own landmark; otherwise the words on show become the landmark. The
    // page is only mapped as a guess: page 3 of a section at offset 40 is book page 43, and if
    // that maps to 60 and the section now starts at 55, the guess is page 5.
    const NRBookSectionView& shown = views_.visiable();
    Destination same = pending_.value_or(Destination{shown.section(), shown.currentPage(), Landmark::SameText()});
    const PageLayout layout = NRBookInfo::currentLayout();
    const int page = same.section->pages(former).offset + same.page;
    same.page = book_.book().pageMap().calculatePageMapping(page, former, layout) - same.section->pages(layout).offset;
    go(same);
}

void PageJumps::sectionDidLoad(const NRBookSectionView& view)
{
    if (pending_ && view.shows(pending_->section, NRBookInfo::currentLayout()))
        proceed();
}

void PageJumps::proceed()
{
    // Ties callbacks to this pass, so that an answer asked for an earlier destination is not
    // applied to the present one.
    waiting_.renewLifetime();
    NRBookSectionView& view = views_.viewFor(*pending_->section);
    if (view.isLoading())
        return;
    // Landmarks go before steps, because the steps count from the page that the landmark resolves
    // to.
    if (!pending_->isAt<std::monostate>())
        return locate(view);
    if (stepOut(view))
        return proceed();

    if (&view == &views_.visiable()) {
        view.setCurrentPage(pending_->page, pending_->slides);
        return arrive();
    }
    // The other view gets its page while it is still aside, and is exchanged only once that page
    // is drawn.
    view.setCurrentPage(pending_->page);
    view.document().whenDrawn(waiting_, [this, &view] { bringIn(view); });
}

void PageJumps::locate(NRBookSectionView& view)
{
    if (const auto* original = std::get_if<Landmark::Original>(&pending_->landmark)) {
        found(view.jsPageIndexForString(original->id) + pageInside(*original));
    } else if (const auto* remembered = std::get_if<Landmark::Remembered>(&pending_->landmark)) {
        // Read only now: against mere estimates, the page may have lain beyond its section.
        BookPosition place = remembered->position;
        found(book_.book().toReadersForm(place, view.layout().fontSize) ? place.portraitPage : 0);
    } else if (const auto* hit = std::get_if<Landmark::Hit>(&pending_->landmark)) {
        view.document().ask(waiting_, "pageOfHit", {hit->order},
                            [this](const QJsonValue& page) { found(page.toInt()); });
    } else if (pending_->isAt<Landmark::SameText>()) {
        locateSameText(view);
    } else {
        found(view.numberOfPages() - 1);
    }
}

int PageJumps::pageInside(const Landmark::Original& place) const
{
    // Scales the page to the measured count: page 3 of 10 in 25 pages gives 3 * 25 / 10 = 7. The
    // last page is a case of its own, since 9 * 25 / 10 = 22 would miss page 24. An unknown
    // section gives 0.
    const Section* original = book_.originalSectionWithSectionId(place.id);
    const int count = original ? original->pages(NRBookInfo::currentLayout()).count : 0;
    const bool isLast = place.outOf > 1 && place.page == place.outOf - 1;
    return isLast ? std::max(count - 1, 0) : place.page * count / place.outOf;
}

void PageJumps::locateSameText(NRBookSectionView& view)
{
    if (anchor_) {
        return view.document().ask(waiting_, "pageOfPlace", {*anchor_},
                                   [this](const QJsonValue& page) { found(page.toInt(pending_->page)); });
    }
    // Without an anchor two answers are needed: the view on show names the place at its top, then
    // proceed() comes back here to ask the new layout for its page. Without a usable place, the
    // guess stands.
    NRBookSectionView& shown = views_.visiable();
    shown.document().ask(waiting_, "placeOfPage", {shown.currentPage()}, [this](const QJsonValue& place) {
        if (!place.isDouble())
            return found(pending_->page);
        anchor_ = place.toInt();
        proceed();
    });
}

void PageJumps::found(int page)
{
    pending_->page = page;
    pending_->landmark = {};
    proceed();
}

bool PageJumps::stepOut(const NRBookSectionView& view)
{
    // With 10 pages, 4 steps from page 8 reach 12, which is 3 beyond page 9. Crossing uses one, so
    // the next section starts at page 0 with 2 steps left. At either end of the book the surplus
    // is dropped and the edge page stays.
    const int last = view.numberOfPages() - 1;
    const int steps = std::exchange(pending_->steps, 0);
    const int page = std::clamp(pending_->page, 0, last) + steps;
    pending_->page = std::clamp(page, 0, last);
    if (steps != 0)
        anchor_.reset();

    const int beyond = page - pending_->page;
    const Section* neighbour = beyond == 0 ? nullptr : views_.neighbourOf(pending_->section, beyond > 0 ? 1 : -1);
    if (!neighbour)
        return false;
    pending_->section = neighbour;
    pending_->steps = beyond > 0 ? beyond - 1 : beyond + 1;
    pending_->page = beyond > 0 ? 0 : neighbour->pages(NRBookInfo::currentLayout()).count - 1;
    // The neighbour's page count may still be an estimate, so its last page is looked up again
    // after loading.
    if (beyond < 0)
        pending_->landmark = Landmark::LastPage();
    return true;
}

void PageJumps::bringIn(NRBookSectionView& view)
{
    const NRBookSectionView& former = views_.visiable();
    const int direction = view.section() == views_.neighbourOf(former.section(), 1) ? 1 : -1;
    const bool slides = pending_->slides && view.section() == views_.neighbourOf(former.section(), direction);
    // Measured before the exchange, which puts the former view away. What has already been dragged
    // is deducted: a width of 400 and an overscroll of 100 leave 300.
    const double distance = direction * Metric::screenWidth - former.overscroll();
    views_.exchange();
    if (slides)
        view.slideIn(distance);
    arrive();
}

/// Turns that were asked for while the page was being drawn follow from it.
void PageJumps::arrive()
{
    // Cleared first, or turn() would add the steps to this jump instead of starting one from the
    // page now shown.
    const Destination reached = *std::exchange(pending_, std::nullopt);
    if (reached.steps != 0)
        turn(reached.steps, reached.slides);
    if (!pending_)
        onArrived();
}
