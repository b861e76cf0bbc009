/*
 * Joins the shelf in the database with the book manager, for use by the store and the reader. An
 * import first looks for the book on the shelf, then lets the manager install it, removes the
 * source unless it was to be copied, and announces the result on the main queue. Entries handed
 * out one at a time carry their cover bytes; the whole shelf comes without them being read.
 */
#include "books/DataEngine.h"

#include "books/BookPaths.h"
#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "core/Percent.h"
#include "settings/Servers.h"
#include "util/Md5.h"
#include "util/Notifications.h"

#include <QDirIterator>

namespace {

void absoluteColumnLinks(Column& entry)
{
    for (Link* link : {&entry.coverImageLink, &entry.coverImageThumbnailLink}) {
        // Links below the app's container are stored relative to it and completed on reading, so
        // they still hold when the container moves. Other links pass unchanged.
        if (link->href.startsWith("Library/") || link->href.startsWith("Documents/") || link->href.startsWith("tmp/"))
            link->href.prepend(Paths::container() + '/');
    }
}

Column withCover(Column entry)
{
    absoluteColumnLinks(entry);
    entry.coverImageData = Files::read(entry.coverImageLink.href).value_or(QByteArray());
    // When both links are the same, the file is read once. A cover that cannot be read gives empty
    // bytes, not a failure.
    entry.coverImageThumbnailData = entry.coverImageThumbnailLink == entry.coverImageLink
                                        ? entry.coverImageData
                                        : Files::read(entry.coverImageThumbnailLink.href).value_or(QByteArray());
    return entry;
}

bool isWithin(const QString& path, const QString& folder)
{
    // The closing slash keeps "/a/books2" from passing as part of "/a/books", and lets a folder
    // count as being within itself. A missing path becomes "/", which lies in no folder but the
    // root.
    const QString inner = QFileInfo(path).canonicalFilePath() + '/';
    const QString outer = QFileInfo(folder).canonicalFilePath();
    return !outer.isEmpty() && inner.startsWith(outer.endsWith('/') ? outer : outer + '/');
}

bool holdsBookFile(const QString& folder)
{
    for (QDirIterator files(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); files.hasNext();) {
        if (bookFileTypeOf(files.next()))
            return true;
    }
    return false;
}

/// The library's own copy of a book can be imported again, and is never used up by that.
bool removeSource(const QString& path)
{
    return !isWithin(path, BookPaths::getBooksDir()) && QFile::remove(path);
}

/// Downloads lie below the folders for passing files. Any other folder holds the user's files or the app's.
bool isDownloadFolder(const QString& folder)
{
    return std::ranges::any_of(std::array{Paths::caches(), Paths::temporary()}, [&](const QString& passing) {
        // The second test leaves out the passing folder itself, which must not be removed along
        // with a file lying directly in it.
        return isWithin(folder, passing) && !isWithin(passing, folder);
    });
}

void removeSourceAndFolder(const QString& path)
{
    const QString folder = QFileInfo(path).absolutePath();
    // The file goes first, so the search for book files sees just the others. A folder that still
    // holds one is kept, for instance when two books were downloaded together.
    if (removeSource(path) && isDownloadFolder(folder) && !holdsBookFile(folder))
        Files::remove(folder);
}

} // namespace

DataEngine& DataEngine::sharedInstance()
{
    // The engine is never destroyed, so books still open at exit do not outlive it.
    static auto* const engine = new DataEngine;
    return *engine;
}

// db_ is declared before bookMgr_, whose constructor already uses it to recover from an
// interrupted import.
DataEngine::DataEngine() : db_(BookPaths::databasePath(), BookPaths::kUser), bookMgr_(db_) {}

std::vector<Column> DataEngine::getColumnsFromLocal()
{
    std::vector<Column> entries = db_.subscribedEntries();
    std::ranges::for_each(entries, absoluteColumnLinks);
    return entries;
}

std::optional<Column> DataEngine::getColumnFromLocal(const QString& bookId)
{
    auto entry = db_.subscribedEntryWithId(bookId);
    return entry ? std::optional(withCover(std::move(*entry))) : std::nullopt;
}

ImportResult DataEngine::importLocalBook(const QString& path, const ImportOptions& options)
{
    // Replace uses up its source as well; Copy alone leaves it in place.
    const bool moving = options.by != ImportMode::Copy;
    if (options.by != ImportMode::Replace) {
        const QString& givenId = options.column.entryId;
        // A book already on the shelf is returned as it is, without a new import or a
        // notification. With no id given, the file's MD5 is what the shelf is asked for.
        if (auto found = getColumnFromLocal(givenId.isEmpty() ? Md5::md5OfFileAcceleration(path) : givenId)) {
            if (moving)
                removeSource(path);
            return std::move(*found);
        }
    }

    const ImportResult result = bookMgr_.importEpubBook(path, options);
    if (!result)
        return result;
    if (moving)
        removeSourceAndFolder(path);

    // The covers are read here, on the calling thread, so the main queue is not held up by files.
    // The posted job has its own copy of the entry.
    const Column entry = withCover(result.column());
    MainQueue::post(Owner::app(), [entry] {
        NotificationCenter::post(Notifications::kBookBeUploaded,
                                 {{"columnsArray", QVariantList{QVariant::fromValue(entry)}}});
    });
    return entry;
}

std::shared_ptr<OpenBook> DataEngine::openBook(const QString& bookId, bool isPreview)
{
    // A missing preview gives null and does not fall back to another copy.
    if (isPreview)
        return bookMgr_.openBook(bookId, CatalogType::Preview);
    auto book = bookMgr_.openBook(bookId, CatalogType::Full);
    return book ? book : bookMgr_.openBook(bookId, CatalogType::Trial);
}

QUrl DataEngine::getSearchEngineUrlWithKeywords(const QString& keywords, std::optional<SearchEngine> from)
{
    // The order must follow SearchEngine, whose value is the index: Kemlin is 2 and picks
    // "kemlin".
    constexpr const char* kNames[] = {"baidu", "wikipedia", "kemlin", "baidubaike"};
    const QString engine = from ? QString("&from=") + kNames[int(*from)] : QString();
    return Servers::url(Server::Reading, "/html/search.atom?search=" + Percent::encodeForm(keywords) + engine);
}
