/*
 * Writes an entity's value by passing it to the virtual method for the tag's kind. A target
 * language overrides the methods it needs; the defaults return the value unchanged, except that
 * percentages get their signs. Empty values and those kept as written are settled before the
 * dispatch, so overrides need not handle them.
 */
#include "engine/ne/BaseNETranslator.h"

#include <algorithm>

namespace trans::NE {

std::string BaseNETranslator::TranslateEntityByTag(const NEInfo& entity, Kind tag) const
{
    if (entity.value.empty())
        return {};
    if (entity.format == Format::AsWritten) {
        std::string text = entity.value;
        std::ranges::replace(text, '#', ' '); // as a mark has its blanks
        return text;
    }
    // The tag decides, not the entity's own type, so a value can be written as another kind. Kinds
    // without a method keep their value.
    switch (tag) {
    case Kind::Integer: return TranslateInteger(entity.value, entity.format);
    case Kind::Sequence: return TranslateSequence(entity.value, entity.format);
    case Kind::Fraction: return TranslateFraction(entity.value, entity.format);
    case Kind::Percent: return TranslatePercent(entity.value, entity.format);
    case Kind::DecimalFraction: return TranslateDecimalFraction(entity.value, entity.format);
    case Kind::Ordinal: return TranslateOrdinal(entity.value, entity.format);
    case Kind::Approximate: return TranslateApproximate(entity.value, entity.format);
    default: return entity.value;
    }
}

std::string BaseNETranslator::TranslatePercent(std::string_view value, Format format) const
{
    // A Discount of "20" becomes "-20%". A value that already ends in '%' does not get a second
    // one.
    return (format == Format::Discount ? "-" : "") + std::string(value) + (value.ends_with('%') ? "" : "%");
}

std::string BaseNETranslator::TranslateInteger(std::string_view value, Format) const
{
    return std::string(value);
}

std::string BaseNETranslator::TranslateSequence(std::string_view value, Format) const
{
    return std::string(value);
}

std::string BaseNETranslator::TranslateFraction(std::string_view value, Format) const
{
    return std::string(value);
}

std::string BaseNETranslator::TranslateDecimalFraction(std::string_view value, Format) const
{
    return std::string(value);
}

std::string BaseNETranslator::TranslateOrdinal(std::string_view value, Format) const
{
    return std::string(value);
}

std::string BaseNETranslator::TranslateApproximate(std::string_view value, Format) const
{
    return std::string(value);
}

std::string BaseNETranslator::WriteComparison(std::string_view value, const std::array<std::string_view, 4>& words)
{
    // The order of the signs is that of the caller's words.
    constexpr std::array<std::string_view, 4> kSigns = {"<", ">", "<=", ">="};
    const size_t blank = value.find(' ');
    if (blank == value.npos)
        return std::string(value);
    // The blank stays in front of the rest, so "< 5" with "under" as its first word gives "under
    // 5". The whole sign is compared, which keeps "<=" from matching "<".
    std::string text(value.substr(blank));
    for (size_t i = 0; i < kSigns.size(); ++i) {
        if (value.substr(0, blank) == kSigns[i])
            text.insert(0, words[i]);
    }
    return text;
}

} // namespace trans::NE
