/*
 * Takes books into the library, opens them and deletes them, keeping folders, rows and open copies
 * in agreement. An import is unpacked in a workshop folder and flushed to disk, and then installed
 * along with its rows. Replacing and deleting both go through endEditions(), which stops open
 * copies from writing while the change runs. mutex_ is held for the cache and for the change
 * itself, but not while unpacking, so other books can be opened meanwhile.
 */
#include "books/BookMgr.h"

#include "books/BookPaths.h"
#include "books/import/BookUnpacker.h"
#include "books/import/HighlightCarrier.h"
#include "books/import/Workshop.h"
#include "core/Files.h"

#include <QDirIterator>

namespace {

constexpr CatalogType kAllTypes[] = {CatalogType::Preview, CatalogType::Trial, CatalogType::Full};

Column makeColumn(const QFileInfo& source, BookFileType type, const ImportOptions& options)
{
    Column entry = options.column;
    // "novel.epub" gets the id "novel", while another suffix stays in the id, so two files that
    // differ just in suffix do not share one. The comparison is case-sensitive: "novel.EPUB" stays
    // whole.
    if (entry.entryId.isEmpty())
        entry.entryId = source.suffix() == "epub" ? source.completeBaseName() : source.fileName();
    if (entry.title.isEmpty())
        entry.title = source.completeBaseName();
    if (!entry.isBookColumn())
        entry.roskEntryStatus.type = RoskEntryStatus::kBook;
    entry.fileType = type;
    entry.bookFileName = options.displayName.isEmpty() ? source.fileName() : options.displayName;
    return entry;
}

QStringList readersCopiesIn(const QString& folder)
{
    // The paths are gathered first, so that a caller can remove the files without changing a
    // folder that is still being walked.
    QStringList paths;
    for (QDirIterator copies(folder, {BookPaths::readersCopyName("*")}, QDir::Files, QDirIterator::Subdirectories);
         copies.hasNext();)
        paths.append(copies.next());
    return paths;
}

bool removeReadersCopies(const QString& folder)
{
    bool removed = true;
    // A failed removal is remembered but does not stop the loop, so the other copies still go. A
    // folder without copies counts as success.
    for (const QString& path : readersCopiesIn(folder))
        removed &= QFile::remove(path);
    return removed;
}

} // namespace

BookMgr::BookMgr(MainDB& db) : db_(db)
{
    Workshop::recover(db_);
}

std::shared_ptr<OpenBook> BookMgr::openBook(const QString& bookId, CatalogType type)
{
    const std::lock_guard lock(mutex_);
    auto book = catalogCaching_.find(bookId, type);
    // A book that is already open is handed out again without a look at its folder or rows. A new
    // one is built under the lock, so two threads asking at once get the same object.
    if (!book) {
        const auto folder = BookPaths::getBookUncompressedPath(bookId, type);
        auto catalogs = db_.catalogsOfBook(bookId, type);
        if (!folder || !catalogs || std::ranges::distance(catalogs->combined.sections()) == 0)
            return nullptr;
        book = std::make_shared<OpenBook>(bookId, type, *folder, std::move(*catalogs), db_, catalogWriter_);
    }
    catalogCaching_.cache(book);
    return book;
}

ImportResult BookMgr::importEpubBook(const QString& source, const ImportOptions& options)
{
    const QFileInfo file(source);
    const auto type = bookFileTypeOf(source);
    if (!type)
        return ImportError::UnsupportedType;
    Column entry = makeColumn(file, *type, options);
    const auto folder = BookPaths::getBookUncompressedPath(entry.entryId);
    // The id becomes a folder name, so both names are checked before anything is written.
    if (!folder || !BookPaths::isPlainName(entry.bookFileName))
        return ImportError::BadName;
    if (!file.isFile() || !file.isReadable())
        return ImportError::Unreadable;

    // Declared before the lock, the workshop is destroyed after it, so its destructor runs when
    // mutex_ is free again.
    Workshop workshop(db_);
    if (!workshop.isValid())
        return ImportError::CannotWrite;
    BookUnpacker unpacker(source, entry, workshop.incoming(), *folder);
    if (const auto error = unpacker.run())
        return *error;
    // Before the lock is taken, for which a reader may be waiting.
    if (!Files::flush(workshop.incoming()))
        return ImportError::CannotWrite;

    // The unpacker's entry takes the place of the one made above, so a given display name has to
    // be set as the title after this step.
    entry = unpacker.entry();
    if (options.by != ImportMode::Replace) {
        entry.isLocalColumn = true;
        if (!options.displayName.isEmpty())
            entry.title = options.displayName;
    }
    const std::lock_guard lock(mutex_);
    // Just the full copy is ended; an open preview or trial goes on unaffected. install() may
    // change the entry, which is then returned.
    if (!endEditions(entry.entryId, std::array{CatalogType::Full},
                     [&] { return install(workshop, entry, unpacker.catalogs()); }))
        return ImportError::CannotWrite;
    return entry;
}

