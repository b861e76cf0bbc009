/*
 * Finds numbers in a Chinese sentence and marks them as entities. Recognize() splits the sentence
 * into typed tokens and lets RecognizeAt() try the rules at the current token; the result says how
 * many tokens it used, and the scan goes on behind them. The finished words are then corrected
 * together: bounds of a range share their scale, and numbers that belong to set phrases become
 * plain text again. Within a step the order of the rules matters, as the first that fits wins.
 */
#include "engine/ne/CnNERecognizer.h"

#include "engine/ne/CnNumberPhrases.h"
#include "engine/ne/Ranges.h"
#include "engine/numbers/CnNumeral.h"
#include "engine/numbers/SpokenNumber.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

namespace trans::NE {
namespace {

using enum CnWordType;
using Tokens = Lookahead<CnWordType>;

/// 3 万 5 千, 1.5 亿, 三点五 万
StepResult scaledNumber(Tokens w, Format format)
{
    // Tokens are taken in pairs of number and unit, so 3 万 5 千 uses four. The caller has made sure
    // that the first number is followed by a unit.
    SpokenNumber number;
    size_t length = 0;
    do {
        number.addNumber(w[length].value);
        // A unit token may have several characters, as 百万 does; those with an exponent are added
        // one by one.
        for (const char32_t c : DecodeUtf8(w[length + 1].surface)) {
            if (const size_t exponent = CnNumeral::exponentOf(c))
                number.addUnit(exponent);
        }
        length += 2;
        // The same unit again starts another number: 3 万 4 万.
    } while (w[length].is(ArabicInteger, ArabicDecimal) && w[length + 1].is(CnUnit, CnUnitLed) &&
             w[length + 1].value != w[length - 1].value);
    // The last unit may be left out: 1万5 and 1万5000.
    const std::string& rest = w[length].value;
    // The length of the unit's value less one is its number of zeros. For 1万5 that is 4, so "5" is
    // filled up to "5000". A rest of several digits must fit into those places and end in "00",
    // otherwise it is left as a number of its own.
    const size_t places = w[length - 1].value.size() - 1;
    const bool isLast = w[length].is(ArabicInteger) && !w[length + 1].is(CnUnit, CnUnitLed) && w[0].value.size() <= 2;
    if (isLast && (rest.size() == 1 || (rest.size() <= places && rest.ends_with("00")))) {
        number.addNumber(rest.size() == 1 ? rest + std::string(places - 1, '0') : rest);
        ++length;
    }
    const std::string value = number.toString();
    return {value, KindOfNumber(value), format, length};
}

// The token at 0 is left to the caller, since it may be a number or the word for the previous
// century.
bool isCenturyAndDecade(Tokens w)
{
    return w[1].is(Century) && w[2].is(ArabicInteger, CnInteger) && w[3].is(Decade);
}

/// 二十 世纪 八十 年代 is 1980 and 年代.
StepResult decadeOfCentury(int century, Tokens w)
{
    // The twentieth century holds the years 19xx, hence the minus one. The length 3 leaves 年代 in
    // the sentence.
    return {std::to_string(century - 1) + w[2].value, Kind::Sequence, Format::Digits, 3};
}

/// The rules that hold for numbers in digits and in characters alike.
StepResult numberStep(Tokens w, Format format)
{
    const std::string& value = w[0].value;
    if (w[1].is(PercentSign))
        return {value + '%', Kind::Percent, format, 2};
    if (w[1].is(Classifier) && w[2].is(PercentagePoint))
        return {value + '%', Kind::Percent, format, 3};
    // Chinese names the denominator first: 三 分之 二 has 3 at 0 and 2 at 2 and becomes "2/3".
    if (w[1].is(FractionOf) && w[2].is(CnDigit, CnUnit, CnInteger, ArabicInteger, ArabicDecimal))
        return {w[2].value + '/' + value, Kind::Fraction, format, 3};
    // The limit of two characters also keeps std::stoi within range.
    if (w[0].is(ArabicInteger, CnInteger) && value.size() <= 2 && isCenturyAndDecade(w))
        return decadeOfCentury(std::stoi(value), w);
    // Unlike 千万 and 百万, 十万 and 十亿 are the ordinary way to say those numbers.
    const bool mayBeFigurative = w[0].is(CnUnit) || (w[0].is(CnUnitLed) && w.has(1) && !w[0].surface.starts_with("十"));
    // An empty result means no entity, so the token stays plain text.
    if (mayBeFigurative && !w[1].is(MeasureWord))
        return {};
    return {value, w[0].is(ArabicDecimal, CnDecimal) ? Kind::DecimalFraction : Kind::Integer, format};
}

StepResult ArabicNumberStep(Tokens w)
{
    // A following unit goes first, since numberStep() would take the number without it. With a
    // slash the numerator comes first, unlike with 分之.
    if (w[1].is(CnUnit, CnUnitLed))
        return scaledNumber(w, Format::DigitsAndWords);
    if (w[1].is(Slash) && w[2].is(ArabicInteger, ArabicDecimal))
        return {w[0].value + '/' + w[2].value, Kind::Fraction, Format::Digits, 3};
    // 2013年 is a date and 100年 a span of time; under one tag the phrase table could not tell them apart.
    if (w[0].is(ArabicInteger) && w[0].surface.size() == 4 && w[0].value < "2200" && w[1].surface == "年")
        return {w[0].value, Kind::Sequence, Format::Digits};
    return numberStep(w, Format::Digits);
}

/// "70-80" for 七 八十 and "15-16" for 十五 六: two neighbouring digits share the rest of a number.
std::optional<std::string> rangeAt(Tokens w)
{
    const std::string& lower = w[0].value;
    const std::string& upper = w[1].value;
    // For 七 八十 lower is "7" and upper "80": the first digits are neighbours and zeros follow, so
    // the "0" is lent to the 7. 七 八十五 does not pass.
    if (w[0].is(CnDigit) && w[1].is(CnInteger) && lower != "0" && upper[0] == lower[0] + 1 &&
        upper.find_first_not_of('0', 1) == upper.npos)
        return lower + upper.substr(1) + '-' + upper;
    // For 十五 六 the "1" of "15" is lent to the 6. A lower bound ending in 0 is excluded, or 二十 一
    // would pass as neighbours 0 and 1.
    if (w[0].is(CnInteger) && w[1].is(CnDigit) && lower.size() == 2 && lower[1] != '0' && upper[0] == lower[1] + 1)
        return lower + '-' + lower[0] + upper;
    return std::nullopt;
}

StepResult CnNumberStep(Tokens w)
{
    // Ranges go before the single numbers, which would otherwise use up the lower bound alone.
    if (const auto range = rangeAt(w))
        return {*range, Kind::Integer, Format::Digits, 2};
    if (w[0].is(CnDecimal) && w[1].is(CnUnit, CnUnitLed))
        return scaledNumber(w, Format::Words);
    // 成 counts tenths.
    if (w[0].is(CnDigit) && w[1].is(CnDigit) && w[2].is(Tenths) && w[1].value[0] == w[0].value[0] + 1)
        return {w[0].value + "0-" + w[1].value + "0%", Kind::Percent, Format::Digits, 3};
    // 七 成 五 is "75%", with the last digit as the ones; the rule below makes 七 成 "70%".
    if (w[0].is(CnDigit) && w[1].is(Tenths) && w[2].is(CnDigit))
        return {w[0].value + w[2].value + '%', Kind::Percent, Format::Words, 3};
    if ((w[0].is(CnDigit) || w[0].surface == "十") && w[1].is(Tenths) && !w[2].is(CnDigit))
        return {w[0].value + "0%", Kind::Percent, Format::Words, 2};
    return numberStep(w, Format::Words);
}

StepResult PercentOfStep(Tokens w)
{
    // The range is sought behind the prefix, so the length is its two tokens plus one: 百分之 七 八十
    // gives "70-80%".
    if (const auto range = rangeAt(w.from(1)))
        return {*range + '%', Kind::Percent, Format::Digits, 3};
    if (!w[1].is(CnDigit, CnUnit, CnInteger, CnDecimal, ArabicInteger, ArabicDecimal))
        return {};
    return {w[1].value + '%', Kind::Percent, Format::Words, 2};
}

StepResult OrdinalStep(Tokens w)
{
    // A prefix without a number after it is no ordinal.
    if (!w[1].is(CnDigit, CnInteger, ArabicInteger))
        return {};
    return {w[1].value, Kind::Ordinal, w[1].is(ArabicInteger) ? Format::Digits : Format::Words, 2};
}

StepResult plainStep(Tokens w)
{
    switch (w[0].type) {
    case CnDigit:
    case CnUnit:
    case CnInteger:
    case CnUnitLed:
    case CnDecimal: return CnNumberStep(w);
    case ArabicInteger:
    case ArabicDecimal: return ArabicNumberStep(w);
    case ArabicFraction: return {w[0].value, Kind::Fraction, Format::Digits};
    case ArabicSequence:
    case CnDigitRun: return {w[0].value, Kind::Sequence, Format::Digits};
    case OrdinalPrefix: return OrdinalStep(w);
    case PercentOf: return PercentOfStep(w);
    // No number names the century here, so it is taken as the twentieth: with 八十 the result is
    // 1980.
    case Previous: return isCenturyAndDecade(w) ? decadeOfCentury(20, w) : StepResult{};
    default: return {};
    }
}

StepResult RecognizeAt(Tokens w, std::string_view before)
{
    // These two rules also look at the token before. They go ahead of the plain rules, and
    // ParseRoughNumber() then may replace the plain result.
    if (const auto several = ParseSeveral(w, before))
        return *several;
    if (const auto discount = ParseDiscount(w, before))
        return *discount;
    const StepResult plain = plainStep(w);
    return ParseRoughNumber(w, plain).value_or(plain);
}

// Tells ShareScales() how a range looks in Chinese. Both functions judge a token by its first
// character alone.
constexpr RangeWords kRangeWords = {
    .linkLength = [](std::span<const Word> words, size_t lower) -> size_t {
        return IsOneOf(At(DecodeUtf8(words[lower + 1].surface), 0), U"到至或-~—");
    },
    .exponentOf = [](std::string_view token) { return CnNumeral::exponentOf(At(DecodeUtf8(token), 0)); }};

/// Whether the tokens from `start` to before `end` lie inside a longer phrase: 千方百计, 一千零一夜, 一波三折. A run of
/// digits may be the whole phrase: 三三两两.
bool isPartOfPhrase(std::span<const std::string_view> tokens, size_t start, size_t end, Kind kind,
                    const PhraseTest& isPhrase)
{
    constexpr size_t kShortestPhrase = 3; // 百年 and 千人 still count
    constexpr size_t kReach = 4;
    // Tries windows that start up to four tokens earlier and end up to four later, at most 25 of
    // them. The std::min keeps the unsigned start from wrapping below zero near the beginning.
    for (size_t first = start - std::min(start, kReach); first <= start; ++first) {
        for (size_t last = end; last <= std::min(end + kReach, tokens.size()); ++last) {
            // A window must be longer than the entity itself, unless that is a Sequence.
            const size_t length = last - first;
            if (length >= kShortestPhrase && (length > end - start || kind == Kind::Sequence) &&
                isPhrase(tokens.subspan(first, length)))
                return true;
        }
    }
    return false;
}

/// 这一成果, 周三成立: the 成 begins the next word, and the digit is 一 or ends the word before.
bool liesBetweenWords(std::span<const std::string_view> tokens, size_t start, size_t end, const PhraseTest& isPhrase)
{
    // The token at end - 1 is the entity's second and the one at end follows it, so a percentage
    // at the end of the sentence never qualifies.
    return end - start == 2 && end < tokens.size() && isPhrase(tokens.subspan(end - 1, 2)) &&
           (tokens[start] == "一" || (start > 0 && isPhrase(tokens.subspan(start - 1, 2))));
}

void FilterSetPhrases(std::vector<Word>& words, const PhraseTest& isPhrase)
{
    // The surfaces are joined and split again so that phrases are tested on the sentence's tokens.
    // A word may cover several, so start and end count tokens, not words. The views in tokens need
    // this string to stay alive.
    std::string sentence;
    for (const Word& word : words)
        AppendWord(sentence, word.surface);
    const std::vector<std::string_view> tokens = SplitWords(sentence);
    size_t start = 0;
    for (Word& word : words) {
        const size_t end = start + SplitWords(word.surface).size();
        // Percentages in Format::Digits, such as the range 七 八 成, skip the second test. A rejected
        // word keeps its surface and loses its value and kind.
        if ((word.type != Kind::None && isPartOfPhrase(tokens, start, end, word.type, isPhrase)) ||
            (word.type == Kind::Percent && word.format != Format::Digits &&
             liesBetweenWords(tokens, start, end, isPhrase)))
            word = {word.surface};
        start = end;
    }
}

} // namespace

std::string CnNERecognizer::Recognize(std::string_view sentence, const PhraseTest& isPhrase) const
{
    const std::vector<CnToken> tokens = CnNumberDictionary::Split(sentence);
    std::vector<Word> words;
    for (size_t i = 0; i < tokens.size();) {
        const Tokens rest(tokens, i);
        const StepResult result = RecognizeAt(rest, i > 0 ? tokens[i - 1].surface : "");
        words.push_back(MergeWordRange(rest, result));
        // Results need a length of at least one, or the scan would not move on.
        i += result.length;
    }
    ShareScales(words, kRangeWords);
    FilterSmallNumbers(words);
    // Without a phrase test just this filter is skipped; the two above still apply.
    if (isPhrase)
        FilterSetPhrases(words, isPhrase);
    return WriteMarkedSentence(words);
}

} // namespace trans::NE
