/*
 * Turns number values that arrive as digit text into Chinese, spelled out or in digits as the
 * format asks. Spelled numbers go through NumberToChinese, which separates sign and decimals,
 * hands the whole part to IntegerToChinese and spells the decimals digit by digit. Integers are
 * read in groups of four digits, both when they are spelled and when they are shortened with 万 or
 * 亿. No state is kept between calls.
 */
#include "engine/ne/CnNETranslator.h"

#include "engine/ne/NumberParts.h"
#include "engine/text/Characters.h"

#include <utility>

namespace trans::NE {
namespace {

constexpr std::string_view kDigitWords[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
constexpr std::string_view kPlaceWords[] = {"", "十", "百", "千"};
constexpr size_t kGroupLength = 4;

std::string DigitsToChinese(std::string_view text)
{
    std::string words;
    for (const char c : text) {
        if (IsAsciiDigit(c))
            words += kDigitWords[c - '0'];
    }
    return words;
}

/// For the group that has so many groups to its right: nothing, 万, 亿, 万亿, 亿亿 ...
std::string ScaleWord(size_t group)
{
    std::string word = group % 2 == 1 ? "万" : "";
    for (size_t i = 0; i < group / 2; ++i)
        word += "亿";
    return word;
}

// Writes each non-zero digit with its place word, and the scale word once the last digit of a
// group is reached. Zeros are only remembered, so a run of them becomes one 零 and trailing ones
// vanish: 10050 gives 一万, skips two zeros and ends as 一万零五十.
std::string IntegerToChinese(std::string_view digits)
{
    std::string words;
    bool skippedZero = false;
    bool groupHasDigit = false;
    for (size_t i = 0; i < digits.size(); ++i) {
        const size_t toTheRight = digits.size() - 1 - i;
        const size_t place = toTheRight % kGroupLength;
        if (digits[i] != '0') {
            if (skippedZero)
                words += kDigitWords[0];
            // A number that begins with ten drops its 一: 15 is 十五, but 115 is 一百一十五.
            const bool isLeadingTen = words.empty() && digits[i] == '1' && place == 1;
            words.append(isLeadingTen ? "" : kDigitWords[digits[i] - '0']).append(kPlaceWords[place]);
            groupHasDigit = true;
        }
        // Leading zeros are not remembered, since nothing has been written before them.
        skippedZero = digits[i] == '0' && !words.empty();
        // A group of zeros alone gets no scale word, so 100000000 is 一亿 without a 万.
        if (place == 0 && std::exchange(groupHasDigit, false))
            words += ScaleWord(toTheRight / kGroupLength);
    }
    return words.empty() ? std::string(kDigitWords[0]) : words;
}

std::string NumberToChinese(std::string_view value)
{
    const NumberParts number(value);
    if (number.whole.empty())
        return std::string(value);
    return (number.negative ? "负" : "") + IntegerToChinese(number.whole) + (number.decimals.empty() ? "" : "点") +
           DigitsToChinese(number.decimals);
}

} // namespace

std::string CnNETranslator::TranslateInteger(std::string_view value, Format format) const
{
    if (format == Format::Words)
        return NumberToChinese(value);
    const NumberParts number(value);
    if (format != Format::DigitsAndWords || number.whole.size() <= kGroupLength)
        return std::string(value);
    // The subtraction leaves at least one digit before the point: the eight digits of 35000000
    // make one group, so the number is shifted by four places and gets 万, not 亿.
    const size_t groups = (number.whole.size() - 1) / kGroupLength;
    return number.dividedByPowerOfTen(groups * kGroupLength) + ScaleWord(groups);
}

std::string CnNETranslator::TranslateSequence(std::string_view value, Format format) const
{
    return format == Format::Words ? DigitsToChinese(value) : std::string(value);
}

std::string CnNETranslator::TranslateFraction(std::string_view value, Format format) const
{
    const size_t slash = value.find('/');
    if (format != Format::Words || slash == value.npos)
        return std::string(value);
    // Chinese names the denominator first: 3/4 becomes 四分之三.
    return NumberToChinese(value.substr(slash + 1)) + "分之" + NumberToChinese(value.substr(0, slash));
}

std::string CnNETranslator::TranslatePercent(std::string_view value, Format format) const
{
    return format == Format::Words ? "百分之" + NumberToChinese(value.substr(0, value.find('%'))) : std::string(value);
}

std::string CnNETranslator::TranslateDecimalFraction(std::string_view value, Format format) const
{
    return format == Format::Words ? NumberToChinese(value) : std::string(value);
}

std::string CnNETranslator::TranslateOrdinal(std::string_view value, Format format) const
{
    return "第" + (format == Format::Words ? NumberToChinese(value) : std::string(value));
}

std::string CnNETranslator::TranslateApproximate(std::string_view value, Format) const
{
    return WriteComparison(value, {"小于", "大于", "不大于", "不小于"});
}

} // namespace trans::NE
