#include "storecore/download/BSDownloader.h"

#include "books/BookPaths.h"
#include "books/import/ImportResult.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Reachability.h"
#include "stats/DictStatistics.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/InterruptedJobs.h"
#include "storecore/download/PackageInstaller.h"
#include "util/DictUtils.h"

#include <QScopeGuard>

namespace {

using State = BSDownloadJob::State;

constexpr int kNotFound = 404;
constexpr qint64 kLargestPackage = qint64(2) << 30;
/// Listed sizes are rough, but a reply far beyond one would only fill the disk.
constexpr qint64 kSizeLeeway = 32 << 20;

/// Empty for a job that is no item's.
QString libIdOf(const BSDownloadJob& job)
{
    const auto* libJob = dynamic_cast<const BSDownloadLibJob*>(&job);
    return libJob ? libJob->libID : QString();
}

bool hasUsableName(const BSDownloadJob& job)
{
    return dynamic_cast<const BSDownloadLibJob*>(&job) ? Book::isUsableId(libIdOf(job))
                                                       : BookPaths::isPlainName(job.name);
}

QString reasonOf(const Http::Response& response)
{
    switch (response.error) {
    case Http::Error::None: return response.status == kNotFound ? "文件不存在" : "服务器暂时无法提供下载";
    case Http::Error::NoServer: return "未设置服务器，无法下载";
    case Http::Error::CannotWrite: return "无法保存，请检查存储空间";
    default: return "网络异常，请稍后再试";
    }
}

void logEvent(const QString& desc, const QString& value, const QString& libId)
{
    if (!libId.isEmpty())
        DictStatistics::logBasicCarvileEventWithType(EventType::Action, desc, value, libId);
}

/// A newer version has been heard of while this one was on its way. Not every server states checksums.
bool isOutdated(const BSDownloadJob& job, const Book& book)
{
    const auto* libJob = dynamic_cast<const BSDownloadLibJob*>(&job);
    return (libJob && libJob->version > 0 && libJob->version != book.version) ||
           (!job.fileMD5.isEmpty() && !book.md5.isEmpty() && job.fileMD5 != book.md5);
}

void recordStop(const BSDownloadJob& job)
{
    const QString libId = libIdOf(job);
    if (BookRecords::downloadStatusOfBook(libId) == DownloadStatus::Downloading)
        BookRecords::updateDownload(DownloadStatus::Stopped, job.progress(), libId);
}

/// On the worker: a write waits for the disk, and a download ends while somebody scrolls.
void recordInstalled(const BSDownloadJob& job, Owner wanted)
{
    BookRecords::transaction([&] {
        const auto book = BookRecords::bookInfoByID(libIdOf(job));
        if (!book || !wanted.alive())
            return;
        BookRecords::updateDownload(isOutdated(job, *book) ? DownloadStatus::UpdateAvailable : DownloadStatus::Done, 1,
                                    book->bookID);
    });
}

} // namespace

BSDownloader& BSDownloader::sharedInstance()
{
    static auto* const shared = new BSDownloader;
    return *shared;
}

// ---- Starting

bool BSDownloader::download(const Book& book)
{
    return addJob(BSDownloadLibJob::jobForBook(book));
}

bool BSDownloader::addJob(const Job& job)
{
    const auto fetchesTheSame = [&](const Job& other) {
        return !other->isFailed() && other->filePath() == job->filePath();
    };
    if (job->state() != State::Waiting || !hasUsableName(*job) || std::ranges::any_of(jobs_, fetchesTheSame))
        return false;

    drop(job->filePath());
    InterruptedJobs::forget(job->filePath());
    if (const auto book = BookRecords::bookInfoByID(libIdOf(*job))) {
        job->progress_ = book->downloadStatus == DownloadStatus::Stopped ? book->progress : 0;
        BookRecords::updateDownload(DownloadStatus::Downloading, job->progress(), book->bookID);
    }
    jobs_.push_back(job);
    startWaitingJobs();
    return true;
}

