/*
 * Decides what to do with two number words in a row, such as "ten fifty". ParseUnclearPair builds
 * a Pair at the given position, which weighs the numbers against the words just before and after
 * them and against money words anywhere in the sentence. It returns nothing when there is no pair,
 * or when the pair is spelt digits, a time or a year, and otherwise a result that keeps the
 * original words. A Pair refers to the caller's sentence and must not outlive it.
 */
#include "engine/ne/EnNumberPairs.h"

#include "engine/text/Characters.h"

#include <algorithm>

namespace trans::NE {
namespace {

using enum NumberType;
using Tokens = Lookahead<NumberType>;

constexpr std::string_view kCurrencies = "$ £ € ¥ dollar dollars buck bucks pound pounds euro euros yuan cent cents";
constexpr std::string_view kAboutMoney =
    "cost costs price prices priced pay pays paid sell sells sold sale buy buys bought worth charge charges charged "
    "owe owes spend spent total each apiece cheap expensive";
/// These may lead a price as well.
constexpr std::string_view kBeforeTimeOrYear = "at by from to between and or before after around about";
constexpr std::string_view kBeforeTimeOrYearOnly = "since until till";
constexpr std::string_view kBeforeYearOnly =
    "in of year january february march april may june july august september october november december";
constexpr std::string_view kAfterTimeOnly = "am pm a.m. p.m. a.m p.m train bus flight show tonight";

bool isAmong(const EnToken& token, std::string_view words)
{
    return std::ranges::count(SplitWords(words), LowerCaseAscii(token.surface)) > 0;
}

bool isWord(const EnToken& token)
{
    return IsAsciiLetter(At(token.surface, 0));
}

/// Two cardinals, or "five oh five", with what stands around them.
class Pair {
public:
    Pair(const std::vector<EnToken>& sentence, size_t start)
        : sentence_(sentence), start_(start), w_(sentence, start), saysOh_(isAmong(w_[1], "oh"))
    {
    }

    bool exists() const { return w_[0].is(Cardinal) && w_[length() - 1].is(Cardinal); }
    size_t length() const { return saysOh_ ? 3 : 2; }

    /// "five five five one", and a "one two" that counts nothing.
    bool isSpeltDigits() const
    {
        const auto isDigit = [](const EnToken& token) { return token.is(Cardinal) && token.value.size() == 1; };
        return isDigit(w_[0]) && isDigit(w_[1]) && (isDigit(w_[2]) || !isWord(w_[2]));
    }

    bool isTime() const
    {
        if (!hasTwoPlacesLast() || first() > 12 || last() > 59)
            return false;
        const bool tellsTime = isAmong(before(1), "is 's was") && isAmong(before(2), "it time");
        // The first two signs settle it even in a sentence about money; the weaker ones do not:
        // "at ten fifty" is a time, "sold at ten fifty" is not.
        return isAmong(after(), kAfterTimeOnly) || isAmong(before(1), kBeforeTimeOrYearOnly) ||
               ((tellsTime || isAmong(before(1), kBeforeTimeOrYear)) && !isAboutMoney());
    }

    bool isYear() const
    {
        if (!hasTwoPlacesLast() || first() < 13 || first() > 20)
            return false;
        // With no word before it, a pair needs 19 or 20 in front to pass for a year: "Nineteen
        // ninety" may open a sentence as one, "Fifteen fifty" may not.
        const bool beginsClause = !isWord(before(1)) && first() >= 19;
        return isAmong(before(1), kBeforeYearOnly) || isAmong(before(1), kBeforeTimeOrYearOnly) ||
               ((beginsClause || isAmong(before(1), kBeforeTimeOrYear)) && !isAboutMoney());
    }

    bool isAmount() const { return after().is(Scale) || isAmong(after(), kCurrencies); }

private:
    int first() const { return std::stoi(w_[0].value); }
    int last() const { return std::stoi(w_[length() - 1].value); }
    // "oh" must be there exactly when the last number is below 10: "ten oh five" and "ten fifty"
    // pass, "ten five" and "ten oh fifty" do not.
    bool hasTwoPlacesLast() const { return saysOh_ == (last() < 10); }
    const EnToken& after() const { return w_[length()]; }

    const EnToken& before(size_t distance) const
    {
        static const EnToken none;
        return distance <= start_ ? sentence_[start_ - distance] : none;
    }

    bool isAboutMoney() const
    {
        return std::ranges::any_of(
            sentence_, [](const EnToken& token) { return isAmong(token, kAboutMoney) || isAmong(token, kCurrencies); });
    }

    const std::vector<EnToken>& sentence_;
    const size_t start_;
    const Tokens w_;
    // Must stay declared after w_, because its initialiser reads w_[1].
    const bool saysOh_;
};

StepResult asWritten(Tokens w, size_t length)
{
    StepResult result{.kind = Kind::Integer, .format = Format::AsWritten, .length = length};
    result.value = MergeWordRange(w, result).surface;
    return result;
}

} // namespace

std::optional<StepResult> ParseUnclearPair(const std::vector<EnToken>& sentence, size_t start)
{
    const Tokens w(sentence, start);
    // "a thirty second video" is seldom the thirty-second one.
    if (start > 0 && sentence[start - 1].is(Article) && EnNumLexicon::isRoundTen(w[0]) && isAmong(w[1], "second"))
        return asWritten(w, 2);

    const Pair pair(sentence, start);
    // exists() must come first: the time and year tests use std::stoi, which throws on a value
    // without digits. An amount overrides both, so "at ten fifty dollars" is kept as written.
    if (!pair.exists() || pair.isSpeltDigits() || (!pair.isAmount() && (pair.isTime() || pair.isYear())))
        return std::nullopt;
    size_t length = pair.length();
    // Further numbers and scales belong to the same unclear phrase: "ten fifty thousand" is kept
    // as three words, not cut after "fifty".
    while (w[length].is(Cardinal, Scale))
        ++length;
    return asWritten(w, length);
}

} // namespace trans::NE
