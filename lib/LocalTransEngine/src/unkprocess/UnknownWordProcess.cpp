#include "engine/unkprocess/UnknownWordProcess.h"

#include "engine/numbers/CnNumeral.h"
#include "engine/numbers/EnglishNumberWords.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/text/Words.h"

#include <algorithm>

namespace trans {
namespace {

bool spellsInPinyin(LanguageType source, LanguageType target)
{
    return source == LanguageType::Chinese &&
           (target == LanguageType::English || target == LanguageType::Korean || target == LanguageType::French);
}

/// 3500000 as "3.5 million". Numbers below 100000, and those that are not round, stay as they are.
std::string add_scale_word(const std::string& digits)
{
    const size_t zeros = digits.size() - (digits.find_last_not_of('0') + 1);
    const size_t groups = (zeros + 1) / 3;
    if (digits.size() < 6 || digits[0] == '0' || zeros < 3 || groups > kEnglishScales.size())
        return digits;
    const size_t whole = digits.size() - 3 * groups;
    std::string number = whole > 0 ? digits.substr(0, whole) : "0";
    if (zeros % 3 == 2)
        number += {'.', digits[whole]};
    AppendWord(number, kEnglishScales[groups - 1]);
    return number;
}

std::optional<std::string> convertNumeral(std::string_view word, LanguageType target)
{
    std::u32string numeral = DecodeUtf8(word);
    const bool isWeight = numeral.size() > 1 && numeral.back() == U'两';
    if (isWeight)
        numeral.pop_back();
    const std::optional<std::string> digits = CnNumeral::to_digits(numeral);
    if (!digits)
        return std::nullopt;
    if (isWeight)
        return *digits + " liang";
    return target == LanguageType::English ? add_scale_word(*digits) : *digits;
}

/// Digits with either one decimal mark or separators between groups of three.
bool is_grouped_number(std::string_view text, char separator, char decimalMark)
{
    size_t position = CountDigits(text, 0);
    if (At(text, position) == decimalMark)
        return position > 0 && IsAsciiDigits(text.substr(position + 1));
    if (position == 0 || position > 3)
        return false;
    while (At(text, position) == separator && CountDigits(text, position + 1) == 3)
        position += 4;
    return position == text.size();
}

std::optional<std::string> convertNumber(std::string word, LanguageType source, LanguageType target)
{
    if (source == LanguageType::French && is_grouped_number(word, '.', ',')) {
        std::erase(word, '.');
        std::ranges::replace(word, ',', '.');
        return word;
    }
    if (target == LanguageType::French && is_grouped_number(word, ',', '.')) {
        for (char& c : word)
            c = c == ',' ? '.' : c == '.' ? ',' : c;
        return word;
    }
    return spellsInPinyin(source, target) ? convertNumeral(word, target) : std::nullopt;
}

} // namespace

bool UnknownWordProcess::init(const std::filesystem::path& folder, LanguageType source, LanguageType target)
{
    if (spellsInPinyin(source, target))
        return loadPinyin(folder / "pinyin.utf8");
    return source != LanguageType::Japanese || t2s_.LoadT2SMap(folder / "t2s.properties");
}

std::string UnknownWordProcess::remove_unk_tags(std::string_view text)
{
    return RemoveAll(text, kUnknownWordMarker);
}

std::string UnknownWordProcess::trans_number(std::string_view text, LanguageType source, LanguageType target)
{
    std::string result;
    for (const std::string_view word : SplitWords(text)) {
        const size_t marker = word.find(kUnknownWordMarker);
        const std::optional<std::string> number =
            marker == word.npos ? std::nullopt : convertNumber(std::string(word.substr(0, marker)), source, target);
        AppendWord(result, number ? *number : word);
    }
    return result;
}

std::string UnknownWordProcess::to_pinyin(std::string_view text) const
{
    std::string result;
    for (const std::string_view word : SplitWords(text)) {
        const std::string bare = remove_unk_tags(word);
        AppendWord(result, bare.size() < word.size() ? spell(bare) : bare);
    }
    return result;
}

std::string UnknownWordProcess::simple_trans(std::string_view text) const
{
    return t2s_.ConvertT2S(remove_unk_tags(text));
}

bool UnknownWordProcess::loadPinyin(const std::filesystem::path& path)
{
    const auto lines = ReadWordList(path);
    if (!lines)
        return false;
    for (const std::string& line : *lines) {
        const std::vector<std::string_view> tokens = SplitWords(line);
        for (size_t i = 1; i < tokens.size(); ++i) {
            if (const std::u32string character = DecodeUtf8(tokens[i]); character.size() == 1)
                pinyin_.try_emplace(character[0], tokens[0]);
        }
    }
    return true;
}

std::string UnknownWordProcess::spell(const std::string& word) const
{
    std::string spelling;
    for (const char32_t c : DecodeUtf8(word)) {
        const auto found = pinyin_.find(c);
        if (found == pinyin_.end())
            return word;
        spelling += ToAsciiUpper(found->second[0]);
        spelling.append(found->second, 1);
    }
    return spelling;
}

} // namespace trans
