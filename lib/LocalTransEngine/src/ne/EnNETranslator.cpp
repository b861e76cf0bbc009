/*
 * Turns number values that arrive as digit text into English, as words, as digits or as digits
 * with a scale word. NumberToWords does the spelling: it separates sign and decimals, and
 * IntegerToWords reads the whole part in groups of three digits. Fractions, percentages and
 * ordinals build on it and add their own wording. Approximate values carry their vagueness in the
 * first character and pass the rest to TranslateInteger or SeveralTimesPowerOfTen.
 */
#include "engine/ne/EnNETranslator.h"

#include "engine/ne/NumberParts.h"
#include "engine/numbers/EnglishNumberWords.h"
#include "engine/text/Characters.h"
#include "engine/text/Words.h"

namespace trans::NE {
namespace {

constexpr size_t kGroupLength = 3;

std::string DigitsToWords(std::string_view text)
{
    std::string words;
    for (const char c : text) {
        if (IsAsciiDigit(c))
            AppendWord(words, EnglishCardinal(c - '0'));
    }
    return words;
}

/// For the group that has so many groups to its right: nothing, "thousand", "million" ... "thousand quintillion" ...
std::string ScaleWord(size_t group)
{
    // Beyond the end of the table the largest scale is repeated. A remainder of 0 adds no smaller
    // scale and must not reach the lookup, where rest - 1 would wrap around.
    const size_t rest = group % kEnglishScales.size();
    std::string words(rest > 0 ? kEnglishScales[rest - 1] : "");
    for (size_t i = 0; i < group / kEnglishScales.size(); ++i)
        AppendWord(words, kEnglishScales.back());
    return words;
}

void appendGroup(std::string& words, int group)
{
    if (group >= 100)
        AppendWord(words, EnglishCardinal(group / 100) + " hundred");
    // "and" needs something before it, in this group or an earlier one: 105 is "one hundred and
    // five", 5 is just "five".
    if (group % 100 > 0)
        AppendWord(words, (words.empty() ? "" : "and ") + EnglishCardinal(group % 100));
}

std::string IntegerToWords(std::string_view digits)
{
    std::string words;
    int group = 0;
    for (size_t i = 0; i < digits.size(); ++i) {
        group = group * 10 + (digits[i] - '0');
        const size_t toTheRight = digits.size() - 1 - i;
        // A group of zeros writes neither number nor scale: 1000005 becomes "one million and
        // five".
        if (toTheRight % kGroupLength == 0 && group > 0) {
            appendGroup(words, group);
            AppendWord(words, ScaleWord(toTheRight / kGroupLength));
            group = 0;
        }
    }
    return words.empty() ? EnglishCardinal(0) : words;
}

std::string NumberToWords(std::string_view value)
{
    const NumberParts number(value);
    if (number.whole.empty())
        return std::string(value);
    return (number.negative ? "minus " : "") + IntegerToWords(number.whole) +
           (number.decimals.empty() ? "" : " point ") + DigitsToWords(number.decimals);
}

/// "several thousand", "tens of thousands of"
std::string SeveralTimesPowerOfTen(size_t exponent)
{
    // Below a thousand the scale table has no word to offer, so these cases are written out.
    if (exponent < kGroupLength)
        return exponent == 2 ? "several hundred" : "dozens of";
    const std::string scale = ScaleWord(exponent / kGroupLength);
    const size_t rest = exponent % kGroupLength;
    return rest == 0 ? "several " + scale : (rest == 1 ? "tens of " : "hundreds of ") + scale + "s of";
}

std::string_view ordinalSuffix(std::string_view digits)
{
    // A 1 in the tens place overrides the last digit: 11, 12 and 13 take "th", while 21 takes
    // "st".
    if (At(digits, digits.size() - 2) == '1')
        return "th";
    return digits.ends_with('1') ? "st" : digits.ends_with('2') ? "nd" : digits.ends_with('3') ? "rd" : "th";
}

} // namespace

std::string EnNETranslator::TranslateInteger(std::string_view value, Format format) const
{
    if (format == Format::Words)
        return NumberToWords(value);
    const NumberParts number(value);
    if (format != Format::DigitsAndWords || number.whole.size() <= 2 * kGroupLength)
        return std::string(value);
    // Subtracting one keeps a digit before the point: nine digits give two groups and "million",
    // not three. Seven digits are the fewest that get here, so 3500000 is shifted by six places
    // and 350000 stays as it is.
    const size_t groups = (number.whole.size() - 1) / kGroupLength;
    return number.dividedByPowerOfTen(groups * kGroupLength) + ' ' + ScaleWord(groups);
}

std::string EnNETranslator::TranslateSequence(std::string_view value, Format format) const
{
    return format == Format::Words ? DigitsToWords(value) : std::string(value);
}

std::string EnNETranslator::TranslateFraction(std::string_view value, Format format) const
{
    const size_t slash = value.find('/');
    if (format != Format::Words || slash == value.npos)
        return std::string(value);
    const std::string_view numerator = value.substr(0, slash);
    const std::string_view denominator = value.substr(slash + 1);
    // Ordinals serve only when both parts have one digit: 2/3 is "two thirds" and 1/3 "one third",
    // but 15/16 is "fifteen over sixteen".
    if (numerator.size() != 1 || denominator.size() != 1)
        return NumberToWords(numerator) + " over " + NumberToWords(denominator);
    return NumberToWords(numerator) + ' ' + ToOrdinalWords(NumberToWords(denominator)) + (numerator == "1" ? "" : "s");
}

std::string EnNETranslator::TranslatePercent(std::string_view value, Format format) const
{
    // The value already names the share taken off: 八五折 arrives as 15% and becomes "15% off".
    if (format == Format::Discount)
        return std::string(value) + " off";
    return format == Format::Words ? NumberToWords(value.substr(0, value.find('%'))) + " percent" : std::string(value);
}

std::string EnNETranslator::TranslateDecimalFraction(std::string_view value, Format format) const
{
    return format == Format::Words ? NumberToWords(value) : std::string(value);
}

std::string EnNETranslator::TranslateOrdinal(std::string_view value, Format format) const
{
    return format == Format::Words ? ToOrdinalWords(NumberToWords(value))
                                   : std::string(value).append(ordinalSuffix(value));
}

std::string EnNETranslator::TranslateApproximate(std::string_view value, Format format) const
{
    // The value must not be empty, as substr(1) would throw. Only if digits alone follow the first
    // character is that character read as a vagueness mark; other values go to WriteComparison
    // whole.
    if (const std::string_view number = value.substr(1); IsAsciiDigits(number)) {
        switch (static_cast<Vagueness>(value.front())) {
        case Vagueness::MoreThan: return "more than " + TranslateInteger(number, format);
        case Vagueness::About: return "about " + TranslateInteger(number, format);
        // Only the number of digits counts here: 10000 has exponent 4 and becomes "tens of
        // thousands of".
        case Vagueness::Several: return SeveralTimesPowerOfTen(number.size() - 1);
        }
    }
    return WriteComparison(value, {"less than", "more than", "not more than", "not less than"});
}

} // namespace trans::NE
