/*
 * Turns an English sentence into tokens that tell numbers, scales, ordinals and the small words
 * that join them from ordinary words. Tokenize peels tokens off the front of each word: NextToken
 * picks a reader by the first characters, and the reader returns a token whose surface is the
 * exact text consumed. That length moves the scan on, so a surface must be a non-empty prefix of
 * the word. Two repairs need neighbouring tokens and are made as tokens arrive: "twenty" and "one"
 * become 21, and a letter after a currency amount becomes a scale.
 */
#include "engine/ne/EnNumLexicon.h"

#include "engine/numbers/EnglishNumberWords.h"
#include "engine/text/Addresses.h"
#include "engine/text/Characters.h"

#include <algorithm>
#include <unordered_map>

namespace trans::NE {
namespace {

using enum NumberType;

struct Entry {
    NumberType type;
    std::string value = {};
};
using Vocabulary = std::unordered_map<std::string, Entry>;

// A scale is stored as its zeros, so the length of the value is the power of ten: "hundred" gives
// "00". The plural serves as a denominator and gets the leading 1, which makes "hundredths" 100.
void addScale(Vocabulary& vocabulary, const std::string& word, size_t exponent)
{
    const std::string zeros(exponent, '0');
    vocabulary[word] = {Scale, zeros};
    vocabulary[word + "th"] = {ScaleOrdinal, zeros};
    vocabulary[word + "ths"] = {PluralOrdinal, '1' + zeros};
}

Vocabulary makeVocabulary()
{
    Vocabulary vocabulary = {{"a", {Article, "1"}},
                             {"an", {Article, "1"}},
                             {"zero", {Cardinal, "0"}},
                             {"naught", {Cardinal, "0"}},
                             {"bn", {Scale, "000000000"}},
                             {"tn", {Scale, "000000000000"}},
                             {"and", {And}},
                             {"percent", {Percent}},
                             {"per", {Per}},
                             {"cent", {Cent}},
                             {"point", {Point}},
                             {"over", {Over}},
                             {"percentage", {Percentage}},
                             {"of", {Of}},
                             {"every", {Every}},
                             {"in", {In}},
                             {"part", {Part}},
                             {"parts", {Part}},
                             {"half", {Half, "2"}},
                             {"quarter", {Quarter, "4"}},
                             {"quarters", {Quarter, "4"}},
                             {"st", {OrdinalSuffix}},
                             {"nd", {OrdinalSuffix}},
                             {"rd", {OrdinalSuffix}},
                             {"th", {OrdinalSuffix}}};
    for (int number = 1; number < 100; ++number) {
        const std::string cardinal = EnglishCardinal(number);
        const std::string ordinal = ToOrdinalWords(cardinal);
        vocabulary[cardinal] = {Cardinal, std::to_string(number)};
        vocabulary[ordinal] = {Ordinal, std::to_string(number)};
        // "seconds" is left out and stays a plain word, since it also names the unit of time.
        if (number < 20 && ordinal != "second")
            vocabulary[ordinal + 's'] = {PluralOrdinal, std::to_string(number)};
    }
    addScale(vocabulary, "hundred", 2);
    for (size_t i = 0; i < kEnglishScales.size(); ++i)
        addScale(vocabulary, std::string(kEnglishScales[i]), 3 * (i + 1));
    return vocabulary;
}

bool startsWithCurrencyCode(std::string_view word)
{
    constexpr std::string_view kCodes[] = {"rmb", "cny", "usd", "hkd", "frf", "gbp", "cad"};
    // The digit straight after the code is required: "usd100" is split into "usd" and "100", while
    // "usd" alone is looked up like other words.
    return IsAsciiDigit(At(word, 3)) && std::ranges::count(kCodes, LowerCaseAscii(word.substr(0, 3))) > 0;
}

bool startsWithOrdinalSuffix(std::string_view text)
{
    return text.starts_with("st") || text.starts_with("nd") || text.starts_with("rd") || text.starts_with("th");
}

/// The "m" of "$5m" is a million; without the currency it may be a metre.
void readScaleOfAmount(std::vector<EnToken>& tokens)
{
    constexpr std::pair<std::string_view, size_t> kLetters[] = {{"k", 3}, {"m", 6}, {"b", 9}};
    constexpr std::string_view kSigns[] = {"$", "£", "€"};
    const size_t count = tokens.size();
    // The sign, the number and the letter must be the last three tokens, so this runs after each
    // token is added: "$", "5", "m" turns "m" into a scale of six zeros.
    if (count < 3 || !tokens[count - 2].is(Integer, Decimal) || !std::ranges::count(kSigns, tokens[count - 3].surface))
        return;
    for (const auto& [letter, exponent] : kLetters) {
        if (LowerCaseAscii(tokens.back().surface) == letter)
            tokens.back() = {tokens.back().surface, Scale, std::string(exponent, '0')};
    }
}

EnToken otherWord(std::string_view word)
{
    return {std::string(word), word.find('-') != word.npos ? Hyphenated : Plain};
}

/// The first characters of a word as a number whose value is what is written, less the commas.
EnToken writtenNumber(std::string_view word, size_t length, NumberType type)
{
    EnToken token{std::string(word.substr(0, length)), type};
    token.value = token.surface;
    std::erase(token.value, ',');
    return token;
}

/// For a word whose first digits, up to `end`, are followed by "/", "-" or ":".
EnToken readDigitGroups(std::string_view word, size_t end)
{
    const std::string_view rest = word.substr(end);
    if (rest[0] == '/' && IsAsciiDigits(rest.substr(1)))
        return writtenNumber(word, word.size(), DigitFraction);
    // Two or more hyphens among digits make a code such as 010-1234-5678. With just one, as in
    // "2010-2012", the word stays whole as Hyphenated.
    if (rest.find_first_not_of("0123456789-") == rest.npos && std::ranges::count(rest, '-') >= 2)
        return writtenNumber(word, word.size(), Sequence);
    return otherWord(word);
}

} // namespace

std::vector<EnToken> EnNumLexicon::Tokenize(std::string_view sentence)
{
    std::vector<EnToken> tokens;
    for (std::string_view word : SplitWords(sentence)) {
        while (!word.empty()) {
            EnToken token = NextToken(word);
            word.remove_prefix(token.surface.size());
            const bool isOne = token.is(Cardinal) && token.value.size() == 1 && token.value != "0";
            // isRoundTen guarantees a two-character value, so the write to value[1] is in range:
            // "20" and "7" become "27". The result no longer ends in 0, so a further digit starts
            // a new token: "twenty one two" gives 21 and 2.
            if (isOne && !tokens.empty() && isRoundTen(tokens.back())) {
                AppendWord(tokens.back().surface, token.surface);
                tokens.back().value[1] = token.value[0];
            } else {
                tokens.push_back(std::move(token));
                readScaleOfAmount(tokens);
            }
        }
    }
    return tokens;
}

bool EnNumLexicon::isRoundTen(const EnToken& token)
{
    return token.is(Cardinal) && token.value.size() == 2 && token.value[0] != '1' && token.value[1] == '0';
}

EnToken EnNumLexicon::NextToken(std::string_view word)
{
    // This test comes first, or digits at the head of such a word would be split off as a number.
    if (IsAddress(word))
        return {std::string(word)};
    if (IsAsciiDigit(At(word, word[0] == '-' ? 1 : 0)))
        return ReadNumberToken(word);
    if (word[0] == '%')
        return {"%", PercentSign};
    if (word[0] == '/')
        return {"/", Slash};
    if (startsWithCurrencyCode(word))
        return {std::string(word.substr(0, 3))};
    return LookupWord(word);
}

EnToken EnNumLexicon::ReadNumberToken(std::string_view word)
{
    const size_t sign = word[0] == '-' ? 1 : 0;
    const size_t digits = CountDigits(word, sign);
    size_t end = sign + digits;
    if (IsOneOf(At(word, end), U"/-:"))
        return readDigitGroups(word, end);
    if (startsWithOrdinalSuffix(word.substr(end))) {
        const std::string value(word.substr(0, end));
        return value == "1" ? otherWord(word) : EnToken{std::string(word.substr(0, end + 2)), DigitOrdinal, value};
    }

    // Nobody writes a long amount without commas: that is a telephone number or a code.
    NumberType type = digits > (end == word.size() ? 6 : 4) ? Sequence : Integer;
    // Each comma must have exactly three digits after it: "1,234,567" moves end from 1 to 5 to 9,
    // while "1,23" stops after the 1. One such group makes even a long first run an Integer again.
    for (; At(word, end) == ',' && CountDigits(word, end + 1) == 3; end += 4)
        type = Integer;
    if (At(word, end) == '.') {
        end += 1 + CountDigits(word, end + 1);
        type = Decimal;
    }
    // With a second point or a hyphen the word is something else, such as "1.2.3" or "3.5-inch".
    // It is returned whole, as taking the number alone would tear it apart.
    if (At(word, end) == '.' || At(word, end) == '-')
        return otherWord(word);
    return At(word, end) == '%' ? writtenNumber(word, end + 1, DigitPercent) : writtenNumber(word, end, type);
}

EnToken EnNumLexicon::LookupWord(std::string_view word)
{
    // Built on the first call and shared by later ones. The lookup is in lower case, but the token
    // keeps the sentence's own spelling.
    static const Vocabulary vocabulary = makeVocabulary();
    const auto found = vocabulary.find(LowerCaseAscii(word));
    if (found == vocabulary.end())
        return otherWord(word);
    return {std::string(word), found->second.type, found->second.value};
}

} // namespace trans::NE
