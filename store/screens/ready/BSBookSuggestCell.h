#pragma once

#include "storecore/model/Book.h"
#include "ui/lists/TableViewCell.h"

class ScrollView;

/// A strip of suggested items, each with a badge that says why. The first three slide in.
class BSBookSuggestCell : public TableViewCell {
public:
    static constexpr double kHeight = 124;

    BSBookSuggestCell();

    /// Once.
    void setupSuggestBooks(const QList<Book>& books, std::function<void(const Book&)> didSelectBook);

private:
    ScrollView* scrollView_;
};
