#pragma once

#include "core/Zip.h"

#include <QMap>

/// An ePub made on the spot, whose package document is "OEBPS/content.opf". The strings are pieces of its XML.
struct SampleEpub {
    QByteArray version = "2.0";
    QByteArray metadata = "<dc:title>灯塔</dc:title>";
    QByteArray manifest;
    QByteArray spine;
    /// Without any there is no NCX.
    QByteArray navPoints;
    /// By their path below "OEBPS".
    QMap<QString, QByteArray> files;

    /// Adds to the manifest and the reading order only.
    SampleEpub& list(const QByteArray& id, const QByteArray& href);
    SampleEpub& page(const QByteArray& id, const QByteArray& path, const QByteArray& body, const QByteArray& head = {});
    /// The page "<id>.xhtml" and its entry in the NCX, both with this id and title.
    SampleEpub& chapter(const QByteArray& id, const QByteArray& body);

    static QByteArray xhtml(const QByteArray& body, const QByteArray& head = {});
    static QByteArray navPoint(const QByteArray& id, const QByteArray& title, const QByteArray& src,
                               const QByteArray& children = {});

    QList<Zip::Entry> entries() const;
    QByteArray bytes() const { return Zip::pack(entries()); }
};