bool BookMgr::install(Workshop& workshop, Column& entry, const MainDB::Catalogs& catalogs)
{
    const QString& bookId = entry.entryId;
    // The former catalogs must be read before insertCatalogs() puts the new ones under the same id
    // and type. Without a former book, an empty catalog stands in for them.
    const auto former = db_.catalogsOfBook(bookId, CatalogType::Full);
    Edition edition;
    const auto moved =
        carryHighlights(*BookPaths::getBookUncompressedPath(bookId),
                        former ? former->original : BookCatalog{.localPath = catalogs.original.localPath},
                        SectionPages(workshop.incoming(), {catalogs.original, catalogs.combined}, edition));
    const auto followHighlight = [&](BookMemo& memo) {
        // A note without an entry in the map keeps its section and counts as done. For the others
        // the new section id is written back, and a failed write ends the walk over the notes.
        if (!moved->contains(memo.indexId))
            return true;
        memo.sectionId = moved->value(memo.indexId);
        return db_.insertBookMemo(bookId, memo);
    };
    // When carrying the highlights fails, nothing is installed. Otherwise the rows are written
    // from within the workshop's install, and the first write that fails skips the rest and
    // reports false.
    return moved && workshop.install(bookId, [&] {
        return db_.insertCatalogs(bookId, CatalogType::Full, catalogs) && db_.saveSubscriptionEntry(entry) &&
               std::ranges::all_of(db_.bookMemosOfBook(bookId), followHighlight);
    });
}

bool BookMgr::hasMarks(const QString& bookId)
{
    // A copy stays when its last highlight is taken away.
    const auto hasHighlight = [](const QString& path) {
        // A copy that cannot be read counts as one without highlights.
        return Files::read(path).value_or(QByteArray()).contains(BookMemo::kHighlightPrefix);
    };
    const auto folder = BookPaths::getBookUncompressedPath(bookId);
    // The rows are asked first and the page files read last, since reading them costs more. The
    // search stops at the first highlight.
    return folder && (!db_.bookMemosOfBook(bookId).empty() || !db_.bookMarksOfBook(bookId, CatalogType::Full).empty() ||
                      std::ranges::any_of(readersCopiesIn(*folder), hasHighlight));
}

bool BookMgr::deleteBook(const QString& bookId)
{
    // Whether an id is accepted does not depend on the type, so this one check also covers the
    // paths taken unchecked in the loop below.
    if (!BookPaths::getBookUncompressedPath(bookId))
        return false;
    Workshop workshop(db_);
    const std::lock_guard lock(mutex_);
    // The rows go first: a folder without them harms nobody, and an import replaces it.
    if (!endEditions(bookId, kAllTypes, [&] { return db_.deleteBook(bookId); }))
        return false;
    bool removed = true;
    for (const CatalogType type : kAllTypes) {
        const QString folder = *BookPaths::getBookUncompressedPath(bookId, type);
        // Another user's copy shares the folder, so then just this reader's highlighted pages go.
        // A failure here still lets the remaining types be handled, but the rows are already gone
        // by then.
        removed &= db_.otherUserHasBook(bookId, type) ? removeReadersCopies(folder) : workshop.discard(folder);
    }
    return removed;
}

bool BookMgr::endEditions(const QString& bookId, std::span<const CatalogType> types,
                          const std::function<bool()>& change)
{
    // Each call wraps the next, so for Preview, Trial and Full the change runs innermost, with the
    // open copies of all three held still. The caller must hold mutex_, because the cache is read
    // and altered here.
    if (types.empty())
        return change();
    const auto rest = [&] { return endEditions(bookId, types.subspan(1), change); };
    const auto book = catalogCaching_.find(bookId, types.front());
    // The local pointer keeps the book alive until its edition has ended, even if everyone else
    // lets go of it. When the change fails, the book stays in the cache.
    const bool changed = book ? book->edition_.endWith(rest) : rest();
    if (changed)
        catalogCaching_.remove(bookId, types.front());
    return changed;
}
