/*
 * Runs one table whose rows come from the chosen tab's `TabRows`. The table's questions are passed
 * to `rows()`, which looks up `pageIndex_`, so that index has to change before the table reloads.
 * A press on the strip goes through `didClickTab` to `changePage`, which moves the index, the
 * strip's selection and the rows together.
 */
#include "store/parts/TabbedPage.h"

#include "store/parts/RoundedTabStrip.h"

TabbedPage::TabbedPage()
{
    setHidesTabBar(true);
}

void TabbedPage::setTabs(const QList<Tab>& tabs, double sideMargin)
{
    tabs_ = tabs;
    QStringList titles;
    for (const Tab& tab : tabs) {
        titles.append(tab.title);
        tab.rows->onChanged = [this, changed = tab.rows] {
            // Changes under a tab out of sight need no reload, since `changePage` reloads when
            // that tab is chosen.
            if (changed == &rows())
                tableView()->reloadData();
        };
    }
    strip_ = own<RoundedTabStrip>(titles, sideMargin);
    strip_->onPressed = [this](int index) { didClickTab(index); };
    strip_->select(pageIndex_);
}

void TabbedPage::viewDidLoad()
{
    BSTableViewController::viewDidLoad();
    view()->setBackgroundColor(Color::page);
    tableView()->setBackgroundColor(Color::page);
    tableView()->setSeparator(Color::clear);
    tableView()->setContentInset({0, 0, 0, Metric::cardMargin});
}

void TabbedPage::changePage(int index)
{
    TableView& table = *tableView();
    if (std::exchange(pageIndex_, index) != index) {
        // The new rows begin under the strip, wherever that stands.
        const double stripTop = table.tableHeaderView() ? table.tableHeaderView()->height() : 0;
        // Under a header 200 high, a table scrolled to 500 goes back to 200, with the strip at the
        // top edge; one scrolled to 120 stays there.
        table.setContentOffset({0, std::min(table.contentOffset().y(), stripTop)});
    }
    strip_->select(index);
    table.reloadData();
}

int TabbedPage::numberOfRows(TableView&, int)
{
    return rows().count();
}

double TabbedPage::heightForRow(TableView&, IndexPath path)
{
    return rows().heightAt(path.row);
}

TableViewCell* TabbedPage::cellForRow(TableView& table, IndexPath path)
{
    return rows().cellAt(table, path.row);
}

double TabbedPage::heightForHeader(TableView&, int)
{
    return RoundedTabStrip::kHeight;
}

View* TabbedPage::viewForHeader(TableView&, int)
{
    return strip_;
}

bool TabbedPage::canSelectRow(TableView&, IndexPath path)
{
    return rows().canSelect(path.row);
}

void TabbedPage::didSelectRow(TableView&, IndexPath path)
{
    rows().select(path.row);
}
