#pragma once

#include "books/markup/Markup.h"

#include <QByteArrayView>

/// Tells the packaged style sheet which text has no Chinese in it. What a book says of its language cannot: it is
/// often missing or wrong, and a book for learners changes language with every paragraph.
///
/// Such text wants its quotation marks, dashes and dots narrow, which a Chinese font draws a character wide; and its
/// running text wants a ragged edge, since pages cannot hyphenate. The latter holds for a Chinese paragraph with whole
/// phrases of it, too.
namespace LatinText {

/// The attribute for the element's tag, with its leading blank; empty when it needs none.
QByteArrayView markOfElement(MarkupNode element);
/// The same for the whole body of a page.
QByteArrayView markOfPage(MarkupNode body);

} // namespace LatinText
