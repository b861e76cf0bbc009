#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace trans {

class Parameter;

/// A translation's score is the sum of its feature values, each times its weight. Scores are natural logarithms.
struct Weights {
    float distortion = 0;    ///< Taken off for each source position jumped.
    float wordPenalty = 0;   ///< Taken off for each target word.
    float phrasePenalty = 0; ///< Added for each phrase.
    float languageModel = 0;
    std::vector<float> translation; ///< One for each translation score of the phrase table.
    std::vector<float> reordering;  ///< One for each of its reordering scores; often none.
};

/// Which orientations the reordering scores of the phrase table stand for.
struct ReorderingScheme {
    enum class Kind { MonotoneSwapDiscontinuous, MonotoneLeftRight };
    Kind kind = Kind::MonotoneSwapDiscontinuous;
    bool backward = false; ///< Three scores for how a phrase stands to the one before it,
    bool forward = false;  ///< then three for how the next one stands to it.
};

/// The checked values of a pair's configuration.
struct Settings {
    /// Throws PackError when something is missing, unsupported or unusable. Paths are taken from the data folder and
    /// must stay inside it.
    static Settings read(const Parameter& parameter, const std::filesystem::path& dataDir);

    /// The pair that the pack says it is for; empty when it does not say.
    std::string language;
    Weights weights;
    ReorderingScheme reordering;

    std::size_t stackSize = 10;
    float beamThreshold = -11.512925f; ///< How far below a stack's best score a hypothesis may lie.
    int distortionLimit = -1;          ///< Negative for no limit.
    int maxPhraseLength = 7;
    std::size_t tableLimit = 0;              ///< Table entries used for one source phrase; 0 for all.
    std::size_t maxTransOptPerCoverage = 50; ///< Options of any origin for one span; 0 for all.
    std::size_t maxPartialTransOpt = 10000;  ///< See PartTransOptColl.
    std::optional<std::size_t> nBestSize;    ///< When set, the search keeps its arcs; see HypothesisStack.
    bool isTracing = false;                  ///< From "verbose" 2 on.
    bool neProcess = false;
    bool reorderConstraint = false;
    bool smartPunctuation = true;
    bool usePersistentCache = true;

    std::filesystem::path phraseTable;   ///< Without ".bintrc.*".
    std::filesystem::path languageModel; ///< Without ".binlm.*".
    std::size_t ngramOrder = 3;
    std::optional<std::filesystem::path> whitePatch;
    std::optional<std::filesystem::path> blackPatch;
    std::optional<std::filesystem::path> headWords;
    std::filesystem::path commonDictFolder;
};

} // namespace trans
