#pragma once

#include "books/db/MainDB.h"
#include "books/page/SectionPages.h"

class SerialQueue;

/// One copy of a book while somebody reads it: its catalogs, its pages, and the reader's place and marks in it.
///
/// It belongs to the main thread. Everyone who opens the book meanwhile gets the same object, so measured page counts
/// are seen by all at once. For a worker there is pages().
///
/// Places are given and answered as a page inside a combined section. They are stored against original sections, so
/// they survive a change of layout and a new import, and whoever means to come back to a place keeps it in that form.
/// What writes answers whether it did.
class OpenBook : public std::enable_shared_from_this<OpenBook> {
public:
    /// Use DataEngine::openBook().
    OpenBook(QString bookId, CatalogType type, QString folder, MainDB::Catalogs catalogs, MainDB& db,
             SerialQueue& writer);

    const QString& bookId() const { return bookId_; }
    CatalogType type() const { return type_; }
    /// False once the book has been deleted, or replaced by a new import, which must be opened in its place.
    bool isCurrent() const { return edition_.isCurrent(); }

    /// The combined catalog: what the reader loads.
    const BookCatalog& getBookCatalog() const { return map_.combined(); }
    /// The table of contents.
    const BookCatalog& getBookCatalogOriginal() const { return map_.original(); }
    const PageMap& pageMap() const { return map_; }

    /// PageMap::calibratePage(), and stores the result in the background.
    bool calibratePage(const QString& sectionId, int pageCount, const QList<int>& startPages, PageLayout layout);

    /// To be captured by a job on another thread. It keeps the book open.
    std::shared_ptr<const SectionPages> pages() const { return {shared_from_this(), &pages_}; }

    void toStoredForm(BookPosition& position) const;
    /// Fills in the pages of both orientations: a guess until the section has been measured, and the page of another
    /// size found in it. False when the section is gone.
    bool toReadersForm(BookPosition& position, int fontSize) const;
    /// Arithmetic takes a page of another size to about the same words. The reader can find them, and then tells the
    /// page inside the combined section on which the first of them stand.
    bool isPageToBeFound(const BookPosition& stored, int fontSize) const;
    void setPageFound(const BookPosition& stored, int fontSize, int page);
    /// Nothing for a book that has not been read.
    std::optional<BookReadInfo> storedReadInfo() const { return db_.bookReadInfoOfBook(bookId_, marksType()); }
    std::vector<Bookmark> storedBookmarks() const { return db_.bookMarksOfBook(bookId_, marksType()); }

    /// In either form.
    bool saveBookReadInfo(BookReadInfo info);
    /// The start of the book when no position is stored, or its section is gone.
    BookReadInfo getBookReadInfo(PageLayout layout) const;

    /// Replaces a bookmark of the same indexId.
    bool setBookmark(Bookmark bookmark);
    /// In reading order, with the pages of both orientations and the title of their original section.
    std::vector<Bookmark> getBookmarkInBook(PageLayout layout) const;
    /// Those on the screen that shows this page.
    bool deleteBookmark(const QString& sectionId, int page, PageLayout layout);

    /// Replaces a note of the same indexId.
    bool setBookMemo(const BookMemo& memo);
    /// The notes whose section this copy has, in the order of saving.
    std::vector<BookMemo> getBookMemoInBook() const;
    std::vector<BookMemo> getBookMemoInSection(const QString& sectionId) const;
    bool isBookMemoExist(const QString& indexId) const;
    bool deleteBookMemo(const QString& indexId);

private:
    friend class BookMgr;

    CatalogType marksType() const;

    const QString bookId_;
    const CatalogType type_;
    MainDB& db_;
    SerialQueue& writer_;
    Edition edition_;
    PageMap map_;
    const SectionPages pages_;
    /// By original section, portrait page, its size and the size in which it was found.
    std::map<std::tuple<QString, int, int, int>, int> pagesFound_;
    /// Counts calibrations, so that the writer can skip a snapshot when a newer one is waiting.
    std::atomic<int> revision_ = 0;
};
