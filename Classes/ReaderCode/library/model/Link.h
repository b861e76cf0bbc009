#pragma once

#include <QString>

/// A link to a resource of the reading service, or to a file.
struct Link {
    QString href;
    QString rel;
    QString type;
    QString hreflang;

    // What the service may say besides. The library only keeps it.
    QString title;
    QString vendor;
    QString hrefForSelected;
    QString posthref;
    QString mime;
    QString submime;
    QString guide;
    qint64 updated = 0;
    int length = 0;
    int updatemode = 0;
    int width = 0;
    int height = 0;
    int shadow = 0;
    int titleShow = 0;
    int needTrim = 0;
    bool isdefaultpic = false;
    bool isautodownload = false;
    bool open = false;

    bool operator==(const Link&) const = default;
};
