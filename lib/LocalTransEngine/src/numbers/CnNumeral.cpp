/*
 * Converts a Chinese numeral to ASCII digits. A text of digits alone is mapped character by
 * character; one with units is fed from left to right into a SpokenNumber, which does the
 * multiplying and adding.
 */
#include "engine/numbers/CnNumeral.h"

#include "engine/numbers/SpokenNumber.h"
#include "engine/text/Characters.h"

#include <algorithm>

namespace trans::CnNumeral {

char digitOf(char32_t c)
{
    // The two strings run in parallel, so 两, at index 4, gives '2' just as 二 does.
    return At(std::string_view("001223456789"), std::u32string_view(U"零〇一二两三四五六七八九").find(c));
}

size_t exponentOf(char32_t c)
{
    switch (c) {
    case U'十': return 1;
    case U'百': return 2;
    case U'千': return 3;
    case U'万': return 4;
    case U'兆': return 6;
    case U'亿': return 8;
    default: return 0;
    }
}

std::optional<std::string> to_digits(std::u32string_view text)
{
    if (text.empty())
        return std::nullopt;
    // Leading zeros survive here, so 零五 gives "05".
    if (std::ranges::all_of(text, digitOf)) {
        std::string digits(text.size(), '0');
        std::ranges::transform(text, digits.begin(), digitOf);
        return digits;
    }

    SpokenNumber number;
    for (size_t i = 0; i < text.size(); ++i) {
        const char digit = digitOf(text[i]);
        const char32_t before = At(text, i - 1);
        if (const size_t exponent = exponentOf(text[i])) {
            number.addUnit(exponent);
        } else if (digit == 0 || digitOf(before) > '0' || (digit == '0' && i == 0)) {
            // Refuses a character that is neither digit nor unit, a digit straight after a nonzero
            // one, and a zero at the start of a numeral with units.
            return std::nullopt;
        } else if (digit != '0') {
            // In speech the last unit is left out when it is the next smaller one: 三百五 for 三百五十.
            const bool isShortForm = i + 1 == text.size() && exponentOf(before) > 0;
            // In 三百五 the unit before has two zeros, so 五 gets one and counts as 50. After 十 it
            // gets none: 二十五 ends in 5.
            number.addNumber(digit + std::string(isShortForm ? exponentOf(before) - 1 : 0, '0'));
        }
    }
    return number.toString();
}

} // namespace trans::CnNumeral
