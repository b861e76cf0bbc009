#pragma once

#include "parser/CheckedFile.h"

/// Finds the best-ranked rows of any run of rows without looking at the others.
///
/// A tournament in one section: node n has the children 2n and 2n + 1, the second half of the nodes are the rows, and
/// every node holds the best rank below it. Ranks are unique, and lower is better.
class RankTree {
public:
    explicit RankTree(CheckedFile::Section nodes) : nodes_(nodes) {}
    /// Equal ranks keep the order of their rows.
    static QByteArray build(const std::vector<std::uint32_t>& ranks);

    std::uint32_t rankOf(std::size_t row) const { return nodes_.at<std::uint32_t>(rows() + row); }

    /// Fills `best` with rows from `first` to before `last`, best first, and answers how many there are.
    std::size_t findBest(std::size_t first, std::size_t last, std::span<std::uint32_t> best) const;

private:
    std::size_t rows() const { return nodes_.count<std::uint32_t>() / 2; }

    CheckedFile::Section nodes_;
};
