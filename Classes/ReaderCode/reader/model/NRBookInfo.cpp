/*
 * Answers questions about one open book by joining its catalogs, its page map and the reader's
 * settings. Opening refuses a book without pages, and construction lays both catalogs out as flat
 * lists of pointers, on which lookups by index and title paths run. Lookups by id or page go to
 * the page map instead, while bookmarks, notes and measured pages are passed on to the shared
 * `OpenBook`. The model's own members are const, so they need no refresh after a write.
 */
#include "readermodel/NRBookInfo.h"

#include "books/DataEngine.h"
#include "ui/view/Picture.h"

namespace {

struct ThemeNames {
    const char* name;
    const char* paper;
};

ThemeNames namesOf(MSSettings::Theme theme)
{
    switch (theme) {
    case MSSettings::Theme::Green: return {"green", "green"};
    case MSSettings::Theme::White: return {"white", "white"};
    case MSSettings::Theme::Pink: return {"pink", "pink"};
    case MSSettings::Theme::Parchment: break;
    }
    // Parchment leaves the switch by `break` and ends here. It is the one theme whose two names
    // differ, so the theme name "default" cannot be used to build the name of a picture.
    return {"default", "yangpi"};
}

QString currentPaper()
{
    return namesOf(MSSettings::valueForBookTheme()).paper;
}

// Keeps addresses, not copies, so the catalog must outlive the list and must not move its
// sections.
std::vector<const Section*> flatten(const BookCatalog& catalog)
{
    std::vector<const Section*> sections;
    for (const Section& section : catalog.sections())
        sections.push_back(&section);
    return sections;
}

const Section* sectionOf(const std::optional<SectionPage>& place)
{
    return place ? place->section : nullptr;
}

} // namespace

std::unique_ptr<NRBookInfo> NRBookInfo::open(const QString& bookId, bool isPreview)
{
    DataEngine& library = DataEngine::sharedInstance();
    // A book without a local entry is not refused here: an empty `Column` stands in, and the
    // opened book decides whether there is something to read.
    const Column entry = library.getColumnFromLocal(bookId).value_or(Column());
    auto book = library.openBook(bookId, isPreview);
    if (!book || !hasPages(book->getBookCatalogOriginal().fileType))
        return nullptr;
    auto info = std::make_unique<NRBookInfo>(std::move(book), entry, isPreview);
    // The flat list exists only once the model is built, so a book without sections is turned away
    // after construction.
    return info->sectionsArray().empty() ? nullptr : std::move(info);
}

// Members are set up in the order of their declaration, so `book_` has to stay declared before the
// two lists, whose catalogs are reached through it.
NRBookInfo::NRBookInfo(std::shared_ptr<OpenBook> book, const Column& entry, bool isPreview)
    : book_(std::move(book)), isPreview_(isPreview), bookType_(entry.roskBook.style),
      isLocalColumn_(entry.isLocalColumn), sections_(flatten(bookCatalog())),
      originalSections_(flatten(originalBookCatalog()))
{
}

PageLayout NRBookInfo::currentLayout()
{
    return {MSSettings::valueForBookFontSize(), Orientation::Portrait};
}

Picture NRBookInfo::currentThemeImage()
{
    return Picture::named("book_theme_" + currentPaper() + "_background");
}

QString NRBookInfo::currentThemeImagePath()
{
    // Night overrides the theme here, unlike in `currentThemeImage`. The green theme gives
    // "book_theme_green_color" by day and "book_theme_dark_color" at night.
    return "book_theme_" + (MSSettings::valueForNight() ? "dark" : currentPaper()) + "_color";
}

QString NRBookInfo::currentThemeName()
{
    return getThemeName(MSSettings::valueForBookTheme());
}

QString NRBookInfo::getThemeName(MSSettings::Theme theme)
{
    return namesOf(theme).name;
}

// ---- Structure

const Section* NRBookInfo::sectionWithSectionIndex(int index) const
{
    return index >= 0 && index < std::ssize(sections_) ? sections_[index] : nullptr;
}

int NRBookInfo::sectionIndexOfSection(const Section* section) const
{
    // Compares addresses, so a copy of a section is not found even if its id is the same. Null is
    // not in the list either and gives -1, which is how an unknown id comes out of
    // `sectionIndexOfSectionWithSectionId`.
    const auto found = std::ranges::find(sections_, section);
    return found == sections_.end() ? -1 : int(found - sections_.begin());
}

int NRBookInfo::sectionIndexOfSectionWithSectionId(const QString& sectionId) const
{
    return sectionIndexOfSection(sectionWithSectionId(sectionId));
}

const Section* NRBookInfo::sectionWithSectionId(const QString& sectionId) const
{
    return book_->pageMap().searchSection(sectionId);
}

