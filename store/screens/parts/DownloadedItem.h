#pragma once

#include "storecore/model/Book.h"

class BSBaseViewController;

/// Opens an item, part or trial copy that is on the device: an e-book in the reader, anything else as a lesson.
///
/// When its files have gone, it says so, makes the item "not downloaded" and calls `onMissing`, unless `from` has gone.
void openDownloadedItem(BSBaseViewController& from, const Book& book, std::function<void()> onMissing = {});
