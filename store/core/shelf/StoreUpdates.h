#pragma once

#include "core/Lifetime.h"

/// Asks the server what is new. Nothing is answered when it cannot be asked.
namespace StoreUpdates {

/// How many items the store has gained since it was last asked; none the first time.
void countNewItems(Owner owner, std::function<void(int count)> done);

/// Brings the records of the shelf's items up to date, posts "kLibraryUpdated", and answers how many parts of series
/// now have an update. A long shelf takes several requests, and each is answered.
void updateLibrary(Owner owner, std::function<void(int updatedParts)> done);

} // namespace StoreUpdates
