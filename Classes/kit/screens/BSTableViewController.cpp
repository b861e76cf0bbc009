/*
 * Fills the screen with a table made in the constructor, and calls `requestData` only once the
 * table is laid out and has its delegate.
 */
#include "kit/screens/BSTableViewController.h"

BSTableViewController::BSTableViewController() : tableView_(own<TableView>()) {}

void BSTableViewController::viewDidLoad()
{
    BSBaseViewController::viewDidLoad();
    view()->addSubview(tableView_);
    tableView_->fillSuperview();
    tableView_->setDelegate(this);
    requestData();
}

void BSTableViewController::scrollToTop()
{
    tableView_->scrollToTop();
}
