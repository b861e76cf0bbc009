#pragma once

#include "storecore/model/Book.h"

class ViewController;

/// Pushes the item's page: that of a verified account, or the detail page. Nothing for an item without a usable id.
void openStoreItem(ViewController& from, const Book& book);
/// The same for an item of a reply, which is stored first.
void openStoreItem(ViewController& from, const BSMsgLibInfo& info);
