#pragma once

#include "parser/WordIndex.h"

class QJsonArray;

/// Finds the entry that was meant by a text that is no head word as it stands. Throws DamagedFile as its index does.
class Speller {
public:
    explicit Speller(const WordIndex& index) : index_(index) {}

    /// `text` as it is, without the punctuation around it, without "'s", or as the phrase that it is a form of:
    /// "made up my mind" is "make up one's mind".
    std::optional<WordIndex::Id> findInRunningText(const QString& text) const;

    /// What a misspelt word or phrase may stand for, likeliest first. The dictionary holds common mistakes too
    /// ("untill"), and abbreviations that look like them ("teh"): those get the common words that are very near.
    std::vector<WordIndex::Id> corrections(const QString& text) const;

    /// Has the words that begin with `key`, the exact match first, open with what its writer is likely to mean. A rare
    /// term makes way for the common word that begins with it ("soun"), or that it is a slip for ("feild").
    void putMeantFirst(const QString& key, std::vector<WordIndex::Id>& found) const;

    static QString withoutOuterPunctuation(const QString& text);
    /// A phrase's key with whoever is its owner or object: "lose your temper" is filed as "lose one's temper".
    static QString withAnyOwner(const QString& key, const QString& owner = "one's");

private:
    using Candidates = std::vector<OfflineTypoData::Candidate>;

    std::optional<WordIndex::Id> findPhrase(const QString& phrase) const;
    Candidates candidates(const QString& key) const;
    std::uint32_t rankOf(const QString& key) const;
    Candidates wordsRunTogether(const QString& key) const;
    Candidates correctPhrase(const QStringList& words) const;

    const WordIndex& index_;
};
