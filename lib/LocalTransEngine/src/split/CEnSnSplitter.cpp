/*
 * Walks the words of a line and looks at the last end mark or closing bracket in each, together
 * with the words around it. A mark that ends its word may turn the blank after it into the
 * separator; one with text behind it may get a separator inserted instead. Both decisions lean on
 * the abbreviations that `init` loads and on the helpers for list markers, numbered names and the
 * like. The last word gets its separator untested, and sentences that are too long are cut at the
 * end.
 */
#include "engine/split/CEnSnSplitter.h"

#include "engine/split/LongSentences.h"
#include "engine/text/Addresses.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/text/Words.h"

#include <algorithm>
#include <iostream>
#include <span>

namespace trans {

/// What stands around the last of the marks . ? ! ) in a word.
struct CEnSnSplitter::tSurroundWordInfo {
    // For "end.Next" the head is "end" and the tail "Next". The mark is in neither, so tests that
    // need it put it back.
    std::string_view prev_word;
    std::string_view head;
    std::string_view tail;
    std::string_view next_word;
};

namespace {

constexpr std::string_view kDaysAfterBlank[] = {"Mo", "Tu", "Wed", "Thu", "Fr", "Sa", "Su"};
constexpr std::string_view kDaysAfterPeriod[] = {"Mo", "Tu", "We", "Th", "Fr", "Sa", "Su"};
constexpr std::string_view kAddressParts[] = {"www.", ".com",  ".net", ".int",  ".edu", ".mil",
                                              ".org", ".info", ".biz", ".name", ".cn"};

bool startsWithQuote(std::string_view word)
{
    return IsOneOf(At(word, 0), U"\"'`");
}

std::string_view withoutOpeningMarks(std::string_view word)
{
    return word.substr(std::min(word.find_first_not_of("\"'("), word.size()));
}

/// "EST", "G.M.T"
bool isTimeZone(std::string_view word)
{
    // In "G.M.T" the T looks past the period to the M. A T at the very start does not count, so
    // "The" is no time zone.
    for (size_t i = 1; i < word.size(); ++i) {
        if (word[i] == 'T' && IsAsciiUpper(At(word, word[i - 1] == '.' ? i - 2 : i - 1)))
            return true;
    }
    return false;
}

/// A capital after "a.m." or "p.m." starts a sentence, unless it is that of a week day or a time zone.
bool startsSentenceAfterTime(std::string_view head, std::string_view following, std::span<const std::string_view> days)
{
    return (head == "a.m" || head == "p.m") && IsAsciiUpper(At(following, 0)) && !isTimeZone(following) &&
           std::ranges::none_of(days, [&](auto day) { return following.starts_with(day); });
}

/// "J", "U.S", "(e.g", "J.-P.S"
bool isInitials(std::string_view word)
{
    word = withoutOpeningMarks(word);
    while (word.size() > 1) {
        // "J.-P.S" loses "J.", then "-P.", and the "S" left over has to be a letter. "Mr" fails,
        // as no period follows its M.
        const size_t letter = word.find_first_not_of('-');
        if (!IsAsciiLetter(At(word, letter)) || At(word, letter + 1) != '.')
            return false;
        word.remove_prefix(letter + 2);
    }
    return IsAsciiLetter(At(word, 0));
}

/// "a)", "(3)", "(iv)"
bool isListMarker(std::string_view word)
{
    if (!word.ends_with(')'))
        return false;
    word.remove_suffix(1);
    // Decoded, because a numeral such as "Ⅳ" is one character but several bytes.
    const std::u32string label = DecodeUtf8(word.substr(word.starts_with('(') ? 1 : 0));
    if (label.size() == 1)
        return IsAsciiLetter(label[0]) || IsAsciiDigit(label[0]) || (label[0] >= U'Ⅰ' && label[0] <= U'Ⅻ');
    return !label.empty() && label.find_first_not_of(U"ivxIVX") == label.npos;
}

/// "Fig. 3", "No.5"
bool isNumberedName(std::string_view head, std::string_view following)
{
    head = withoutOpeningMarks(head);
    return head.size() > 1 && IsAsciiUpper(head[0]) && std::ranges::all_of(head.substr(1), IsAsciiLower) &&
           IsAsciiDigit(At(following, 0));
}

bool isWebAddress(std::string_view word)
{
    return std::ranges::any_of(kAddressParts, [&](auto part) { return word.find(part) != word.npos; });
}

/// Not "end.Next", where a blank was forgotten.
bool holdsAddress(std::string_view word)
{
    const std::u32string text = DecodeUtf8(withoutOpeningMarks(word));
    const std::u32string_view address = std::u32string_view(text).substr(0, AddressLength(text, 0));
    return address.find_first_of(U"/@_") != address.npos;
}

} // namespace

bool CEnSnSplitter::init(const std::filesystem::path& folder)
{
    const std::filesystem::path path = folder / "HONORIFICS";
    const auto lines = ReadWordList(path);
    if (!lines) {
        std::cerr << "Can't open file " << path.string() << '\n';
        return false;
    }
    if (lines->empty()) {
        std::cerr << "Warning: the honorifics file is empty\n";
        return false;
    }
    // The old list is replaced only on success. An entry counts as an abbreviation only if it is
    // written with its period.
    honorifics_ = {lines->begin(), lines->end()};
    return true;
}

std::string CEnSnSplitter::split(std::string_view text, char separator) const
{
    // The words are views into this string, so it has to outlive the loop.
    const std::string clean = EncodeUtf8(DecodeUtf8(text));
    const std::vector<std::string_view> words = SplitWords(clean);
    std::string sentences;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        const size_t mark = word.find_last_of(".?!)");
        const bool isLast = i + 1 == words.size();
        sentences.append(word) += isLast ? separator : ' ';
        if (isLast || mark == word.npos)
            continue;
        // The last word has been skipped, so there is a next one, and SplitWords yields no empty
        // words: the tests may read next[0].
        const tSurroundWordInfo around{i > 0 ? words[i - 1] : "", word.substr(0, mark), word.substr(mark + 1),
                                       words[i + 1]};
        // For "end.Next " the separator goes 1 + 4 places before the end, in front of "Next"; the
        // 1 is the blank just added. A word gets at most one cut here, as the first test wants an
        // empty tail and the second a filled one.
        if (is_sentence_end(word[mark], around))
            sentences.back() = separator;
        else if (is_split_point(word[mark], around) && !holdsAddress(word))
            sentences.insert(sentences.size() - 1 - around.tail.size(), 1, separator);
    }
    return CutLongSentences(DecodeUtf8(sentences), separator, kMaxSentenceLength);
}

