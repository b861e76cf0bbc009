#include "parser/OfflineTypoData.h"

#include "parser/Misspelling.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <ranges>

namespace {

constexpr int kSlip = Misspelling::kSlip;
constexpr int kByEar = 60;
constexpr int kFarBehind = 70;
constexpr int kMostLettersApart = 4;
constexpr int kMostLengthApart = 3;

struct Record {
    std::uint32_t id;
    std::uint32_t start;
    /// One bit for each letter that occurs.
    std::uint32_t letters;
    /// A hash of the consonants that are heard.
    std::uint32_t sound;
    std::uint16_t length;
    std::uint16_t rarity;
};

/// Empty for a key that no English word could be meant by.
std::string plainLetters(QStringView key)
{
    const bool plain = std::size_t(key.size()) <= Misspelling::kLongestWord &&
                       std::ranges::all_of(key, [](QChar c) { return c > u' ' && c <= u'z'; }) &&
                       std::ranges::count_if(key, [](QChar c) { return c >= u'a'; }) * 2 > key.size();
    return plain ? key.toLatin1().toStdString() : std::string();
}

Record describe(std::string_view word)
{
    Record record{.length = std::uint16_t(word.size())};
    for (const char letter : word)
        record.letters |= letter >= 'a' ? 1U << (letter - 'a') : 0;
    for (const char sound : Misspelling::consonantsOf(Misspelling::soundOf(word)))
        record.sound = record.sound * 131 + std::uint32_t(sound);
    return record;
}

} // namespace

void OfflineTypoData::Writer::add(std::uint32_t id, QStringView key, std::uint32_t place)
{
    const std::string word = plainLetters(key);
    if (word.empty())
        return;
    Record record = describe(word);
    record.id = id;
    record.start = std::uint32_t(letters_.size());
    record.rarity = std::uint16_t(rarityOf(place));
    records_ += sectionOf(std::span(&record, 1));
    letters_ += word.c_str();
}

OfflineTypoData::OfflineTypoData(const CheckedFile& file, std::size_t firstSection)
    : records_(file.section(firstSection)), letters_(file.section(firstSection + 1))
{
}

int OfflineTypoData::rarityOf(std::uint32_t place)
{
    return int(14 * std::log(1 + place / 100.0));
}

std::optional<int> OfflineTypoData::rarity(std::uint32_t id) const
{
    const std::ranges::iota_view rows(std::size_t(0), records_.count<Record>());
    const auto row = std::ranges::lower_bound(rows, id, {}, [&](std::size_t at) { return records_.at<Record>(at).id; });
    if (row == rows.end() || records_.at<Record>(*row).id != id)
        return {};
    return records_.at<Record>(*row).rarity;
}

std::vector<OfflineTypoData::Candidate> OfflineTypoData::candidates(QStringView key) const
{
    const std::string typed = plainLetters(key);
    if (typed.size() < 2)
        return {};
    const Misspelling misspelling(typed);
    const Misspelling byEar(Misspelling::soundOf(typed));
    const bool canBeSpoken = typed.find_first_of("aeiouy") != typed.npos;
    const Record wanted = describe(typed);
    // A short word is one slip away from too many others.
    const int mostCost = std::min(kSlip / 2 + wanted.length * kSlip / 5, 5 * kSlip / 2);

    std::vector<Candidate> found;
    int worstScore = std::numeric_limits<int>::max();
    for (const Record& record : records_.read<Record>(0, records_.count<Record>())) {
        const bool soundsAlike = canBeSpoken && record.sound == wanted.sound;
        if (!soundsAlike && (std::abs(record.length - wanted.length) > kMostLengthApart ||
                             std::popcount(record.letters ^ wanted.letters) > kMostLettersApart))
            continue;
        if (record.length > Misspelling::kLongestWord)
            records_.fail();
        const std::string_view word(letters_.read<char>(record.start, record.length).data(), record.length);
        const int limit = std::min(mostCost, worstScore - record.rarity);
        int cost = misspelling.costFrom(word, limit);
        // Who spells by ear gets many letters wrong in one go.
        if (soundsAlike)
            cost = std::min(cost, kByEar + byEar.costFrom(Misspelling::soundOf(word), 2 * limit) * 4 / 5);
        if (cost == 0 || cost > limit)
            continue;
        found.push_back({record.id, cost, cost + record.rarity});
        worstScore = std::min(worstScore, found.back().score + kFarBehind);
    }
    std::erase_if(found, [=](const Candidate& each) { return each.score > worstScore; });
    std::ranges::stable_sort(found, {}, &Candidate::score);
    return found;
}
