#pragma once

#include <QString>

#include <functional>

/// From a word as it was printed and read to a head word of the dictionary.
namespace WordRepair {

using IsKnown = std::function<bool(const QString& candidate)>;

/// The text without punctuation.
QString CorrectSymbol2Alpha(QString text);

/// The first that is known of: the text, the text without an inflection, the text with one misread letter put right.
/// When none is, the text.
QString TryDifferentWords(const QString& text, const IsKnown& isKnown);

} // namespace WordRepair
