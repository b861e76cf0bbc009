/*
 * Leaves tokenizing to the Latin tokenizer and joins tokens back into text itself. Each token goes
 * to the joiner with the one after it, and the joiner decides from these two, the last characters
 * written and the open quotations whether a blank goes in between. It also remembers whether the
 * next token must attach, so tokens have to come in order.
 */
#include "engine/tokenize/CEnglishTokenize.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/text/Words.h"
#include "engine/tokenize/LatinTokenizer.h"

#include <algorithm>

namespace trans {
namespace {

constexpr std::u32string_view kContractions[] = {U"'d", U"'m", U"'ll", U"'re", U"'s", U"'t", U"'ve"};

bool opens(char32_t c)
{
    const bool isCurrency = (c >= 0xA2 && c <= 0xA5) || (c >= 0x20A0 && c <= 0x20B5) || IsOneOf(c, U"$￠￡￥￦");
    return isCurrency || IsOneOf(c, U"([{");
}

/// Writes tokens one after the other and knows which quotations are open.
class Joiner {
public:
    /// `next` is the token after this one, or empty.
    void append(std::u32string_view token, std::u32string_view next)
    {
        const bool attached = attachesToLast(token, next);
        if (!attached && !attachNext_)
            text_ += ' ';
        // Links are judged by the text before this token, so the token is written only at the end.
        attachNext_ = opens(At(token, token.size() - 1)) || linksNeighbours(token, next);
        // A quote that stands apart opens a quotation and draws the next token to it; an attached
        // one closes it and lets a blank follow. So `say " hi " now` becomes `say "hi" now`.
        if (token == U"\"" || token == U"'") {
            bool& open = token == U"'" ? singleOpen_ : doubleOpen_;
            attachNext_ = !attached;
            open = !attached;
        }
        text_ += token;
    }

    const std::u32string& text() const { return text_; }

private:
    bool attachesToLast(std::u32string_view token, std::u32string_view next) const
    {
        // A quote at the very end has nothing left to open, so it attaches like a closing one.
        if (token == U"\"")
            return doubleOpen_ || next.empty();
        if (token == U"'")
            return singleOpen_ || endsInPlural();
        return IsOneOf(At(token, 0), U",.?!;)]}") || std::ranges::count(kContractions, token) > 0 ||
               linksNeighbours(token, next) || (token == U":" && IsLetterOrDigit(last()));
    }

    /// "3-4", "10:30", "and/or"
    bool linksNeighbours(std::u32string_view token, std::u32string_view next) const
    {
        // Asked for both sides: in "10 : 30" the colon attaches to the 10, and then the 30 to the
        // colon.
        if (token.size() == 1 && IsOneOf(token[0], U"-:%/\\") && IsAsciiDigit(last()) && IsAsciiDigit(At(next, 0)))
            return true;
        return token == U"/" && IsLetter(last()) && IsLetter(At(next, 0));
    }

    // "dogs '" becomes "dogs'", but after "boss" or "'s" the quote is taken to open a quotation.
    bool endsInPlural() const { return last() == 's' && !IsOneOf(At(text_, text_.size() - 2), U"'hsx"); }
    char32_t last() const { return At(text_, text_.size() - 1); }

    std::u32string text_;
    // True at first, so that the text does not begin with a blank.
    bool attachNext_ = true;
    bool singleOpen_ = false;
    bool doubleOpen_ = false;
};

} // namespace

std::string CEnglishTokenize::postprecess(std::string_view sentence)
{
    return LatinTokenizer::tokenize(sentence, LanguageType::English);
}

std::string CEnglishTokenize::detokenize(std::string_view tokens)
{
    std::vector<std::u32string> words;
    for (const std::string_view word : SplitWords(tokens))
        words.push_back(DecodeUtf8(word));
    // An empty word marks the end: the loop stops before it, and the last token sees it as `next`.
    words.emplace_back();

    Joiner joiner;
    for (size_t i = 0; i + 1 < words.size(); ++i)
        joiner.append(words[i], words[i + 1]);
    return EncodeUtf8(joiner.text());
}

} // namespace trans
