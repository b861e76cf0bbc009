/*
 * Reduces file steps to true or false, dropping the reason for a failure.
 */
#include "utilready/KemlinFileManager.h"

#include "core/Files.h"
#include "core/Zip.h"

#include <QDir>

bool KemlinFileManager::checkDirectory(const QString& folder)
{
    // `mkpath` also succeeds when the folder is there already.
    return !folder.isEmpty() && QDir().mkpath(folder);
}

bool KemlinFileManager::checkFileExists(const QString& path)
{
    return QFileInfo::exists(path);
}

bool KemlinFileManager::deleteFile(const QString& path)
{
    return checkFileExists(path) && Files::remove(path);
}

bool KemlinFileManager::createFile(const QString& path)
{
    // `NewOnly` makes the check and the creation one step, so an existing file is never emptied.
    return !path.isEmpty() && QFile(path).open(QFile::NewOnly);
}

bool KemlinFileManager::unZipFile(const QString& archive, const QString& folder)
{
    return Zip::unpack(archive, folder) == Zip::Result::Done;
}