bool CEnSnSplitter::is_sentence_end(char mark, const tSurroundWordInfo& around) const
{
    const auto& [prev, head, tail, next] = around;
    if (!tail.empty())
        return false;
    if (startsWithQuote(next))
        return true;
    // "(He left.) Then" is cut, since the head "left." has its own stop. A ")" standing alone is
    // judged by the word before it.
    if (mark == ')')
        return IsAsciiUpper(next[0]) && closesSentence(head.empty() ? prev : head);
    if (mark != '.')
        return next[0] != ')';
    // The time test comes first because "a.m" also passes as initials, which would forbid the end.
    return startsSentenceAfterTime(head, next, kDaysAfterBlank) ||
           !(isInitials(head) || isAbbreviation(head) || isListMarker(head) || isNumberedName(head, next) ||
             next[0] == ')' || next[0] == '.');
}

bool CEnSnSplitter::is_split_point(char mark, const tSurroundWordInfo& around) const
{
    const auto& [prev, head, tail, next] = around;
    if (tail.empty())
        return false;
    if (startsWithQuote(tail) || mark == '!' || mark == '?')
        return true;
    if (mark == ')')
        return IsAsciiUpper(tail[0]) && closesSentence(head);
    // Keeps "3.5" whole.
    const bool isDecimal = IsAsciiDigit(At(head, head.size() - 1)) && IsAsciiDigit(tail[0]);
    // The ending of "example.com" is recognised only with the period put back before the tail, as
    // ".com".
    return startsSentenceAfterTime(head, tail, kDaysAfterPeriod) ||
           !(isDecimal || isWebAddress(head) || isNumberedName(head, tail) || isListMarker(head) ||
             isAbbreviation(head) || tail[0] == ',' || isWebAddress(std::string(".").append(tail)));
}

bool CEnSnSplitter::closesSentence(std::string_view word) const
{
    // An empty word gives 0, which is no end mark, so a ")" that opens the text closes no
    // sentence.
    return IsOneOf(At(word, word.size() - 1), U"!.?") && !honorifics_.contains(word);
}

bool CEnSnSplitter::isAbbreviation(std::string_view head) const
{
    return honorifics_.contains(std::string(head) + '.');
}

} // namespace trans
