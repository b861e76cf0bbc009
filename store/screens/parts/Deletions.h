#pragma once

#include "storecore/model/Book.h"

class BSBaseViewController;

/// The step between a press on "delete" and the deletion. It asks first where the reader's marks would go with the
/// item, and lets the item stand for a moment, so that a double click does not delete the one that moves up as well.
class Deletions {
public:
    explicit Deletions(BSBaseViewController& screen) : screen_(screen) {}

    /// The alpha of some item has changed.
    std::function<void()> onChanged = [] {};

    /// `remove` runs later, unless the person thinks better of it. Nothing for an item that is about to go already.
    void request(const Book& book, std::function<void()> remove);
    /// An item that is about to go is pale.
    double alphaOf(const Book& book) const;

private:
    void ask(const Book& book, std::function<void()> confirmed);

    BSBaseViewController& screen_;
    QSet<QString> pending_;
};
