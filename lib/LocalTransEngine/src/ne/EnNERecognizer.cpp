/*
 * Finds the number entities in English text and returns the sentence with them marked.
 * recognizeWords tokenises the text and, at each position, lets ParseUnclearPair decide before
 * RecognizeAt; the length of the result says how many tokens are merged into one word. Hyphenated
 * tokens take a detour through SplitHyphenated, which calls recognizeWords again on their parts.
 * Two passes over the finished list of words follow before it is written out.
 */
#include "engine/ne/EnNERecognizer.h"

#include "engine/ne/EnNumberPairs.h"
#include "engine/ne/EnNumberPhrases.h"
#include "engine/ne/Ranges.h"
#include "engine/numbers/SpokenNumber.h"
#include "engine/text/Characters.h"

#include <algorithm>

namespace trans::NE {
namespace {

using Tokens = Lookahead<NumberType>;

// Declared ahead because SplitHyphenated and recognizeWords call each other.
std::vector<Word> recognizeWords(std::string_view text);

/// "3.5 million", "2 hundred thousand", "3 million 500 thousand"
StepResult scaledNumber(Tokens w)
{
    const bool negative = w[0].value.starts_with('-');
    SpokenNumber number;
    size_t length = 0;
    // Expects a scale after the first number. A further number joins only if it fits below the
    // last scale: in "3 million 500 thousand" the 3 digits and 3 zeros fit into the 6 zeros of
    // million, while "3 million 5 billion" stops after million. The minus sign is taken off the
    // first number and put back at the end.
    do {
        number.addNumber(std::string_view(w[length].value).substr(negative && length == 0 ? 1 : 0));
        for (++length; w[length].is(NumberType::Scale); ++length)
            number.addUnit(w[length].value.size());
    } while (IsAsciiDigits(w[length].value) && w[length].is(NumberType::Integer) &&
             w[length + 1].is(NumberType::Scale) &&
             w[length].value.size() + w[length + 1].value.size() <= w[length - 1].value.size());
    const std::string value = (negative ? "-" : "") + number.toString();
    return {value, KindOfNumber(value), Format::DigitsAndWords, length};
}

StepResult CombineDigitNumber(Tokens w)
{
    using enum NumberType;
    const std::string& value = w[0].value;
    if (w[1].is(Scale))
        return scaledNumber(w);
    if (w[1].is(PercentSign, Percent))
        return {value + '%', Kind::Percent, Format::Digits, 2};
    if (w[1].is(Per) && w[2].is(Cent))
        return {value + '%', Kind::Percent, Format::Digits, 3};
    if (w[1].is(Slash) && w[2].is(Integer, Decimal) && !w[3].is(Slash))
        return {value + '/' + w[2].value, Kind::Fraction, Format::Digits, 3};
    if (w[1].is(Percentage) && w[2].is(Point))
        return {value + '%', Kind::Percent, Format::DigitsAndWords, 3};
    if (w[1].is(OrdinalSuffix))
        return {value, Kind::Ordinal, Format::Digits, 2};
    if (w[1].is(PluralOrdinal))
        return {value + '/' + w[1].value, Kind::Fraction, Format::DigitsAndWords, 2};
    return {value, w[0].is(Decimal) ? Kind::DecimalFraction : Kind::Integer, Format::Digits};
}

StepResult RecognizeAt(Tokens w)
{
    using enum NumberType;
    const std::string& value = w[0].value;
    switch (w[0].type) {
    case Article:
    case Half:
    case Quarter:
    case Cardinal: return ParseNumberWords(w);
    case Ordinal: return {value, Kind::Ordinal, Format::Words};
    // The value of a scale holds only its zeros, so the 1 has to be put in front.
    case ScaleOrdinal: return {'1' + value, Kind::Ordinal, Format::Words};
    case Integer:
    case Decimal: return CombineDigitNumber(w);
    case Sequence: return {value, Kind::Sequence, Format::Digits};
    case DigitOrdinal: return {value, Kind::Ordinal, Format::Digits};
    case DigitPercent: return {value, Kind::Percent, Format::Digits};
    case DigitFraction: return {value, Kind::Fraction, Format::Digits};
    default: return {};
    }
}

size_t rangeLinkLength(std::span<const Word> words, size_t lower)
{
    const auto wordAt = [&](size_t i) { return i < words.size() ? LowerCaseAscii(words[i].surface) : ""; };
    // The flag is 1 only if both amounts carry a dollar sign. In "between $ 3 and $ 5" it moves
    // the search for "between" one word further left and makes the link two words long, "and" plus
    // "$". At the start of the list the index wraps to a huge value, for which wordAt returns an
    // empty text.
    const size_t currency = wordAt(lower + 2) == "$" && wordAt(lower - 1) == "$";
    const std::string link = wordAt(lower + 1);
    const bool links =
        link == "to" || link == "or" || link == "-" || (link == "and" && wordAt(lower - 1 - currency) == "between");
    return links ? 1 + currency : 0;
}

size_t exponentOfScale(std::string_view word)
{
    const EnToken token = EnNumLexicon::Tokenize(word).front();
    return token.is(NumberType::Scale) ? token.value.size() : 0;
}

/// "100-year" as 100, "-" and "year". A token in which no entity hides stays whole.
std::vector<Word> SplitHyphenated(const std::string& surface)
{
    // With blanks for hyphens, the nested call has no hyphen left to split at.
    std::string apart = surface;
    std::ranges::replace(apart, '-', ' ');
    const std::vector<Word> parts = recognizeWords(apart);
    if (std::ranges::all_of(parts, [](const Word& part) { return part.type == Kind::None; }))
        return {{surface}};
    std::vector<Word> words;
    for (const Word& part : parts) {
        if (!words.empty())
            words.push_back({"-"});
        words.push_back(part);
    }
    return words;
}

std::vector<Word> recognizeWords(std::string_view text)
{
    const std::vector<EnToken> tokens = EnNumLexicon::Tokenize(text);
    std::vector<Word> words;
    // The loop has no step of its own: each branch advances i. A result of length 0 would keep it
    // at the same token forever.
    for (size_t i = 0; i < tokens.size();) {
        if (tokens[i].is(NumberType::Hyphenated)) {
            std::ranges::move(SplitHyphenated(tokens[i++].surface), std::back_inserter(words));
            continue;
        }
        const Tokens rest(tokens, i);
        const std::optional<StepResult> unclear = ParseUnclearPair(tokens, i);
        const StepResult result = unclear ? *unclear : RecognizeAt(rest);
        words.push_back(MergeWordRange(rest, result));
        i += result.length;
    }
    // Sharing a scale needs the complete list, since rangeLinkLength looks at words on both sides
    // of a number. The parts of a hyphenated token have been through both passes once already in
    // the nested call.
    ShareScales(words, {rangeLinkLength, exponentOfScale});
    FilterSmallNumbers(words);
    return words;
}

} // namespace

std::string EnNERecognizer::Recognize(std::string_view sentence, const PhraseTest&) const
{
    return WriteMarkedSentence(recognizeWords(sentence));
}

} // namespace trans::NE
