/*
 * Builds the library's paths and file names, and refuses ids that would lead outside a book's own
 * folder. Full books lie directly in the books folder, beside the folders for previews, trials and
 * work in progress.
 */
#include "books/BookPaths.h"

#include "core/Paths.h"
#include "util/Md5.h"

#include <QFile>
#include <QRegularExpression>

#include <climits>

namespace {

const QString kPreview = "preview";
const QString kTrial = "trial";
const QString kWork = ".work";

} // namespace

QString BookPaths::databasePath()
{
    return Paths::applicationSupport("roskdata.db");
}

QString BookPaths::getBooksDir(CatalogType type)
{
    const QString books = Paths::applicationSupport("books");
    if (type == CatalogType::Full)
        return books;
    return books + '/' + (type == CatalogType::Trial ? kTrial : kPreview);
}

QString BookPaths::workDir()
{
    return getBooksDir() + '/' + kWork;
}

bool BookPaths::isPlainName(const QString& name)
{
    // The limit applies to encoded bytes, not characters: in UTF-8, 100 Chinese characters of
    // three bytes each already take 300.
    return !name.isEmpty() && name != "." && name != ".." && !name.contains('/') && !name.contains(QChar::Null) &&
           QFile::encodeName(name).size() <= NAME_MAX;
}

std::optional<QString> BookPaths::getBookUncompressedPath(const QString& bookId, CatalogType type)
{
    // These three names would collide with the folders beside the full books. They are refused for
    // previews and trials too, so an id is valid for every type or for none.
    if (!isPlainName(bookId) || bookId == kPreview || bookId == kTrial || bookId == kWork)
        return std::nullopt;
    return getBooksDir(type) + '/' + bookId;
}

QString BookPaths::builtPageName(const QString& sectionId)
{
    return "co" + sectionId + ".htm";
}

QString BookPaths::readersCopyName(const QString& pageName)
{
    return Md5::encode(kUser) + '-' + pageName;
}

bool BookPaths::isLibraryPage(const QString& name)
{
    // The optional first group is the prefix of a highlighted copy. Lowercase hex digits do not
    // match.
    static const QRegularExpression pattern(R"(^([0-9A-F]{32}-)?co[0-9A-F]{32}\.htm$)");
    return pattern.match(name).hasMatch();
}

QString BookPaths::templatePage()
{
    return Paths::resources("reader/sample.htm");
}

QString BookPaths::pageResources()
{
    return Paths::resources("reader/BookMgrResources");
}
