/*
 * Keeps the place that the last jump left and brings remembered places up to date when their
 * section is measured in another size. leave() notes the page before a jump and goBack() hands it
 * out once. findIn() gathers the outdated places of a loaded section, asks its document for their
 * present pages, stores the answers and then calls the continuation.
 */
#include "reader/paging/RememberedPlaces.h"

#include "reader/section/NRBookSectionView.h"
#include "readermodel/NRBookInfo.h"

void RememberedPlaces::leave(const NRBookSectionView& shown, bool forHit)
{
    // The flag is always updated, but only a hit that follows another hit returns here, so the
    // place before the first one is kept.
    if (std::exchange(isLookingAtHits_, forHit) && forHit)
        return;
    if (!shown.section())
        return;
    left_ = BookPosition{.chapterId = shown.section()->parentId,
                         .sectionId = shown.section()->id,
                         .portraitPage = shown.currentPage(),
                         .fontSize = shown.layout().fontSize};
    book_.book().toStoredForm(*left_);
    canGoBack_ = true;
}

std::optional<BookPosition> RememberedPlaces::goBack()
{
    // Going back ends the series of hits, so the next one notes its starting page again.
    isLookingAtHits_ = false;
    return std::exchange(canGoBack_, false) ? left_ : std::nullopt;
}

void RememberedPlaces::findIn(NRBookSectionView& view, std::function<void()> then)
{
    const std::vector<BookPosition> places = placesToFindIn(view);
    // With nothing to look up, the continuation runs before this call returns.
    if (places.empty())
        return then();
    QJsonArray pages;
    for (const BookPosition& place : places)
        pages.append(QJsonArray{place.fontSize, place.sectionId, place.portraitPage});
    const auto take = [this, places, fontSize = view.layout().fontSize, then = std::move(then)](const QJsonValue& now) {
        // Answers are matched to places by index. One that is not a number leaves its place as it
        // was stored.
        for (size_t index = 0; index < places.size(); ++index) {
            if (const QJsonValue page = now[int(index)]; page.isDouble())
                book_.book().setPageFound(places[index], fontSize, page.toInt());
        }
        then();
    };
    // The list is wrapped once more, so that the script gets it as a single argument.
    QJsonArray arguments;
    arguments.append(pages);
    view.document().ask(&view, "pagesNow", arguments, take);
}

std::vector<BookPosition> RememberedPlaces::placesToFindIn(const NRBookSectionView& view) const
{
    std::vector<BookPosition> places;
    if (view.hasFailed())
        return places;
    const auto add = [&](const BookPosition& place) {
        // A stored place names an original section; it belongs to this view if that is mapped to
        // the section loaded here.
        const Section* original = book_.originalSectionWithSectionId(place.sectionId);
        if (original && original->mappingId == view.section()->id &&
            book_.book().isPageToBeFound(place, view.layout().fontSize))
            places.push_back(place);
    };
    if (left_)
        add(*left_);
    if (const auto reading = book_.book().storedReadInfo())
        add(*reading);
    for (const Bookmark& bookmark : book_.book().storedBookmarks())
        add(bookmark);
    return places;
}
