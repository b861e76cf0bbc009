/*
 * Keeps the current user's name behind a mutex, names temporary files by digests of ids, and
 * passes settings on to MSSettings.
 */
#include "bookslegacy/plain/CommInfo.h"

#include "books/BookPaths.h"
#include "bookslegacy/ServiceSettings.h"
#include "core/Paths.h"
#include "util/Md5.h"

#include <mutex>

namespace {

std::mutex userMutex;
// Nothing means that no user was set, and kUser stands in. A null string means that the user was
// forgotten, and getUsername() then answers that null string.
std::optional<QString> chosenUser;

} // namespace

QString CommInfo::getUsername()
{
    const std::lock_guard lock(userMutex);
    return chosenUser.value_or(BookPaths::kUser);
}

void CommInfo::setUsername(const QString& name)
{
    const std::lock_guard lock(userMutex);
    if (!name.isNull())
        chosenUser = name;
}

void CommInfo::globalUninit()
{
    const std::lock_guard lock(userMutex);
    // Not reset(), which would bring kUser back.
    chosenUser = QString();
}

QString CommInfo::getBookContentTempFileDir(const QString& bookId)
{
    return Paths::temporary(Md5::encode(bookId));
}

QString CommInfo::getBookContentTempFilePath(const QString& bookId, const QString& sectionId)
{
    // A whole book's file bears the same digest as its folder.
    return getBookContentTempFileDir(bookId) + '/' + Md5::encode(sectionId.isEmpty() ? bookId : sectionId) + ".zip";
}

QVariant CommInfo::getCustomKey(const QString& key)
{
    return MSSettings::localValueForKey(key);
}

void CommInfo::setCustomKey(const QString& key, const QVariant& value)
{
    MSSettings::setLocalValue(value, key);
}

qint64 CommInfo::getCustomIntKey(const QString& key)
{
    // Text that is no number also gives 0.
    return getCustomKey(key).toLongLong();
}

void CommInfo::setCustomIntKey(const QString& key, qint64 value)
{
    setCustomKey(key, QString::number(value));
}
