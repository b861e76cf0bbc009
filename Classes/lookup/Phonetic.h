#pragma once

#include "lookup/KLDictWord.h"

namespace Phonetic {

/// The signs alone, however the dictionary has labelled or bracketed them.
QString bare(const QString& phonetic);
/// The one that the wordbook keeps: British if there is one.
QString forWordBook(const KLDictWord& word);

} // namespace Phonetic
