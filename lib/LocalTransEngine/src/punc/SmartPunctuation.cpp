/*
 * Guesses an end mark for a sentence that lacks one, and strips a final punctuation token from a
 * text. The guess depends on the language: Chinese is searched for question words anywhere,
 * English is judged mainly by its first two tokens. The returned bool lets a caller know whether a
 * mark was added and may need stripping later.
 */
#include "engine/punc/SmartPunctuation.h"

#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"
#include "engine/text/Words.h"

#include <algorithm>

namespace trans {
namespace {

constexpr std::u32string_view kPunctuation =
    U"、丶﹑(（[【［〖「『{｛\"“＂”〃'‘’｀＇<＜〈《)）]】］〗」』}｝>＞》。．.?？!！;；，,﹐：:…－—";
// Tokens are compared exactly with these lists, so a capitalised "What" would not be found.
constexpr std::string_view kQuestionWords[] = {"what", "when", "where", "who", "whose", "why", "which"};
constexpr std::string_view kAuxiliaries[] = {"would", "should", "will", "could", "can", "may",  "must",
                                             "how",   "is",     "am",   "are",   "was", "were", "does",
                                             "do",    "did",    "have", "has",   "had"};
constexpr std::string_view kChineseQuestionWords[] = {"什么", "怎么", "为何",     "如何", "怎样",
                                                      "哪儿", "哪里", "哪个地方", "哪有", "在哪"};

bool isPunctuation(std::string_view token)
{
    // Accepts one character of the table, or two to four dots written as one token.
    const std::u32string characters = DecodeUtf8(token);
    return (characters.size() == 1 && IsOneOf(characters[0], kPunctuation)) || token == ".." || token == "..." ||
           token == "....";
}

std::string_view chineseEndMark(std::string_view text)
{
    // With three bytes for a character and one for each blank between, five characters take 19
    // bytes and get no mark; six take 23.
    constexpr size_t kShortSentenceBytes = 20;
    if (text.size() <= kShortSentenceBytes)
        return {};
    // Every character is a token, so the words only show once the blanks are gone.
    const std::string joined = RemoveAll(text, " ");
    constexpr std::string_view kParticle = "吗";
    // The particle makes a question only if its first occurrence is also the end of the sentence.
    // A question word counts wherever it stands.
    const bool asks =
        (joined.ends_with(kParticle) && joined.find(kParticle) == joined.size() - kParticle.size()) ||
        std::ranges::any_of(kChineseQuestionWords, [&](auto word) { return joined.find(word) != joined.npos; });
    return asks ? "?" : "。";
}

std::string_view englishEndMark(const std::vector<std::string_view>& tokens)
{
    // This limit also guarantees that tokens[1] exists below.
    constexpr size_t kShortSentenceTokens = 4;
    if (tokens.size() <= kShortSentenceTokens)
        return {};
    const auto isAuxiliary = [](std::string_view word) { return std::ranges::count(kAuxiliaries, word) > 0; };
    const std::string_view first = tokens[0];
    // The cases for "how", "what" and "when" must come before the general test, whose lists
    // contain them too. "how lovely the flowers are" gets "!", "how do you get there" gets "?".
    if (first == "how")
        return tokens.back() == "is" || tokens.back() == "are" ? "!" : "?";
    // An auxiliary in second place marks the question: "what is your first name", but "what a nice
    // day it is" is an exclamation.
    if (first == "what")
        return isAuxiliary(tokens[1]) ? "?" : "!";
    // "when did you get home" asks; "when he came we left" is a statement.
    if (first == "when")
        return isAuxiliary(tokens[1]) ? "?" : ".";
    return isAuxiliary(first) || std::ranges::count(kQuestionWords, first) > 0 ? "?" : ".";
}

} // namespace

bool AddEndPuncIfMissing(std::string& text, LanguageType language)
{
    // The tokens point into text, so they must not be used once AppendWord has changed it. The
    // mark is a view of a literal and stays valid.
    const std::vector<std::string_view> tokens = SplitWords(text);
    if (tokens.empty() || isPunctuation(tokens.back()))
        return false;
    const std::string_view mark = language == LanguageType::Chinese   ? chineseEndMark(text)
                                  : language == LanguageType::English ? englishEndMark(tokens)
                                                                      : "";
    AppendWord(text, mark);
    return !mark.empty();
}

std::string RemoveAddedEndPunc(std::string_view text)
{
    std::vector<std::string_view> tokens = SplitWords(text);
    // Removes one token at most, whatever put it there, so the caller must know that a mark was
    // added.
    if (!tokens.empty() && isPunctuation(tokens.back()))
        tokens.pop_back();
    return JoinWords(tokens);
}

} // namespace trans
