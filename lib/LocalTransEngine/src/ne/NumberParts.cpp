/*
 * Splits a numeric string into sign, whole digits and decimals, and moves its decimal point to the
 * left.
 */
#include "engine/ne/NumberParts.h"

#include "engine/numbers/Decimal.h"
#include "engine/text/Characters.h"

namespace trans::NE {

NumberParts::NumberParts(std::string_view value) : negative(value.starts_with('-'))
{
    value.remove_prefix(negative ? 1 : 0);
    const size_t point = CountDigits(value, 0);
    if (At(value, point) == '.')
        decimals = value.substr(point + 1, CountDigits(value, point + 1));
    // The parts must use up the text, or whole stays empty: for "12.5", 2 + 1 + 1 is its size 4.
    if (point == value.size() || (value[point] == '.' && point + 1 + decimals.size() == value.size()))
        whole = value.substr(0, point);
}

std::string NumberParts::dividedByPowerOfTen(size_t exponent) const
{
    // "-12.5" by 1: "125" gets its point at 2 - 1, which gives "-1.25".
    const std::string digits = std::string(whole).append(decimals).insert(whole.size() - exponent, ".");
    return (negative ? "-" : "") + Decimal(digits).toString();
}

} // namespace trans::NE