void BSDownloader::startWaitingJobs()
{
    auto running = std::ranges::count(jobs_, State::Running, &BSDownloadJob::state);
    for (const Job& job : jobs_) {
        if (job->state() != State::Waiting || running >= DictUtils::kMaxConcurrentJob)
            continue;
        ++running;
        job->state_ = State::Running;
        files_.run(
            job->request_, [job] { return job->prepareFile(); },
            [this, job](bool hasArrived) { hasArrived ? downloadJobFinished(job) : transfer(job); });
    }
}

void BSDownloader::transfer(const Job& job)
{
    Http::download(
        job->request_, {.url = job->url}, job->filePath(),
        [this, job](qint64 received, qint64 total) { progressed(job, received, total); },
        [this, job](const Http::Response& response) { transferEnded(job, response); });
}

void BSDownloader::progressed(const Job& job, qint64 received, qint64 total)
{
    const qint64 expected = total > 0 ? total : job->contentLength;
    if (std::max(received, total) > kLargestPackage || (expected > 0 && received > 2 * expected + kSizeLeeway)) {
        const QString reason = ImportResult(ImportError::TooLarge).reason();
        job->cancelWithoutNotify();
        job->discardPartial();
        job->progress_ = 0;
        drop(job->filePath());
        return fail(job, reason, reason);
    }
    if (expected > 0)
        job->setProgress(std::min(1.0, double(received) / double(expected)));
}

// ---- Ending

void BSDownloader::transferEnded(const Job& job, const Http::Response& response)
{
    if (response.ok())
        return downloadJobFinished(job);
    const QString reason = reasonOf(response);
    if (response.answered())
        drop(job->filePath());
    fail(job, reason, response.answered() ? reason + ' ' + QString::number(response.status) : reason);
}

void BSDownloader::downloadJobFinished(const Job& job)
{
    job->state_ = State::Done;
    job->setProgress(1);
    startWaitingJobs();
    const auto install = [job]() -> std::optional<QString> {
        job->noteArrival();
        const QScopeGuard tidy([&] { job->discardPartial(); });
        if (!job->isFileSound()) {
            Files::remove(job->filePath());
            return ImportResult(ImportError::Damaged).reason();
        }
        const auto files = ItemFiles::of(libIdOf(*job));
        if (!files)
            return std::nullopt;
        return PackageInstaller::install(*files,
                                         BookRecords::bookInfoByID(files->bookId()).value_or(Book()).displayName);
    };
    const auto installAndRecord = [job, install, wanted = Owner(job->request_)] {
        const auto problem = install();
        if (!problem)
            recordInstalled(*job, wanted);
        return problem;
    };
    files_.run(job->request_, installAndRecord, [this, job](const std::optional<QString>& problem) {
        drop(job->filePath());
        job->progress_ = problem ? 0 : 1;
        if (problem)
            fail(job, *problem, *problem);
        else
            succeed(job);
    });
}

void BSDownloader::succeed(const Job& job)
{
    const QString libId = libIdOf(*job);
    logEvent("finishdownSubbook", {}, libId);
    NotificationCenter::post(Notifications::kDownloadFinished, {{"name", job->name}, {"book_id", libId}});
}

void BSDownloader::fail(const Job& job, const QString& reason, const QString& logged)
{
    job->cancelWithoutNotify();
    startWaitingJobs();
    logEvent("failDownloadSubbook", logged, libIdOf(*job));
    announceStop(*job, reason);
}

void BSDownloader::announceStop(const BSDownloadJob& job, const QString& reason)
{
    recordStop(job);
    QVariantMap info{{"name", job.name}, {"book_id", libIdOf(job)}};
    if (!reason.isEmpty())
        info["reason"] = reason;
    NotificationCenter::post(Notifications::kDownloadFailed, info);
}

void BSDownloader::drop(const QString& filePath)
{
    std::erase_if(jobs_, [&](const Job& job) { return job->filePath() == filePath; });
}

// ---- Asking

