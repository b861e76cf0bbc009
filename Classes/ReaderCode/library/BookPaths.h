#pragma once

#include "books/model/BookCatalog.h"

/// Where the library keeps its files.
namespace BookPaths {

/// Books belong to the device, not to whoever is logged in.
inline const QString kUser = QStringLiteral("anonymous");
/// Stands in for a section whose page file is missing.
inline const QString kPlaceholderPage = QStringLiteral("iphone未下载.html");

QString databasePath();
QString getBooksDir(CatalogType type = CatalogType::Full);
/// For folders on their way into or out of the library.
QString workDir();

/// Whether `name` can only mean one file or folder directly inside another.
bool isPlainName(const QString& name);
/// A book's folder. Nothing for an id that would name another place, which no book may have.
std::optional<QString> getBookUncompressedPath(const QString& bookId, CatalogType type = CatalogType::Full);

/// The name of the page file built for a combined section.
QString builtPageName(const QString& sectionId);
/// The name under which a page is saved once it has been highlighted.
QString readersCopyName(const QString& pageName);
/// Whether a file has a name of either kind.
bool isLibraryPage(const QString& name);

QString templatePage();
/// The placeholder page, and the styles that the reader puts in the place of the template's link.
QString pageResources();

} // namespace BookPaths
