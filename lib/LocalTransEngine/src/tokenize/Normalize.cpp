#include "engine/tokenize/Normalize.h"

#include "engine/text/Characters.h"

#include <algorithm>
#include <span>

namespace trans {
namespace {

struct Mapping {
    char32_t first;
    char32_t last;
    char32_t result;
};

// Each table is sorted.
constexpr Mapping kVariants[] = {{0x00A0, 0x00A0, ' '},   {0x2000, 0x200B, ' '},   {0x2012, 0x2015, U'—'},
                                 {0x201B, 0x201B, U'‘'},  {0x201F, 0x201F, U'“'},  {0x2033, 0x2033, U'”'},
                                 {0x3000, 0x3000, ' '},   {0x3008, 0x3008, '<'},   {0x3009, 0x3009, '>'},
                                 {0x301C, 0x301C, '~'},   {0x301D, 0x301D, U'“'},  {0x301E, 0x301E, U'”'},
                                 {0x3030, 0x3030, '~'},   {0xFF61, 0xFF61, U'。'}, {0xFF62, 0xFF62, U'「'},
                                 {0xFF63, 0xFF63, U'」'}, {0xFF64, 0xFF64, U'、'}};

constexpr Mapping kAccents[] = {
    {U'À', U'Å', 'A'}, {U'Ç', U'Ç', 'C'}, {U'È', U'Ë', 'E'}, {U'Ì', U'Ï', 'I'}, {U'Ñ', U'Ñ', 'N'}, {U'Ò', U'Ö', 'O'},
    {U'Ù', U'Ü', 'U'}, {U'Ý', U'Ý', 'Y'}, {U'à', U'å', 'a'}, {U'ç', U'ç', 'c'}, {U'è', U'ë', 'e'}, {U'ì', U'ï', 'i'},
    {U'ñ', U'ñ', 'n'}, {U'ò', U'ö', 'o'}, {U'ù', U'ü', 'u'}, {U'ý', U'ý', 'y'}, {U'ÿ', U'ÿ', 'y'}};

constexpr Mapping kEnglishPunctuation[] = {{U'—', U'—', '-'},   {U'‘', U'’', '\''},  {U'“', U'”', '"'},
                                           {U'、', U'、', ','}, {U'。', U'。', '.'}, {U'「', U'』', '"'}};

char32_t mapped(char32_t c, std::span<const Mapping> table)
{
    const auto row = std::ranges::lower_bound(table, c, {}, &Mapping::last);
    return row != table.end() && row->first <= c ? row->result : c;
}

char32_t normalized(char32_t c, Normalization normalization)
{
    if (IsBlank(c))
        return ' ';
    c = c >= U'！' && c <= U'～' ? c - (U'！' - '!') : mapped(c, kVariants);
    if (normalization == Normalization::French)
        return c == '\'' ? U'’' : c;
    c = mapped(c, kAccents);
    return normalization == Normalization::English ? mapped(c, kEnglishPunctuation) : c;
}

} // namespace

std::u32string NormalizeText(std::u32string text, Normalization normalization)
{
    for (char32_t& c : text)
        c = normalized(c, normalization);
    return text;
}

} // namespace trans
