#pragma once

#include "bookslegacy/epub/EpubDocuments.h"

/// Catalogs and shelf entries from the documents as they are written, step by step. Page files are compared as texts
/// and stay unchecked, and ids need not be unique: the import uses ROSKePubParser::makeBookCatalog(), which sees to
/// that.
///
/// Every catalog has one chapter. Nothing calls these functions yet: they make catalogs as older book libraries held
/// them.
namespace Epub {

/// The reading order, without titles.
BookCatalog opfPackage2BookCatalog(const OpfPackage& package);
/// An entry keeps its anchor only behind another of the same file. Nothing without entries.
std::optional<BookCatalog> ncxPackage2BookCatalog(const NcxPackage& ncx);
/// A fragment stays part of the file's name.
BookCatalog nav2BookCatalog(const TocSection& section);

// The reading order, named and split by the table of contents. Entries for other files are left out.
BookCatalog opf_ncx2BookCatalog(const std::optional<NcxPackage>& ncx, const OpfPackage& package);
BookCatalog opf_nav2BookCatalog(const std::optional<TocSection>& section, const OpfPackage& package);

/// Of the last section in that file, or -1.
int getSpineIndexByFileName(const std::vector<Section>& sections, const QString& file);

/// `column` with the package's title, description, author and publisher.
Column tocPackage2Column(const OpfPackage& package, const QString& bookId, Column column = {});
/// The same, and with the cover where it has none, unless that would lie outside the book. `bookDir` is the folder of
/// the package document.
Column ncxPackage2Column(const OpfPackage& package, const QString& bookDir, const QString& bookId, Column column = {});

/// The page files of the reading order; nothing when the spine or the manifest is empty.
std::optional<QStringList> allocMakeOpfSpineArrayByOpf(const OpfPackage& package);
/// The page files of the catalog's first chapter, each once; nothing without a chapter.
std::optional<QStringList> allocMakeOpfSpineArrayByBookCatalog(const BookCatalog& catalog);
inline bool isFileExistInSpine(const QString& file, const QStringList& spine)
{
    return spine.contains(file);
}

} // namespace Epub