std::shared_ptr<BSDownloadLibJob> BSDownloader::downloadingJobWithLibID(const QString& libId) const
{
    const auto found =
        std::ranges::find_if(jobs_, [&](const Job& job) { return !job->isFailed() && libIdOf(*job) == libId; });
    return found == jobs_.end() ? nullptr : std::dynamic_pointer_cast<BSDownloadLibJob>(*found);
}

QHash<QString, double> BSDownloader::runningProgress() const
{
    QHash<QString, double> progress;
    for (const Job& job : jobs_) {
        if (!job->isFailed())
            progress[libIdOf(*job)] = job->progress();
    }
    return progress;
}

// ---- Stopping

void BSDownloader::cancelJobByID(const QString& libId)
{
    const auto job = downloadingJobWithLibID(libId);
    if (!job || job->isDone())
        return;
    job->cancelWithoutNotify();
    drop(job->filePath());
    startWaitingJobs();
    announceStop(*job, {});
}

/// Leaves nothing of the item's download: no job, no place among the interrupted ones, no piece of its package.
void BSDownloader::abandon(const ItemFiles& files)
{
    const QString& libId = files.bookId();
    if (const auto job = downloadingJobWithLibID(libId))
        job->cancelWithoutNotify();
    const auto namesake = std::make_shared<BSDownloadLibJob>(libId, QUrl());
    drop(namesake->filePath());
    InterruptedJobs::forget(namesake->filePath());
    files_.post([namesake, files] {
        namesake->discardPartial();
        PackageInstaller::discardPackage(files);
    });
}

void BSDownloader::discardDownload(const QString& libId)
{
    const auto files = ItemFiles::of(libId);
    const auto job = downloadingJobWithLibID(libId);
    if (!files || (job && job->isDone()) || BookRecords::downloadStatusOfBook(libId) == DownloadStatus::Done)
        return;
    abandon(*files);
    if (files->isInstalled())
        BookRecords::updateDownload(DownloadStatus::UpdateAvailable, 1, libId);
    else
        BookRecords::updateDownload(DownloadStatus::None, 0, libId);
    startWaitingJobs();
}

void BSDownloader::removeItems(const QStringList& libIds)
{
    for (const QString& libId : libIds) {
        if (const auto files = ItemFiles::of(libId)) {
            abandon(*files);
            files_.post([files] { PackageInstaller::uninstall(*files); });
        }
    }
    // Only now, when no job can record its success any more.
    BookRecords::transaction([&] {
        for (const QString& libId : libIds)
            BookRecords::updateDownload(DownloadStatus::None, 0, libId);
    });
    startWaitingJobs();
}

void BSDownloader::removeFile(const Book& book)
{
    QStringList ids{book.bookID};
    for (const Book& part : BookRecords::boundPartsOfBook(book.bookID))
        ids.append(part.bookID);
    removeItems(ids);
}

// ---- Off Wi-Fi

void BSDownloader::pauseAllDownloadingJob()
{
    std::vector<Job> unfinished;
    std::ranges::remove_copy_if(jobs_, std::back_inserter(unfinished), &BSDownloadJob::isDone);
    if (unfinished.empty())
        return;
    std::erase_if(jobs_, [](const Job& job) { return !job->isDone(); });
    InterruptedJobs::add(unfinished);
    // There may be hundreds, and each write waits for the disk.
    BookRecords::transaction([&] {
        for (const Job& job : unfinished) {
            job->cancelWithoutNotify();
            recordStop(*job);
        }
    });
    NotificationCenter::post(Notifications::kDownloadFailed);
}

void BSDownloader::resumeAllInteruptedJob()
{
    const auto jobs = InterruptedJobs::takeAll();
    if (!Reachability::isWiFi())
        return;
    BookRecords::transaction([&] {
        for (const Job& job : jobs)
            addJob(job);
    });
}

void BSDownloader::addInteruptedJobJob(const Job& job)
{
    InterruptedJobs::add({job});
}