const Section* NRBookInfo::originalSectionWithSectionId(const QString& originalId) const
{
    return book_->pageMap().searchSectionOriginal(originalId);
}

const Chapter* NRBookInfo::chapterForSectionWithSectionId(const QString& sectionId) const
{
    for (const Chapter& chapter : bookCatalog().chapters) {
        if (std::ranges::find(chapter.sections, sectionId, &Section::id) != chapter.sections.end())
            return &chapter;
    }
    return nullptr;
}

QString NRBookInfo::originTitlePathForSectionWithSectionId(const QString& originalId) const
{
    return titlePathOf(originalSectionWithSectionId(originalId));
}

QString NRBookInfo::originTitlePathForPageIndex(int page, PageLayout layout) const
{
    // On its side the screen shows two pages at once.
    const int bookPage = layout.orientation == Orientation::Landscape ? 2 * page + 1 : page;
    // Page 3 on its side stands for pages 6 and 7, and the section is looked up by 7, the later
    // one. A preview is not looked up at all and gets the path of the last section.
    return titlePathOf(isPreview_ ? nullptr : originalSectionWithPageIndex(bookPage, layout));
}

/// Null gives the path of the last section.
QString NRBookInfo::titlePathOf(const Section* original) const
{
    std::vector<const Section*> path;
    for (const Section* section : originalSections_) {
        // `path` holds the ancestors still open, with `type` strictly rising. For types 1, 2, 2, 1
        // the second 2 removes the first, and the final 1 removes everything before itself. A
        // section that is not in the list stops nothing, so the loop runs to the end.
        while (!path.empty() && path.back()->type >= section->type)
            path.pop_back();
        path.push_back(section);
        if (section == original)
            break;
    }
    QStringList ids;
    for (const Section* section : path)
        ids.append(section->id);
    return ids.join(',');
}

// ---- Pages

int NRBookInfo::pageCountForFontSize(PageLayout layout) const
{
    const int count = bookCatalog().pageCount(layout);
    return count > 0 ? count : -1;
}

const Section* NRBookInfo::sectionWithPageIndex(int page, PageLayout layout) const
{
    return sectionOf(book_->pageMap().searchSectionWithPage(page, layout));
}

const Section* NRBookInfo::originalSectionWithPageIndex(int page, PageLayout layout) const
{
    return sectionOf(book_->pageMap().searchOriginalSectionWithPage(page, layout));
}

bool NRBookInfo::updateSectionPagesWithOriginalIds(const QString& sectionId, const QList<int>& pageOffsets,
                                                   int sectionPageCount, PageLayout layout)
{
    // The count goes before the offsets here, the reverse of this method's own order. Once this
    // answers true, sections and pages looked up earlier for the layout may no longer hold.
    return book_->calibratePage(sectionId, sectionPageCount, pageOffsets, layout);
}

std::vector<BookSearchResult> NRBookInfo::searchResultArrayForKeyword(const QString& keyword,
                                                                      const Section& section) const
{
    return pages()->searchInChapterOrSection(section.id, keyword);
}

// ---- Bookmarks and notes

std::vector<Bookmark> NRBookInfo::bookmarksArrayForFontSize(PageLayout layout) const
{
    return book_->getBookmarkInBook(layout);
}

bool NRBookInfo::isBookmarkEnableInPageIndex(int page, PageLayout layout) const
{
    // Bookmarks are compared by section and page inside it, so a page of the book is turned into
    // that pair first. A page without a place answers false.
    const auto place = book_->pageMap().searchSectionWithPage(page, layout);
    return place && isBookmarkEnableInSectionWithSectionId(place->section->id, place->page, layout);
}

bool NRBookInfo::isBookmarkEnableInSectionWithSectionId(const QString& sectionId, int pageInside,
                                                        PageLayout layout) const
{
    // Fetches the whole list on each call. The page of a bookmark depends on the orientation, so
    // `pageInside` must be counted in the same `layout`.
    return std::ranges::any_of(bookmarksArrayForFontSize(layout), [&](const Bookmark& bookmark) {
        return bookmark.sectionId == sectionId && bookmark.page(layout.orientation) == pageInside;
    });
}

std::vector<BookMemo> NRBookInfo::bookMemoArrayWithSectionId(const QString& sectionId) const
{
    return book_->getBookMemoInSection(sectionId);
}

bool NRBookInfo::isBookMemoExistedWithIndexId(const QString& indexId) const
{
    return book_->isBookMemoExist(indexId);
}

bool NRBookInfo::saveBookMemo(const BookMemo& memo)
{
    return book_->setBookMemo(memo);
}

bool NRBookInfo::removeBookMemoWithIndexId(const QString& indexId)
{
    return book_->deleteBookMemo(indexId);
}
