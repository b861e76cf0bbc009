#pragma once

#include "camera/recognition/Recogniser.h"
#include "lookup/KLDictWord.h"

#include <optional>

/// From the part of a camera picture that was aimed at to the entry of the word at its centre. Slow: for a worker.
namespace WordReader {

/// As printed; empty when there is none, or when the reading is in doubt.
QString wordAtCentre(Recogniser& recogniser, const QImage& wordBox);

/// The built-in dictionary's entry for a word as printed, if it has more than two letters. None for a half that ends in
/// a hyphen.
std::optional<KLDictWord> entryFor(const QString& printed);

} // namespace WordReader
