#pragma once

#include "kit/screens/BSBaseViewController.h"
#include "ui/lists/TableView.h"

/// A screen that is one table, and its delegate.
class BSTableViewController : public BSBaseViewController, public TableViewDelegate {
public:
    BSTableViewController();

    TableView* tableView() const { return tableView_; }

protected:
    void viewDidLoad() override;
    void scrollToTop() override;
    /// Called when the table stands.
    virtual void requestData() {}

private:
    TableView* tableView_;
};
