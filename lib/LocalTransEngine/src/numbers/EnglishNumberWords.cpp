/*
 * Spells numbers below one hundred in English and turns number words into ordinals by changing
 * their ending. The two are independent and work on plain strings, so an ordinal can also be made
 * from longer phrases built elsewhere.
 */
#include "engine/numbers/EnglishNumberWords.h"

namespace trans {

// The number must lie from 0 to 99, since it indexes the tables unchecked.
std::string EnglishCardinal(int number)
{
    constexpr const char* kBelowTwenty[] = {
        "zero", "one",    "two",    "three",    "four",     "five",    "six",     "seven",     "eight",    "nine",
        "ten",  "eleven", "twelve", "thirteen", "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
    constexpr const char* kTens[] = {"twenty", "thirty", "forty", "fifty", "sixty", "seventy", "eighty", "ninety"};
    if (number < 20)
        return kBelowTwenty[number];
    // For 42 the index is 4 - 2 = 2, "forty", as the table starts at twenty; the rest, 2, adds
    // "-two".
    const std::string round = kTens[number / 10 - 2];
    return number % 10 == 0 ? round : round + '-' + kBelowTwenty[number % 10];
}

std::string ToOrdinalWords(std::string words)
{
    constexpr std::pair<std::string_view, std::string_view> kEndings[] = {
        {"one", "first"},  {"two", "second"},     {"three", "third"}, {"five", "fifth"}, {"eight", "eighth"},
        {"nine", "ninth"}, {"twelve", "twelfth"}, {"ty", "tieth"},    {"zero", "zero"}};
    // Only the end of the text matters: "twenty-one" becomes "twenty-first" and "thirty" becomes
    // "thirtieth". What matches no ending, such as "hundred", gets "th".
    for (const auto& [cardinal, ordinal] : kEndings) {
        if (words.ends_with(cardinal))
            return words.replace(words.size() - cardinal.size(), cardinal.size(), ordinal);
    }
    return words + "th";
}

} // namespace trans
