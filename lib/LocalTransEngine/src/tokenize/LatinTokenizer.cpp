#include "engine/tokenize/LatinTokenizer.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/tokenize/Chunks.h"
#include "engine/tokenize/Normalize.h"

#include <algorithm>
#include <span>

namespace trans {
namespace {

constexpr std::u32string_view kDomains[] = {U"com", U"cn", U"net", U"org", U"edu"};
constexpr std::u32string_view kSchemes[] = {U"ftp", U"http", U"https", U"mms", U"thunder", U"ed2k"};
constexpr std::u32string_view kAbbreviations[] = {
    U"Adj",  U"Adm",  U"Adv",   U"Apr",  U"Asst", U"Aug",  U"Ave",  U"Bldg", U"Brig", U"Bros", U"Capt",
    U"Cmdr", U"Col",  U"Comdr", U"Con",  U"Corp", U"Cpl",  U"Dec",  U"Dr",   U"Ens",  U"Feb",  U"Gen",
    U"Gov",  U"Hon",  U"Hosp",  U"Insp", U"Jan",  U"Jul",  U"Jun",  U"Lt",   U"Maj",  U"Mar",  U"Messrs",
    U"Miss", U"Mlle", U"Mme",   U"Mr",   U"Mrs",  U"Ms",   U"Msgr", U"Nov",  U"Oct",  U"Op",   U"Ord",
    U"Pfc",  U"Ph",   U"Prof",  U"Pvt",  U"Rep",  U"Reps", U"Res",  U"Rev",  U"Rt",   U"Sen",  U"Sens",
    U"Sept", U"Sgt",  U"Sr",    U"St",   U"Supt", U"Surg", U"adj",  U"v",    U"vs"};
static_assert(std::ranges::is_sorted(kAbbreviations));

bool isAddressCharacter(char32_t c)
{
    return IsLetterOrDigit(c) || IsOneOf(c, U"%&-./=?_");
}

bool beginsOneOf(std::u32string_view word, std::span<const std::u32string_view> list)
{
    return !word.empty() && std::ranges::any_of(list, [&](auto entry) { return entry.starts_with(word); });
}

/// "J", "U.S", "U.S.A"
bool isInitials(std::u32string_view word)
{
    for (size_t i = 0; i < word.size(); ++i) {
        if (i % 2 == 0 ? !IsAsciiUpper(word[i]) : word[i] != '.')
            return false;
    }
    return word.size() % 2 == 1;
}

} // namespace

std::string LatinTokenizer::tokenize(std::string_view sentence, LanguageType language)
{
    LatinTokenizer tokenizer(sentence, language);
    tokenizer.markSymbols();
    for (size_t i = 0; i < tokenizer.text_.size();)
        i = tokenizer.markByContext(i);
    KeepAddressesWhole(tokenizer.text_, tokenizer.breaks_);
    return WriteChunks(tokenizer.text_, tokenizer.breaks_);
}

LatinTokenizer::LatinTokenizer(std::string_view sentence, LanguageType language)
    : french_(language == LanguageType::French),
      text_(NormalizeText(DecodeUtf8(sentence), french_ ? Normalization::French : Normalization::English)),
      breaks_(text_.size() + 1)
{
    std::ranges::replace(text_, U'`', U'\'');
}

void LatinTokenizer::markSymbols()
{
    for (size_t i = 0; i < text_.size(); ++i)
        splitOffUnless(IsLetterOrDigit(text_[i]) || IsOneOf(text_[i], U"'’-_,./@%:&"), i);
}

size_t LatinTokenizer::markByContext(size_t i)
{
    switch (text_[i]) {
    case '.': return at(i + 1) == '.' ? markDots(i) : markPeriod(i);
    case ',': return splitOffUnless(french_ ? isBetweenDigits(i) : IsThousandsComma(text_, i), i);
    case '\'': return markApostrophe(i);
    case '-': return markHyphen(i);
    case '/': return markSlash(i);
    case '%': return splitOffUnless(IsAsciiDigit(at(i - 1)) && !IsAsciiDigit(at(i + 1)), i);
    case ':': return markColon(i);
    default: return i + 1;
    }
}

size_t LatinTokenizer::markDots(size_t i)
{
    const size_t end = std::min(text_.find_first_not_of('.', i), text_.size());
    breaks_[i] = breaks_[end] = true;
    return end;
}

size_t LatinTokenizer::markPeriod(size_t i)
{
    if (i + 1 < text_.size() && !breaks_[i + 1])
        return i + 1;
    const std::u32string_view word = wordBefore(i);
    const char32_t following = at(text_.find_first_not_of(' ', i + 1));
    const bool belongsToWord = following == 0 ? word.size() > 1 && isInitials(word)
                                              : IsSmallLetter(following) || isInitials(word) ||
                                                    std::ranges::binary_search(kAbbreviations, word);
    if (!belongsToWord)
        breaks_[i] = true;
    return i + 1;
}

size_t LatinTokenizer::markApostrophe(size_t i)
{
    const char32_t before = at(i - 1);
    const char32_t after = at(i + 1);
    if (after == '\'') {
        text_[i] = '"';
        text_[i + 1] = ' ';
        breaks_[i + 2] = true;
        return splitOffUnless(false, i);
    }
    const bool insideWord = IsLetterOrDigit(before) && IsLetter(after);
    const bool startsClitic = IsAsciiDigit(before) ? after == 's' : !french_;
    if (insideWord && startsClitic)
        breaks_[i] = true;
    return splitOffUnless(insideWord, i);
}

size_t LatinTokenizer::markHyphen(size_t i)
{
    if (at(i + 1) == '-') {
        breaks_[i] = breaks_[i + 2] = true;
        return i + 2;
    }
    if (!IsLetterOrDigit(at(i + 1)) && wordBefore(i) != U"co")
        breaks_[i] = true;
    return i + 1;
}

size_t LatinTokenizer::markSlash(size_t i)
{
    if (isBetweenDigits(i))
        return i + 1;
    size_t start = i;
    while (!breaks_[start] && isAddressCharacter(at(start - 1)) && !IsOneOf(at(start - 1), U"./"))
        --start;
    if (beginsOneOf(std::u32string_view(text_).substr(start, i - start), kDomains))
        return joinAddress(start, i);
    return splitOffUnless(false, i);
}

size_t LatinTokenizer::markColon(size_t i)
{
    if (at(i + 1) == '/' && at(i + 2) == '/') {
        if (const auto word = wordBefore(i); beginsOneOf(word, kSchemes))
            return joinAddress(i - word.size(), i);
    }
    return splitOffUnless(isBetweenDigits(i), i);
}

size_t LatinTokenizer::splitOffUnless(bool staysInside, size_t i)
{
    if (!staysInside)
        breaks_[i] = breaks_[i + 1] = true;
    return i + 1;
}

size_t LatinTokenizer::joinAddress(size_t start, size_t i)
{
    size_t end = i + 1;
    while (isAddressCharacter(at(end)))
        ++end;
    std::fill(breaks_.begin() + start + 1, breaks_.begin() + end, false);
    if (text_[end - 1] == '.')
        breaks_[end - 1] = true;
    return end;
}

bool LatinTokenizer::isBetweenDigits(size_t i) const
{
    return IsAsciiDigit(at(i - 1)) && IsAsciiDigit(at(i + 1));
}

std::u32string_view LatinTokenizer::wordBefore(size_t i) const
{
    size_t start = i;
    while (start > 0 && !breaks_[start])
        --start;
    return std::u32string_view(text_).substr(start, i - start);
}

char32_t LatinTokenizer::at(size_t i) const
{
    return At(text_, i);
}

} // namespace trans
