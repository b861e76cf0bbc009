#pragma once

#include <QSet>
#include <QStringList>

/// The ticks of the wordbook's edit mode, and how they differ from those that it began with.
class WordSelection {
public:
    enum class Purpose { Delete, ReviewPlan };

    WordSelection(Purpose purpose, QSet<QString> ticked) : purpose_(purpose), atFirst_(std::move(ticked)) {}

    Purpose purpose() const { return purpose_; }
    bool isTicked(const QString& word) const { return atFirst_.contains(word) != flipped_.contains(word); }
    void toggle(const QString& word);
    void tickAll(const QStringList& words);

    /// Until there is, the button that commits offers to tick everything.
    bool hasSomethingToCommit() const { return !flipped_.isEmpty() || (purpose_ == Purpose::ReviewPlan && tickedAll_); }
    /// In the order in which they were ticked, which decides who gets into the plan today.
    QStringList newlyTicked() const { return flipped(true); }
    QStringList newlyUnticked() const { return flipped(false); }

private:
    QStringList flipped(bool ticked) const;

    Purpose purpose_;
    QSet<QString> atFirst_;
    /// Each with its place in the order of flipping.
    QHash<QString, int> flipped_;
    int flips_ = 0;
    bool tickedAll_ = false;
};
