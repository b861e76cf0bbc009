/*
 * Compares versions as lists of numbers from the left, so "5.10" comes after "5.9".
 */
#include "util/VersionCompare.h"

#include <QStringList>

#include <cstdlib>
#include <vector>

namespace {

std::vector<long long> components(const QString& version)
{
    std::vector<long long> numbers;
    // Reading stops at the first character that is no digit: "3b2" counts as 3, and an empty
    // component as 0.
    for (const QString& component : version.split('.'))
        numbers.push_back(std::strtoll(component.toLatin1(), nullptr, 10));
    return numbers;
}

} // namespace

std::strong_ordering VersionCompare::compareVersion(const QString& a, const QString& b)
{
    return components(a) <=> components(b);
}
