/*
 * Finds page counts by font size and adds the sections' counts up into book-wide offsets and
 * totals. The counts in the sections are the source; calibrate derives the rest from them, so it
 * has to run again after setPageCount reports a change.
 */
#include "books/model/BookCatalog.h"

#include <algorithm>

namespace {

auto* findPageInfo(auto& pageInfos, int fontSize)
{
    const auto found = std::ranges::find(pageInfos, fontSize, &PageInfo::fontSize);
    return found == pageInfos.end() ? nullptr : &*found;
}

} // namespace

PageRange Section::pages(PageLayout layout) const
{
    const PageInfo* info = findPageInfo(pageInfos, layout.fontSize);
    return info ? info->in(layout.orientation) : PageRange();
}

bool Section::setPageCount(PageLayout layout, int count)
{
    PageInfo* info = findPageInfo(pageInfos, layout.fontSize);
    // Stores the new count and compares the old one with it in one step.
    return info && std::exchange(info->in(layout.orientation).count, count) != count;
}

int BookCatalog::pageCount(PageLayout layout) const
{
    const PageInfo* info = findPageInfo(pageInfos, layout.fontSize);
    return info ? info->in(layout.orientation).count : 0;
}

void BookCatalog::calibrate()
{
    pageInfos.clear();
    for (Section& section : sections()) {
        for (PageInfo& info : section.pageInfos) {
            PageInfo* total = findPageInfo(pageInfos, info.fontSize);
            if (!total)
                total = &pageInfos.emplace_back(PageInfo{.fontSize = info.fontSize});
            for (const Orientation orientation : {Orientation::Portrait, Orientation::Landscape}) {
                // The total so far is where this section starts: counts of 3, 5 and 2 give offsets
                // 0, 3 and 8 and a total of 10.
                info.in(orientation).offset = total->in(orientation).count;
                total->in(orientation).count += info.in(orientation).count;
            }
        }
    }
}
