/*
 * Translates pages between a book's original and combined catalogs, and from one layout to
 * another. Within a layout both catalogs number the book's pages alike, so a page crosses over by
 * way of its book page. calibratePage keeps that true: it sets the count of a combined section,
 * splits the same total among its original sections and calibrates both catalogs. Ids are found
 * through indexes built once in the constructor, so sections must not be added, removed or
 * reordered afterwards.
 */
#include "books/catalog/PageMap.h"

#include <algorithm>

namespace {

auto indexOf(const BookCatalog& catalog)
{
    // If an id occurs twice, the later position replaces the earlier one.
    QHash<QString, std::pair<int, int>> index;
    for (int chapter = 0; chapter < std::ssize(catalog.chapters); ++chapter) {
        const std::vector<Section>& sections = catalog.chapters[chapter].sections;
        for (int section = 0; section < std::ssize(sections); ++section)
            index.insert(sections[section].id, {chapter, section});
    }
    return index;
}

auto* find(auto& catalog, const auto& index, const QString& id)
{
    const auto found = index.find(id);
    return found == index.end() ? nullptr : &catalog.chapters[found->first].sections[found->second];
}

std::optional<SectionPage> sectionWithPage(const BookCatalog& catalog, int bookPage, PageLayout layout)
{
    for (const Section& section : catalog.sections()) {
        if (const PageRange pages = section.pages(layout); pages.contains(bookPage))
            return SectionPage{&section, bookPage - pages.offset};
    }
    return std::nullopt;
}

std::optional<SectionPage> samePageIn(const BookCatalog& catalog, const Section* section, int page, PageLayout layout)
{
    if (!section)
        return std::nullopt;
    // With offset 40 and last page 49, page 12 is clamped to 9 and looked up as book page 49.
    const PageRange pages = section->pages(layout);
    return sectionWithPage(catalog, pages.offset + std::clamp(page, 0, pages.last() - pages.offset), layout);
}

/// How far into its section a page lies, from 0 to 100. The first and the last page stay the first and the last.
float percentOf(int page, int count, Orientation orientation)
{
    // Portrait page 3 of 10 gives 3.5 * 100 / 10 = 35, landscape page 4 of 10 gives 50. Page 0 is
    // tested first, so a one-page section counts as its beginning.
    const bool portrait = orientation == Orientation::Portrait;
    if (page == 0)
        return 0;
    if (page >= count - (portrait ? 1 : 2))
        return 100;
    // The middle of what is on the screen: half a page, or the first of two.
    return float((page + (portrait ? 0.5 : 1.0)) * 100 / count);
}

} // namespace

PageMap::PageMap(BookCatalog original, BookCatalog combined)
    : original_(std::move(original)), combined_(std::move(combined)), originalIndex_(indexOf(original_)),
      combinedIndex_(indexOf(combined_))
{
}

const Section* PageMap::searchSection(const QString& sectionId) const
{
    return find(combined_, combinedIndex_, sectionId);
}

const Section* PageMap::searchSectionOriginal(const QString& originalId) const
{
    return find(original_, originalIndex_, originalId);
}

std::vector<const Section*> PageMap::originalSectionsOf(const Section& combined) const
{
    std::vector<const Section*> sections;
    for (const QString& id : combined.originalIds) {
        if (const Section* section = searchSectionOriginal(id))
            sections.push_back(section);
    }
    return sections;
}

std::optional<SectionPage> PageMap::searchSectionWithPage(int bookPage, PageLayout layout) const
{
    return sectionWithPage(combined_, bookPage, layout);
}

std::optional<SectionPage> PageMap::searchOriginalSectionWithPage(int bookPage, PageLayout layout) const
{
    return sectionWithPage(original_, bookPage, layout);
}

std::optional<SectionPage> PageMap::getOriginalSectionFromMappingSection(const QString& sectionId, int page,
                                                                         PageLayout layout) const
{
    return samePageIn(original_, searchSection(sectionId), page, layout);
}

