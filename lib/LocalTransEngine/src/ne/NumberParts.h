#pragma once

#include <string>
#include <string_view>

namespace trans::NE {

/// An entity's value such as "-12.5" in its parts, which point into it.
struct NumberParts {
    explicit NumberParts(std::string_view value);

    /// The number with its point moved left by fewer places than `whole` has.
    std::string dividedByPowerOfTen(size_t exponent) const;

    bool negative = false;
    std::string_view whole; ///< empty if the value is no number of this form
    std::string_view decimals;
};

} // namespace trans::NE
