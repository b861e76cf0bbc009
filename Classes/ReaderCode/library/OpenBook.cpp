/*
 * Serves one open copy of a book: it measures pages, and translates places between the form shown
 * and the form stored. What is saved passes through toStoredForm(), which ties a place to an
 * original section, and what is read back passes through toReadersForm(), which finds the combined
 * section and its pages for the font size asked for. Notes need no such translation, as they carry
 * no page. Measured counts change the map at once and reach the database later through the shared
 * writer.
 */
#include "books/OpenBook.h"

#include "core/SerialQueue.h"

namespace {

Orientation other(Orientation orientation)
{
    return orientation == Orientation::Portrait ? Orientation::Landscape : Orientation::Portrait;
}

} // namespace

// pages_ takes both map_ and edition_, so these must stay declared before it.
OpenBook::OpenBook(QString bookId, CatalogType type, QString folder, MainDB::Catalogs catalogs, MainDB& db,
                   SerialQueue& writer)
    : bookId_(std::move(bookId)), type_(type), db_(db), writer_(writer),
      map_(std::move(catalogs.original), std::move(catalogs.combined)), pages_(std::move(folder), map_, edition_)
{
}

bool OpenBook::calibratePage(const QString& sectionId, int pageCount, const QList<int>& startPages, PageLayout layout)
{
    if (!map_.calibratePage(sectionId, pageCount, startPages, layout))
        return false;
    // Holding the book keeps it open until its counts are stored, so nobody reads older ones from the database.
    writer_.post([book = shared_from_this(), revision = ++revision_,
                  snapshot = MainDB::Catalogs{map_.original(), map_.combined()}] {
        // If three calibrations are waiting, revision_ is already 3 when the first job runs, so
        // jobs 1 and 2 do nothing and the third stores everything. The edition check keeps counts
        // of a replaced book from being written over those of its successor.
        if (revision == book->revision_)
            book->edition_.whileCurrent([&] { return book->db_.updateCatalogs(book->bookId_, book->type_, snapshot); });
    });
    return true;
}

/// Whoever buys the book after a trial goes on where they were.
CatalogType OpenBook::marksType() const
{
    return type_ == CatalogType::Trial ? CatalogType::Full : type_;
}

void OpenBook::toStoredForm(BookPosition& position) const
{
    // A place already in stored form is left alone, so callers may pass either form.
    if (position.isOriginalSection)
        return;
    const PageLayout layout = position.layout();
    // This is a reference into the position, so the assignment below changes the stored page
    // itself. The other orientation is set to -1, which leaves one page to go by.
    int& page = position.page(layout.orientation);
    position.page(other(layout.orientation)) = -1;
    const auto original = map_.getOriginalSectionFromMappingSection(position.sectionId, page, layout);
    // Without a matching original section, the place keeps its combined section and page, and
    // toReadersForm() later looks it up as such.
    position.isOriginalSection = original.has_value();
    if (original) {
        position.sectionId = original->section->id;
        page = original->page;
    }
}

bool OpenBook::toReadersForm(BookPosition& position, int fontSize) const
{
    const PageLayout stored = position.layout();
    // Both values are copied, because the loop below overwrites the pages they come from.
    const int page = position.page(stored.orientation);
    const auto place = position.isOriginalSection
                           ? map_.getMappingSectionFromOriginalSection(position.sectionId, page, stored)
                           : SectionPage{map_.searchSection(position.sectionId), page};
    // The mapping answers nothing for a lost section, while the plain search gives a null pointer,
    // so both are tested.
    if (!place || !place->section)
        return false;

    // Page 3 of a section that starts at page 40 is page 43 of the book. If that maps to 66 in a
    // layout where the section runs from 55 to 62, it is clamped to 62 and becomes page 7 within
    // the section.
    const int bookPage = place->section->pages(stored).offset + place->page;
    for (const Orientation orientation : {Orientation::Portrait, Orientation::Landscape}) {
        const PageLayout layout{fontSize, orientation};
        const PageRange pages = place->section->pages(layout);
        // The stored layout needs no mapping, so its page comes back exactly.
        const int moved = layout == stored ? bookPage : map_.calculatePageMapping(bookPage, stored, layout);
        position.page(orientation) = std::clamp(moved, pages.offset, pages.last()) - pages.offset;
    }
    // This lookup needs the stored section id, so it must come before sectionId is replaced below.
    // A page that was really found takes precedence over the calculated one, in portrait alone.
    const auto found = pagesFound_.find({position.sectionId, page, stored.fontSize, fontSize});
    if (found != pagesFound_.end() && stored.orientation == Orientation::Portrait)
        position.portraitPage = found->second;
    position.chapterId = place->section->parentId;
    position.sectionId = place->section->id;
    position.fontSize = fontSize;
    position.isOriginalSection = false;
    return true;
}

