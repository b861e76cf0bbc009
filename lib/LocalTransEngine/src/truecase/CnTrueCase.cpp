#include "engine/truecase/CnTrueCase.h"

#include "engine/text/Words.h"
#include "engine/truecase/CaseRules.h"

#include <unordered_map>

namespace trans {

std::string CnTrueCase(std::string_view source, std::string_view target)
{
    std::unordered_map<std::string, std::string_view> spellings;
    for (const std::string_view token : SplitWords(source))
        spellings.try_emplace(LowerCaseFrench(token), token);

    std::string result;
    for (const std::string_view token : SplitWords(target)) {
        const auto found = spellings.find(std::string(token));
        AppendWord(result, found != spellings.end() ? found->second : token);
    }
    return result;
}

} // namespace trans
