#pragma once

#include "books/model/Link.h"

#include <vector>

// The records in which the reading service describes its content. The library acts on the fields that come first in
// each, and keeps the others as they were given. Times are milliseconds since 1970.

struct Author {
    QString name;

    QString uri;
    QString email;
    QString profile;
    QString from;
    Link profileImageLink;
    Link booksLink;
    bool isSelf = false;

    bool operator==(const Author&) const = default;
};

struct RoskEntryStatus {
    static constexpr int kBook = 10;
    static constexpr int kOtherBook = 11;

    int type = 0;

    int read = 0;
    int extendStyle = 0;
    int baseStyle = 0;
    int multiLayer = 0;

    bool operator==(const RoskEntryStatus&) const = default;
};

struct RoskBook {
    QString publisher;
    int type = 0;
    /// 0 for running text; 1 and 2 for books with whole-page pictures.
    int style = 0;

    QString translator;
    QString date;
    QString binding;
    QString isbn;
    QString category;
    QString authorizer;
    QString latestSection;
    QString sharer;
    QString sharerUserId;
    Link hardCopyLink;
    qint64 updated = 0;
    int pages = 0;
    int recommend = 0;
    int integrity = 0;
    int size = 0;
    int newPoints = 0;
    int downloadCount = 0;
    int inMySpace = 0;
    bool privacy = false;
    bool isDeleted = false;

    bool operator==(const RoskBook&) const = default;
};

struct BookReview {
    QString type;
    QString comment;
    Link link;

    bool operator==(const BookReview&) const = default;
};

struct RoskBookReviews {
    std::vector<BookReview> bookReviews;

    bool operator==(const RoskBookReviews&) const = default;
};

namespace Rosk {

/// One item of a feed.
struct Entry {
    /// For a book, the book id.
    QString entryId;
    QString title;
    QString summary;
    Author author;
    qint64 updated = 0;
    /// For a book on the shelf, the path of a picture file.
    Link coverImageLink;
    Link coverImageThumbnailLink;
    RoskEntryStatus roskEntryStatus;
    RoskBook roskBook;

    QString subtitle;
    qint64 lastCacheTime = 0;
    RoskBookReviews roskBookReviews;
    std::vector<Link> links;
    Link alternatelink;
    Link coverImageVerticalLink;
    Link coverImageHorizontalLink;
    Link catalogLink;
    Link bookDetailLink;
    Link bookReviewLink;
    Link roskBookExtraLink;
    Link tocCatalogLink;
    Link bookPreviewLink;
    Link bookContentLink;
    Link bookOriginalLink;

    bool operator==(const Entry&) const = default;
};

} // namespace Rosk