bool OpenBook::isPageToBeFound(const BookPosition& stored, int fontSize) const
{
    // A place stored in landscape has -1 as its portrait page and is not searched for. Neither is
    // one of unchanged size, or one found before.
    return stored.isOriginalSection && stored.portraitPage >= 0 && stored.fontSize != fontSize &&
           !pagesFound_.contains({stored.sectionId, stored.portraitPage, stored.fontSize, fontSize});
}

void OpenBook::setPageFound(const BookPosition& stored, int fontSize, int page)
{
    // The key must be built from the stored form, exactly as toReadersForm() builds it, or the
    // page will not be found again.
    pagesFound_[{stored.sectionId, stored.portraitPage, stored.fontSize, fontSize}] = page;
}

bool OpenBook::saveBookReadInfo(BookReadInfo info)
{
    // The info was passed by value, so the caller's own copy keeps its form.
    toStoredForm(info);
    return db_.insertBookReadInfo(bookId_, marksType(), info);
}

BookReadInfo OpenBook::getBookReadInfo(PageLayout layout) const
{
    auto info = storedReadInfo();
    if (!info || !toReadersForm(*info, layout.fontSize)) {
        info = BookReadInfo{{.portraitPage = 0, .landscapePage = 0, .fontSize = layout.fontSize}};
        // Page 0 of the book gives the first section. If there is none, both ids stay empty.
        if (const auto first = map_.searchSectionWithPage(0, layout)) {
            info->chapterId = first->section->parentId;
            info->sectionId = first->section->id;
        }
    }
    // Just the page of the orientation asked for is handed out.
    info->page(other(layout.orientation)) = -1;
    return *info;
}

bool OpenBook::setBookmark(Bookmark bookmark)
{
    toStoredForm(bookmark);
    return db_.insertBookMark(bookId_, marksType(), bookmark);
}

std::vector<Bookmark> OpenBook::getBookmarkInBook(PageLayout layout) const
{
    std::vector<Bookmark> bookmarks;
    for (Bookmark& bookmark : storedBookmarks()) {
        // A bookmark whose section is gone is left out of the list but stays in the database.
        if (!toReadersForm(bookmark, layout.fontSize))
            continue;
        // The title is looked up at the bookmark's page, since one combined section can hold
        // several original ones. Where that title is empty, the saved one remains.
        const auto original =
            map_.getOriginalSectionFromMappingSection(bookmark.sectionId, bookmark.page(layout.orientation), layout);
        if (original && !original->section->title.isEmpty())
            bookmark.title = original->section->title;
        bookmarks.push_back(std::move(bookmark));
    }
    std::ranges::stable_sort(bookmarks, {}, [&](const Bookmark& bookmark) {
        // Sorting goes by the page within the whole book. The section is sure to exist, since
        // bookmarks without one were skipped above; those on the same page keep their stored
        // order.
        return map_.searchSection(bookmark.sectionId)->pages(layout).offset + bookmark.page(layout.orientation);
    });
    return bookmarks;
}

bool OpenBook::deleteBookmark(const QString& sectionId, int page, PageLayout layout)
{
    // In landscape an even page begins a pair, so page 6 covers 6 and 7. An odd page stands for
    // itself.
    const bool twoPages = layout.orientation == Orientation::Landscape && page % 2 == 0;
    const PageRange screen{page, twoPages ? 2 : 1};
    return db_.transaction([&] {
        // The first failed deletion ends the walk and makes the transaction's work report false.
        // No bookmark on the screen counts as success.
        return std::ranges::all_of(getBookmarkInBook(layout), [&](const Bookmark& bookmark) {
            const bool shown = bookmark.sectionId == sectionId && screen.contains(bookmark.page(layout.orientation));
            return !shown || db_.deleteBookMarkWithId(bookId_, bookmark.indexId);
        });
    });
}

bool OpenBook::setBookMemo(const BookMemo& memo)
{
    return db_.insertBookMemo(bookId_, memo);
}

std::vector<BookMemo> OpenBook::getBookMemoInBook() const
{
    std::vector<BookMemo> memos;
    for (BookMemo& memo : db_.bookMemosOfBook(bookId_)) {
        // Notes of a missing section are hidden, not deleted. The chapter is filled in from the
        // present catalog, whatever was saved with the note.
        if (const Section* section = map_.searchSection(memo.sectionId)) {
            memo.chapterId = section->parentId;
            memos.push_back(std::move(memo));
        }
    }
    return memos;
}

std::vector<BookMemo> OpenBook::getBookMemoInSection(const QString& sectionId) const
{
    std::vector<BookMemo> memos = getBookMemoInBook();
    std::erase_if(memos, [&](const BookMemo& memo) { return memo.sectionId != sectionId; });
    return memos;
}

bool OpenBook::isBookMemoExist(const QString& indexId) const
{
    // This asks the database alone, so it is also true for a note that getBookMemoInBook() hides.
    return db_.existBookMemoWithId(bookId_, indexId);
}

bool OpenBook::deleteBookMemo(const QString& indexId)
{
    return db_.deleteBookMemoWithId(bookId_, indexId);
}
