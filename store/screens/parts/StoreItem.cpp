/*
 * Chooses the page for an item and pushes it. A caller without a navigation stack gets no page and
 * no message.
 */
#include "store/parts/StoreItem.h"

#include "store/accounts/BSVerifiedAccountViewController.h"
#include "store/item/BSBookDetialViewController.h"
#include "storecore/database/BookRecords.h"

void openStoreItem(ViewController& from, const Book& book)
{
    NavigationController* stack = from.navigationController();
    if (!stack || !Book::isUsableId(book.bookID))
        return;
    if (book.isVerifiedAccount())
        stack->push(makeScreen<BSVerifiedAccountViewController>(book));
    else
        stack->push(makeScreen<BSBookDetialViewController>(book));
}

void openStoreItem(ViewController& from, const BSMsgLibInfo& info)
{
    // Stored even if the id then proves unusable and no page opens. The overload for a `Book`
    // stores nothing.
    BookRecords::insertBooksWithLibInfo(info);
    openStoreItem(from, Book::bookFromBSMsgLibInfo(info));
}
