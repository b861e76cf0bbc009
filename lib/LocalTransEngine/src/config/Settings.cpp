/*
 * Turns the texts of a Parameter into checked, typed Settings and throws PackError at the first
 * value that cannot be used. A Reader serves one call and fills a single Settings object step by
 * step. The order of the steps matters: weights are read before the tables, whose entries must
 * state matching numbers of scores, and the tables before the word lists, whose folder may fall
 * back on that of the phrase table. Paths named in the configuration go through pathOf, which
 * keeps them under the data folder.
 */
#include "engine/config/Settings.h"

#include "engine/config/Fields.h"
#include "engine/config/PackError.h"
#include "engine/config/Parameter.h"
#include "engine/text/Words.h"

#include <algorithm>
#include <cmath>

namespace trans {
namespace {

namespace fs = std::filesystem;

/// Far beyond what any pack needs, and small enough that no setting makes a sentence take for ever.
constexpr std::size_t kLargestStack = 10000;
constexpr float kLargestWeight = 1e6f;

// The mere presence of one of these keys refuses the pack, even when its section is empty.
constexpr std::string_view kUnsupportedKeys[] = {"recover-input-path",
                                                 "factor-delimiter",
                                                 "n-best-factor",
                                                 "labeled-n-best-list",
                                                 "include-alignment-in-n-best",
                                                 "report-segmentation",
                                                 "report-all-factors",
                                                 "output-factors",
                                                 "phrase-drop-allowed",
                                                 "translation-details",
                                                 "lmstats",
                                                 "use-distortion-future-costs",
                                                 "beam-threshold",
                                                 "minimum-bayes-risk",
                                                 "mbr-size",
                                                 "mbr-scale",
                                                 "xml-input",
                                                 "generation-file"};

// The message is built by the caller even when the condition holds, so its arguments must be valid
// in both cases.
void require(bool condition, const std::string& message)
{
    if (!condition)
        throw PackError(message);
}

/// What follows the first fields of an entry: a path, which may hold blanks.
std::string_view tailFrom(std::string_view field, std::string_view entry)
{
    // The field must be a view into the entry itself, since the distance between the two pointers
    // is the offset. In "3 0 3 my dir/lm" the field "my" starts at 6, which gives "my dir/lm".
    return entry.substr(static_cast<std::size_t>(field.data() - entry.data()));
}

class Reader {
public:
    Reader(const Parameter& parameter, const fs::path& dataDir) : parameter_(parameter), dataDir_(dataDir) {}

    Settings read()
    {
        refuseUnsupported();
        readSwitches();
        readLimits();
        readNBestList();
        readLanguageModel();
        readWeights();
        readTables();
        readWordLists();
        return settings_;
    }

private:
    // An absent key fails as well, because getParam then answers with an empty list. The reference
    // points into the Parameter.
    const std::string& single(const std::string& key) const
    {
        require(parameter_.getParam(key).size() == 1, key + " must have exactly one value");
        return parameter_.getParam(key).front();
    }

    /// Leaves the value as it is when the key is absent.
    template <typename Number>
    void readNumber(const std::string& key, Number& value) const
    {
        if (!parameter_.has(key))
            return;
        const auto& values = parameter_.getParam(key);
        // Only the first value counts: the preset "5", "0" of ttable-limit reads as 5. A key that
        // is present without a value is an error, unlike an absent key.
        const auto number = values.empty() ? std::nullopt : fields::number<Number>(values.front());
        require(number.has_value(), key + " must be a number");
        value = *number;
    }

    std::vector<float> weights(const std::string& key) const
    {
        std::vector<float> result;
        for (const std::string& value : parameter_.getParam(key)) {
            const auto weight = fields::number<float>(value);
            // Negative weights are allowed down to the same bound. The comparison also refuses
            // "inf" and "nan", which from_chars accepts as numbers, because a NaN compares false.
            require(weight && std::abs(*weight) <= kLargestWeight, key + " holds the unusable value " + value);
            result.push_back(*weight);
        }
        require(!result.empty(), "Missing " + key);
        return result;
    }

    // Works on the text of the path alone, so the file need not exist. With the data folder
    // "/data", the name "../x" becomes "/x", which is "../x" relative to the folder and is
    // refused, while "a/../b" becomes "/data/b" and passes. An absolute name replaces the data
    // folder in the join and must therefore lead back into it.
    fs::path pathOf(std::string_view name) const
    {
        const fs::path path = (dataDir_ / name).lexically_normal();
        const fs::path inside = path.lexically_relative(dataDir_.lexically_normal());
        require(!inside.empty() && *inside.begin() != "..", "Path outside the data folder: " + std::string(name));
        return path;
    }

