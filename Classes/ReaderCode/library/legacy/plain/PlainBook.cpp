/*
 * Gives access to one stored copy of a book through its database rows and its folder. Nothing is
 * kept between calls: every question about sections reads the catalog again, and files are then
 * found from it. A new catalog has its paths checked first, and catalog writes go through
 * change(), which holds the manager's mutex. Positions and bookmarks skip that step and go
 * straight to the database, filed under marksType_ instead of type_.
 */
#include "bookslegacy/plain/PlainBook.h"

#include "books/BookPaths.h"
#include "books/catalog/CatalogBuilder.h"
#include "books/epub/ROSKePubParser.h"
#include "books/markup/BookLink.h"
#include "bookslegacy/db/tables/BookCatalogDBTable.h"
#include "bookslegacy/db/tables/PositionTables.h"
#include "bookslegacy/plain/BookFiles.h"
#include "core/Files.h"

#include <QDirIterator>

namespace {

/// Pages are read and built wherever a stored catalog points.
bool staysInItsBook(const BookCatalog& catalog)
{
    // "book" is only a pretend root, so the check needs no real folder. The "./" keeps a path that
    // begins with a slash relative.
    const auto isInside = [](const QString& path) { return Files::inside("book", "./" + path).has_value(); };
    // The added "/page" makes localPath count as a folder: ".." becomes "./../page", which leads
    // out, while an empty one becomes ".//page".
    return isInside(catalog.localPath + "/page") &&
           std::ranges::all_of(catalog.sections(), [&](const Section& section) {
               // The path of an unavailable section is taken from the book's root, without the
               // catalog's folder.
               const QString folder = section.unavailable ? QString() : catalog.localPath;
               return section.localPath.isEmpty() || isInside(folder + '/' + section.localPath);
           });
}

/// A section that names no file has the one of its number, or of its chapter's.
BookCatalog withNumberedPages(BookCatalog catalog)
{
    for (Chapter& chapter : catalog.chapters) {
        for (Section& section : chapter.sections) {
            // Section number 3 gets "3.htm"; a section without a number in chapter 2 gets
            // "ch2.htm". Sections of one chapter that have neither name nor number thus share a
            // file.
            if (section.localPath.isEmpty())
                section.localPath = section.indexId > 0 ? QString("%1.htm").arg(section.indexId)
                                                        : QString("ch%1.htm").arg(chapter.indexId);
        }
    }
    return catalog;
}

} // namespace

PlainBook::PlainBook(BookMgr& manager, QString bookId, CatalogType type)
    : manager_(manager), db_(manager.db_), bookId_(std::move(bookId)), type_(type),
      marksType_(type == CatalogType::Trial ? CatalogType::Full : type)
{
}

std::optional<QString> PlainBook::folder() const
{
    return BookFiles(bookId_, type_).folder();
}

bool PlainBook::hasCatalog(CatalogType type) const
{
    return BookCatalogDBTable(db_).existBookWithBookId(bookId_, type);
}

bool PlainBook::change(const std::function<bool()>& work)
{
    // Held until endEditions returns, so the check of who has the copy open and the write form one
    // step for whoever else takes this mutex.
    const std::lock_guard lock(manager_.mutex_);
    return manager_.endEditions(bookId_, std::array{type_}, work);
}

bool PlainBook::IsBookExist() const
{
    return folder() && hasCatalog(type_);
}

bool PlainBook::hasFileLike(const QStringList& patterns) const
{
    // Subfolders are searched too, and one match is enough. The filter ignores case, so "A.PDF"
    // matches "*.pdf*".
    const auto book = folder();
    return book && hasCatalog(type_) &&
           QDirIterator(*book, patterns, QDir::Files, QDirIterator::Subdirectories).hasNext();
}

std::optional<QString> PlainBook::getBookSectionHtmlFilePathOriginal(const QString& sectionId) const
{
    const auto catalog = getPlainCatalog();
    if (!catalog)
        return std::nullopt;
    for (const Section& section : catalog->sections()) {
        // An unavailable section or one without a file name does not end the search; a later one
        // with the same id can still answer.
        if (section.id == sectionId && !section.unavailable && !section.localPath.isEmpty())
            return BookFiles(bookId_, type_).getSectionLocalFilePath(catalog->localPath, section.localPath);
    }
    return std::nullopt;
}

bool PlainBook::IsSectionExist(const QString& sectionId) const
{
    // The catalog may name a file that is not on the disk, so both are asked.
    const auto path = getBookSectionHtmlFilePathOriginal(sectionId);
    return path && QFileInfo(*path).isFile();
}

bool PlainBook::DeleteSectionFile(const QString& sectionId)
{
    // Only the file goes. The catalog still lists the section, so its path is still answered while
    // IsSectionExist turns false. A file that is already gone gives false.
    const auto path = getBookSectionHtmlFilePathOriginal(sectionId);
    return path && QFile::remove(*path);
}

std::optional<QString> PlainBook::getCoverPath() const
{
    const auto book = folder();
    if (!book)
        return std::nullopt;
    // A file that cannot be read counts as empty, which leaves the parsers to find nothing in it.
    const auto read = [&](const QString& path) { return Files::read(*book + '/' + path).value_or(QByteArray()); };
    // The container names the package from the book's root, hence the empty folder. A package path
    // that leads out of the book ends the search here.
    const auto package = BookLink::resolve({}, ROSKePubParser::parseContainerData(read("META-INF/container.xml")));
    if (!package)
        return std::nullopt;
    // The cover's path comes from the book's own text, so it must lie inside the folder and be a
    // real file before it is answered.
    const auto cover = Files::inside(*book, ROSKePubParser::parseOpfData(read(package->path), package->path).coverPath);
    return cover && QFileInfo(*cover).isFile() ? cover : std::nullopt;
}

