#pragma once

#include <QHash>
#include <QString>

/// The number of a BookFileType for a media type in any case, 9 for the reading service's extended ePub, or -1.
/// Nothing calls it yet.
inline int getFileType(const QString& mediaType)
{
    static const QHash<QString, int> types{
        {"application/epub+zip", 0},
        {"application/epub", 0},
        {"text/plain", 1},
        {"application/msword", 2},
        {"application/vnd.openxmlformats-officedocument.wordprocessingml.document", 3},
        {"application/vnd.ms-powerpoint", 4},
        {"application/vnd.openxmlformats-officedocument.presentationml.presentation", 5},
        {"application/pdf", 8},
        {"application/epub_ex+zip", 9},
    };
    return types.value(mediaType.toLower(), -1);
}
