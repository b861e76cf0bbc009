/*
 * Cuts text by moving the ends of views, so nothing is copied and the caller must keep the text
 * alive.
 */
#include "engine/config/Fields.h"

#include "engine/text/Characters.h"

namespace trans::fields {

std::string_view trim(std::string_view text)
{
    while (!text.empty() && IsBlank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

// "a||b" cut at "|" gives "a", "" and "b"; an empty text gives one empty piece. The separator must
// not be empty, or the loop would never advance.
std::vector<std::string_view> split(std::string_view text, std::string_view separator)
{
    std::vector<std::string_view> result;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        result.push_back(text.substr(0, end));
    result.push_back(text);
    return result;
}

} // namespace trans::fields
