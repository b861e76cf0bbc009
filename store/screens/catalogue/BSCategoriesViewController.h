#pragma once

#include "store/catalogue/BSCategoryCell.h"
#include "store/catalogue/CatalogueScreen.h"

class BSTopCateCell;

/// The store's front: a banner, and under it a strip of covers for each category.
class BSCategoriesViewController : public CatalogueScreen {
public:
    BSCategoriesViewController();

protected:
    void viewDidLoad() override;
    void viewWillAppear(bool animated) override;
    void viewDidAppear(bool animated) override;
    void viewWillDisappear(bool animated) override;
    void requestData() override;

private:
    void setupTopCates(const QList<Category>& topCate);
    void didSelectTopCate(const Category& page);

    double heightForRow(TableView&, IndexPath path) override;
    TableViewCell* cellForRow(TableView&, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;
    void scrollViewDidEndDecelerating(ScrollView&) override;

    static void needMoreDataForCell(BSCategoryCell& cell);
    void needViewDetailForBook(const BSMsgLibInfo& info);

    BSTopCateCell* banner_;
    /// False once it is known that no page will come.
    bool hasBanner_ = true;
    /// By row. Each is made when it first comes into sight, and keeps what it has loaded.
    QHash<int, BSCategoryCell*> categoryCells_;
};
