#pragma once

#include "storecore/download/BSDownloadJob.h"

/// The jobs that wait in a file for Wi-Fi to come back: at most one for each file to fetch.
namespace InterruptedJobs {

using Jobs = std::vector<std::shared_ptr<BSDownloadJob>>;

/// After those that wait already.
void add(const Jobs& jobs);
void forget(const QString& filePath);
/// None wait afterwards.
Jobs takeAll();

} // namespace InterruptedJobs
