#pragma once

#include "books/BookMgr.h"

/// One copy of a book as it is stored, for tools and for syncing: unlike OpenBook, it maps no pages and caches nothing.
/// Usable on any thread; every call blocks. Where there is no full book, its files are those of the trial copy.
///
/// Nothing calls it yet: it serves books whose catalogs came from the reading service, section by section.
class PlainBook {
public:
    PlainBook(BookMgr& manager, QString bookId, CatalogType type = CatalogType::Full);

    // ---- Files

    /// It has a catalog and a folder.
    bool IsBookExist() const;
    /// It has a catalog, and a document, text or page among its files.
    bool IsBookFromUserExist() const { return hasFileLike({"*.pdf*", "*.doc*", "*.ppt*", "*.txt*", "*.htm*"}); }
    /// It has a catalog, and an ePub among its files.
    bool IsPlainBookExist() const { return hasFileLike({"*.epub"}); }
    /// The file of an original section; nothing for one that is unknown or unavailable.
    std::optional<QString> getBookSectionHtmlFilePathOriginal(const QString& sectionId) const;
    bool IsSectionExist(const QString& sectionId) const;
    bool DeleteSectionFile(const QString& sectionId);
    /// As the ePub's package names it.
    std::optional<QString> getCoverPath() const;
    std::optional<QByteArray> getBookCoverData() const;
    /// The position, bookmarks, notes and shelf entry go with the last copy.
    bool deleteBook();

    // ---- Catalogs. Whoever has the book open must open it again after a change. One whose paths lead out of the
    // book is refused.

    /// The original one.
    std::optional<BookCatalog> getPlainCatalog() const;
    /// As it is given. The book cannot be opened until its sections have been combined.
    bool setPlainCatalog(const BookCatalog& catalog);
    bool combineBookSections();
    /// Prepares what a parser made, combines it and stores both; or, once cancelled, changes nothing.
    bool setCatalogAndCombineWithCancelMark(const BookCatalog& parsed, const std::atomic<bool>& cancelMark);
    /// The combined section after the first one that ends at `bookPage` or later.
    std::optional<QString> getNextSectionIdForThisPage(int bookPage, PageLayout layout) const;

    // ---- Places, in original sections or as a percent alone

    bool setPlainReadInfo(BookReadInfo info);
    std::optional<BookReadInfo> getPlainReadInfo() const;
    bool setBookReadInfoInPercent(float percent) { return setPlainReadInfo({{}, percent}); }
    float getBookReadProcessInPercent() const { return getPlainReadInfo().value_or(BookReadInfo()).percent; }

    bool setPlainMark(Bookmark bookmark, const QString& indexId);
    bool setBookmarkInPercent(float percent, const QString& indexId, const QString& timeString);
    std::vector<Bookmark> getPlainAllMarks() const;
    std::optional<Bookmark> getBookmarkInBookInPercent(float percent) const;
    std::optional<Bookmark> getPlainMarkByPercent(const QString& sectionId, float percent) const;
    /// From every copy.
    bool deletePlainMark(const QString& indexId) { return db_.deleteBookMarkWithId(bookId_, indexId); }

private:
    /// Nothing when it is not there.
    std::optional<QString> folder() const;
    bool hasCatalog(CatalogType type) const;
    bool hasFileLike(const QStringList& patterns) const;
    /// While nobody who has this copy open can write.
    bool change(const std::function<bool()>& work);

    BookMgr& manager_;
    MainDB& db_;
    const QString bookId_;
    const CatalogType type_;
    /// A trial copy shares the full book's places.
    const CatalogType marksType_;
};
