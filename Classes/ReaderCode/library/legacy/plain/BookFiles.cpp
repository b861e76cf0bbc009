/*
 * Builds the paths of a book's files from digests of the book id and the user's name, and reads
 * and writes their text in a named encoding. Catalog and section paths start from folder(), which
 * looks for the unpacked copy on disk, and give nothing without it. Numbered pages and the files
 * beside the folder do not ask folder(), so they get a path even when the book is not there.
 */
#include "bookslegacy/plain/BookFiles.h"

#include "books/BookPaths.h"
#include "bookslegacy/plain/CommInfo.h"
#include "core/Files.h"
#include "util/Md5.h"

#include <QStringDecoder>
#include <QStringEncoder>

namespace {

QString usersPrefix()
{
    // Asked anew each time, so the names follow a change of user.
    return Md5::encode(CommInfo::getUsername()) + '-';
}

} // namespace

BookFiles::BookFiles(QString bookId, CatalogType type) : bookId_(std::move(bookId)), type_(type) {}

BookFiles::Path BookFiles::folder() const
{
    // A full book tries Full, then Trial. Any other type is just tried twice, so a trial never
    // falls back to the full book.
    for (const CatalogType type : {type_, type_ == CatalogType::Full ? CatalogType::Trial : type_}) {
        if (const auto path = BookPaths::getBookUncompressedPath(bookId_, type); path && QFileInfo(*path).isDir())
            return path;
    }
    return std::nullopt;
}

QString BookFiles::besideFolder(const QString& suffix) const
{
    return BookPaths::getBooksDir(type_) + '/' + Md5::encode(bookId_) + suffix;
}

BookFiles::Path BookFiles::getCatalogLocalFilePath(const QString& catalogPath) const
{
    const Path book = folder();
    // The "./" keeps the path relative: "/a.html" becomes "a.html", and an empty path becomes ".",
    // which stands for the book's folder itself.
    const QString relative = QDir::cleanPath("./" + catalogPath);
    return !book || relative == "." ? book : Files::inside(*book, relative);
}

BookFiles::Path BookFiles::getSectionLocalFilePath(const QString& catalogPath, const QString& filePath,
                                                   bool unavailable) const
{
    if (unavailable)
        return Files::inside(BookPaths::pageResources(), filePath);
    return filePath.isEmpty() ? Path() : getCatalogLocalFilePath(catalogPath + '/' + filePath);
}

// No slash stands between the section's folder and the digest: stored copies are named so.
BookFiles::Path BookFiles::getBookSectionHtmlFilePathForSave(const QString& catalogPath,
                                                             const QString& sectionPath) const
{
    const QString name = sectionPath.section('/', -1);
    if (name.isEmpty())
        return std::nullopt;
    // Without a slash lastIndexOf() gives -1, which becomes 0 and so an empty folder. With the
    // digest D, "text/ch1.html" is stored as "textD-ch1.html".
    const QString sectionFolder = sectionPath.first(std::max<qsizetype>(sectionPath.lastIndexOf('/'), 0));
    return getSectionLocalFilePath(catalogPath, sectionFolder + usersPrefix() + name);
}

QString BookFiles::numberedPage(int indexId) const
{
    const QString copy = numberedPageForSave(indexId);
    // The size of a missing file is 0, so this one test covers both missing and empty copies.
    return QFileInfo(copy).size() > 0 ? copy : numberedPageOf({}, indexId);
}

QString BookFiles::numberedPageForSave(int indexId) const
{
    return numberedPageOf(usersPrefix(), indexId);
}

QString BookFiles::numberedPageOf(const QString& prefix, int indexId) const
{
    return BookPaths::getBooksDir() + '/' + Md5::encode(bookId_) + "/OPS/" + prefix +
           BookPaths::builtPageName(QString::number(indexId));
}

std::optional<QString> BookFiles::stringWithContentsOfBookFile(const QString& path, const char* encoding)
{
    // Stateless makes a character cut off at the end of the bytes an error, instead of keeping it
    // for a next call.
    QStringDecoder decoder(encoding, QStringDecoder::Flag::Stateless);
    const auto bytes = Files::read(path);
    if (!bytes || !decoder.isValid())
        return std::nullopt;
    const QString text = decoder(*bytes);
    // Errors are known only after decoding, so `text` has to be built before this test.
    return decoder.hasError() ? std::nullopt : std::optional(text);
}

bool BookFiles::writeStringToBookFile(const QString& path, const QString& text, const char* encoding)
{
    QStringEncoder encoder(encoding, QStringEncoder::Flag::Stateless);
    if (!encoder.isValid())
        return false;
    const QByteArray bytes = encoder(text);
    // Some encoders put a question mark for what they lack, and report no error.
    const QString written = QStringDecoder(encoding)(bytes);
    // The comparison comes first, so a text that does not survive the encoding, such as a euro
    // sign in ISO-8859-1, leaves the file on disk untouched.
    return written == text && Files::write(path, bytes);
}
