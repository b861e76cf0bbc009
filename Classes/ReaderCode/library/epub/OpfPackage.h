#pragma once

#include "books/model/Column.h"

#include <QSet>
#include <QStringList>

/// What the library uses of an ePub's package document. Paths are decoded and relative to the book's folder; those
/// that would lead out of it are empty.
struct OpfPackage {
    float version = 0;
    QString title;
    QString creator;
    QString description;
    QString publisher;

    /// The folder of the package document.
    QString folder;
    QString coverPath;
    /// The two kinds of table of contents.
    QString navPath;
    QString ncxPath;

    struct Page {
        QString id;
        QString path;
    };
    /// The reading order.
    QList<Page> spine;

    QSet<QString> pagePaths() const
    {
        QSet<QString> paths;
        for (const Page& page : spine)
            paths.insert(page.path);
        return paths;
    }
};

/// An entry of a table of contents.
struct TocEntry {
    QString id;
    QString title;
    QString path;
    QString anchor;
    /// 0 at the top level.
    int depth = 0;
    Link link;
    /// The first entry for a page gives the page its id, in place of the manifest's. True in an NCX.
    bool namesPage = false;
};
