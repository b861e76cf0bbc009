/*
 * Compares a pair's files on disk with the list in the pair's own configuration. Both public
 * checks read that list afresh through listedFiles() and stop at the first file that does not
 * match.
 */
#include "engine/PackCheck.h"

#include "engine/config/Checksum.h"
#include "engine/config/Fields.h"
#include "engine/config/TextInput.h"
#include "engine/text/Words.h"

#include <algorithm>

namespace trans {
namespace {

namespace fs = std::filesystem;

struct ListedFile {
    fs::path path;
    std::int64_t size = 0;
    std::string checksum;

    bool hasItsSize() const
    {
        std::error_code error;
        // On failure file_size() returns the largest unsigned value, which a listed size of -1
        // would equal after the cast. That is why the error is tested too.
        return fs::file_size(path, error) == static_cast<std::uintmax_t>(size) && !error;
    }

    bool isIntact() const
    {
        // The size goes first because it is cheap: a file of the wrong length is never read. A
        // third word without the checksum prefix is ignored.
        return hasItsSize() && (!checksum.starts_with(kChecksumPrefix) || checksum == checksumOfFile(path));
    }
};

/// The entries of the [files] section that can be checked; nothing when there is no such section.
std::optional<std::vector<ListedFile>> listedFiles(std::string_view pair, const fs::path& dataDir)
{
    TextInput config(configPathOfPair(pair, dataDir));
    std::string line;
    while (fields::trim(line) != "[files]") {
        if (!config.readLine(line))
            return std::nullopt;
    }
    std::vector<ListedFile> files;
    while (config.readLine(line) && !fields::trim(line).starts_with('[')) {
        const auto words = SplitWords(line);
        // A blank line, a line of one word and a size that is not a number all come out as 0 and
        // are skipped.
        const auto size = words.size() < 2 ? 0 : fields::number<std::int64_t>(words[1]).value_or(0);
        // relative_path() takes off a leading slash. Joined as it stands, "/e2c/x" would replace
        // the data folder instead of lying under it.
        if (size != 0)
            files.push_back(
                {dataDir / fs::path(words[0]).relative_path(), size, std::string(words.size() > 2 ? words[2] : "")});
    }
    return files;
}

} // namespace

fs::path configPathOfPair(std::string_view pair, const fs::path& dataDir)
{
    return dataDir / pair / (std::string(pair) + ".ini");
}

bool checkPairData(std::string_view pair, const fs::path& dataDir)
{
    const auto files = listedFiles(pair, dataDir);
    return files && std::ranges::all_of(*files, &ListedFile::hasItsSize);
}

bool verifyPairData(std::string_view pair, const fs::path& dataDir)
{
    const auto files = listedFiles(pair, dataDir);
    return files && std::ranges::all_of(*files, &ListedFile::isIntact);
}

} // namespace trans