std::optional<QByteArray> PlainBook::getBookCoverData() const
{
    const auto path = getCoverPath();
    return path ? Files::read(*path) : std::nullopt;
}

bool PlainBook::deleteBook()
{
    // With a trial and a full catalog stored, deleting the trial copy takes only its own catalog
    // and files. Without another catalog the manager deletes the whole book.
    const bool othersStay = std::ranges::any_of(std::array{CatalogType::Full, CatalogType::Preview, CatalogType::Trial},
                                                [this](CatalogType type) { return type != type_ && hasCatalog(type); });
    if (!othersStay)
        return manager_.deleteBook(bookId_);
    // Asked by type and not through folder(), since the files found there may be those of the
    // trial copy.
    const auto own = BookPaths::getBookUncompressedPath(bookId_, type_);
    // The catalog goes first: if that fails, the files stay. They also stay, and the call
    // succeeds, while another user has this copy.
    return own && change([this] { return BookCatalogDBTable(db_).deleteBookWithBookId(bookId_, type_); }) &&
           (db_.otherUserHasBook(bookId_, type_) || Files::remove(*own));
}

std::optional<BookCatalog> PlainBook::getPlainCatalog() const
{
    return BookCatalogDBTable(db_).selectCatalogWithBookId(bookId_, type_);
}

bool PlainBook::setPlainCatalog(const BookCatalog& catalog)
{
    // Checked before change(), so a refused catalog does not disturb anyone who has the book open.
    return staysInItsBook(catalog) &&
           change([&] { return BookCatalogDBTable(db_).insertRecords({{bookId_, type_, catalog}}); });
}

bool PlainBook::combineBookSections()
{
    return change([this] {
        // Read inside the change, under the lock, so that the sections combined are those of the
        // catalog stored at that moment.
        auto original = getPlainCatalog();
        if (!original)
            return false;
        const BookCatalog combined = CatalogBuilder::combineBookSections(*original, type_);
        return db_.updateCatalogs(bookId_, type_, {*original, combined});
    });
}

bool PlainBook::setCatalogAndCombineWithCancelMark(const BookCatalog& parsed, const std::atomic<bool>& cancelMark)
{
    // The names filled in later are plain ones such as "3.htm", so it is enough to check the paths
    // that the parser gave.
    const auto book = folder();
    if (!book || cancelMark || !staysInItsBook(parsed))
        return false;
    MainDB::Catalogs catalogs{CatalogBuilder::prepareCatalog(withNumberedPages(parsed), *book, type_)};
    // Combining works on the prepared original, so it has to come second.
    catalogs.combined = CatalogBuilder::combineBookSections(catalogs.original, type_);
    // The mark is read again after the slow work. A cancel that comes once change() has begun no
    // longer stops the storing.
    return !cancelMark && change([&] { return db_.insertCatalogs(bookId_, type_, catalogs); });
}

std::optional<QString> PlainBook::getNextSectionIdForThisPage(int bookPage, PageLayout layout) const
{
    // A missing catalog counts as an empty one and gives no answer.
    const auto catalog = BookCatalogDBTable(db_).selectMappingCatalogWithBookId(bookId_, type_).value_or(BookCatalog());
    for (const Chapter& chapter : catalog.chapters) {
        for (std::size_t next = 1; next < chapter.sections.size(); ++next) {
            // With sections of one chapter ending at 10, 20 and 30, page 15 passes the first,
            // stops at the second and answers the id of the third. Neighbours are only paired
            // within a chapter.
            if (chapter.sections[next - 1].pages(layout).end() >= bookPage)
                return chapter.sections[next].id;
        }
    }
    return std::nullopt;
}

bool PlainBook::setPlainReadInfo(BookReadInfo info)
{
    info.isOriginalSection = true;
    return db_.insertBookReadInfo(bookId_, marksType_, info);
}

std::optional<BookReadInfo> PlainBook::getPlainReadInfo() const
{
    return db_.bookReadInfoOfBook(bookId_, marksType_);
}

bool PlainBook::setPlainMark(Bookmark bookmark, const QString& indexId)
{
    // Both fields are overwritten, whatever the caller's bookmark held.
    bookmark.isOriginalSection = true;
    bookmark.indexId = indexId;
    return db_.insertBookMark(bookId_, marksType_, bookmark);
}

bool PlainBook::setBookmarkInPercent(float percent, const QString& indexId, const QString& timeString)
{
    // The values fill Bookmark's fields by position, so a change in the order of those fields must
    // be followed here. No section is given.
    return db_.insertBookMark(bookId_, marksType_, {{}, indexId, timeString, {}, percent});
}

std::vector<Bookmark> PlainBook::getPlainAllMarks() const
{
    return db_.bookMarksOfBook(bookId_, marksType_);
}

std::optional<Bookmark> PlainBook::getBookmarkInBookInPercent(float percent) const
{
    return BookMarkDBTable(db_).bookMarkWithPercent(percent, bookId_, marksType_);
}

std::optional<Bookmark> PlainBook::getPlainMarkByPercent(const QString& sectionId, float percent) const
{
    return BookMarkDBTable(db_).bookMarkWithPercent(percent, bookId_, sectionId, marksType_);
}
