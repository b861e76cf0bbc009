#pragma once

#include "books/model/Entry.h"

#include <QVariantMap>

#include <optional>

/// The numbers are stored.
enum class BookFileType { Epub = 0, Txt = 1, Doc = 2, Docx = 3, Ppt = 4, Pptx = 5, Pdf = 8 };

/// By the extension, in any case; nothing for a file that is no book.
std::optional<BookFileType> bookFileTypeOf(const QString& fileName);

/// Whether the reader can show it. The other types are only filed.
inline bool hasPages(BookFileType type)
{
    return type == BookFileType::Epub || type == BookFileType::Txt;
}

/// A book on the shelf. An archive holds only the Entry of it; the rest stands in the columns of its tables.
struct Column : Rosk::Entry {
    /// Its place on the shelf.
    int orderId = 0;
    /// Imported from a file.
    bool isLocalColumn = false;
    BookFileType fileType = BookFileType::Epub;
    /// The name of the imported file in the book's folder.
    QString bookFileName;
    /// Loaded for a single entry, not for the whole shelf.
    QByteArray coverImageData;
    QByteArray coverImageThumbnailData;
    /// Whatever its holder attaches. Not stored.
    QVariantMap userData;

    bool isBookColumn() const;
    bool operator==(const Column&) const = default;

    // Nothing in the program calls these yet.

    /// The packaged picture that stands for a book of its type, when it has no cover.
    QString iconName() const;
    QVariant getUserData(const QString& key) const { return userData.value(key); }
    /// An invalid value removes the key.
    void setUserData(const QString& key, const QVariant& data);
    /// What would come back from an archive.
    Column archivedCopy() const { return {Entry(*this)}; }
};
