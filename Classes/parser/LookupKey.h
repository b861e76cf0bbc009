#pragma once

#include <QString>

/// The form under which a word is filed and searched: lower case, without accents on Latin letters or signs that nobody
/// sees, with full-width forms, ligatures and curly apostrophes made plain, single blanks between words only, and not
/// the dots that say that a phrase goes on.
QString lookupKey(QStringView word);
