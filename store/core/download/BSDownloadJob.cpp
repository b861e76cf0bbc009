#include "storecore/download/BSDownloadJob.h"

#include "core/Files.h"
#include "core/Http.h"
#include "core/NotificationCenter.h"
#include "core/WorkQueues.h"
#include "storecore/StoreNotifications.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/ItemFiles.h"
#include "storecore/protocol/BSUtils.h"
#include "util/Md5.h"

#include <QRegularExpression>

namespace {

constexpr double kAnnouncedStep = 0.1;
constexpr double kStoredStep = 0.2;
constexpr char kArrived[] = "\narrived";

const QString kName = "ENCODE_KEY_NAME";
const QString kUrl = "ENCODE_KEY_URL";
const QString kStorePath = "ENCODE_KEY_STORE_PATH";
const QString kContentLength = "ENCODE_KEY_CONTENT_LENGTH";
const QString kFileMd5 = "ENCODE_KEY_FILE_MD5";
const QString kLibId = "ENCODE_KEY_LIB_ID";
const QString kVersion = "ENCODE_KEY_LIB_VERSION";

} // namespace

BSDownloadJob::BSDownloadJob(QString name, QUrl url, QString storePath)
    : name(std::move(name)), url(std::move(url)), storePath(std::move(storePath))
{
}

std::shared_ptr<BSDownloadJob> BSDownloadJob::decode(const QVariantMap& archive)
{
    const auto text = [&](const QString& key) { return archive.value(key).toString(); };
    if (text(kName).isEmpty() || text(kStorePath).isEmpty())
        return nullptr;
    std::shared_ptr<BSDownloadJob> job;
    if (archive.contains(kLibId)) {
        auto libJob = std::make_shared<BSDownloadLibJob>(text(kLibId), text(kUrl));
        libJob->version = archive.value(kVersion).toInt();
        job = std::move(libJob);
    } else {
        job = std::make_shared<BSDownloadJob>(text(kName), text(kUrl), text(kStorePath));
    }
    job->fileMD5 = text(kFileMd5);
    job->contentLength = archive.value(kContentLength).toLongLong();
    return job;
}

QVariantMap BSDownloadJob::encode() const
{
    return {{kName, name},
            {kUrl, url.toString(QUrl::FullyEncoded)},
            {kStorePath, storePath},
            {kContentLength, contentLength},
            {kFileMd5, fileMD5}};
}

void BSDownloadJob::setProgress(double progress)
{
    progress_ = progress;
    if (progressBar)
        progressBar(progress);
}

void BSDownloadJob::cancelWithoutNotify()
{
    request_.endLifetime();
    state_ = State::Failed;
}

void BSDownloadJob::discardPartial() const
{
    Http::discardPartial(filePath());
    Files::discard(stampPath());
}

/// A piece of one version must never be continued with the rest of another, so a stamp says what it is a piece of.
QByteArray BSDownloadJob::stamp() const
{
    return (fileMD5 + ' ' + url.path() + '?' + url.query()).toUtf8();
}

bool BSDownloadJob::prepareFile() const
{
    const auto found = Files::read(stampPath());
    if (found == stamp() + kArrived && QFile::exists(filePath()))
        return true;
    if (found != stamp()) {
        discardPartial();
        Files::write(stampPath(), stamp());
    }
    return false;
}

void BSDownloadJob::noteArrival() const
{
    Files::write(stampPath(), stamp() + kArrived);
}

bool BSDownloadJob::isFileSound() const
{
    static const QRegularExpression plainMd5(QRegularExpression::anchoredPattern("[0-9a-fA-F]{32}"));
    return plainMd5.match(fileMD5).hasMatch() ? Md5::md5OfFile(filePath()) == fileMD5.toLower()
                                              : QFile::exists(filePath());
}

std::shared_ptr<BSDownloadLibJob> BSDownloadLibJob::jobForBook(const Book& book)
{
    auto job = std::make_shared<BSDownloadLibJob>(book.bookID,
                                                  BSUtils::buildDownloadLibURLwithLibID(book.bookID, book.version));
    job->version = book.version;
    job->fileMD5 = book.md5;
    job->contentLength = book.bytes();
    return job;
}

BSDownloadLibJob::BSDownloadLibJob(const QString& libID, QUrl url)
    : BSDownloadJob(BookRecords::fileNameFromID(libID), std::move(url), ItemFiles::downPath()), libID(libID)
{
}

QVariantMap BSDownloadLibJob::encode() const
{
    QVariantMap archive = BSDownloadJob::encode();
    archive[kLibId] = libID;
    archive[kVersion] = version;
    return archive;
}

void BSDownloadLibJob::setProgress(double progress)
{
    progress_ = progress;
    if (progress - lastProgress_ <= kAnnouncedStep && !isDone())
        return;
    lastProgress_ = progress;
    if (progress - lastDBProgress_ > kStoredStep) {
        lastDBProgress_ = progress;
        // A write waits for the disk, which a download keeps busy.
        lowPriorityQueue().post([progress, id = libID] { BookRecords::noteRunningProgress(progress, id); });
    }
    if (needNotifyProgress) {
        NotificationCenter::post(Notifications::kDownloadProgressUpdate,
                                 {{"name", name}, {"book_id", libID}, {"progress", progress}});
    }
}
