#include "engine/numbers/EnglishNumberWords.h"

namespace trans {

std::string EnglishCardinal(int number)
{
    constexpr const char* belowTwenty[] = {
        "zero", "one",    "two",    "three",    "four",     "five",    "six",     "seven",     "eight",    "nine",
        "ten",  "eleven", "twelve", "thirteen", "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
    constexpr const char* tens[] = {"twenty", "thirty", "forty", "fifty", "sixty", "seventy", "eighty", "ninety"};
    if (number < 20)
        return belowTwenty[number];
    const std::string round = tens[number / 10 - 2];
    return number % 10 == 0 ? round : round + '-' + belowTwenty[number % 10];
}

std::string ToOrdinalWords(std::string words)
{
    constexpr std::pair<std::string_view, std::string_view> endings[] = {
        {"one", "first"},  {"two", "second"},     {"three", "third"}, {"five", "fifth"}, {"eight", "eighth"},
        {"nine", "ninth"}, {"twelve", "twelfth"}, {"ty", "tieth"},    {"zero", "zero"}};
    for (const auto& [cardinal, ordinal] : endings) {
        if (words.ends_with(cardinal))
            return words.replace(words.size() - cardinal.size(), cardinal.size(), ordinal);
    }
    return words + "th";
}

} // namespace trans
