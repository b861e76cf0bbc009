#pragma once

#include <QString>

/// Removes blanks, no-break spaces and asterisks from the start and the end of every title, paragraph and division, so
/// that the styles alone decide the indent.
///
/// Left as they are: the blanks between words, whatever elements stand around them; preformatted text; and a block
/// that holds nothing else, which is an empty line or a "* * *" between two scenes.
QString trimTitleBlank(const QString& html);
