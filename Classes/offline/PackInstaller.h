#pragma once

#include "offline/PackOffer.h"
#include "offline/TransPack.h"

/// Puts downloaded packs to use, and takes them away. These calls block: use them on a worker.
namespace PackInstaller {

/// Checks the file against the offer and moves it into place. The version that was installed stays in use unless the
/// new one is sound.
InstallResult install(const PackOffer& offer, const QString& downloaded);

bool uninstall(const OfflineDictRecord& record);

} // namespace PackInstaller
