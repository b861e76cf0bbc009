/*
 * Computes the paths of the writable container and of the packaged resources. The container is
 * settled by setContainer() or, failing that, by the first call that needs it; the functions for
 * its parts then create their folder on each call. A mutex guards the container's path, while the
 * resource folder has none and must be set before other threads read it.
 */
#include "core/Paths.h"

#include "core/Files.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

#include <mutex>
#include <sys/stat.h>

namespace {

std::mutex containerMutex;

QString& containerFolder()
{
    static auto* const folder = new QString;
    return *folder;
}

QString& resourceFolder()
{
    // Not applicationDirPath(), which needs the application object.
    static auto* const folder =
        new QString(QDir::cleanPath(QFileInfo(QFile::symLinkTarget("/proc/self/exe")).path() + "/../resources"));
    return *folder;
}

// The caller holds containerMutex.
void useContainer(const QString& folder)
{
    // Made absolute now, so that a later change of the working directory does not move the
    // container.
    containerFolder() = QDir(folder).absolutePath();
    Files::makeFolder(containerFolder());
    // Also one that was there already, from a backup perhaps; but not one such as /tmp, which is meant for everybody.
    const QByteArray path = QFile::encodeName(containerFolder());
    // Takes all rights from group and others and keeps the owner's: 0755 becomes 0700. The sticky
    // bit marks a shared folder, which is left alone.
    if (struct stat facts{}; stat(path, &facts) == 0 && !(facts.st_mode & S_ISVTX))
        chmod(path, facts.st_mode & S_IRWXU);
}

QString joined(const QString& folder, const QString& name)
{
    return name.isEmpty() ? folder : folder + '/' + name;
}

QString inContainer(const QString& part, const QString& name)
{
    // container() has released its lock by the time it returns, so the folder is made outside it.
    const QString folder = joined(Paths::container(), part);
    Files::makeFolder(folder);
    return joined(folder, name);
}

} // namespace

QString Paths::container()
{
    const std::lock_guard lock(containerMutex);
    if (containerFolder().isEmpty()) {
        useContainer(joined(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation),
                            QCoreApplication::applicationName().toLower()));
    }
    return containerFolder();
}

void Paths::setContainer(const QString& folder)
{
    const std::lock_guard lock(containerMutex);
    useContainer(folder);
}

QString Paths::documents(const QString& name)
{
    return inContainer("Documents", name);
}

QString Paths::library(const QString& name)
{
    return inContainer("Library", name);
}

QString Paths::caches(const QString& name)
{
    return inContainer("Library/Caches", name);
}

QString Paths::applicationSupport(const QString& name)
{
    return inContainer("Library/Application Support", name);
}

QString Paths::preferences(const QString& name)
{
    return inContainer("Library/Preferences", name);
}

QString Paths::temporary(const QString& name)
{
    return inContainer("tmp", name);
}

QString Paths::resources(const QString& name)
{
    return joined(resourceFolder(), name);
}

void Paths::setResources(const QString& folder)
{
    resourceFolder() = folder;
}
