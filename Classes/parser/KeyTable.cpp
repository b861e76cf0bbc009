#include "parser/KeyTable.h"

#include <algorithm>

namespace {

constexpr qsizetype kUnitsInHead = 4;

/// Orders as the key's first units do.
std::uint64_t headOf(QStringView key, char16_t filler = 0)
{
    std::uint64_t head = 0;
    for (qsizetype i = 0; i < kUnitsInHead; ++i)
        head = head << 16 | (i < key.size() ? key[i].unicode() : filler);
    return head;
}

/// The first number from `first` to `last` that is not `before`.
template <class Before>
std::size_t partitionPoint(std::size_t first, std::size_t last, Before before)
{
    while (first < last) {
        const std::size_t middle = first + (last - first) / 2;
        if (before(middle))
            first = middle + 1;
        else
            last = middle;
    }
    return first;
}

/// The same in growing strides, for a point that is likely to be near `first`.
template <class Before>
std::size_t nearPartitionPoint(std::size_t first, std::size_t last, Before before)
{
    std::size_t stride = 8;
    for (; first + stride < last && before(first + stride); stride *= 4)
        first += stride;
    return partitionPoint(first, std::min(first + stride, last), before);
}

} // namespace

QStringView KeyTable::Row::next()
{
    if (rest_.isEmpty())
        return {};
    const QStringView text = rest_.sliced(1).left(rest_.front().unicode());
    rest_ = rest_.sliced(1 + text.size());
    return text;
}

void KeyTable::Writer::add(std::initializer_list<QStringView> texts)
{
    heads_.push_back(headOf(*texts.begin()));
    const QStringView* end = texts.end();
    while (end != texts.begin() && end[-1].isEmpty())
        --end;
    for (QStringView text : std::span(texts.begin(), end)) {
        text = text.left(0xffff);
        rows_ += QChar(char16_t(text.size()));
        rows_ += text;
    }
    starts_.push_back(std::uint32_t(rows_.size()));
}

std::vector<QByteArray> KeyTable::Writer::finish() const
{
    return {sectionOf(starts_), sectionOf(rows_), sectionOf(heads_)};
}

KeyTable::KeyTable(const CheckedFile& file, std::size_t firstSection)
    : starts_(file.section(firstSection)), rows_(file.section(firstSection + 1)), heads_(file.section(firstSection + 2))
{
}

KeyTable::Row KeyTable::row(std::size_t number) const
{
    const auto bounds = starts_.read<std::uint32_t>(number, 2);
    const auto units = rows_.read<char16_t>(bounds[0], bounds[1] - bounds[0]);
    return Row(QStringView(units.data(), qsizetype(units.size())));
}

std::optional<std::size_t> KeyTable::find(QStringView wanted) const
{
    const auto [first, last] = rowsBeginningWith(wanted);
    return first < last && key(first) == wanted ? std::optional(first) : std::nullopt;
}

std::pair<std::size_t, std::size_t> KeyTable::rowsBeginningWith(QStringView prefix) const
{
    const std::uint64_t lowest = headOf(prefix);
    const std::uint64_t highest = headOf(prefix, 0xffff);
    const auto head = [this](std::size_t number) { return heads_.at<std::uint64_t>(number); };
    std::size_t first = partitionPoint(0, size(), [&](std::size_t n) { return head(n) < lowest; });
    std::size_t last = nearPartitionPoint(first, size(), [&](std::size_t n) { return head(n) <= highest; });
    // A head cannot tell a null character from the end of its key.
    if (prefix.size() > kUnitsInHead || prefix.contains(QChar())) {
        first = partitionPoint(first, last, [&](std::size_t n) { return key(n) < prefix; });
        last = nearPartitionPoint(first, last, [&](std::size_t n) { return key(n).startsWith(prefix); });
    }
    return {first, last};
}
