/*
 * Cuts a Chinese sentence into typed tokens, with the digits of each recognised number as the
 * token's value. Split puts the text into a form with single blanks and calls NextWord until
 * position_ reaches the end. NextWord tries addresses, Arabic digits, currency codes, vocabulary
 * and Chinese numerals in turn and falls back to the token up to the next blank. Only take moves
 * position_, so a scan that returns nothing leaves the place unchanged for the next attempt.
 */
#include "engine/ne/CnNumberDictionary.h"

#include "engine/numbers/CnNumeral.h"
#include "engine/text/Addresses.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

#include <algorithm>

namespace trans::NE {
namespace {

using CnNumeral::digitOf;
using CnNumeral::exponentOf;
using enum CnWordType;

constexpr std::pair<std::u32string_view, CnWordType> kFunctionWords[] = {
    {U"百分之", PercentOf}, {U"百分点", PercentagePoint},
    {U"分之", FractionOf},  {U"世纪", Century},
    {U"年代", Decade},      {U"第", OrdinalPrefix},
    {U"成", Tenths},        {U"个", Classifier},
    {U"折", Discount},      {U"上", Previous},
    {U"/", Slash},          {U"%", PercentSign}};
constexpr std::u32string_view kMeasureWords =
    U"斤年日批个位条只匹头片块台座栋把天吨人元次章集号维线阶期方本行代届种段大亩倍";
constexpr std::u32string_view kCurrencyCodes[] = {U"rmb", U"cny", U"usd", U"hkd", U"frf", U"cad", U"gbp"};
constexpr size_t kLongestNumber = 48;

// digitOf yields a digit character, so a zero numeral gives '0' and still differs from the 0 that
// means no digit.
bool isNumeral(char32_t c)
{
    return digitOf(c) != 0 || exponentOf(c) != 0;
}

size_t countChineseDigits(std::u32string_view text)
{
    return std::ranges::find_if_not(text, digitOf) - text.begin();
}

/// The length of the whole number at the start of a text that starts with a numeral.
size_t integerLength(std::u32string_view text)
{
    if (digitOf(text[0]) == '0')
        return 1;
    size_t length = 1;
    for (; isNumeral(At(text, length)); ++length) {
        if (exponentOf(text[length]) > 0)
            continue;
        const char32_t before = text[length - 1];
        const bool isIdiom = exponentOf(text[0]) > 1; // 万一
        // A digit right after a non-zero digit begins another number, and so does one that is
        // followed by the same unit as precedes it: 三百五百 is cut into 三百 and 五百. After a zero the
        // number goes on, as in 一百零五.
        const bool startsNextNumber =
            digitOf(before) > '0' || (exponentOf(before) > 0 && At(text, length + 1) == before);
        if (isIdiom || startsNextNumber)
            break;
    }
    // In 三百零件 and 三百两 the last numeral belongs to what is counted.
    while (length > 1 && (digitOf(text[length - 1]) == '0' || text[length - 1] == U'两'))
        --length;
    return length;
}

/// How many decimals follow at the start of a text. 三点五十 and 三点一刻 are times of day.
size_t decimalsLength(std::u32string_view text)
{
    if (!text.starts_with(U'点'))
        return 0;
    const size_t length = countChineseDigits(text.substr(1));
    const std::u32string_view rest = text.substr(1 + length);
    // A 分 after the digits also means minutes, but 分之 belongs to a fraction and leaves the
    // decimals valid.
    return IsOneOf(At(rest, 0), U"十刻点") || (rest.starts_with(U'分') && !rest.starts_with(U"分之")) ? 0 : length;
}

CnWordType typeOfInteger(std::u32string_view numeral)
{
    if (std::ranges::all_of(numeral, exponentOf))
        return numeral.size() == 1 ? CnUnit : CnUnitLed;
    return numeral.size() == 1 ? CnDigit : CnInteger;
}

/// The hyphen of 3-5万 stands between two numbers that share their unit.
bool isHyphenBeforeUnit(std::u32string_view text, size_t position)
{
    // Looks past the digits, points and blanks after the hyphen for a unit above ten. In "3 - 5 万"
    // it finds 万, so the blanks stay and both numbers are scanned separately.
    return text[position] == '-' && exponentOf(At(text, text.find_first_not_of(U"0123456789. ", position + 1))) > 1;
}

/// Takes out the blanks that the tokeniser put into 12.5, 3/4, 10:30 and 2014-01-01.
std::u32string rejoinDigitGroups(std::u32string_view text)
{
    std::u32string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == ' ' && IsAsciiDigit(At(text, i - 1)) && IsOneOf(At(text, i + 1), U"./:-") &&
            At(text, i + 2) == ' ' && IsAsciiDigit(At(text, i + 3)) && !isHyphenBeforeUnit(text, i + 1)) {
            result += text[i + 1];
            // Together with the loop's own step this passes blank, sign and blank and lands on the
            // next digit. Chains work too, because the conditions look at the input and not at the
            // result.
            i += 2;
        } else {
            result += text[i];
        }
    }
    return result;
}

} // namespace

