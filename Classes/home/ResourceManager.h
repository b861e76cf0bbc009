#pragma once

namespace ResourceManager {

/// At the very first launch, stores the packaged feed, so that home is not bare without a network.
void initHomePageResources();

} // namespace ResourceManager
