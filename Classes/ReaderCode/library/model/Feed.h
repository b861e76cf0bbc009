#pragma once

#include "books/model/Column.h"

#include <variant>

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

    bool operator==(const Feed&) const = default;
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
