#pragma once

#include "engine/search/TransOpt.h"

#include <limits>

namespace trans {

/// Sorts the options and keeps the best; a limit of 0 keeps all.
void keepBest(TransOptList& options, std::size_t limit);

/// Gathers the options that the tables give for one span. It is cut to its size only once it holds more than twice
/// that many, and from then on admits nothing worse than what it kept.
class PartTransOptColl {
public:
    explicit PartTransOptColl(std::size_t maxSize) : maxSize_(maxSize) {}

    void add(TransOptList options);
    TransOptList take() { return std::move(options_); }

private:
    std::size_t maxSize_;
    float worstScore_ = -std::numeric_limits<float>::infinity();
    TransOptList options_;
};

} // namespace trans
