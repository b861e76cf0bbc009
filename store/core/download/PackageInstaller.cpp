#include "storecore/download/PackageInstaller.h"

#include "books/DataEngine.h"
#include "books/import/ItunesBookImporter.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Zip.h"
#include "storecore/lesson/LessonPackage.h"
#include "util/Notifications.h"

#include <QDirIterator>
#include <QMimeDatabase>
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
QString findEpub(const QString& folder)
{
    QDirIterator books(folder, {"*.epub"}, QDir::Files, QDirIterator::Subdirectories);
    return books.hasNext() ? books.next() : QString();
}

/// The one file that is no picture; empty when there are none or several.
QString onlyDocument(const QString& folder)
{
    const QMimeDatabase types;
    QStringList documents;
    for (QDirIterator files(folder, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        const QString file = files.next();
        if (!types.mimeTypeForFile(file, QMimeDatabase::MatchExtension).name().startsWith("image/"))
            documents.append(file);
    }
    return documents.size() == 1 ? documents.first() : QString();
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

Problem installLesson(const LessonPackage& lesson, const ItemFiles& files)
{
    // Whatever can fail comes first.
    const auto hasContent = [&](const QString& page) {
        return !page.isEmpty() && Files::size(lesson.folder + '/' + page) > 0;
    };
    if (std::ranges::none_of(lesson.pages, hasContent))
        return problemOf(ImportError::NoPages);
    if (!Files::flush(lesson.folder))
        return problemOf(ImportError::CannotWrite);
    // An item that used to be an e-book would go on opening as one.
    DataEngine& library = DataEngine::sharedInstance();
    if (library.getColumnFromLocal(files.bookId()))
        library.getBookMgr().deleteBook(files.bookId());
    return Files::replace(lesson.folder, files.folder()) ? std::nullopt : problemOf(ImportError::CannotWrite);
}

} // namespace

std::optional<QString> install(const ItemFiles& files, const QString& title)
{
    const QScopeGuard tidy([&] { discardPackage(files); });
    Files::remove(files.tmpPath());
    const QString unpacked = files.tmpPath() + "/package";
    if (const Problem problem = unzip(files.filePath(), unpacked))
        return problem;

    if (const QString book = findEpub(unpacked); !book.isEmpty())
        return importEpubBook(book, files);
    const LessonPackage lesson = LessonPackage::read(unpacked);
    switch (lesson.problem) {
    case LessonPackage::Problem::None: return installLesson(lesson, files);
    case LessonPackage::Problem::Missing: break;
    default: return problemOf(ImportError::Damaged);
    }
    // Beside other documents a text is a note on them, and must not take the place of the book that is installed.
    if (const QString text = onlyDocument(unpacked); bookFileTypeOf(text) == BookFileType::Txt)
        return importText(text, files, title);
    return problemOf(ImportError::UnsupportedType);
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
