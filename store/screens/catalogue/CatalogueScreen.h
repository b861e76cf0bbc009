#pragma once

#include "kit/screens/BSTableViewController.h"
#include "store/catalogue/Category.h"

class StateView;

/// A screen of two sections: one row of pictures, and under it the store's categories, without which it has nothing to
/// show but why, and a way to try again.
class CatalogueScreen : public BSTableViewController {
protected:
    enum Section { TopSection, CategorySection };

    CatalogueScreen(const QString& title, int mostCategories);

    /// Those that have a name.
    const QList<Category>& categories() const { return categories_; }
    bool hasFailed() const;
    /// Once: the categories do not change afterwards.
    virtual void didReceiveCategories() {}

    void viewDidLoad() override;
    void requestData() override;

private:
    int numberOfSections(TableView&) override { return categories_.isEmpty() ? 0 : 2; }
    int numberOfRows(TableView&, int section) override { return section == TopSection ? 1 : int(categories_.size()); }
    bool canSelectRow(TableView&, IndexPath path) override { return path.section == CategorySection; }

    const int mostCategories_;
    QList<Category> categories_;
    StateView* state_;
};
