#pragma once

#include "books/epub/OpfPackage.h"
#include "books/model/BookCatalog.h"

/// Reads the documents of an ePub 2 or 3. `path` is where a document lies in the book's folder.
namespace ROSKePubParser {

/// The path of the package document, as "META-INF/container.xml" gives it; empty when it gives none.
QString parseContainerData(const QByteArray& bytes);
/// The files that "META-INF/encryption.xml" lists. Free books list their fonts there.
QSet<QString> parseEncryptionData(const QByteArray& bytes);
OpfPackage parseOpfData(const QByteArray& bytes, const QString& path);
/// The entries in document order, nested ones after their parent.
QList<TocEntry> parseNcxData(const QByteArray& bytes, const QString& path);
QList<TocEntry> parseNavData(const QByteArray& bytes, const QString& path);

/// The reading order, named and split by the table of contents. Entries for pages that are not in it are left out.
BookCatalog makeBookCatalog(const OpfPackage& package, const QList<TocEntry>& contents);

} // namespace ROSKePubParser
