#pragma once

#include "core/Lifetime.h"

class ItemState;

// The way to put an item on the shelf by hand, and the questions before one is taken off. Nothing calls them yet: a
// download brings its item onto the shelf, and it is taken off there.

/// Puts the item on the shelf; or takes it off, and asks whether its files go too.
void actionFavorite(Owner screen, ItemState& item);

namespace BSDialogUtils {

/// Both answers take the item off the shelf; they differ in whether its downloaded files go too.
void unFavBook(Owner owner, const QString& name, std::function<void(bool deleteFiles)> answered);
void unFavAccount(Owner owner, const QString& name, std::function<void()> confirmed);

} // namespace BSDialogUtils
