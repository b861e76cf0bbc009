#pragma once

#include <QString>

/// File steps that answer only whether they worked. Folders are named by core/Paths.h, whole files are read and
/// written by core/Files.h, and core/Zip.h tells why an archive was refused.
///
/// Nothing calls them yet: the app asks those directly.
namespace KemlinFileManager {

/// Makes the folder with its parents, unless it is there.
bool checkDirectory(const QString& folder);
bool checkFileExists(const QString& path);

/// Removes a file, or a folder with its contents. False when there was nothing.
bool deleteFile(const QString& path);
/// Makes an empty file. False when something is there already.
bool createFile(const QString& path);

/// Makes `folder` the archive's content; a refused archive leaves it as it was.
bool unZipFile(const QString& archive, const QString& folder);

} // namespace KemlinFileManager
