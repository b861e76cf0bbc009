#include "storecore/download/ItemFiles.h"

#include "books/BookPaths.h"
#include "books/DataEngine.h"
#include "core/Paths.h"
#include "storecore/database/BookRecords.h"

#include <QDir>

std::optional<ItemFiles> ItemFiles::of(const QString& bookId)
{
    return Book::isUsableId(bookId) ? std::optional(ItemFiles(bookId)) : std::nullopt;
}

QString ItemFiles::downPath()
{
    return Paths::caches("books");
}

QString ItemFiles::filePath() const
{
    return downPath() + '/' + BookRecords::fileNameFromID(bookId_);
}

QString ItemFiles::tmpPath() const
{
    return downPath() + '/' + bookId_ + ".unpacked";
}

QString ItemFiles::folder() const
{
    return *BookPaths::getBookUncompressedPath(bookId_);
}

bool ItemFiles::isInstalled() const
{
    // An update that was killed may have left the folder aside; the library puts it back when it opens.
    DataEngine::sharedInstance();
    return !QDir(folder()).isEmpty();
}
