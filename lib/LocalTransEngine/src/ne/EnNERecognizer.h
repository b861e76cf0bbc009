#pragma once

#include "engine/ne/BaseNERecognizer.h"

namespace trans::NE {

/// Marks the numbers, fractions, percentages, ordinals and digit sequences of English text.
class EnNERecognizer : public BaseNERecognizer {
public:
    std::string Recognize(std::string_view sentence, const PhraseTest&) const override;
};

} // namespace trans::NE
