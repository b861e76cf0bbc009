#pragma once

#include "books/model/BookCatalog.h"

#include <QHash>

/// A page, counted from the start of its section.
struct SectionPage {
    const Section* section;
    int page;
};

/// The two catalogs of a book and the arithmetic between them: the original one is its table of contents, the combined
/// one the web pages that the reader loads. A value: a copy is a snapshot for another thread.
///
/// Sections stay where they are for as long as the map lives; only their page counts change.
class PageMap {
public:
    PageMap(BookCatalog original, BookCatalog combined);

    const BookCatalog& original() const { return original_; }
    const BookCatalog& combined() const { return combined_; }

    /// Null when there is none.
    const Section* searchSection(const QString& sectionId) const;
    const Section* searchSectionOriginal(const QString& originalId) const;
    std::vector<const Section*> originalSectionsOf(const Section& combined) const;

    /// The combined section that holds a book page.
    std::optional<SectionPage> searchSectionWithPage(int bookPage, PageLayout layout) const;
    std::optional<SectionPage> searchOriginalSectionWithPage(int bookPage, PageLayout layout) const;

    /// The same page as the other catalog counts it. A page beyond its section means the section's last.
    std::optional<SectionPage> getOriginalSectionFromMappingSection(const QString& sectionId, int page,
                                                                    PageLayout layout) const;
    std::optional<SectionPage> getMappingSectionFromOriginalSection(const QString& originalId, int page,
                                                                    PageLayout layout) const;

    /// The book page that shows in layout `to` what `bookPage` shows in `from`: as far into the same original section.
    int calculatePageMapping(int bookPage, PageLayout from, PageLayout to) const;

    /// The first book page of the next section that can be read; the last of the one before.
    std::optional<int> getAvailablePageAfterOriginalSection(const QString& originalId, PageLayout layout) const;
    std::optional<int> getAvailablePageBeforeOriginalSection(const QString& originalId, PageLayout layout) const;

    /// Takes in what the reader measured in a combined section: its page count, and the page inside it on which each
    /// of its originalIds begins. Answers whether anything changed; figures that cannot be true change nothing.
    bool calibratePage(const QString& sectionId, int pageCount, const QList<int>& startPages, PageLayout layout);

private:
    /// Chapter and section numbers by id, which unlike pointers survive a copy.
    using Index = QHash<QString, std::pair<int, int>>;

    BookCatalog original_;
    BookCatalog combined_;
    Index originalIndex_;
    Index combinedIndex_;
};
