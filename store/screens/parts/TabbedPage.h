#pragma once

#include "kit/screens/BSTableViewController.h"
#include "store/parts/TabRows.h"

class RoundedTabStrip;

/// A screen of the store that is one table: perhaps a header, the strip of tabs, and the rows of the chosen tab.
class TabbedPage : public BSTableViewController {
protected:
    struct Tab {
        QString title;
        TabRows* rows;
    };

    TabbedPage();

    /// Once, from the constructor. The rows must live as long as the screen. The first tab is chosen.
    void setTabs(const QList<Tab>& tabs, double sideMargin = 0);
    RoundedTabStrip* tabStrip() const { return strip_; }
    int pageIndex() const { return pageIndex_; }
    void changePage(int index);
    /// A person has pressed another tab.
    virtual void didClickTab(int index) { changePage(index); }

    void viewDidLoad() override;

private:
    TabRows& rows() const { return *tabs_[pageIndex_].rows; }

    int numberOfRows(TableView&, int section) override;
    double heightForRow(TableView&, IndexPath path) override;
    TableViewCell* cellForRow(TableView& table, IndexPath path) override;
    double heightForHeader(TableView&, int section) override;
    View* viewForHeader(TableView&, int section) override;
    bool canSelectRow(TableView&, IndexPath path) override;
    void didSelectRow(TableView&, IndexPath path) override;

    QList<Tab> tabs_;
    RoundedTabStrip* strip_ = nullptr;
    int pageIndex_ = 0;
};
