#include "parser/Misspelling.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int kSlip = Misspelling::kSlip;
constexpr int kSwapped = 55;
constexpr int kDoubled = 40;
constexpr int kMissingSign = 25;
constexpr int kMissingVowel = 60;
constexpr int kMissingConsonant = 75;
constexpr int kSurplusVowel = 80;
constexpr int kWrongVowel = 70;
constexpr int kSoundsAlike = 70;
constexpr int kNeighbouringKey = 90;
constexpr int kOtherLetter = 125;
/// People rarely get the beginning of a word wrong.
constexpr int kAtFirstLetter = 30;

bool isIn(std::string_view letters, char letter)
{
    return letters.find(letter) != letters.npos;
}

bool isVowel(char letter)
{
    return letter == 'a' || letter == 'e' || letter == 'i' || letter == 'o' || letter == 'u' || letter == 'y';
}

bool soundAlike(char a, char b)
{
    constexpr std::string_view kGroups[] = {"ckq", "cs", "sz", "sx", "ct", "st", "gj", "gk",
                                            "fv",  "vw", "uw", "mn", "dt", "bp", "lr"};
    return std::ranges::any_of(kGroups, [=](std::string_view group) { return isIn(group, a) && isIn(group, b); });
}

bool areNeighbours(char a, char b)
{
    constexpr std::string_view kKeys = "qwertyuiop asdfghjkl  zxcvbnm";
    constexpr int kRow = 11;
    if (a == ' ' || b == ' ' || !isIn(kKeys, a) || !isIn(kKeys, b))
        return false;
    const int apart = std::abs(int(kKeys.find(a)) - int(kKeys.find(b)));
    return apart == 1 || apart == kRow || apart == kRow - 1;
}

int costOfReplacing(char meant, char typed)
{
    if (meant == typed)
        return 0;
    if (isVowel(meant) && isVowel(typed))
        return kWrongVowel;
    return soundAlike(meant, typed) ? kSoundsAlike : areNeighbours(meant, typed) ? kNeighbouringKey : kOtherLetter;
}

int costOfMissing(std::string_view word, std::size_t at)
{
    if (at > 0 && word[at] == word[at - 1])
        return kDoubled;
    if (word[at] < 'A')
        return kMissingSign;
    return (isVowel(word[at]) ? kMissingVowel : kMissingConsonant) + (at == 0 ? kAtFirstLetter : 0);
}

int costOfSurplus(std::string_view typed, std::size_t at)
{
    if (at > 0 && typed[at] == typed[at - 1])
        return kDoubled;
    return (isVowel(typed[at]) ? kSurplusVowel : kSlip) + (at == 0 ? kAtFirstLetter : 0);
}

/// The first rule whose letters stand at a place holds there. "^" and "$" are the word's ends, "X" is the sound of
/// "sh".
constexpr std::pair<std::string_view, std::string_view> kSounds[] = {
    {"^kn", "n"},    {"^gn", "n"},  {"^pn", "n"},  {"^ps", "s"},    {"^wr", "r"},    {"^wh", "w"},     {"^h", "h"},
    {"^w", "w"},     {"^y", "Y"},   {"^x", "s"},   {"^gh", "g"},    {"ough$", "uf"}, {"augh$", "af"},  {"mb$", "m"},
    {"mn$", "m"},    {"gn$", "n"},  {"gue$", "g"}, {"que$", "k"},   {"ge$", "j"},    {"ce$", "s"},     {"dge$", "j"},
    {"ee", "i"},     {"ea", "i"},   {"e$", ""},    {"tch", "X"},    {"sch", "sk"},   {"chr", "kr"},    {"chn", "kn"},
    {"chol", "kol"}, {"ch", "X"},   {"sh", "X"},   {"ssio", "Xu"},  {"sio", "Xu"},   {"tio", "Xu"},    {"tia", "Xa"},
    {"tien", "Xen"}, {"cia", "Xa"}, {"cio", "Xu"}, {"cien", "Xen"}, {"scio", "Xu"},  {"scien", "Xen"}, {"ture", "Xer"},
    {"sure", "Xer"}, {"ph", "f"},   {"th", "T"},   {"gh", ""},      {"dg", "j"},     {"ge", "je"},     {"gi", "ji"},
    {"gy", "ji"},    {"ce", "se"},  {"ci", "si"},  {"cy", "si"},    {"oo", "u"},     {"ow", "o"},      {"c", "k"},
    {"q", "k"},      {"x", "ks"},   {"z", "s"},    {"y", "i"},      {"h", ""},       {"w", "u"}};

} // namespace

Misspelling::Misspelling(std::string_view typed) : typed_(typed), replacing_(typed.size())
{
    for (std::size_t at = 0; at < typed.size(); ++at) {
        surplus_.push_back(costOfSurplus(typed, at));
        for (std::size_t meant = 0; meant < replacing_[at].size(); ++meant) {
            const int cost = costOfReplacing(char(meant), typed[at]);
            replacing_[at][meant] = cost + (cost > 0 && at == 0 ? kAtFirstLetter : 0);
        }
    }
}

int Misspelling::costFrom(std::string_view word, int limit) const
{
    // costs[i][j] leads from the first i letters of the word to the first j that were typed.
    std::array<std::array<int, kLongestWord + 1>, kLongestWord + 1> costs;
    costs[0][0] = 0;
    for (std::size_t j = 0; j < typed_.size(); ++j)
        costs[0][j + 1] = costs[0][j] + surplus_[j];

    int leastBefore = 0;
    for (std::size_t i = 0; i < word.size(); ++i) {
        const int missing = costOfMissing(word, i);
        int least = costs[i + 1][0] = costs[i][0] + missing;
        for (std::size_t j = 0; j < typed_.size(); ++j) {
            int cost = std::min({costs[i][j] + replacing_[j][word[i] & 0x7f], costs[i][j + 1] + missing,
                                 costs[i + 1][j] + surplus_[j]});
            if (i > 0 && j > 0 && word[i] == typed_[j - 1] && word[i - 1] == typed_[j])
                cost = std::min(cost, costs[i - 1][j - 1] + kSwapped);
            least = std::min(least, costs[i + 1][j + 1] = cost);
        }
        // A swap reaches back over one row.
        if (least > limit && leastBefore + kSwapped > limit)
            return least;
        leastBefore = least;
    }
    return costs[word.size()][typed_.size()];
}

std::string Misspelling::soundOf(std::string_view word)
{
    const std::string marked = '^' + std::string(word) + '$';
    std::string sound;
    for (std::string_view rest = marked; !rest.empty();) {
        const auto* rule =
            std::ranges::find_if(kSounds, [rest](const auto& each) { return rest.starts_with(each.first); });
        if (rule != std::end(kSounds))
            sound += rule->second;
        else if (rest.front() >= 'a')
            sound += rest.front();
        rest.remove_prefix(rule != std::end(kSounds) ? rule->first.size() : 1);
    }
    sound.erase(std::unique(sound.begin(), sound.end()), sound.end());
    sound.resize(std::min(sound.size(), kLongestWord));
    return sound;
}

std::string Misspelling::consonantsOf(std::string sound)
{
    std::erase_if(sound, isVowel);
    return sound;
}
