/*
 * Turns recognised words into a sentence with marks, and such a sentence back into tags and entity
 * records. Both directions rely on a mark being a single token without blanks, so writeMark() and
 * readMark() must change together.
 */
#include "engine/ne/BaseNERecognizer.h"

#include <algorithm>
#include <charconv>

namespace trans::NE {
namespace {

constexpr std::string_view kMarkOpening = "<<<<";

std::string writeMark(const Word& word)
{
    // Blanks inside the value become '#', so "< 5" is written as "<#5" and splitting the sentence
    // keeps the mark whole.
    std::string value = JoinWords(SplitWords(word.value));
    std::ranges::replace(value, ' ', '#');
    return std::string(kMarkOpening) + std::to_string(static_cast<int>(word.type)) + '|' + value + '|' +
           std::to_string(static_cast<int>(word.format)) + ">>>>";
}

// Stops at the first character that is not part of the number, so "1>>>>" gives 1. Text without a
// number gives 0.
int leadingNumber(std::string_view text)
{
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

NEInfo readMark(std::string_view mark)
{
    NEInfo record{std::string(mark), static_cast<Kind>(leadingNumber(mark.substr(kMarkOpening.size())))};
    if (const size_t first = mark.find('|'); first != mark.npos) {
        const std::string_view rest = mark.substr(first + 1);
        const size_t second = rest.find('|');
        record.value = rest.substr(0, second);
        if (second != rest.npos)
            record.format = static_cast<Format>(leadingNumber(rest.substr(second + 1)));
    }
    return record;
}

} // namespace

std::string BaseNERecognizer::Recognize(std::string_view sentence, const PhraseTest&) const
{
    return std::string(sentence);
}

std::string BaseNERecognizer::WriteMarkedSentence(const std::vector<Word>& words)
{
    std::string sentence;
    for (const Word& word : words)
        AppendWord(sentence, word.type == Kind::None ? word.surface : writeMark(word));
    return sentence;
}

std::string BaseNERecognizer::ReadMarkedSentence(std::string_view marked, std::vector<NEInfo>& records)
{
    records.clear();
    std::vector<std::string_view> tokens = SplitWords(marked);
    for (size_t i = 0; i < tokens.size(); ++i) {
        if (!tokens[i].starts_with(kMarkOpening))
            continue;
        records.push_back(readMark(tokens[i]));
        // A mark is replaced by one tag, so the position holds in the returned sentence too.
        records.back().position = static_cast<int>(i);
        tokens[i] = NETagName(records.back().type);
    }
    return JoinWords(tokens);
}

} // namespace trans::NE
