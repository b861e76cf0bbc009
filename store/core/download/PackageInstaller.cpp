#include "storecore/download/PackageInstaller.h"

#include "books/DataEngine.h"
#include "books/import/ItunesBookImporter.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Zip.h"
#include "util/Notifications.h"

#include <QDirIterator>
#include <QScopeGuard>

namespace PackageInstaller {
namespace {

using Problem = std::optional<QString>;

Problem problemOf(const ImportResult& result)
{
    return result ? std::nullopt : Problem(result.reason());
}

Problem unzip(const QString& package, const QString& folder)
{
    switch (Zip::unpack(package, folder)) {
    case Zip::Result::Done: return QDir(folder).isEmpty() ? problemOf(ImportError::NoPages) : std::nullopt;
    case Zip::Result::Damaged: return problemOf(ImportError::Damaged);
    case Zip::Result::Unsafe: return problemOf(ImportError::Unsafe);
    case Zip::Result::TooLarge: return problemOf(ImportError::TooLarge);
    case Zip::Result::CannotWrite: break;
    }
    return problemOf(ImportError::CannotWrite);
}

/// Empty when there is none.
QString findFile(const QString& folder, const QString& pattern)
{
    QDirIterator files(folder, {pattern}, QDir::Files | QDir::CaseSensitive, QDirIterator::Subdirectories);
    return files.hasNext() ? files.next() : QString();
}

/// The library names a book after its file, and imports all that the folder holds.
Problem importEpubBook(const QString& book, const ItemFiles& files)
{
    const QString handOver = files.tmpPath() + "/book";
    if (!Files::replace(book, handOver + '/' + files.bookId() + ".epub"))
        return problemOf(ImportError::CannotWrite);
    const auto results = ItunesBookImporter::defaultImporter().importBookInDir(handOver);
    return problemOf(results.empty() ? ImportError::Damaged : results.front());
}

Problem importText(const QString& text, const ItemFiles& files, const QString& title)
{
    const ImportResult result = DataEngine::sharedInstance().importLocalBook(
        text, {.by = ImportMode::Replace, .column = {{.entryId = files.bookId(), .title = title}}});
    NotificationCenter::post(Notifications::kBookImported);
    return problemOf(result);
}

} // namespace

std::optional<QString> install(const ItemFiles& files, const QString& title)
{
    const QScopeGuard tidy([&] { discardPackage(files); });
    Files::remove(files.tmpPath());
    const QString unpacked = files.tmpPath() + "/package";
    if (const Problem problem = unzip(files.filePath(), unpacked))
        return problem;

    if (const QString book = findFile(unpacked, "*.epub"); !book.isEmpty())
        return importEpubBook(book, files);
    // A lesson may bring texts along; without a lesson's table of contents, the text is the book.
    if (const QString text = findFile(unpacked, "*.txt");
        !text.isEmpty() && !QFile::exists(unpacked + "/META-INF/container.xml"))
        return importText(text, files, title);

    // An item that used to be an e-book would go on opening as one.
    DataEngine& library = DataEngine::sharedInstance();
    if (library.getColumnFromLocal(files.bookId()))
        library.getBookMgr().deleteBook(files.bookId());
    return Files::replace(unpacked, files.folder()) ? std::nullopt : problemOf(ImportError::CannotWrite);
}

void discardPackage(const ItemFiles& files)
{
    Files::remove(files.tmpPath());
    Files::remove(files.filePath());
}

void uninstall(const ItemFiles& files)
{
    DataEngine::sharedInstance().getBookMgr().deleteBook(files.bookId());
    Files::remove(files.folder());
}

} // namespace PackageInstaller
