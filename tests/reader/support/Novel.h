#pragma once

#include "books/import/ImportResult.h"
#include "samplebooks/SampleEpub.h"

/// Books to read, made on the spot.
namespace novel {

/// About 60 characters that begin with `signOf` the paragraph.
QString paragraph(int chapter, int number);
/// Stands nowhere else in the book.
QString signOf(int chapter, int paragraph);
QString titleOf(int chapter);

/// Chapters count from 1. With 180 paragraphs or more, each is a section of its own.
SampleEpub epub(int chapters, int paragraphs);
/// Without `chapters` it has no headings.
QByteArray text(int chapters, int paragraphs);

/// Puts a file on the shelf and answers its book id.
QString shelve(const QString& fileName, const QByteArray& content, const ImportOptions& options = {});

} // namespace novel
