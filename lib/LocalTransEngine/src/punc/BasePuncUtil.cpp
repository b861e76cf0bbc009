#include "engine/punc/BasePuncUtil.h"

#include "engine/text/Utf8.h"

namespace trans {
namespace {

constexpr size_t absent = std::u32string_view::npos;

size_t indexOf(std::string_view token, std::u32string_view marks)
{
    constexpr size_t longestMark = 3;
    if (token.size() > longestMark)
        return absent;
    const std::u32string characters = DecodeUtf8(token);
    return characters.size() == 1 ? marks.find(characters[0]) : absent;
}

} // namespace

BasePuncUtil::BasePuncUtil(LanguageType source)
{
    if (source == LanguageType::Chinese) {
        symmetric_ = U"\"'";
        opening_ = U"{[(<【〖（｛《〈「『［“";
        closing_ = U"}])>】〗）｝》〉」』］”";
        breaks_ = U":;?!,.：；？！，。";
    } else if (source == LanguageType::English) {
        symmetric_ = U"\"'";
        opening_ = U"{[(<";
        closing_ = U"}])>";
        breaks_ = U":;?!,。";
    }
}

bool BasePuncUtil::IsSymmetricPunc(std::string_view token) const
{
    return indexOf(token, symmetric_) != absent;
}

bool BasePuncUtil::IsLeftPunc(std::string_view token) const
{
    return indexOf(token, opening_) != absent;
}

bool BasePuncUtil::IsRightPunc(std::string_view token) const
{
    return indexOf(token, closing_) != absent;
}

bool BasePuncUtil::IsPuncPair(std::string_view opening, std::string_view closing) const
{
    const size_t index = indexOf(opening, opening_);
    return index != absent && index == indexOf(closing, closing_);
}

bool BasePuncUtil::IsBreakPunc(std::string_view token) const
{
    return indexOf(token, breaks_) != absent;
}

} // namespace trans
