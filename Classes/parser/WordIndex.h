#pragma once

#include "parser/BlockTable.h"
#include "parser/KeyTable.h"
#include "parser/OfflineTypoData.h"
#include "parser/RankTree.h"

/// The built-in dictionary: a folder with kldict.idx, which holds all that a list of suggestions shows, and block
/// files (0.kld, 1.kld, …) with the compressed full entries. Any number of threads may read at once; every operation
/// throws DamagedFile rather than answer wrongly.
class WordIndex {
public:
    using Id = std::uint32_t;

    /// Its texts are valid as long as the index.
    struct Summary {
        QStringView word, trs, ukphone, usphone, phone;
    };

    struct Source {
        QString word, trs, ukphone, usphone, phone;
        /// Lower ranks are suggested first.
        std::uint32_t rank = 0;
        QByteArray json;
        /// About its place among the words by frequency; 0 keeps it out of the spelling table.
        std::uint32_t spellingPlace = 0;
    };

    explicit WordIndex(const QString& folder);
    /// Words that differ only in their capitals ("us", "US") are all kept. Of other words with one key the best-ranked
    /// is.
    static bool write(const QString& folder, const std::vector<Source>& words);

    static QString indexPath(const QString& folder) { return folder + "/kldict.idx"; }

    std::size_t size() const { return keys_.size(); }

    /// `key` and `prefix` are made by lookupKey(). Of the words with one key, the best-ranked is found.
    std::optional<Id> find(QStringView key) const;
    /// The same for a word as it was written, whose capitals choose among those.
    std::optional<Id> findWord(QStringView word) const;
    /// Fills `ids` with the exact match and then the best-ranked other words, and answers how many there are.
    std::size_t suggest(QStringView prefix, std::span<Id> ids) const;

    /// The word's place among all words, the commonest being 0.
    std::uint32_t rank(Id id) const { return ranks_.rankOf(id); }
    Summary summary(Id id) const;
    /// The result-page model as JSON.
    QByteArray entry(Id id) const;
    const OfflineTypoData& typoData() const { return typoData_; }

private:
    CheckedFile file_;
    KeyTable keys_;
    RankTree ranks_;
    OfflineTypoData typoData_;
    std::vector<std::unique_ptr<CheckedFile>> blockFiles_;
};
