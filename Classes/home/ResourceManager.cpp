/*
 * Stores the packaged feed while the recorded version is below 4.0.1, and records the new version
 * only after that succeeds.
 */
#include "home/ResourceManager.h"

#include "core/Setting.h"
#include "home/FeedStore.h"
#include "util/VersionCompare.h"

void ResourceManager::initHomePageResources()
{
    const Setting<QString> installed("indexVersion", "1.0.0");
    const QString version = "4.0.1";
    if (VersionCompare::compareVersion(installed(), version) < 0 && FeedStore::addPackagedFeed())
        installed.set(version);
}
