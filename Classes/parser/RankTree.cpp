#include "parser/RankTree.h"

#include <QVarLengthArray>

#include <algorithm>
#include <numeric>

namespace {

/// The subtrees that may still hold a wanted row, worst first. Each holds a row as good as its rank, so no more of
/// them are kept than rows are wanted.
class Candidates {
public:
    explicit Candidates(std::size_t wanted) : wanted_(qsizetype(wanted)) {}

    bool isEmpty() const { return nodes_.isEmpty(); }

    void offer(std::size_t node, std::uint32_t rank)
    {
        const std::uint64_t ranked = std::uint64_t(rank) << 32 | node;
        qsizetype i = nodes_.size();
        if (i < wanted_) {
            nodes_.append(ranked);
            for (; i > 0 && nodes_[i - 1] < ranked; --i)
                nodes_[i] = nodes_[i - 1];
            nodes_[i] = ranked;
        } else if (i > 0 && ranked < nodes_.front()) {
            for (i = 0; i + 1 < nodes_.size() && nodes_[i + 1] > ranked; ++i)
                nodes_[i] = nodes_[i + 1];
            nodes_[i] = ranked;
        }
    }

    std::size_t takeBest()
    {
        const auto node = std::uint32_t(nodes_.last());
        nodes_.removeLast();
        --wanted_;
        return node;
    }

private:
    QVarLengthArray<std::uint64_t, 32> nodes_;
    qsizetype wanted_;
};

} // namespace

QByteArray RankTree::build(const std::vector<std::uint32_t>& ranks)
{
    const std::size_t rows = ranks.size();
    std::vector<std::uint32_t> order(rows);
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](std::uint32_t row) { return ranks[row]; });

    std::vector<std::uint32_t> nodes(2 * rows);
    for (std::uint32_t place = 0; place < rows; ++place)
        nodes[rows + order[place]] = place;
    for (std::size_t node = rows; node-- > 1;)
        nodes[node] = std::min(nodes[2 * node], nodes[2 * node + 1]);
    return sectionOf(nodes);
}

std::size_t RankTree::findBest(std::size_t first, std::size_t last, std::span<std::uint32_t> best) const
{
    const std::size_t rows = this->rows();
    Candidates candidates(best.size());
    const auto offer = [&](std::size_t node) { candidates.offer(node, nodes_.at<std::uint32_t>(node)); };
    for (first += rows, last += rows; first < last; first /= 2, last /= 2) {
        if (first % 2)
            offer(first++);
        if (last % 2)
            offer(--last);
    }

    std::size_t found = 0;
    while (!candidates.isEmpty()) {
        std::size_t node = candidates.takeBest();
        while (node < rows) {
            const auto children = nodes_.read<std::uint32_t>(2 * node, 2);
            const std::size_t winner = children[1] < children[0];
            candidates.offer(2 * node + 1 - winner, children[1 - winner]);
            node = 2 * node + winner;
        }
        best[found++] = std::uint32_t(node - rows);
    }
    return found;
}
