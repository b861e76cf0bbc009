#pragma once

#include "engine/numbers/Decimal.h"

#include <vector>

namespace trans {

/// Works out a number from its parts in the order in which they are said, in Chinese as in English: a unit multiplies
/// everything smaller before it, and the products add up. 2, million, 3, hundred, thousand make 2300000.
class SpokenNumber {
public:
    /// Takes digits with at most one point.
    void addNumber(std::string_view digits);

    /// Takes a unit by its count of zeros. With nothing to multiply it counts once.
    void addUnit(size_t exponent);

    std::string toString() const;

private:
    struct Term {
        Decimal value;
        size_t exponent; ///< of the last unit that went into it; 0 for a number that has none yet
    };

    std::vector<Term> terms_;
};

} // namespace trans
