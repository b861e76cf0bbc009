#pragma once

#include "core/Http.h"
#include "core/SerialQueue.h"
#include "storecore/download/BSDownloadJob.h"

class ItemFiles;

/// Fetches and installs the store's packages, two at a time, and keeps the items' records in step. Main thread.
///
/// When one of these calls returns, the record is what it says. The end of a download is announced by
/// "kDOwnloadFinished" or "kDOwnloadFailed"; a pause counts as a failure without a reason, and a pause of all downloads
/// as one.
class BSDownloader {
public:
    static BSDownloader& sharedInstance();

    /// Starts an item's download, goes on with it, or fetches its update: an installed version stays until the new one
    /// is sound. False when nothing was queued, since the item is on its way already or its id is unusable.
    bool download(const Book& book);
    bool addJob(const std::shared_ptr<BSDownloadJob>& job);

    /// The item's job, while it waits, runs or is being installed.
    std::shared_ptr<BSDownloadLibJob> downloadingJobWithLibID(const QString& libId) const;
    /// The progress of those jobs, by item.
    QHash<QString, double> runningProgress() const;

    /// Pauses: the item is stopped, and keeps what has arrived.
    void cancelJobByID(const QString& libId);
    /// Gives up a running or stopped download, silently. An item that is installed has an update waiting again; any
    /// other is not downloaded.
    void discardDownload(const QString& libId);
    /// Ends the items' downloads, silently, and removes all of their files in the background.
    void removeItems(const QStringList& libIds);
    /// The same for an item with the parts that are bound to it.
    void removeFile(const Book& book);

    /// For leaving Wi-Fi and coming back to it.
    void pauseAllDownloadingJob();
    void resumeAllInteruptedJob();
    /// Nothing calls it yet: a pause saves all jobs at once.
    void addInteruptedJobJob(const std::shared_ptr<BSDownloadJob>& job);

private:
    using Job = std::shared_ptr<BSDownloadJob>;

    BSDownloader() = default;

    void startWaitingJobs();
    void transfer(const Job& job);
    void progressed(const Job& job, qint64 received, qint64 total);
    void transferEnded(const Job& job, const Http::Response& response);
    void downloadJobFinished(const Job& job);
    void succeed(const Job& job);
    void fail(const Job& job, const QString& reason, const QString& logged);
    void announceStop(const BSDownloadJob& job, const QString& reason);
    void drop(const QString& filePath);
    void abandon(const ItemFiles& files);

    /// Jobs that the network broke off stay here, so that a pause can save them.
    std::vector<Job> jobs_;
    /// Keeps the preparing, installing and removing of files in order.
    SerialQueue files_{"packages"};
};
