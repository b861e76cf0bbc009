#include "engine/numbers/SpokenNumber.h"

namespace trans {

void SpokenNumber::addNumber(std::string_view digits)
{
    terms_.push_back({Decimal(digits), 0});
}

void SpokenNumber::addUnit(size_t exponent)
{
    // A unit said twice multiplies itself (万万); one that comes back after a number starts a new term (万亿零二亿).
    const bool multiplies = !terms_.empty() && terms_.back().exponent <= exponent;
    Decimal value("1");
    if (multiplies) {
        value = std::move(terms_.back().value);
        terms_.pop_back();
        for (; !terms_.empty() && terms_.back().exponent < exponent; terms_.pop_back())
            value += std::move(terms_.back().value);
    }
    value.multiplyByPowerOfTen(exponent);
    terms_.push_back({std::move(value), exponent});
}

std::string SpokenNumber::toString() const
{
    Decimal sum;
    for (const Term& term : terms_)
        sum += term.value;
    return sum.toString();
}

} // namespace trans