std::vector<CnToken> CnNumberDictionary::Split(std::string_view sentence)
{
    CnNumberDictionary scanner(sentence);
    std::vector<CnToken> tokens;
    while (scanner.position_ < scanner.text_.size())
        tokens.push_back(scanner.NextWord());
    return tokens;
}

// The blanks must be single before digit groups are rejoined, because that step expects exactly
// one on each side of a sign. Later, take steps over just one.
CnNumberDictionary::CnNumberDictionary(std::string_view sentence)
    : text_(rejoinDigitGroups(DecodeUtf8(JoinWords(SplitWords(EncodeUtf8(DecodeUtf8(sentence)))))))
{
}

CnToken CnNumberDictionary::NextWord()
{
    // Addresses come first, or the digits in them would be read as numbers.
    if (AddressLength(text_, position_) > 0)
        return take(tokenEnd(position_));
    if (IsAsciiDigit(text_[position_]))
        return ScanArabicNumber();
    // In "usd100" only the code is taken, so that the next call starts at the digits.
    if (IsAsciiDigit(At(text_, position_ + 3)) && std::ranges::count(kCurrencyCodes, text_.substr(position_, 3)) > 0)
        return take(position_ + 3);
    if (std::optional<CnToken> token = scanVocabulary())
        return *token;
    if (std::optional<CnToken> token = scanChineseNumber())
        return *token;
    const size_t end = tokenEnd(position_);
    return take(end, end == position_ + 1 && IsOneOf(text_[position_], kMeasureWords) ? MeasureWord : Plain);
}

CnToken CnNumberDictionary::ScanArabicNumber()
{
    size_t end = position_ + CountDigits(text_, position_);
    if (IsOneOf(At(text_, end), U"/-:："))
        return scanDigitGroups();
    // The number of a month is translated together with 月, by the phrase table.
    if (At(text_, end) == ' ' && At(text_, end + 1) == U'月')
        return take(end);

    // A comma counts as a separator only before exactly three digits: 1,234 is one number, 1,23 is
    // not. The surface keeps the commas, the value loses them.
    while (At(text_, end) == ',' && CountDigits(text_, end + 1) == 3)
        end += 4;
    const bool isDecimal = At(text_, end) == '.' && IsAsciiDigit(At(text_, end + 1));
    if (isDecimal)
        end += 1 + CountDigits(text_, end + 1);
    // With a second point, as in 1.2.3, it is no decimal, and the whole token stays plain.
    if (isDecimal && At(text_, end) == '.')
        return take(tokenEnd(end));
    std::string value = EncodeUtf8(text_.substr(position_, end - position_));
    std::erase(value, ',');
    return take(end, isDecimal ? ArabicDecimal : ArabicInteger, value);
}

