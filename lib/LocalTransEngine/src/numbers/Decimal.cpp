/*
 * Does exact decimal arithmetic on a string of digits and a count of how many of them follow the
 * point. Operations first append zeros to reach the decimals they need; surplus zeros stay in the
 * digits until toString trims them.
 */
#include "engine/numbers/Decimal.h"

#include <algorithm>

namespace trans {

Decimal::Decimal(std::string_view text) : digits_(text)
{
    if (const size_t point = digits_.find('.'); point != digits_.npos) {
        digits_.erase(point, 1);
        decimals_ = digits_.size() - point;
    }
}

// Takes its operand by value, because padding and swapping change it.
Decimal& Decimal::operator+=(Decimal other)
{
    padDecimals(other.decimals_);
    other.padDecimals(decimals_);
    // The loop runs over the longer number, so no digit is left out. Decimals are equal by now and
    // need no swap.
    if (digits_.size() < other.digits_.size())
        std::swap(digits_, other.digits_);

    int carry = 0;
    auto added = other.digits_.rbegin();
    for (auto digit = digits_.rbegin(); digit != digits_.rend(); ++digit) {
        const int sum = *digit - '0' + carry + (added != other.digits_.rend() ? *added++ - '0' : 0);
        *digit = static_cast<char>('0' + sum % 10);
        // At most 9 + 9 + 1 = 19, so the carry is 0 or 1.
        carry = sum / 10;
    }
    if (carry > 0)
        digits_.insert(0, 1, '1');
    return *this;
}

void Decimal::multiplyByPowerOfTen(size_t exponent)
{
    // 12.5 times 10^3 is padded to "12500" with 3 decimals, then drops to 0 decimals: 12500.
    padDecimals(exponent);
    decimals_ -= exponent;
}

std::string Decimal::toString() const
{
    std::string whole = digits_.substr(0, digits_.size() - decimals_);
    std::string fraction = digits_.substr(whole.size());
    // If there are only zeros, the search returns npos and everything is erased; the last line
    // then writes "0".
    whole.erase(0, whole.find_first_not_of('0'));
    fraction.erase(fraction.find_last_not_of('0') + 1);
    return (whole.empty() ? "0" : whole) + (fraction.empty() ? "" : '.' + fraction);
}

void Decimal::padDecimals(size_t decimals)
{
    if (decimals > decimals_) {
        digits_.append(decimals - decimals_, '0');
        decimals_ = decimals;
    }
}

} // namespace trans
