#pragma once

#include "books/MSSettings.h"
#include "books/OpenBook.h"

class Picture;

/// The open book as the reading screen, its overlay, the contents and the search see it. Main thread only: a worker
/// takes `pages()`, whose catalogs are a copy that never changes.
///
/// Page numbers count through the whole book from 0 unless they are called "inside". Sections stay where they are for
/// as long as the model lives; whatever has no match answers null, -1 or false.
class NRBookInfo {
public:
    /// Null when the library has no such book, or it has no pages.
    static std::unique_ptr<NRBookInfo> open(const QString& bookId, bool isPreview);
    NRBookInfo(std::shared_ptr<OpenBook> book, const Column& entry, bool isPreview);

    /// What page numbers are counted in: the reader's font size, upright.
    static PageLayout currentLayout();

    /// The paper of the chosen theme, to be tiled; the same at night.
    static Picture currentThemeImage();
    /// The name of the picture that lies before the first page and behind the last.
    static QString currentThemeImagePath();
    static QString currentThemeName();
    static QString getThemeName(MSSettings::Theme theme);

    const QString& bookId() const { return book_->bookId(); }
    bool isPreview() const { return isPreview_; }
    /// 0 for running text; 1 and 2 for books with whole-page pictures.
    int bookType() const { return bookType_; }
    bool isLocalColumn() const { return isLocalColumn_; }
    /// For the reader's place, and for setting and deleting bookmarks.
    OpenBook& book() const { return *book_; }
    std::shared_ptr<const SectionPages> pages() const { return book_->pages(); }

    // ---- Structure

    /// What the reader loads, one web page a section.
    const BookCatalog& bookCatalog() const { return book_->getBookCatalog(); }
    /// The table of contents.
    const BookCatalog& originalBookCatalog() const { return book_->getBookCatalogOriginal(); }
    const std::vector<const Section*>& sectionsArray() const { return sections_; }
    const std::vector<const Section*>& originalSectionsArray() const { return originalSections_; }

    const Section* sectionWithSectionIndex(int index) const;
    int sectionIndexOfSection(const Section* section) const;
    const Section* sectionWithSectionId(const QString& sectionId) const;
    const Section* originalSectionWithSectionId(const QString& originalId) const;

    // ---- Nothing calls these four yet

    int sectionIndexOfSectionWithSectionId(const QString& sectionId) const;
    const Chapter* chapterForSectionWithSectionId(const QString& sectionId) const;
    /// The ids of an original section's ancestors and its own, joined by ",".
    QString originTitlePathForSectionWithSectionId(const QString& originalId) const;
    QString originTitlePathForPageIndex(int page, PageLayout layout) const;

    // ---- Pages

    /// -1 for a font size that the book does not know.
    int pageCountForFontSize(PageLayout layout) const;
    const Section* sectionWithPageIndex(int page, PageLayout layout) const;
    const Section* originalSectionWithPageIndex(int page, PageLayout layout) const;

    /// Takes in a measured section: its page count, and the page inside it on which each of its `originalIds` begins.
    /// Answers whether the page map changed; figures that cannot be true change nothing.
    bool updateSectionPagesWithOriginalIds(const QString& sectionId, const QList<int>& pageOffsets,
                                           int sectionPageCount, PageLayout layout);

    /// Reads the section's file. Nothing calls it yet: a search of the whole book calls
    /// `pages()->searchInChapterOrSection` on a worker.
    std::vector<BookSearchResult> searchResultArrayForKeyword(const QString& keyword, const Section& section) const;

    // ---- Bookmarks and notes. What writes answers whether it did.

    /// In reading order.
    std::vector<Bookmark> bookmarksArrayForFontSize(PageLayout layout) const;
    bool isBookmarkEnableInPageIndex(int page, PageLayout layout) const;
    bool isBookmarkEnableInSectionWithSectionId(const QString& sectionId, int pageInside, PageLayout layout) const;

    std::vector<BookMemo> bookMemoArrayWithSectionId(const QString& sectionId) const;
    bool isBookMemoExistedWithIndexId(const QString& indexId) const;
    bool saveBookMemo(const BookMemo& memo);
    bool removeBookMemoWithIndexId(const QString& indexId);

private:
    QString titlePathOf(const Section* original) const;

    const std::shared_ptr<OpenBook> book_;
    const bool isPreview_;
    const int bookType_;
    const bool isLocalColumn_;
    const std::vector<const Section*> sections_;
    const std::vector<const Section*> originalSections_;
};
