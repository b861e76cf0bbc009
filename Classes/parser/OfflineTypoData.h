#pragma once

#include "parser/CheckedFile.h"

#include <QStringView>

#include <optional>

/// The spelling table: the English words that are known to be spelt right, and how rare each is.
///
/// Two sections: a record for each word, in the order of the index, and the words' letters. A search runs through all
/// records, which tell from length, letters and sound the few thousand words that are worth a closer look.
class OfflineTypoData {
public:
    static constexpr std::size_t kSections = 2;

    struct Candidate {
        /// The word's row in the index.
        std::uint32_t id;
        /// Of the slips alone, as Misspelling counts them.
        int cost;
        /// With the word's rarity: the lower, the likelier.
        int score;
    };

    class Writer {
    public:
        /// `place` is about the word's place among all by frequency. A key that is not plain ASCII is left out.
        void add(std::uint32_t id, QStringView key, std::uint32_t place);
        std::vector<QByteArray> finish() const { return {records_, letters_}; }

    private:
        QByteArray records_;
        QByteArray letters_;
    };

    OfflineTypoData(const CheckedFile& file, std::size_t firstSection);

    bool contains(std::uint32_t id) const { return rarity(id).has_value(); }
    /// As rarityOf() counts it; none for a word that is not in the table.
    std::optional<int> rarity(std::uint32_t id) const;
    /// The other words that `key` may have been meant for, likeliest first; none that is far behind the first.
    std::vector<Candidate> candidates(QStringView key) const;

    /// What a word of this place adds to its cost.
    static int rarityOf(std::uint32_t place);

private:
    CheckedFile::Section records_;
    CheckedFile::Section letters_;
};
