#include "books/import/Workshop.h"

#include "books/BookPaths.h"
#include "books/db/MainDB.h"
#include "core/Files.h"

#include <QDir>
#include <QUuid>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace {

QString newFolder()
{
    const QString path = BookPaths::workDir() + '/' + QUuid::createUuid().toString(QUuid::Id128);
    Files::makeFolder(path);
    return path;
}

/// True also when there is nothing to move.
bool moveFolder(const QString& from, const QString& to)
{
    return !QFileInfo::exists(from) || Files::move(from, to);
}

} // namespace

Workshop::Workshop(MainDB& db) : Workshop(db, newFolder()) {}

Workshop::Workshop(MainDB& db, QString path)
    : db_(db), path_(std::move(path)), lock_(open(QFile::encodeName(path_), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
{
    if (lock_ >= 0 && flock(lock_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        close(std::exchange(lock_, -1));
}

Workshop::~Workshop()
{
    if (!isValid())
        return;
    // What cannot be settled now may hold the only copy of a book, and waits for the next start.
    if (settle())
        Files::remove(path_);
    close(lock_);
}

void Workshop::recover(MainDB& db)
{
    for (const QFileInfo& folder : QDir(BookPaths::workDir()).entryInfoList(QDir::Dirs | QDir::NoDotAndDotDot))
        const Workshop abandoned(db, folder.filePath());
}

QString Workshop::name() const
{
    return QFileInfo(path_).fileName();
}

bool Workshop::install(const QString& bookId, const std::function<bool()>& writeRows)
{
    const auto folder = BookPaths::getBookUncompressedPath(bookId);
    if (!folder || !Files::write(note(), bookId.toUtf8()))
        return false;
    const bool installed = db_.transaction([&] {
        return writeRows() && db_.setLastImport(bookId, name()) && moveFolder(*folder, former()) &&
               Files::move(incoming(), *folder);
    });
    if (installed || undoExchange(*folder))
        Files::remove(note());
    return installed;
}

bool Workshop::discard(const QString& folder)
{
    const QString aside = path_ + '/' + QString::number(++discarded_);
    return (isValid() && moveFolder(folder, aside)) || Files::remove(folder);
}

/// Brings the book's folder in line with its rows, if an exchange was under way.
bool Workshop::settle()
{
    if (!QFileInfo::exists(note()))
        return true;
    const QString bookId = QString::fromUtf8(Files::read(note()).value_or(QByteArray()));
    const auto folder = BookPaths::getBookUncompressedPath(bookId);
    const auto lastImport = db_.lastImport(bookId);
    return folder && lastImport && (*lastImport == name() || undoExchange(*folder)) && Files::remove(note());
}

/// Right after any step of the exchange, and after any of its own.
bool Workshop::undoExchange(const QString& bookFolder)
{
    return (QFileInfo::exists(incoming()) || moveFolder(bookFolder, incoming())) && moveFolder(former(), bookFolder);
}
