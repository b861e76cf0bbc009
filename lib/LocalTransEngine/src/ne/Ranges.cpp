/*
 * Finds two amounts joined by a link that the language's callbacks recognise, and scales up the
 * lower one by the units at the end of the upper one. In "three to five million" the 3 becomes
 * 3000000.
 */
#include "engine/ne/Ranges.h"

#include "engine/config/Fields.h"
#include "engine/numbers/Decimal.h"

namespace trans::NE {
namespace {

/// In "up by 2 to 30 million" the two numbers are too far apart to be a range.
constexpr double kWidestRatio = 10;

/// 0 for what is no positive number.
double amountOf(const std::string& value)
{
    return value.find_first_not_of("0123456789.") == value.npos ? fields::number<double>(value).value_or(0) : 0;
}

bool isAmount(const Word& word)
{
    return (word.type == Kind::Integer || word.type == Kind::DecimalFraction) && amountOf(word.value) > 0;
}

void shareScale(Word& lower, const Word& upper, const RangeWords& language)
{
    Decimal scaled(lower.value);
    const std::vector<std::string_view> tokens = SplitWords(upper.surface);
    // Units are taken from the last one backwards and pile up until the ratio fits. For 3 and
    // "five hundred million", million gives 3000000, over 160 times too small; hundred then gives
    // 300000000, which is accepted. If nothing fits, lower stays as it was.
    for (auto token = tokens.rbegin(); token != tokens.rend() && language.exponentOf(*token) > 1; ++token) {
        scaled.multiplyByPowerOfTen(language.exponentOf(*token));
        const std::string value = scaled.toString();
        if (const double ratio = amountOf(upper.value) / amountOf(value); ratio > 1 && ratio <= kWidestRatio) {
            lower = {lower.surface, value, KindOfNumber(value), upper.format};
            return;
        }
    }
}

} // namespace

void ShareScales(std::vector<Word>& words, const RangeWords& language)
{
    for (size_t i = 0; i + 2 < words.size(); ++i) {
        // The callback is asked only about a word that is itself an amount.
        const size_t link = isAmount(words[i]) ? language.linkLength(words, i) : 0;
        if (link > 0 && i + link + 1 < words.size() && isAmount(words[i + link + 1]))
            shareScale(words[i], words[i + link + 1], language);
    }
}

} // namespace trans::NE
