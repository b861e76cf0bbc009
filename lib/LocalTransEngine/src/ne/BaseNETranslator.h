#pragma once

#include "engine/ne/NEInfo.h"

namespace trans::NE {

/// Writes entities in a target language; this base keeps their digits.
class BaseNETranslator {
public:
    virtual ~BaseNETranslator() = default;

    /// Writes the value of an entity as the kind of the tag that it fills, which is mostly its own.
    std::string TranslateEntityByTag(const NEInfo& entity, Kind tag) const;

protected:
    /// "< 5" with a word for its sign. `words` are those for <, >, <= and >=.
    static std::string WriteComparison(std::string_view value, const std::array<std::string_view, 4>& words);

    // None of these is given an empty value.
    virtual std::string TranslateInteger(std::string_view value, Format format) const;
    virtual std::string TranslateSequence(std::string_view value, Format format) const;
    virtual std::string TranslateFraction(std::string_view value, Format format) const;
    virtual std::string TranslatePercent(std::string_view value, Format format) const;
    virtual std::string TranslateDecimalFraction(std::string_view value, Format format) const;
    virtual std::string TranslateOrdinal(std::string_view value, Format format) const;
    virtual std::string TranslateApproximate(std::string_view value, Format format) const;
};

} // namespace trans::NE
