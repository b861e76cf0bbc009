#pragma once

#include "engine/Translation.h"

#include <filesystem>
#include <map>
#include <memory>
#include <span>
#include <string_view>

namespace trans {

class Pipeline;

/// The offline translation engine as the app sees it. Pairs are named by their codes: "c2e", "e2c", "c2j", ...
///
/// One caller at a time: the app keeps its engine on a worker of its own. Engines share nothing, so a second one may
/// try out a freshly unpacked pack on another thread. A loaded pair keeps working when its folder is removed or
/// swapped for another; releaseEngine() and initEngine() then bring in the new one.
class TransEngineApi {
public:
    /// The data folder holds one sub-folder a pair.
    explicit TransEngineApi(std::filesystem::path dataDir);
    ~TransEngineApi();

    const std::filesystem::path& getDataDir() const { return dataDir_; }

    /// Whether the pair's files are all there; see checkPairData().
    bool checkTransData(std::string_view pair) const;

    /// Loads a pair unless it is loaded. A failure leaves nothing behind, so it may be tried again.
    /// Switches such as {"-stack", "50"} replace values of the pack's configuration.
    Status loadPair(std::string_view pair, std::span<const std::string> switches = {});
    /// Loads "c2e" and "e2c", and answers the first failure.
    Status initEngine();
    bool isLoaded(std::string_view pair) const;
    void releaseEngine();

    /// "c2e" for a text with at least as many Chinese characters as Latin words, else "e2c". Chinese quotes long names
    /// (我爱New York City), so a text that starts in Chinese needs only a third as many.
    static std::string_view directionOf(std::string_view text);

    /// Translates between Chinese and English, in the direction that the text suggests.
    Translation toTranslate(std::string_view text, const Progress& progress = {});
    /// Translates line by line and sentence by sentence. Any bytes are accepted; the result is valid UTF-8.
    Translation translate(std::string_view text, std::string_view pair, const Progress& progress = {});

private:
    std::filesystem::path dataDir_;
    std::map<std::string, std::unique_ptr<Pipeline>, std::less<>> pairs_;
};

} // namespace trans
