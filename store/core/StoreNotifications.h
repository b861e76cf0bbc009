#pragma once

#include <QString>

/// The store's broadcasts. Those about a download carry the job's "name" and the item's "book_id".
namespace Notifications {

inline const QString kBookCollectionChanged = QStringLiteral("kBookCollectionChanged");
/// With "progress", from 0 to 1.
inline const QString kDownloadProgressUpdate = QStringLiteral("kDownloadProgressUpdate");
inline const QString kDownloadFinished = QStringLiteral("kDOwnloadFinished");
/// With a "reason" for people, unless the download was paused. Without a "book_id" all downloads were.
inline const QString kDownloadFailed = QStringLiteral("kDOwnloadFailed");
/// The records of the shelf's items have been brought up to date with the server.
inline const QString kLibraryUpdated = QStringLiteral("kLibraryUpdated");

} // namespace Notifications
