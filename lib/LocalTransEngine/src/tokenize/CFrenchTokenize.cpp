#include "engine/tokenize/CFrenchTokenize.h"

#include "engine/text/Characters.h"
#include "engine/tokenize/CEnglishTokenize.h"
#include "engine/tokenize/Chunks.h"
#include "engine/tokenize/LatinTokenizer.h"

namespace trans {

std::string CFrenchTokenize::postprecess(std::string_view sentence)
{
    return LatinTokenizer::tokenize(sentence, LanguageType::French);
}

std::string CFrenchTokenize::detokenize(std::string_view tokens)
{
    return JoinChunks(CEnglishTokenize::detokenize(tokens),
                      [](char32_t last, char32_t next) { return !IsOneOf(last, U"«/") && !IsOneOf(next, U"»/"); });
}

} // namespace trans
