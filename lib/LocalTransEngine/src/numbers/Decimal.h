#pragma once

#include <string>
#include <string_view>

namespace trans {

/// An exact number that is not negative, of any length.
class Decimal {
public:
    /// Takes digits with at most one point; none at all mean zero.
    explicit Decimal(std::string_view text = {});

    Decimal& operator+=(Decimal other);
    void multiplyByPowerOfTen(size_t exponent);

    /// Without leading zeros, and with a point only if there is a fraction.
    std::string toString() const;

private:
    void padDecimals(size_t decimals);

    std::string digits_; ///< without the point
    size_t decimals_ = 0;
};

} // namespace trans
