#include "books/import/ItunesBookImporter.h"

#include "books/DataEngine.h"
#include "core/NotificationCenter.h"
#include "util/Notifications.h"

#include <QDir>

#include <thread>

ItunesBookImporter::ItunesBookImporter(DataEngine& engine, std::function<void()> pause)
    : engine_(engine), pause_(std::move(pause))
{
}

void ItunesBookImporter::sleepBriefly()
{
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
}

QStringList ItunesBookImporter::settled(QStringList paths) const
{
    QHash<QString, qint64> sizes;
    for (const QString& path : paths)
        sizes[path] = QFileInfo(path).size();
    if (!paths.isEmpty())
        pause_();
    paths.removeIf([&](const QString& path) { return sizes[path] == 0 || sizes[path] != QFileInfo(path).size(); });
    return paths;
}

ItunesBookImporter& ItunesBookImporter::defaultImporter()
{
    static auto* const importer = new ItunesBookImporter(DataEngine::sharedInstance());
    return *importer;
}

QStringList ItunesBookImporter::bookPathsInDir(const QString& folder)
{
    QStringList paths;
    // To QDir an empty name is the working directory.
    if (folder.isEmpty())
        return paths;
    for (const QFileInfo& file : QDir(folder).entryInfoList(QDir::Files | QDir::Hidden, QDir::Name)) {
        if (bookFileTypeOf(file.fileName()))
            paths.append(file.filePath());
    }
    return paths;
}

std::vector<ImportResult> ItunesBookImporter::importBookInDir(const QString& folder)
{
    std::vector<ImportResult> results;
    for (const QString& path : settled(bookPathsInDir(folder))) {
        if (isCancelled_)
            break;
        results.push_back(engine_.importLocalBook(path, {.by = ImportMode::Move}));
        NotificationCenter::post(Notifications::kBookImported);
    }
    return results;
}
