#pragma once

#include "books/model/BookCatalog.h"

#include <memory>
#include <variant>

// What only the reading service has. Nothing calls it yet: it is how older book libraries archived feeds and fonts, and
// held a shelf with entries of any kind.

namespace Rosk {

/// What a feed or a shelf can hold.
using AnyEntry = std::variant<Column, Entry>;

/// The part that both kinds have.
inline const Entry& entryOf(const AnyEntry& any)
{
    return std::visit([](const Entry& entry) -> const Entry& { return entry; }, any);
}

struct Feed {
    QString title;
    qint64 updated = 0;
    Author author;
    RoskEntryStatus roskEntryStatus;
    QString templateParam;

    // An archive holds none of the rest.
    QString feedId;
    std::vector<AnyEntry> entrys;

    // What the service may say besides.
    QString subtitle;
    QString appUid;
    Link selfLink;
    Link alternatelink;
    Link searchLink;
    Link adLink;
    Link infoGetLink;
    Link prevLink;
    Link nextLink;
    Link firstLink;
    Link lastLink;
    Link pageInfoLink;
    Link bookContentLink;
    std::vector<Link> links;
    std::vector<Link> relativeLinks;
    std::vector<Link> enclosureLinks;
    std::vector<Link> viaLinks;
    std::vector<Chapter> chapters;
    QVariantList roskOKs;
    QVariantList roskErrors;
    qint64 subseqUpdated = 0;
    int catalogVersion = 0;
    bool isiPad = false;

    bool operator==(const Feed&) const = default;
};

/// A column as the service's own screens would hold it. None of this is stored, and the shelf does without it.
struct ServiceColumn : Column {
    QString latestaid;
    QString hintUrl;
    QVariant dynamic;
    QVariantList roskTopInfos;
    std::vector<std::shared_ptr<ServiceColumn>> childColumns;
    std::weak_ptr<ServiceColumn> parentColumn;
    qint64 lastOperateTime = 0;
    int allContentsNum = 0;
    bool coverImageLoaded = false;
    bool coverImageThumbnailLoaded = false;
    bool needUpdate = false;
    bool isDeleting = false;
    bool isFrontView = false;
    bool isFavoriteColumn = false;
    bool isOfflined = false;
    bool isSPColumn = false;
};

struct Icon {
    QString type;
    QString rel;
    QString href;
};

/// A font that the reader can download.
struct Font {
    QString name;
    /// What the reader calls it.
    QString desc;
    /// What page styles call it.
    QString fontFamily;
    QString url;
    /// Of the file, in bytes.
    qint64 length = 0;
    QString md5;
    /// It is fetched without asking.
    bool shouldAuto = false;
    int previewHeight = 0;
    int previewWidth = 0;
    QString previewHref;

    bool operator==(const Font&) const = default;
};

struct Fonts {
    std::vector<Font> fontArray;
};

} // namespace Rosk
