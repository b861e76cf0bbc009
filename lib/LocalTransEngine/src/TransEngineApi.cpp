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

std::unique_ptr<Pipeline> load(std::string_view pair, const std::filesystem::path& dataDir,
                               std::span<const std::string> switches)
{
    if (!verifyPairData(pair, dataDir))
        throw PackError("A file of the pair " + std::string(pair) + " is missing, cut off or altered");
    const Parameter parameter(configPathOfPair(pair, dataDir), switches);
    Settings settings = Settings::read(parameter, std::filesystem::absolute(dataDir));
    if (!settings.language.empty() && settings.language != pair)
        throw PackError("The pack is for " + settings.language + ", not for " + std::string(pair));
    return std::make_unique<Pipeline>(std::move(settings), SourceLanguageOfPair(pair), TargetLanguageOfPair(pair));
}

} // namespace

TransEngineApi::TransEngineApi(std::filesystem::path dataDir) : dataDir_(std::move(dataDir)) {}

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
    try {
        if (!std::filesystem::exists(configPathOfPair(pair, dataDir_)))
            return Status::PackMissing;
        pairs_.emplace(pair, load(pair, dataDir_, switches));
        return Status::Ok;
    } catch (const std::runtime_error& error) { // of the pack, or of the file system
        std::cerr << "ERROR:" << error.what() << std::endl;
        return Status::PackDamaged;
    }
}

Status TransEngineApi::initEngine()
{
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
    const auto beyondAscii = std::ranges::count_if(text, [](unsigned char byte) { return byte >= 0x80; });
    const std::u32string characters = DecodeUtf8(text);
    const bool isOnlyChinese = std::ranges::none_of(characters, IsAsciiLetter) &&
                               std::ranges::any_of(characters, [](char32_t c) { return c >= 0x4E00 && c <= 0x9FFF; });
    return isOnlyChinese || 2 * beyondAscii > std::ssize(text) ? "c2e" : "e2c";
}

Translation TransEngineApi::toTranslate(std::string_view text, const Progress& progress)
{
    return text.empty() ? Translation() : translate(text, directionOf(text), progress);
}

Translation TransEngineApi::translate(std::string_view text, std::string_view pair, const Progress& progress)
{
    const auto loaded = pairs_.find(pair);
    if (loaded == pairs_.end())
        return {SourceLanguageOfPair(pair) == LanguageType::Unknown ? Status::UnknownPair : Status::NotLoaded};
    return loaded->second->translateLines(text, progress);
}

} // namespace trans
