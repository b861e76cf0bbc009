#pragma once

#include "engine/ne/BaseNERecognizer.h"

namespace trans::NE {

/// Marks the numbers, fractions, percentages, ordinals and digit sequences of Chinese text.
class CnNERecognizer : public BaseNERecognizer {
public:
    std::string Recognize(std::string_view sentence, const PhraseTest& isPhrase) const override;
};

} // namespace trans::NE
