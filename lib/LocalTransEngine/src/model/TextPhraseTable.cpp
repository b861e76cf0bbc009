/*
 * Reads a patch file into a map from source phrase to target phrases. Both are split and rejoined,
 * so that differences in spacing do not matter.
 */
#include "engine/model/TextPhraseTable.h"

#include "engine/config/Fields.h"
#include "engine/config/PackError.h"
#include "engine/config/TextInput.h"
#include "engine/text/Words.h"

namespace trans {

TextPhraseTable::TextPhraseTable(const std::filesystem::path& path)
{
    TextInput input(path);
    std::size_t fieldCount = 0;
    for (std::string line; input.readLine(line);) {
        if (fields::trim(line).empty())
            continue;
        const auto parts = fields::split(line, "|||");
        // The first line that is not blank sets the number of fields for the rest.
        if (fieldCount == 0)
            fieldCount = parts.size();
        if (parts.size() != fieldCount || (fieldCount != 3 && fieldCount != 5))
            throw PackError("Wrong number of fields in " + path.string() + ": " + line);
        entries_[JoinWords(SplitWords(parts[0]))].push_back(JoinWords(SplitWords(parts[1])));
    }
}

// The span points into entries_ and must not outlive the table.
std::span<const std::string> TextPhraseTable::getTargetPhrases(const std::string& source) const
{
    const auto found = entries_.find(source);
    return found == entries_.end() ? std::span<const std::string>() : found->second;
}

} // namespace trans
