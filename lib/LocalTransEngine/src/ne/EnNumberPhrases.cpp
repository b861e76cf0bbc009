#include "engine/ne/EnNumberPhrases.h"

#include "engine/numbers/SpokenNumber.h"
#include "engine/text/Characters.h"

#include <algorithm>
#include <optional>

namespace trans::NE {
namespace {

using enum NumberType;
using Tokens = Lookahead<NumberType>;

StepResult inWords(std::string value, Kind kind, size_t length)
{
    return {std::move(value), kind, Format::Words, length};
}

/// "twenty" and "first"
bool completesTen(const EnToken& ten, const EnToken& ordinal)
{
    return EnNumLexicon::isRoundTen(ten) && ordinal.is(Ordinal) && ordinal.value.size() == 1;
}

size_t largestExponent(Tokens w)
{
    size_t largest = 0;
    for (size_t i = 0; w[i].is(Cardinal, Scale); ++i)
        largest = std::max(largest, w[i].is(Scale) ? w[i].value.size() : 0);
    return largest;
}

/// The cardinal before any scale word, or two digits such as "one two". "ten thirty" stays two numbers: whether they
/// are a time is for the phrase table to say.
StepResult leadingCardinals(Tokens w)
{
    const auto isDigit = [](const EnToken& token) { return token.is(Cardinal) && token.value.size() == 1; };
    return isDigit(w[0]) && isDigit(w[1]) ? inWords(w[0].value + w[1].value, Kind::Integer, 2)
                                          : inWords(w[0].value, Kind::Integer, 1);
}

/// "nineteen ninety", "nineteen oh five". Years are written in digits, however they were said.
std::optional<StepResult> parseYear(Tokens w)
{
    const bool isCentury = w[0].is(Cardinal) && w[0].value.size() == 2 && w[0].value >= "13" && w[0].value <= "20";
    const bool saysOh = LowerCaseAscii(w[1].surface) == "oh";
    const size_t last = saysOh ? 2 : 1;
    const std::string rest = (saysOh ? "0" : "") + w[last].value;
    if (!isCentury || !w[last].is(Cardinal) || rest.size() != 2 || w[last + 1].is(Scale))
        return std::nullopt;
    return StepResult{w[0].value + rest, Kind::Integer, Format::Digits, last + 1};
}

/// A whole number or ordinal that starts with a cardinal, an article or a scale word.
StepResult ComputeRunValue(Tokens w)
{
    SpokenNumber number;
    size_t end = 0;
    if (!w[0].is(Scale)) {
        const StepResult leading = leadingCardinals(w);
        number.addNumber(leading.value);
        end = leading.length;
    }
    for (size_t largest = 0; w[end].is(Scale);) {
        number.addUnit(w[end].value.size());
        largest = std::max(largest, w[end++].value.size());
        // "between two hundred and three hundred" names two numbers: the largest scale comes again.
        const size_t next = w[end].is(And) ? end + 1 : end;
        if (w[next].is(Cardinal) && largestExponent(w.from(next)) != largest) {
            number.addNumber(w[next].value);
            end = next + 1;
        }
    }

    const size_t next = w[end].is(And) ? end + 1 : end;
    if (w[end - 1].is(Scale) ? w[next].is(Ordinal) : completesTen(w[end - 1], w[end])) {
        number.addNumber(w[next].value);
        return inWords(number.toString(), Kind::Ordinal, next + 1);
    }
    if (w[end].is(ScaleOrdinal)) {
        number.addUnit(w[end].value.size());
        return inWords(number.toString(), Kind::Ordinal, end + 1);
    }
    return inWords(number.toString(), Kind::Integer, end);
}

StepResult ParseWordRun(Tokens w)
{
    std::string digits;
    while (w[digits.size()].is(Cardinal) && w[digits.size()].value.size() == 1)
        digits += w[digits.size()].value;
    return digits.size() >= 3 ? inWords(digits, Kind::Sequence, digits.size()) : ComputeRunValue(w);
}

bool isSpanOfTime(const EnToken& token)
{
    constexpr std::string_view kSpans[] = {"seconds", "minutes", "hours", "days", "weeks", "months", "years"};
    return std::ranges::count(kSpans, LowerCaseAscii(token.surface)) > 0;
}

/// The fraction whose denominator is the run at `start`, if a whole number stands there.
std::optional<StepResult> fractionOver(const std::string& numerator, Tokens w, size_t start)
{
    // The article of "two in a row" is no number.
    if (!w[start].is(Cardinal, Scale) && !(w[start].is(Article) && w[start + 1].is(Scale)))
        return std::nullopt;
    if (parseYear(w.from(start))) // "five in nineteen ninety"
        return std::nullopt;
    const StepResult denominator = ParseWordRun(w.from(start));
    if (denominator.kind != Kind::Integer || isSpanOfTime(w[start + denominator.length])) // "two in ten minutes"
        return std::nullopt;
    return inWords(numerator + '/' + denominator.value, Kind::Fraction, start + denominator.length);
}

/// How many words at the start say "percent".
size_t percentLength(Tokens w)
{
    if (w[0].is(Percent))
        return 1;
    return (w[0].is(Per) && w[1].is(Cent)) || (w[0].is(Percentage) && w[1].is(Point)) ? 2 : 0;
}

/// A decimal that has been read from the first `length` words, with the "million" or "percent" that follows it.
StepResult finishDecimal(std::string value, Tokens w, size_t length)
{
    for (; w[length].is(Scale); ++length) {
        trans::Decimal number(value);
        number.multiplyByPowerOfTen(w[length].value.size());
        value = number.toString();
    }
    if (const size_t percent = percentLength(w.from(length)))
        return inWords(value + '%', Kind::Percent, length + percent);
    return inWords(value, KindOfNumber(value), length);
}

/// What the words after a whole number make of it. The length counts those words only.
std::optional<StepResult> parseEnding(const std::string& value, Tokens w)
{
    if (const size_t percent = percentLength(w))
        return inWords(value + '%', Kind::Percent, percent);
    if (w[0].is(And) && w[1].is(Article) && w[2].is(Half)) {
        // The half of "a million and a half" is half a million.
        const size_t zeros = (value.size() - 1 - value.find_last_not_of('0')) / 3 * 3;
        if (zeros == 0)
            return finishDecimal(value + ".5", w, 3);
        return inWords(std::string(value).replace(value.size() - zeros, 1, "5"), Kind::Integer, 3);
    }
    if (w[0].is(Per, Over, In))
        return fractionOver(value, w, 1);
    if (w[0].is(Point) && w[1].is(Cardinal)) {
        std::string decimal = value + '.';
        size_t length = 1;
        while (w[length].is(Cardinal))
            decimal += w[length++].value;
        return finishDecimal(decimal, w, length);
    }
    const bool isRatio = (w[0].is(Of) && w[1].is(Every)) || (w[0].is(Part) && w[1].is(In, Per));
    if (isRatio && ((w[2].is(Cardinal) && w[2].value != "1") || (w[1].is(Per) && w[2].is(Scale))))
        return fractionOver(value, w, 2);
    return std::nullopt;
}

/// "half a million", "three quarters of a billion"
std::optional<StepResult> parseShareOfScale(Tokens w)
{
    const size_t share = w[0].is(Half, Quarter) ? 0 : 1;
    const size_t article = w[share + 1].is(Of) ? share + 2 : share + 1;
    const size_t scale = w[article].is(Article) ? article + 1 : article;
    if (!w[share].is(Half, Quarter) || !w[scale].is(Scale) || (share == 1 && w[0].value.size() > 1))
        return std::nullopt;
    const int hundredths = (share == 1 ? std::stoi(w[0].value) : 1) * (w[share].is(Half) ? 50 : 25);
    return hundredths < 100 ? std::optional(finishDecimal("0." + std::to_string(hundredths), w, scale)) : std::nullopt;
}

/// Whether the token can follow the fraction "a fifth". Any other word is what is counted: "a fifth car".
bool mayFollowFraction(const EnToken& token)
{
    constexpr std::string_view kWords[] = {"of",      "more", "less", "fewer", "higher", "lower", "bigger", "smaller",
                                           "cheaper", "is",   "are",  "was",   "were",   "have",  "has",    "had",
                                           "said",    "say",  "to",   "in",    "since",  "from",  "by",     "as",
                                           "the",     "and",  "or",   "last",  "this",   "over"};
    return !IsAsciiLetter(At(token.surface, 0)) || std::ranges::count(kWords, LowerCaseAscii(token.surface)) > 0;
}

} // namespace

StepResult ParseNumberWords(Tokens w)
{
    if (const std::optional<StepResult> share = parseShareOfScale(w))
        return *share;
    if (w[0].is(Half, Quarter))
        return {};
    if (w[0].value == "1" && w[1].is(ScaleOrdinal) && w[2].is(Of))
        return inWords("1/1" + w[1].value, Kind::Fraction, 2);
    if (w[1].is(PluralOrdinal))
        return {w[0].value + '/' + w[1].value, Kind::Fraction, Format::DigitsAndWords, 2};
    const bool hasDenominator = w[1].is(Ordinal) && w[1].value != "1" && !completesTen(w[0], w[1]) &&
                                ((w[0].is(Cardinal) && w[0].value == "1") || mayFollowFraction(w[2]));
    if (w[1].is(Half, Quarter) || hasDenominator)
        return inWords(w[0].value + '/' + w[1].value, Kind::Fraction, 2);

    if (const std::optional<StepResult> year = parseYear(w))
        return *year;

    const StepResult run = ParseWordRun(w);
    if (run.kind != Kind::Integer)
        return run;
    std::optional<StepResult> phrase = parseEnding(run.value, w.from(run.length));
    if (!phrase)
        return run;
    phrase->length += run.length;
    return *phrase;
}

} // namespace trans::NE
