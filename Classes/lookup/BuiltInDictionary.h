#pragma once

#include "lookup/KLDictWord.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

class DamagedFile;
class WordIndex;

/// The English–Chinese and Chinese–English dictionary that comes with the app. Usable on any thread.
///
/// A file that is found damaged is put aside and reported once, and what it held is not found any more.
/// The words that it answers point into its mapped files and must not outlive it: the shared one is never destroyed.
class BuiltInDictionary {
public:
    static constexpr std::size_t kSuggestionCount = 15;

    explicit BuiltInDictionary(const QString& folder);
    ~BuiltInDictionary();
    static const BuiltInDictionary& shared();

    std::vector<KLDictWord> suggestions(const QString& text) const;
    std::optional<KLDictWord> find(const QString& text) const;
    /// Also through the punctuation, "'s" and inflection that words have in a sentence.
    std::optional<KLDictWord> findInRunningText(const QString& text) const;
    /// Takes a few milliseconds.
    std::vector<KLDictWord> corrections(const QString& text) const;

    /// 0 when the dictionary cannot be opened.
    std::size_t size() const;
    const QString& folder() const { return folder_; }

private:
    /// What `read` answers; nothing for a text that is too long to be a word, or when the index is damaged.
    template <class Read>
    auto ask(const QString& text, Read read) const -> decltype(read());
    /// What `find` finds for the text as it is, or else with its Traditional characters made Simplified.
    template <class Find>
    std::optional<KLDictWord> findInAnySpelling(const QString& text, Find find) const;
    std::vector<KLDictWord> wordsAt(std::span<const std::uint32_t> ids) const;
    KLDictWord wordAt(std::uint32_t id) const;
    QString entryAt(std::uint32_t id) const;
    void putAside(const DamagedFile& damage) const;

    QString folder_;
    std::unique_ptr<const WordIndex> index_;
};
