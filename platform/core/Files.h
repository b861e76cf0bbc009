#pragma once

#include <QByteArray>
#include <QStringList>

#include <optional>

/// Whole-file work that never leaves a file half written. Usable on any thread.
///
/// What has been written, moved or made here is on the drive when the call answers true, so that a row which is stored
/// afterwards can rely on it even after a power cut. Removals are not waited for.
namespace Files {

enum class Access { Normal, OwnerOnly };

std::optional<QByteArray> read(const QString& path);

/// Writes beside the file and renames, making the folders on the way. On failure the former content stays.
bool write(const QString& path, const QByteArray& content, Access access = Access::Normal);

/// Removes a file, a link (never its target) or a folder with its contents. True when nothing is left at the path.
bool remove(const QString& path);

/// Removes a file and what a `write` of it that was killed may have left beside it.
void discard(const QString& path);

/// Moves a file or folder into place in one step, replacing what is there.
bool replace(const QString& source, const QString& destination);

/// Gives a file or folder a name that nothing has yet. It takes no care of the content.
bool move(const QString& source, const QString& destination);

/// With the folders on the way. True also when it is there already.
bool makeFolder(const QString& path);

/// Waits until a file, or a folder with all in it, is on the drive: for what was written by other means.
bool flush(const QString& path);

/// The size of a file, or of everything in a folder.
qint64 size(const QString& path);

/// The path of `relative` inside `folder`; nothing when it is empty, absolute or leads out. For names from outside.
std::optional<QString> inside(const QString& folder, const QString& relative);

/// Renames a damaged file or folder to "….damaged" (never over an earlier one) and reports it under `title`, which is
/// what people call it ("设置", "单词本"). Answers the new path, or nothing when it cannot be moved.
std::optional<QString> putAside(const QString& path, const QString& title);

/// Reports damage to something that stays where it is. A title is reported once a run.
void reportDamage(const QString& title);

/// The titles reported since the last call.
QStringList takeDamageReports();

/// Posted, never inside the reporting call, when there is a new report to take.
inline const QString kDamageReported = QStringLiteral("kFileDamageReported");

} // namespace Files
