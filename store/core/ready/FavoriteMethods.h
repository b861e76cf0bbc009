#pragma once

#include "storecore/protocol/BSRequestMethod.h"

/// The methods by which the server keeps a list of favourites for each device, and recommends items to it.
///
/// Nothing calls them yet: the shelf is kept on the device, and its recommendations come as a feed.
namespace BSRequestMethodFactory {

BSRequestMethod requestMethodOfMyFavorLibs();
BSRequestMethod requestMethodOfFavorLibWithBookID(const QString& bookId);
BSRequestMethod requestMethodOfRemoveLibWithBookID(const QString& bookId);
BSRequestMethod requestMethodOfRecommBooks();

} // namespace BSRequestMethodFactory
