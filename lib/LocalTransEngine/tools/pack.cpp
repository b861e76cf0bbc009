#include "engine/model/MappedFile.h"
#include "engine/writer/PackWriter.h"

#include <iostream>

namespace fs = std::filesystem;

namespace {

constexpr char kUsage[] = R"(Usage: kemlin-pack PAIR SOURCE-FOLDER DATA-FOLDER

Makes DATA-FOLDER/PAIR from the text files of SOURCE-FOLDER:
  phrases.txt   lines "source ||| target ||| scores"
  ngrams.arpa   the language model
  settings.ini  the configuration, without [files]
  lists/        word lists and patch tables, copied as they are
)";

void makePair(const std::string& pair, const fs::path& source, const fs::path& dataDir)
{
    const trans::MappedFile phrases(source / "phrases.txt");
    const trans::MappedFile ngrams(source / "ngrams.arpa");
    const trans::MappedFile settings(source / "settings.ini");
    const fs::path folder = dataDir / pair;
    // Removed rather than overwritten: a running engine may have the old files mapped.
    fs::remove_all(folder);
    fs::create_directories(folder);
    fs::copy(source / "lists", folder);
    trans::writeModels(phrases.bytes(), ngrams.bytes(), folder / pair);
    trans::writeConfig(settings.bytes(), pair, dataDir);
}

} // namespace

int main(int argc, char** argv)
{
    const std::string pair = argc == 4 ? argv[1] : "";
    if (pair.size() != 3 || pair[1] != '2' || pair.find_first_of("./") != pair.npos) {
        std::cerr << kUsage;
        return 2;
    }
    try {
        makePair(pair, argv[2], argv[3]);
    } catch (const std::runtime_error& error) {
        std::cerr << "kemlin-pack: " << error.what() << '\n';
        return 1;
    }
}