    // Only an absent key means that there is no file. A key without a value, or one that names a
    // missing file, throws with the caller's message.
    std::optional<fs::path> optionalFile(const std::string& key, const std::string& failure) const
    {
        if (!parameter_.has(key))
            return std::nullopt;
        require(!parameter_.getParam(key).empty(), failure);
        const fs::path path = pathOf(parameter_.getParam(key).front());
        require(fs::exists(path), failure);
        return path;
    }

    void refuseUnsupported() const
    {
        // An absent inputtype counts as 0 and passes.
        int inputType = 0;
        readNumber("inputtype", inputType);
        require(inputType == 0, "Sorry, we only support SentenceInput type at present");
        for (const std::string_view key : kUnsupportedKeys)
            require(!parameter_.has(key), "Sorry, we do not support " + std::string(key) + " at present");
        // Parameter presets this key and mapping to the accepted values, so a configuration that
        // leaves them out passes.
        require(single("input-factors") == "0", "input-factors must be 0");
        require(single("mapping") == "0 T 0", "mapping must be \"0 T 0\"");
        if (parameter_.has("max-lm-cache"))
            single("max-lm-cache");
    }

    /// "file size". No list is written to the file: the arcs show in the trace.
    void readNBestList()
    {
        if (!parameter_.has("n-best-list"))
            return;
        const auto parts = SplitWords(single("n-best-list"));
        // "list.txt 100" sets the size to 100. The file name only has to be there, and one with a
        // blank in it makes three parts and is refused.
        settings_.nBestSize = parts.size() == 2 ? fields::number<std::size_t>(parts[1]) : std::nullopt;
        require(settings_.nBestSize.has_value(), "n-best-list must be a file and a number");
    }

    void readSwitches()
    {
        // Must be called only for a key that is present, since single throws otherwise. Letter
        // case does not matter, and any other value means no.
        const auto isYes = [this](const std::string& key) {
            const std::string value = LowerCaseAscii(single(key));
            return value == "yes" || value == "true" || value == "y" || value == "1";
        };
        // Stricter than isYes: only the exact text "true" turns the flag on, so "TRUE" and "1"
        // leave it off. An absent key is off too.
        const auto isTrue = [this](const std::string& key) { return parameter_.has(key) && single(key) == "true"; };
        settings_.smartPunctuation = !parameter_.has("smart-punctuation") || isYes("smart-punctuation");
        // Needs no test for presence, because Parameter presets the key to "false". That preset,
        // not the default in Settings, decides when the pack says nothing.
        settings_.usePersistentCache = isYes("use-persistent-cache");
        settings_.neProcess = isTrue("neprocess");
        settings_.reorderConstraint = isTrue("reorder-constraint");
        // Being unsigned, it makes a negative level fail as not a number.
        unsigned verbose = 1;
        readNumber("verbose", verbose);
        settings_.isTracing = verbose >= 2;
        if (!parameter_.getParam("language").empty())
            settings_.language = parameter_.getParam("language").front();
    }

    void readLimits()
    {
        readNumber("stack", settings_.stackSize);
        // The lower bound also keeps out 0, which would leave no room for a hypothesis.
        require(settings_.stackSize >= 1 && settings_.stackSize <= kLargestStack, "stack is out of range");
        readNumber("distortion-limit", settings_.distortionLimit);
        readNumber("max-phrase-length", settings_.maxPhraseLength);
        require(settings_.maxPhraseLength >= 1, "max-phrase-length must be at least 1");
        // Parameter presets this key, so the limit is 5 unless the pack or a switch replaces it;
        // the 0 in Settings does not get through.
        readNumber("ttable-limit", settings_.tableLimit);

        readNumber("max-trans-opt-per-coverage", settings_.maxTransOptPerCoverage);
        readNumber("max-partial-trans-opt", settings_.maxPartialTransOpt);
        require(settings_.maxPartialTransOpt >= 1, "max-partial-trans-opt must be at least 1");

        float beamWidth = 0.00001f;
        readNumber("beam-width", beamWidth);
        require(beamWidth >= 0 && beamWidth < 1, "beam-width must be at least 0 and below 1");
        // The scores are logarithms, so the ratio becomes a difference: 0.00001 gives about
        // -11.51. A width of 0 gives minus infinity, which sets no bound, and the exclusion of 1
        // keeps the threshold below zero.
        settings_.beamThreshold = std::log(beamWidth);
    }

    void readLanguageModel()
    {
        require(!parameter_.getParam("lmodel-file").empty(), "Missing language model table (lmodel-file)");
        // Together with single below, this leaves exactly one model and one weight.
        require(parameter_.getParam("weight-l").size() == parameter_.getParam("lmodel-file").size(),
                "The number of LM files (lmodel-file) != the number of LM weights");
        const std::string& entry = single("lmodel-file");
        const auto parts = SplitWords(entry);
        require(parts.size() >= 4, "Expected format 'LM-TYPE FACTOR-TYPE NGRAM-ORDER filePath");
        require(parts[0] == "3" && parts[1] == "0", "Only language models of type 3 and factor 0 are supported");
        settings_.ngramOrder = fields::number<std::size_t>(parts[2]).value_or(0);
        // Taken from the whole entry rather than from parts[3], which would end at the first blank
        // of the path.
        settings_.languageModel = pathOf(tailFrom(parts[3], entry));
    }

