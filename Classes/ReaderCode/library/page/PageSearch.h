#pragma once

#include "books/catalog/PageMap.h"
#include "books/model/BookSearchResult.h"

/// What finds a keyword in a text node, for QRegularExpression and for the page's own script. A blank in it stands for
/// any run of them between two words, since a page's source breaks its lines anywhere.
QString searchPattern(const QString& keyword);

/// Finds a keyword in the page of a combined section.
///
/// Whatever marks the hits in the page must count them the same way, or BookSearchResult::order leads to the wrong
/// one: by `searchPattern`, no overlap, inside one text node of the body, and never inside `script, style, svg, math,
/// rp, [hidden]`.
std::vector<BookSearchResult> searchPage(const QByteArray& html, const QString& keyword, const Section& section,
                                         const PageMap& map);
