#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

/// What somebody typed, and how easily each English word could have turned into it. All texts are lower-case ASCII.
class Misspelling {
public:
    static constexpr std::size_t kLongestWord = 32;
    /// The cost of one letter that is wrong, missing or too many for no evident reason.
    static constexpr int kSlip = 100;

    /// Of `kLongestWord` letters at most, as are the words that it is held against.
    explicit Misspelling(std::string_view typed);

    /// The cheapest slips that lead from `word` to what was typed. The usual ones cost less than `kSlip`: swapped and
    /// doubled letters, a wrong vowel, a letter that sounds alike, a neighbouring key. Gives up beyond `limit`.
    int costFrom(std::string_view word, int limit) const;

    /// The word as one would spell it by ear: "fonetik" for "phonetic".
    static std::string soundOf(std::string_view word);
    static std::string consonantsOf(std::string sound);

private:
    std::string typed_;
    /// For each typed letter: what it costs in place of any other, and where there should be none.
    std::vector<std::array<int, 128>> replacing_;
    std::vector<int> surplus_;
};
