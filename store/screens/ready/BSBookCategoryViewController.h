#pragma once

#include "store/catalogue/CatalogueScreen.h"

class BSBookSuggestCell;
struct Book;

/// The store's categories as a plain list with their descriptions, under a strip of suggested items.
///
/// Nothing calls it yet: the store opens with BSCategoriesViewController.
class BSBookCategoryViewController : public CatalogueScreen {
public:
    BSBookCategoryViewController();

private:
    void didReceiveCategories() override;
    void didSelectBook(const Book& book);

    double heightForRow(TableView&, IndexPath path) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;

    BSBookSuggestCell* suggestions_;
    /// False once it is known that none will come.
    bool hasSuggestions_ = true;
};
