#pragma once

#include "storecore/download/ItemFiles.h"

/// Brings downloaded packages onto the shelf and takes them off. These calls block: use them on a worker.
namespace PackageInstaller {

/// Hands the e-book in the item's package to the library, or else makes the package the item's folder. The package is
/// used up. Answers why it failed, for people; what was installed before is then as it was.
std::optional<QString> install(const ItemFiles& files, const QString& title);

/// What an installation that was killed has left.
void discardPackage(const ItemFiles& files);

/// What is installed of the item, with the reader's place and marks.
void uninstall(const ItemFiles& files);

} // namespace PackageInstaller
