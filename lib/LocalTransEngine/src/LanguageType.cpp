/*
 * Reads pair codes and gives languages their short names. Both lookups ask isPair() about the
 * whole code first, so testing one side for Unknown is enough to reject a bad code.
 */
#include "engine/LanguageType.h"

namespace trans {
namespace {

LanguageType languageOfLetter(char letter)
{
    switch (letter) {
    case 'c': return LanguageType::Chinese;
    case 'e': return LanguageType::English;
    case 'j': return LanguageType::Japanese;
    case 'k': return LanguageType::Korean;
    case 'f': return LanguageType::French;
    default: return LanguageType::Unknown;
    }
}

bool isPair(std::string_view pair)
{
    // The length is tested first, which keeps the indexing in bounds. The inequality wants Chinese
    // on exactly one side: "c2e" passes, "c2c" and "e2f" do not.
    return pair.size() == 3 && pair[1] == '2' && (pair[0] == 'c') != (pair[2] == 'c') &&
           languageOfLetter(pair[0]) != LanguageType::Unknown && languageOfLetter(pair[2]) != LanguageType::Unknown;
}

} // namespace

LanguageType SourceLanguageOfPair(std::string_view pair)
{
    return isPair(pair) ? languageOfLetter(pair[0]) : LanguageType::Unknown;
}

LanguageType TargetLanguageOfPair(std::string_view pair)
{
    return isPair(pair) ? languageOfLetter(pair[2]) : LanguageType::Unknown;
}

std::string_view LanguageName(LanguageType language)
{
    // There is no default case, so a compiler can warn when a new language is not handled here.
    switch (language) {
    case LanguageType::Chinese: return "cn";
    case LanguageType::English: return "en";
    case LanguageType::Japanese: return "jp";
    case LanguageType::Korean: return "kr";
    case LanguageType::French: return "fr";
    case LanguageType::Unknown: break;
    }
    return "unknown";
}

} // namespace trans
