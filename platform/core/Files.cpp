#include "core/Files.h"

#include "core/MainQueue.h"
#include "core/NotificationCenter.h"

#include <QDirIterator>
#include <QSaveFile>
#include <QSet>

#include <cstdio>
#include <fcntl.h>
#include <mutex>
#include <unistd.h>

namespace {

struct DamageReports {
    std::mutex mutex;
    QSet<QString> known;
    QStringList waiting;
};

DamageReports& damageReports()
{
    static auto* const shared = new DamageReports;
    return *shared;
}

bool renamePath(const QString& from, const QString& to, unsigned flags = 0)
{
    return renameat2(AT_FDCWD, QFile::encodeName(from), AT_FDCWD, QFile::encodeName(to), flags) == 0;
}

/// Each flush waits for the drive once. For more files than this, it is quicker to flush the whole file system.
constexpr qsizetype kMostSingleFlushes = 32;

bool flushWith(int (*call)(int), const QString& path)
{
    const int file = open(QFile::encodeName(path), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return false;
    // Some file systems cannot flush a folder.
    const bool flushed = call(file) == 0 || errno == EINVAL;
    close(file);
    return flushed;
}

QString folderOf(const QString& path)
{
    return QFileInfo(QDir::cleanPath(path)).path();
}

/// A name is part of its folder. A failure is not reported, because the change has been made and everybody sees it.
void flushName(const QString& path)
{
    flushWith(fsync, folderOf(path));
}

bool renameLastingly(const QString& from, const QString& to, unsigned flags = 0)
{
    if (!renamePath(from, to, flags))
        return false;
    flushName(to);
    if (folderOf(from) != folderOf(to))
        flushName(from);
    return true;
}

QString unusedName(const QString& wanted)
{
    QString name = wanted;
    for (int number = 2; QFileInfo::exists(name); ++number)
        name = wanted + '-' + QString::number(number);
    return name;
}

} // namespace

std::optional<QByteArray> Files::read(const QString& path)
{
    QFile file(path);
    if (path.isEmpty() || !file.open(QFile::ReadOnly))
        return std::nullopt;
    QByteArray content = file.readAll();
    return file.error() == QFile::NoError ? std::optional(std::move(content)) : std::nullopt;
}

bool Files::write(const QString& path, const QByteArray& content, Access access)
{
    QSaveFile file(path);
    if (path.isEmpty() || !makeFolder(folderOf(path)) || !file.open(QFile::WriteOnly))
        return false;
    if (access == Access::OwnerOnly && !file.setPermissions(QFile::ReadOwner | QFile::WriteOwner))
        return false;
    // commit() overlooks a failure of its own flush, and would put a short file in place on a full disk.
    if (file.write(content) != content.size() || !file.flush() || !file.commit())
        return false;
    flushName(path);
    return true;
}

bool Files::remove(const QString& path)
{
    const QFileInfo info(path);
    if (info.isDir() && !info.isSymLink())
        return QDir(path).removeRecursively();
    return (!info.exists() && !info.isSymLink()) || QFile::remove(path);
}

void Files::discard(const QString& path)
{
    remove(path);
    // A new version has such a name for a moment before it takes the place of the old one.
    static const QRegularExpression newVersion(QRegularExpression::anchoredPattern("\\.[A-Za-z]{6}"));
    const QDir folder(folderOf(path));
    const QString name = QFileInfo(path).fileName();
    for (const QString& other : folder.entryList(QDir::Files | QDir::Hidden)) {
        if (other.startsWith(name) && newVersion.match(other.sliced(name.size())).hasMatch())
            remove(folder.filePath(other));
    }
}

bool Files::replace(const QString& source, const QString& destination)
{
    if (!flush(source) || !makeFolder(folderOf(destination)))
        return false;
    if (renameLastingly(source, destination))
        return true;
    if (renameLastingly(source, destination, RENAME_EXCHANGE)) {
        remove(source);
        return true;
    }
    // Some file systems cannot exchange.
    const QString former = unusedName(destination + ".former");
    if (!renamePath(destination, former))
        return false;
    if (!renameLastingly(source, destination)) {
        renamePath(former, destination);
        return false;
    }
    remove(former);
    return true;
}

bool Files::move(const QString& source, const QString& destination)
{
    return !QFileInfo::exists(destination) && renameLastingly(source, destination);
}

bool Files::makeFolder(const QString& path)
{
    if (QFileInfo::exists(path))
        return QFileInfo(path).isDir();
    if (path.isEmpty() || folderOf(path) == path || !makeFolder(folderOf(path)) || !QDir().mkpath(path))
        return false;
    flushName(path);
    return true;
}

bool Files::flush(const QString& path)
{
    QStringList paths{path};
    QDirIterator below(path, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot | QDir::NoSymLinks,
                       QDirIterator::Subdirectories);
    while (!path.isEmpty() && below.hasNext()) {
        paths.append(below.next());
        if (paths.size() > kMostSingleFlushes)
            return flushWith(syncfs, path);
    }
    return std::ranges::all_of(paths, [](const QString& each) { return flushWith(fsync, each); });
}

qint64 Files::size(const QString& path)
{
    if (const QFileInfo info(path); !info.isDir())
        return info.size();
    qint64 total = 0;
    QDirIterator files(path, QDir::Files | QDir::Hidden | QDir::NoSymLinks, QDirIterator::Subdirectories);
    while (files.hasNext())
        total += files.nextFileInfo().size();
    return total;
}

std::optional<QString> Files::inside(const QString& folder, const QString& relative)
{
    const QString clean = QDir::cleanPath(relative);
    if (clean.isEmpty() || clean == "." || clean == ".." || clean.startsWith("../") || clean.startsWith('/') ||
        clean.contains(QChar::Null))
        return std::nullopt;
    return QDir::cleanPath(folder) + '/' + clean;
}

std::optional<QString> Files::putAside(const QString& path, const QString& title)
{
    const QString aside = unusedName(path + ".damaged");
    const bool moved = renamePath(path, aside);
    qWarning() << "Damaged:" << QFileInfo(path).fileName();
    reportDamage(title);
    return moved ? std::optional(aside) : std::nullopt;
}

void Files::reportDamage(const QString& title)
{
    auto& reports = damageReports();
    const std::lock_guard lock(reports.mutex);
    if (title.isEmpty() || reports.known.contains(title))
        return;
    reports.known.insert(title);
    reports.waiting.append(title);
    MainQueue::post(Owner::app(), [] { NotificationCenter::post(kDamageReported); });
}

QStringList Files::takeDamageReports()
{
    const std::lock_guard lock(damageReports().mutex);
    return std::exchange(damageReports().waiting, {});
}
