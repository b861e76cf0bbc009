/*
 * Classifies tokens by looking them up in tables of marks that the constructor picks for the
 * source language. Each query goes through one helper that accepts single characters only, so
 * words and empty tokens match nothing. For other languages the tables stay empty and every answer
 * is false.
 */
#include "engine/punc/BasePuncUtil.h"

#include "engine/text/Utf8.h"

namespace trans {
namespace {

constexpr size_t kAbsent = std::u32string_view::npos;

size_t indexOf(std::string_view token, std::u32string_view marks)
{
    // Counted in UTF-8 bytes: no mark in the tables takes more than three, so longer tokens need
    // no decoding.
    constexpr size_t kLongestMark = 3;
    if (token.size() > kLongestMark)
        return kAbsent;
    const std::u32string characters = DecodeUtf8(token);
    return characters.size() == 1 ? marks.find(characters[0]) : kAbsent;
}

} // namespace

BasePuncUtil::BasePuncUtil(LanguageType source)
{
    if (source == LanguageType::Chinese) {
        symmetric_ = U"\"'";
        // Opening and closing marks are paired by index. Adding one here means adding its partner
        // at the same place in closing_.
        opening_ = U"{[(<【〖（｛《〈「『［“";
        closing_ = U"}])>】〗）｝》〉」』］”";
        breaks_ = U":;?!,.：；？！，。";
    } else if (source == LanguageType::English) {
        symmetric_ = U"\"'";
        opening_ = U"{[(<";
        closing_ = U"}])>";
        breaks_ = U":;?!,.。";
    }
}

bool BasePuncUtil::IsSymmetricPunc(std::string_view token) const
{
    return indexOf(token, symmetric_) != kAbsent;
}

bool BasePuncUtil::IsLeftPunc(std::string_view token) const
{
    return indexOf(token, opening_) != kAbsent;
}

bool BasePuncUtil::IsRightPunc(std::string_view token) const
{
    return indexOf(token, closing_) != kAbsent;
}

bool BasePuncUtil::IsPuncPair(std::string_view opening, std::string_view closing) const
{
    const size_t index = indexOf(opening, opening_);
    // Without the first test two ordinary words would count as a pair, since both give kAbsent.
    return index != kAbsent && index == indexOf(closing, closing_);
}

bool BasePuncUtil::IsBreakPunc(std::string_view token) const
{
    return indexOf(token, breaks_) != kAbsent;
}

} // namespace trans
