#pragma once

#include "ui/lists/TableViewCell.h"

#include <optional>

/// A row of the wordbook: the word, its definition below, and in edit mode a tick before them.
class KLWordbookCell : public TableViewCell {
public:
    KLWordbookCell();

    static double heightWithDefinition(bool shown) { return shown ? Metric::tallRow : 42; }

    void setWord(const QString& word, const QString& definition);
    /// Nothing outside edit mode.
    void setTicked(std::optional<bool> ticked);

    QAccessible::State accessibleState() const override;

protected:
    void layoutSubviews() override;

private:
    ImageView* tick_;
    std::optional<bool> ticked_;
};
