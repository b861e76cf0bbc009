#pragma once

#include "books/catalog/PageMap.h"
#include "books/model/BookSearchResult.h"
#include "books/page/CombinedPage.h"
#include "books/page/Edition.h"

/// The web pages of a book, one for each combined section. Usable on any thread, and meant for a worker: the calls
/// read, build and write files. All of them answer nothing once the book has been replaced or deleted.
class SectionPages {
public:
    /// By the digest of their page file.
    using HighlightedBlocks = QHash<QString, CombinedPage::Highlighted>;

    SectionPages(QString bookFolder, PageMap snapshot, Edition& edition);

    /// All that a page may be allowed to load lies in here.
    const QString& bookFolder() const { return bookFolder_; }
    /// The page counts in it are those of the moment when the book was opened.
    const PageMap& snapshot() const { return map_; }

    /// The file to load for a section: the reader's copy if it has been highlighted, else the built page, which is
    /// written on first use. A damaged copy is put aside, and the page is shown without its highlights. For a book
    /// without pages, the document itself. Nothing when it cannot be written.
    std::optional<QString> getBookSectionHtmlFilePath(const QString& sectionId) const;
    /// The UTF-8 of that page. It writes nothing, so a book can be read on a full disk too.
    std::optional<QByteArray> getBookSectionHtml(const QString& sectionId) const;

    /// Keeps the page with its highlights as the reader's copy. On failure, or when the page lacks a part, the
    /// former copy stays.
    bool saveBookSectionHtml(const QString& sectionId, const QString& html) const;

    /// The hits in document order, by the rule of searchPage().
    std::vector<BookSearchResult> searchInChapterOrSection(const QString& sectionId, const QString& keyword) const;

    /// Builds a page anew, taking what blocks it can from `highlighted`.
    std::optional<QByteArray> combineOneSection(const Section& section,
                                                const HighlightedBlocks& highlighted = {}) const;
    /// Where pages lie and the addresses in them start from.
    QString pageFolder() const;
    QString readersCopyPath(const Section& section) const;

private:
    QString builtPagePath(const Section& section) const;
    std::optional<QString> existingPage(const Section& section) const;

    const QString bookFolder_;
    const PageMap map_;
    Edition& edition_;
};
