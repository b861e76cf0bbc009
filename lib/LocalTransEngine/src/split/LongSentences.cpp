/*
 * Takes the text piece by piece: up to the next separator if that comes within the limit,
 * otherwise up to the best place for a cut. Each piece is written with one separator, the last one
 * included. The limit must be above zero, or the loop would not advance.
 */
#include "engine/split/LongSentences.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

namespace trans {
namespace {

/// The length of the first piece of a sentence that is longer than the limit.
size_t firstPieceLength(std::u32string_view sentence, size_t limit)
{
    using Test = bool (*)(char32_t before, char32_t after);
    constexpr Test kBestFirst[] = {
        [](char32_t before, char32_t after) { return IsOneOf(before, U",.;:，、：；。") && !IsLetterOrDigit(after); },
        [](char32_t, char32_t after) { return IsBlank(after); },
        [](char32_t before, char32_t after) { return !IsLetterOrDigit(after) && !AreInseparable(before, after); },
    };
    for (const Test isGoodPlace : kBestFirst) {
        // Each test tries the whole range before a weaker one gets its turn. With a limit of 200 a
        // piece keeps 101 to 200 characters.
        for (size_t length = limit; length > limit / 2; --length) {
            if (isGoodPlace(sentence[length - 1], sentence[length]))
                return length;
        }
    }
    return limit;
}

} // namespace

std::string CutLongSentences(std::u32string_view sentences, char separator, size_t limit)
{
    std::string result;
    while (!sentences.empty()) {
        // One more than the limit, so that a sentence of exactly that length still finds its
        // separator.
        size_t length = sentences.substr(0, limit + 1).find(separator);
        if (length == sentences.npos)
            length = sentences.size() > limit ? firstPieceLength(sentences, limit) : sentences.size();
        result += EncodeUtf8(sentences.substr(0, length)) + separator;
        const char32_t next = At(sentences, length);
        // The blank at a cut is dropped, or the next piece would start with it.
        sentences.remove_prefix(next == char32_t(separator) || next == ' ' ? length + 1 : length);
    }
    return result;
}

} // namespace trans