std::optional<SectionPage> PageMap::getMappingSectionFromOriginalSection(const QString& originalId, int page,
                                                                         PageLayout layout) const
{
    return samePageIn(combined_, searchSectionOriginal(originalId), page, layout);
}

int PageMap::calculatePageMapping(int bookPage, PageLayout from, PageLayout to) const
{
    // A page past the end counts as the book's last page.
    auto place = searchOriginalSectionWithPage(std::min(bookPage, original_.pageCount(from) - 1), from);
    if (!place)
        return 0;
    // A section that begins on the right-hand page is what the reader is about to read.
    if (from.orientation == Orientation::Landscape && place->page > 0) {
        // If one section ends on book page 4 and the next begins on 5, page 4 maps to the start of
        // the second. A left-hand page that itself begins a section is kept.
        const auto right = searchOriginalSectionWithPage(bookPage + 1, from);
        if (right && right->section != place->section && right->section->mappingId == place->section->mappingId)
            place = right;
    }
    const float percent = percentOf(place->page, place->section->pages(from).count, from.orientation);
    // At 35 percent, 20 pages from offset 60 give 67. 100 percent would give 80, one past the end,
    // so last() holds it at 79.
    const PageRange target = place->section->pages(to);
    return std::min(target.offset + int(percent * float(target.count) / 100), target.last());
}

std::optional<int> PageMap::getAvailablePageAfterOriginalSection(const QString& originalId, PageLayout layout) const
{
    bool passed = false;
    for (const Section& section : original_.sections()) {
        // The flag is raised after this test, so the named section is never its own successor.
        if (passed && !section.unavailable)
            return section.pages(layout).offset;
        passed |= section.id == originalId;
    }
    return std::nullopt;
}

std::optional<int> PageMap::getAvailablePageBeforeOriginalSection(const QString& originalId, PageLayout layout) const
{
    // Stays empty if no readable section comes before the named one. An unknown id gives nothing,
    // whatever was found on the way.
    std::optional<int> page;
    for (const Section& section : original_.sections()) {
        if (section.id == originalId)
            return page;
        if (!section.unavailable)
            page = section.pages(layout).last();
    }
    return std::nullopt;
}

bool PageMap::calibratePage(const QString& sectionId, int pageCount, const QList<int>& startPages, PageLayout layout)
{
    // All checks come before the first change, so refused figures leave both catalogs as they
    // were.
    Section* const combined = find(combined_, combinedIndex_, sectionId);
    if (!combined || startPages.size() != combined->originalIds.size())
        return false;
    // Every page file begins a page of its own, while any number of sections inside one may share a page.
    const auto files = std::ranges::count(originalSectionsOf(*combined), false, &Section::sameSectionWithLast);
    // At least one page is required even when no original section is found, because the clamp
    // below needs an upper bound of 0 or more.
    if (pageCount < std::max<qsizetype>(files, 1))
        return false;
    if (layout.orientation == Orientation::Landscape)
        pageCount += pageCount % 2;

    // The parts always add up to the whole, or the two catalogs would number the rest of the book differently.
    bool changed = combined->setPageCount(layout, pageCount);
    // The first part begins at 0 whatever startPages[0] says. In landscape, 13 pages become 14,
    // and the starts 0, 5, 9 give parts of 5, 4 and 5.
    int start = 0;
    for (qsizetype index = 0; index < startPages.size(); ++index) {
        const bool last = index + 1 == startPages.size();
        // An end never lies before its start, and the last part keeps at least one page. If two
        // sections start on the same page, the earlier one gets 0 pages.
        const int end = last ? pageCount : std::clamp(startPages[index + 1], start, pageCount - 1);
        if (Section* section = find(original_, originalIndex_, combined->originalIds[index]))
            changed |= section->setPageCount(layout, end - start);
        start = end;
    }
    if (changed) {
        original_.calibrate();
        combined_.calibrate();
    }
    return changed;
}
