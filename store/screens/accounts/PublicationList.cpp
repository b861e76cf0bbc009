/*
 * Supplies the rows of an account's publications from a paged list, with one extra row at the end
 * when that list has one. Row numbers below the list's size are publications, and the row equal to
 * it is the end row, which the list sizes and draws itself.
 */
#include "store/accounts/PublicationList.h"

#include "store/accounts/BSAccountPublishCell.h"
#include "store/accounts/BSPublishWebViewController.h"
#include "store/parts/StoreItem.h"
#include "store/parts/StoreVisits.h"

PublicationList::PublicationList(BSBaseViewController& screen, const QString& accountId)
    : screen_(screen), publishes_(
                           [accountId](const Percent::Fields& fields) {
                               // The list supplies the fields of each request, and the account's
                               // id is added to them here.
                               return BSUtils::podcastRequestUrlWithParams(fields + Percent::Fields{{"id", accountId}});
                           },
                           "还没有发布内容", [this] { onChanged(); })
{
}

double PublicationList::heightAt(int row) const
{
    return row < publishes_.size() ? BSAccountPublishCell::heightFor(publishes_[row]) : publishes_.endRowHeight();
}

TableViewCell* PublicationList::cellAt(TableView& table, int row)
{
    if (row == publishes_.size())
        return publishes_.endRowCell(table);
    auto* cell = table.dequeue<BSAccountPublishCell>();
    cell->layoutPublish(publishes_[row]);
    return cell;
}

void PublicationList::select(int row)
{
    // Needs a row that `canSelect` allows, as the end row has no publication behind it. A type
    // other than these three opens nothing.
    const BSPublish& publish = publishes_[row];
    if (publish.type == "url")
        StoreVisits::openWebPage(screen_, publish.href);
    else if (publish.type == "link")
        screen_.push(makeScreen<BSPublishWebViewController>(publish));
    else if (publish.type == "book")
        openStoreItem(screen_, Book{.bookID = publish.href.section('=', 1, 1)});
}
