#pragma once

#include "engine/ne/NEInfo.h"
#include "engine/text/Words.h"

#include <vector>

namespace trans::NE {

/// A piece of a recognised sentence: an entity, or plain text if its type is None.
struct Word {
    std::string surface; ///< as it stands in the sentence
    std::string value = {};
    Kind type = Kind::None;
    Format format = Format::None;
};

/// A piece of a sentence as a number scanner sees it. The first value of `Type` means plain text.
template <class Type>
struct Token {
    std::string surface;
    Type type = {};
    std::string value = {};

    template <class... Types>
    bool is(Types... types) const
    {
        return ((type == types) || ...);
    }
};

/// The tokens from one of them to the end of the sentence. Past the end stand empty plain ones, so that a rule can
/// look ahead without counting.
template <class Type>
class Lookahead {
public:
    Lookahead(const std::vector<Token<Type>>& tokens, size_t start) : tokens_(tokens), start_(start) {}

    const Token<Type>& operator[](size_t offset) const
    {
        static const Token<Type> none;
        return has(offset) ? tokens_[start_ + offset] : none;
    }

    bool has(size_t offset) const { return start_ + offset < tokens_.size(); }
    Lookahead from(size_t offset) const { return {tokens_, start_ + offset}; }

private:
    const std::vector<Token<Type>>& tokens_;
    size_t start_;
};

/// What a rule makes of the tokens at a position. By default: one token of plain text.
struct StepResult {
    std::string value = {};
    Kind kind = Kind::None;
    Format format = Format::None;
    size_t length = 1; ///< in tokens
};

/// The one word that takes the place of the tokens which a rule has used.
template <class Type>
Word MergeWordRange(Lookahead<Type> tokens, const StepResult& result)
{
    Word word{{}, result.value, result.kind, result.format};
    for (size_t i = 0; i < result.length; ++i)
        AppendWord(word.surface, tokens[i].surface);
    return word;
}

/// Makes plain text again of numbers up to 60 and of halves, thirds and quarters: the phrase table knows those better,
/// in context.
void FilterSmallNumbers(std::vector<Word>& words);

} // namespace trans::NE
