/*
 * Holds the loaded pairs and sends each text to the pipeline of its pair. Loading checks the
 * pack's files, reads the settings and builds a Pipeline; loadPair() turns the runtime errors
 * thrown on the way into a Status. Translating only looks a pair up and never loads one, so
 * loadPair() or initEngine() has to come first.
 */
#include "engine/TransEngineApi.h"

#include "engine/PackCheck.h"
#include "engine/Pipeline.h"
#include "engine/config/PackError.h"
#include "engine/config/Parameter.h"
#include "engine/text/Characters.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <iostream>

namespace trans {
namespace {

std::unique_ptr<Pipeline> load(std::string_view pair, const std::filesystem::path& dataDir, const Switches& switches)
{
    // An absolute folder keeps the paths built from it valid if the working directory changes.
    const std::filesystem::path base = std::filesystem::absolute(dataDir);
    if (!verifyPairData(pair, base))
        throw PackError("A file of the pair " + std::string(pair) + " is missing, cut off or altered");
    // "config" wins over "f". The value is taken relative to the data folder, unless it is an
    // absolute path, which replaces that folder in the join.
    auto config = switches.findParam("config");
    if (!config)
        config = switches.findParam("f");
    Settings settings =
        Settings::read(Parameter(config ? base / *config : configPathOfPair(pair, base), switches), base);
    // A configuration that names no language is accepted for any pair.
    if (!settings.language.empty() && settings.language != pair)
        throw PackError("The pack is for " + settings.language + ", not for " + std::string(pair));
    return std::make_unique<Pipeline>(std::move(settings), SourceLanguageOfPair(pair), TargetLanguageOfPair(pair));
}

// Loads the whole pair and drops it at once, just to learn whether the pack works by itself.
bool loadsWithoutSwitches(std::string_view pair, const std::filesystem::path& dataDir)
{
    try {
        return load(pair, dataDir, Switches()) != nullptr;
    } catch (const std::runtime_error&) {
        return false;
    }
}

bool isHan(char32_t c)
{
    return (c >= 0x3400 && c <= 0x9FFF) || (c >= 0x20000 && c <= 0x3FFFF);
}

/// An address or a word with an apostrophe counts once.
std::ptrdiff_t countLatinWords(std::u32string_view text)
{
    std::ptrdiff_t count = 0;
    bool isInWord = false;
    for (const char32_t c : text) {
        // A letter counts only when no word is open, and printable ASCII other than a space keeps
        // a word open. In "don't go" the "d" makes 1, the apostrophe changes nothing, the space
        // closes the word and the "g" makes 2.
        count += IsAsciiLetter(c) && !isInWord;
        isInWord = IsLetter(c) || (isInWord && c > ' ' && c <= '~');
    }
    return count;
}

} // namespace

TransEngineApi::TransEngineApi(std::filesystem::path dataDir) : dataDir_(std::move(dataDir)) {}

// Defined here because destroying the map's pointers needs the complete Pipeline, which the header
// only declares.
TransEngineApi::~TransEngineApi() = default;

bool TransEngineApi::checkTransData(std::string_view pair) const
{
    return SourceLanguageOfPair(pair) != LanguageType::Unknown && checkPairData(pair, dataDir_);
}

Status TransEngineApi::loadPair(std::string_view pair, std::span<const std::string> switches)
{
    if (SourceLanguageOfPair(pair) == LanguageType::Unknown)
        return Status::UnknownPair;
    if (isLoaded(pair))
        return Status::Ok;
    // Unknown while the switches are being read.
    std::optional<std::filesystem::path> base;
    try {
        const Switches given(switches);
        base = given.findParam("bp").value_or(dataDir_);
        if (!std::filesystem::exists(configPathOfPair(pair, *base)))
            return Status::PackMissing;
        // load() runs before emplace() is entered, so a throw leaves the map as it was.
        pairs_.emplace(pair, load(pair, *base, given));
        return Status::Ok;
    } catch (const std::runtime_error& error) { // of the pack, or of the file system
        std::cerr << "ERROR:" << error.what() << std::endl;
        // With no `base`, reading the switches failed. Otherwise a switch is to blame only if some
        // were given and the pair loads without them; if that fails too, the pack is.
        const bool blamesSwitch = !base || (!switches.empty() && loadsWithoutSwitches(pair, *base));
        return blamesSwitch ? Status::BadSwitch : Status::PackDamaged;
    }
}

Status TransEngineApi::initEngine()
{
    // Both loads run before either result is looked at, so a failure of "c2e" does not keep "e2c"
    // from loading.
    const Status first = loadPair("c2e");
    const Status second = loadPair("e2c");
    return first != Status::Ok ? first : second;
}

bool TransEngineApi::isLoaded(std::string_view pair) const
{
    return pairs_.contains(pair);
}

void TransEngineApi::releaseEngine()
{
    pairs_.clear();
}

std::string_view TransEngineApi::directionOf(std::string_view text)
{
    const std::u32string characters = DecodeUtf8(text);
    const auto firstHan = std::ranges::find_if(characters, isHan);
    if (firstHan == characters.end())
        return "e2c";
    // Only ASCII letters before the first Chinese character count against a Chinese start; digits,
    // spaces and quotes do not.
    const bool startsInChinese = std::none_of(characters.begin(), firstHan, IsAsciiLetter);
    const auto hanCount = std::ranges::count_if(characters, isHan);
    // In "我爱New York City" the 2 characters weigh 6 against at most 3 words, which gives "c2e". In
    // "New York City我爱" they weigh 2 against 3, which gives "e2c".
    return hanCount * (startsInChinese ? 3 : 1) >= countLatinWords(characters) ? "c2e" : "e2c";
}

Translation TransEngineApi::toTranslate(std::string_view text, const Progress& progress)
{
    // Empty text is answered without a lookup, so it needs no loaded pair.
    return text.empty() ? Translation() : translate(text, directionOf(text), progress);
}

Translation TransEngineApi::translate(std::string_view text, std::string_view pair, const Progress& progress)
{
    const auto loaded = pairs_.find(pair);
    // The code is checked only after a miss, because loadPair() lets no unknown pair into the map.
    if (loaded == pairs_.end())
        return {SourceLanguageOfPair(pair) == LanguageType::Unknown ? Status::UnknownPair : Status::NotLoaded};
    return loaded->second->translateLines(text, progress);
}

} // namespace trans
