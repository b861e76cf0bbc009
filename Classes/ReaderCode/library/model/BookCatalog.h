#pragma once

#include "books/model/Column.h"

#include <QStringList>

#include <ranges>
#include <vector>

/// Which copy of a book is meant. The numbers are stored.
enum class CatalogType { Full = 0, Preview = 1, Trial = 2 };

enum class Orientation { Portrait, Landscape };

/// What page numbers depend on. Each layout numbers the whole book from 0, the same way in both catalogs.
struct PageLayout {
    /// A level from 2 to 6, not a size in points.
    int fontSize = 4;
    Orientation orientation = Orientation::Portrait;

    bool operator==(const PageLayout&) const = default;
};

/// A run of book pages.
struct PageRange {
    int offset = 0;
    int count = 0;

    int end() const { return offset + count; }
    int last() const { return offset + std::max(count - 1, 0); }
    bool contains(int page) const { return offset <= page && page < end(); }
    bool operator==(const PageRange&) const = default;
};

/// The pages of a section, or of a whole book, at one font size.
struct PageInfo {
    int fontSize = 0;
    PageRange portrait;
    PageRange landscape;

    PageRange& in(Orientation orientation) { return orientation == Orientation::Portrait ? portrait : landscape; }
    PageRange in(Orientation orientation) const { return orientation == Orientation::Portrait ? portrait : landscape; }
    bool operator==(const PageInfo&) const = default;
};

/// In an original catalog, an entry of the table of contents or a page file that has none. In a combined catalog, a
/// run of those that the reader loads as one web page.
struct Section {
    static constexpr int kTopLevel = 100;

    /// Unique in its catalog, and without white space.
    QString id;
    QString title;
    /// kTopLevel plus the depth in the table of contents.
    int type = kTopLevel;
    int indexId = 0;
    /// The id of its chapter.
    QString parentId;
    Link sectionLink;
    std::vector<PageInfo> pageInfos;

    /// Its page file, relative to the catalog's localPath; the placeholder page when it is unavailable.
    QString localPath;
    /// Its page file, available or not.
    QString originalLocalPath;
    /// Its page file as the package names it, relative to the catalog's pathForExport.
    QString pathForExport;
    /// The digest of its page file.
    QString md5;
    /// The id of the element at which it begins; empty for the top of the file.
    QString anchor;
    /// It lies in the page file of the section before it.
    bool sameSectionWithLast = false;
    /// It is no entry of its own, but the rest of the one before it, whose long page file has been cut.
    bool continuesLast = false;
    /// Its page file is missing.
    bool unavailable = false;

    /// Original sections only: the combined section that holds it.
    QString mappingId;
    /// Combined sections only: what it holds, in reading order.
    QStringList originalIds;

    // Kept for catalogs that come from the reading service.
    qint64 updated = 0;
    int size = 0;
    QString epubUrl;

    /// Empty for an unknown font size.
    PageRange pages(PageLayout layout) const;
    /// Answers whether that changed anything. The catalog must then be calibrated.
    bool setPageCount(PageLayout layout, int count);
    bool operator==(const Section&) const = default;
};

struct Chapter {
    QString id;
    QString title;
    int indexId = 0;
    std::vector<Section> sections;

    // Kept for catalogs that come from the reading service.
    std::vector<PageInfo> pageInfos;
    Link link;
    QString md5;
    int size = 0;
    QString epubUrl;

    bool operator==(const Chapter&) const = default;
};

/// The structure of a book.
struct BookCatalog {
    std::vector<Chapter> chapters;
    /// The totals.
    std::vector<PageInfo> pageInfos;
    /// The page files of the reading order, relative to pathForExport.
    QStringList spineArray;
    /// The deepest folder that holds all pages, relative to the book's folder; "/" for that folder itself.
    QString localPath;
    /// The folder of the package document.
    QString pathForExport;
    BookFileType fileType = BookFileType::Epub;

    // Kept for catalogs that come from the reading service.
    int version = 0;
    int renderType = 0;
    int reverse = 0;

    /// Every section of every chapter, in reading order.
    auto sections() { return chapters | std::views::transform(&Chapter::sections) | std::views::join; }
    auto sections() const { return chapters | std::views::transform(&Chapter::sections) | std::views::join; }

    /// Of the whole book; 0 for an unknown font size.
    int pageCount(PageLayout layout) const;
    /// Works out the offsets and the totals from the sections' page counts.
    void calibrate();
    bool operator==(const BookCatalog&) const = default;
};
