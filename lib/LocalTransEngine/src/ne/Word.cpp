/*
 * Strips the entity data from words whose numbers are small or simple, so that they go on as plain
 * text.
 */
#include "engine/ne/Word.h"

namespace trans::NE {
namespace {

bool IsSmallNumber(std::string_view value)
{
    // Comparing text is enough, as both sides have two characters: "60" passes, "61" does not.
    return value.size() < 2 || (value.size() == 2 && value <= "60");
}

bool IsSimpleFraction(std::string_view value)
{
    return value.ends_with("/2") || value.ends_with("/3") || value.ends_with("/4");
}

} // namespace

void FilterSmallNumbers(std::vector<Word>& words)
{
    for (Word& word : words) {
        const bool isWhole = word.type == Kind::Integer || word.type == Kind::Ordinal || word.type == Kind::Sequence;
        // Assigning just the surface resets value, type and format to their defaults.
        if ((isWhole && IsSmallNumber(word.value)) || (word.type == Kind::Fraction && IsSimpleFraction(word.value)))
            word = {word.surface};
    }
}

} // namespace trans::NE
