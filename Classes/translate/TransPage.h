#pragma once

#include "translate/Translation.h"

/// The pages that show a translation. All text in them comes from outside, and is escaped.
namespace TransPage {

/// The translation or the words that say why there is none, then the meanings of a source that is a head word.
QString result(const Translation& translation);

/// The translation alone, as large as its length allows.
QString renderFullscreenHTML(const QString& text);
/// The largest at which the text fits the screen with no word broken; a long text stays legible, and scrolls.
int fullScreenFontSize(const QString& text);

/// The word that a link of the result page stands for, without the punctuation around it. Empty when there is none.
QString wordOfLink(const QString& link);

} // namespace TransPage
