#include "home/ResourceManager.h"

#include "core/UserDefaults.h"
#include "home/FeedStore.h"
#include "util/VersionCompare.h"

void ResourceManager::initHomePageResources()
{
    const QString key = "indexVersion";
    const QString version = "4.0.1";
    const QString stored = UserDefaults::standard().text(key, "1.0.0");
    if (VersionCompare::compareVersion(stored, version) < 0 && FeedStore::addPackagedFeed())
        UserDefaults::standard().set(key, version);
}