    void readWeights()
    {
        // The first value of weight-d is the distance weight and the rest are the reordering
        // weights: seven values make one and six, a single value makes one and none. The helper
        // refuses an empty list, so front and begin() + 1 are valid.
        const std::vector<float> distortion = weights("weight-d");
        settings_.weights = {.distortion = distortion.front(),
                             .wordPenalty = weights("weight-w").front(),
                             .phrasePenalty = weights("weight-p").front(),
                             .languageModel = weights("weight-l").front(),
                             .translation = weights("weight-t"),
                             .reordering = {distortion.begin() + 1, distortion.end()}};
    }

    /// The first entry is the binary table, a later one the white patch.
    void readTables()
    {
        const auto& entries = parameter_.getParam("trctable-file");
        require(!entries.empty(), "missing trctable-file");
        for (const std::string& entry : entries) {
            const auto parts = SplitWords(entry);
            require(parts.size() >= 5, "Invalid config context for " + entry);
            // In "0-0 2 msd-bidirectional-fe 0 ab/ab" the 2 must equal the number of weight-t
            // values and the 0 the number of weight-d values after the first. A field that is not
            // a number equals no count and is refused.
            require(fields::number<std::size_t>(parts[1]) == settings_.weights.translation.size() &&
                        fields::number<std::size_t>(parts[3]) == settings_.weights.reordering.size(),
                    "The numbers of scores and of weights differ for " + entry);
            const fs::path path = pathOf(tailFrom(parts[4], entry));
            // Compares addresses, not texts, to tell the first entry from the later ones. Of
            // several later entries, the last one stays as the patch.
            if (&entry != &entries.front()) {
                // The plain file is preferred; the name with ".gz" is tried only when it is
                // missing.
                settings_.whitePatch = fs::exists(path) ? path : fs::path(path.string() + ".gz");
                require(fs::exists(*settings_.whitePatch), "File " + path.string() + " does not exist!");
                continue;
            }
            // Nothing is looked up on disk here, because the path is only the common stem of the
            // table's files.
            settings_.phraseTable = path;
            // Without reordering weights the description is not examined, and both directions stay
            // off.
            if (!settings_.weights.reordering.empty())
                readReorderingScheme(LowerCaseAscii(parts[2]));
        }
        require(!settings_.whitePatch || settings_.weights.translation.size() >= 2,
                "A white patch needs at least two translation weights");
    }

    void readReorderingScheme(const std::string& description)
    {
        const auto parts = fields::split(description, "-");
        const std::string failure = "Unusable reordering description " + description;
        // The endings "f", "fe" and "fec" are accepted alike and make no difference to the result.
        require(parts.size() == 3 && parts[0] == "msd" && (parts[2] == "f" || parts[2] == "fe" || parts[2] == "fec"),
                failure);
        ReorderingScheme& scheme = settings_.reordering;
        const bool both = parts[1] == "bidirectional" || parts[1] == "bi";
        scheme.forward = both || parts[1] == "forward";
        scheme.backward = both || parts[1] == "backward" || parts[1] == "unidirectional" || parts[1] == "uni";
        // Each direction takes three scores, so "msd-bidirectional-fe" needs six weights and
        // "msd-backward-fe" three. An unknown direction sets neither flag and needs zero, which
        // fails because this method is called only when there are weights.
        require(settings_.weights.reordering.size() == 3u * (scheme.forward + scheme.backward), failure);
        const auto& type = parameter_.getParam("lexical-reorder-type");
        if (!type.empty() && type.front() == "MLR")
            scheme.kind = ReorderingScheme::Kind::MonotoneLeftRight;
    }

    void readWordLists()
    {
        // A [dir] section with a value sets the keys of both files, so such a pack must contain
        // them.
        settings_.headWords = optionalFile("headword-file", "headword-file error");
        settings_.blackPatch = optionalFile("black-patch-file", "missing black-patch-file");
        const auto& folder = parameter_.getParam("common-dict-folder");
        // The fallback uses the phrase table's path, so readTables must have run.
        settings_.commonDictFolder = folder.empty() ? settings_.phraseTable.parent_path() : pathOf(folder.front());
    }

    const Parameter& parameter_;
    // Both references are borrowed, so the Parameter and the data folder must outlive the reader.
    const fs::path& dataDir_;
    Settings settings_;
};

} // namespace

Settings Settings::read(const Parameter& parameter, const std::filesystem::path& dataDir)
{
    return Reader(parameter, dataDir).read();
}

} // namespace trans
