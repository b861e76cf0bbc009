#pragma once

#include <bitset>
#include <cstdlib>

namespace trans {

/// Source positions from start to end, both included.
struct SourceSpan {
    int start = -1;
    int end = -1;

    int length() const { return end - start + 1; }
    bool operator==(const SourceSpan&) const = default;
};

/// How far the search jumps from one phrase to the next. Before the first phrase, `previous` is the default span.
inline int distortionDistance(SourceSpan previous, SourceSpan current)
{
    return std::abs(previous.end + 1 - current.start);
}

/// Which source positions a hypothesis has translated.
class SourceCoverage {
public:
    /// The most tokens that one search takes; longer sentences are searched piece by piece.
    static constexpr int kCapacity = 128;

    bool isCovered(int position) const { return covered_[static_cast<std::size_t>(position)]; }

    /// How many positions of the span are covered; none of an empty one.
    int countCovered(SourceSpan span) const
    {
        int count = 0;
        for (int position = span.start; position <= span.end; ++position)
            count += isCovered(position);
        return count;
    }

    /// The lowest position that is not covered: the sentence's length once all are.
    int firstGap() const { return firstGap_; }
    /// -1 while nothing is covered.
    int lastCovered() const { return lastCovered_; }

    SourceCoverage with(SourceSpan span) const
    {
        SourceCoverage result = *this;
        for (int position = span.start; position <= span.end; ++position)
            result.covered_[static_cast<std::size_t>(position)] = true;
        while (result.firstGap_ < kCapacity && result.isCovered(result.firstGap_))
            ++result.firstGap_;
        result.lastCovered_ = span.end > lastCovered_ ? span.end : lastCovered_;
        return result;
    }

    bool operator==(const SourceCoverage&) const = default;

private:
    std::bitset<kCapacity> covered_;
    int firstGap_ = 0;
    int lastCovered_ = -1;
};

} // namespace trans
