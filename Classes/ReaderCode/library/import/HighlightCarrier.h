#pragma once

#include "books/page/SectionPages.h"

/// The new section of each highlight that moved to another, by the highlight's id.
using MovedHighlights = QHash<QString, QString>;

/// Brings the highlights of a book into its new edition, except those whose passage is gone.
/// Nothing when a reader's copy cannot be read or written.
std::optional<MovedHighlights> carryHighlights(const QString& formerBook, const BookCatalog& formerOriginal,
                                               const SectionPages& pages);
