#pragma once

#include <QByteArray>
#include <QString>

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

struct Link {
    QString href;
    QString rel;
    QString type;
    QString hreflang;

    bool operator==(const Link&) const = default;
};

struct Author {
    QString name;

    bool operator==(const Author&) const = default;
};

struct RoskEntryStatus {
    static constexpr int kBook = 10;
    static constexpr int kOtherBook = 11;

    int type = 0;

    bool operator==(const RoskEntryStatus&) const = default;
};

struct RoskBook {
    QString publisher;
    int type = 0;
    /// 0 for running text; 1 and 2 for books with whole-page pictures.
    int style = 0;

    bool operator==(const RoskBook&) const = default;
};

/// A book on the shelf.
struct Column {
    /// The book id.
    QString entryId;
    QString title;
    QString summary;
    Author author;
    /// Milliseconds since 1970.
    qint64 updated = 0;
    /// The path of a picture file. Without one, show iconName().
    Link coverImageLink;
    Link coverImageThumbnailLink;
    RoskEntryStatus roskEntryStatus;
    RoskBook roskBook;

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

    bool isBookColumn() const;
    /// The packaged picture that stands for a book of its type.
    QString iconName() const;
    bool operator==(const Column&) const = default;
};
