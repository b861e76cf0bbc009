#pragma once

#include "core/Lifetime.h"

/// The store's questions before something is taken off the shelf, or costs the person something.
namespace BSDialogUtils {

/// Both answers take the item off the shelf; they differ in whether its downloaded files go too.
void unFavBook(Owner owner, const QString& name, std::function<void(bool deleteFiles)> answered);
void unFavAccount(Owner owner, const QString& name, std::function<void()> confirmed);
/// Asks whether to go on.
void showAlert(Owner owner, const QString& message, std::function<void()> confirmed);

} // namespace BSDialogUtils