/// A fraction, or digits with several hyphens. Times, ranges and the like are passed through as they are.
CnToken CnNumberDictionary::scanDigitGroups()
{
    const size_t end = tokenEnd(position_);
    const std::string text = EncodeUtf8(text_.substr(position_, end - position_));
    // What is left without the digits decides the type: "/" for 3/4, "--" for 2014-01-01. The ":"
    // of 10:30 and the single "-" of 3-5 match neither case and stay plain.
    std::string signs = text;
    std::erase_if(signs, IsAsciiDigit);
    if (signs == "/" && !text.ends_with('/'))
        return take(end, ArabicFraction, text);
    if (signs.size() >= 2 && signs.find_first_not_of('-') == signs.npos)
        return take(end, ArabicSequence, text);
    return take(end);
}

std::optional<CnToken> CnNumberDictionary::scanVocabulary()
{
    // Three characters are enough for the longest entry of the table.
    const std::u32string text = ahead(3);
    for (const auto& [word, type] : kFunctionWords) {
        if (!text.starts_with(word))
            continue;
        // The word must end its token or be followed by a numeral: 第三 yields 第, but the 个 of an
        // unseparated 个人 is not split off. At the end of the text the first test holds, so
        // text_[end] is not read.
        const size_t end = after(word.size());
        if (end == tokenEnd(end) || isNumeral(text_[end]))
            return take(end, type);
    }
    return std::nullopt;
}

std::optional<CnToken> CnNumberDictionary::scanChineseNumber()
{
    if (!isNumeral(text_[position_]))
        return std::nullopt;
    const std::u32string characters = ahead(kLongestNumber);
    const std::u32string_view text = characters;

    size_t length = countChineseDigits(text);
    // Three digits in a row are read one by one, and so are two before 年, as in 九八年.
    const bool isDigitRun = length >= 3 || (length == 2 && At(text, 2) == U'年');
    if (!isDigitRun)
        length = integerLength(text);
    CnWordType type = isDigitRun ? CnDigitRun : typeOfInteger(text.substr(0, length));
    std::optional<std::string> value = CnNumeral::to_digits(text.substr(0, length));

    if (const size_t decimals = decimalsLength(text.substr(length)); value && decimals > 0 && !isDigitRun) {
        *value += '.' + CnNumeral::to_digits(text.substr(length + 1, decimals)).value_or("");
        // The extra one is for 点: 三点一四 has length 1 and two decimals, which makes 4 characters and
        // the value 3.14.
        length += 1 + decimals;
        type = CnDecimal;
    }

    // Inside a longer token numerals are part of a word, unless a measure word is all that follows.
    const size_t end = after(length);
    // The length counts characters without blanks, so after converts it to a position in text_
    // before the remainder of the token is measured. A remainder of 0 means that the number ends
    // its token.
    const size_t rest = tokenEnd(end) - end;
    const bool standsFree = rest == 0 || text.substr(length).starts_with(U"分之") ||
                            (rest == 1 && (IsOneOf(text_[end], kMeasureWords) || IsOneOf(text_[end], U"两成")));
    if (!value || !standsFree)
        return std::nullopt;
    return take(end, type, *value);
}

CnToken CnNumberDictionary::take(size_t end, CnWordType type, std::string value)
{
    // The surface has to be copied before position_ moves, as it starts there.
    CnToken token{EncodeUtf8(text_.substr(position_, end - position_)), type, std::move(value)};
    position_ = At(text_, end) == ' ' ? end + 1 : end;
    return token;
}

/// The next characters that are not blanks, as far as there are any.
std::u32string CnNumberDictionary::ahead(size_t count) const
{
    std::u32string characters = text_.substr(position_, after(count) - position_);
    std::erase(characters, U' ');
    return characters;
}

/// The position just after them.
size_t CnNumberDictionary::after(size_t count) const
{
    size_t end = position_;
    for (; end < text_.size() && count > 0; ++end)
        count -= text_[end] != ' ';
    return end;
}

size_t CnNumberDictionary::tokenEnd(size_t position) const
{
    // Gives back the position itself when a blank or the end of the text is there.
    return std::min(text_.find(' ', position), text_.size());
}

} // namespace trans::NE
