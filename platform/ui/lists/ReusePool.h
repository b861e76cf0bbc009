#pragma once

#include "ui/view/View.h"

#include <typeinfo>

/// The cells of a list that are out of sight and wait to show something else.
class ReusePool {
public:
    /// Cells are made as hidden subviews of `place`.
    explicit ReusePool(View* place) : place_(place) {}

    /// A waiting cell of exactly this class and kind, or else a new one made from `arguments`.
    template <class Cell, class... Arguments>
    Cell* take(const QString& kind, Arguments&&... arguments)
    {
        const QString key = QLatin1String(typeid(Cell).name()) + kind;
        if (QList<View*>& waiting = waiting_[key]; !waiting.isEmpty())
            return static_cast<Cell*>(waiting.takeLast());
        auto* cell = place_->add<Cell>(std::forward<Arguments>(arguments)...);
        cell->setHidden(true);
        keys_.insert(cell, key);
        return cell;
    }

    bool made(const View* cell) const { return keys_.contains(cell); }

    /// The last one back is the first to be taken again.
    void putBack(View* cell)
    {
        cell->setHidden(true);
        waiting_[keys_.value(cell)].append(cell);
    }

private:
    View* place_;
    QHash<const View*, QString> keys_;
    QHash<QString, QList<View*>> waiting_;
};
