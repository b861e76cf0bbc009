#pragma once

#include "books/model/BookCatalog.h"

#include <functional>

class QIODevice;

/// Cuts a plain text of unknown encoding into pages, at its chapter headings and wherever a page grows too long.
namespace txt2epub {

/// Whether the line is one like "第三回 …" or "CHAPTER 3. …".
bool isHeading(QStringView line);

/// Stores a page file; false stops the conversion.
using WritePage = std::function<bool(const QString& name, const QByteArray& html)>;

/// The text is never held whole. Section ids are made from `bookFolder`, where the pages will lie in the end.
/// Nothing when a page could not be written.
std::optional<BookCatalog> convertTxtToEpub(QIODevice& text, const QString& bookId, const QString& bookFolder,
                                            const WritePage& write);

} // namespace txt2epub
