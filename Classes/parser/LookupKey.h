#pragma once

#include <QString>

/// The form under which a word is filed and searched: lower case, without accents on Latin letters or signs that nobody
/// sees, with full-width forms, ligatures and curly apostrophes made plain, and single blanks between words only.
QString lookupKey(QStringView word);
