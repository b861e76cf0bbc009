#pragma once

#include "ads/client/KLAd.h"
#include "core/Lifetime.h"

#include <QImage>

/// The ads' pictures on disk, and the list by which old ones are cleared away. Main thread; nothing waits.
namespace AdPictures {

/// Fetches the ad's picture unless it is there. What is no picture, or is too large, is not kept. `done` comes in any
/// case, later.
void downloadImageForAd(Owner owner, const KLAd& ad, std::function<void()> done = {});

/// The picture at half its pixel size; null when it cannot be read, and then the next check fetches it anew.
void load(Owner owner, const KLAd& ad, std::function<void(const QImage&)> done);

/// Deletes the pictures that are over a week old, unless their ad is still running.
void clearOverdueDownloadedImage();

} // namespace AdPictures
