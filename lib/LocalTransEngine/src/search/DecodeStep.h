#pragma once

#include "engine/model/ModelSet.h"
#include "engine/search/Sentence.h"
#include "engine/search/SourceCoverage.h"
#include "engine/search/TransOpt.h"

#include <deque>
#include <memory>

namespace trans {

/// Asks the tables of a pair how a span of a sentence can be translated.
class DecodeStep {
public:
    static constexpr std::size_t kCacheCapacity = 1000;

    explicit DecodeStep(ModelSet& models) : models_(models) {}

    /// Null when there are none; a single word always has an option, if only to be passed through.
    std::shared_ptr<const TransOptList> getOptions(const Sentence& sentence, SourceSpan span);

private:
    TransOptList tableOptions(std::span<const LabelId> ids, const std::string& source, bool isForeignWord);
    TransOptList whitePatchOptions(const std::string& source);
    void addPassThroughOption(const std::string& word, TransOptList& options);
    TransOpt makeOption(std::string text, std::vector<LabelId> words, float score);
    void remember(const std::string& source, std::shared_ptr<const TransOptList> options);

    ModelSet& models_;
    /// With "use-persistent-cache": the options of the latest source phrases, and those phrases, oldest first.
    std::unordered_map<std::string, std::shared_ptr<const TransOptList>> cache_;
    std::deque<std::string> cachedPhrases_;
};

} // namespace trans
