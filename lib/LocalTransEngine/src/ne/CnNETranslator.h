#pragma once

#include "engine/ne/BaseNETranslator.h"

namespace trans::NE {

/// Writes entities in Chinese: in words those that the source had in words, the others in digits.
class CnNETranslator : public BaseNETranslator {
protected:
    std::string TranslateInteger(std::string_view value, Format format) const override;
    std::string TranslateSequence(std::string_view value, Format format) const override;
    std::string TranslateFraction(std::string_view value, Format format) const override;
    std::string TranslatePercent(std::string_view value, Format format) const override;
    std::string TranslateDecimalFraction(std::string_view value, Format format) const override;
    std::string TranslateOrdinal(std::string_view value, Format format) const override;
    std::string TranslateApproximate(std::string_view value, Format format) const override;
};

} // namespace trans::NE
