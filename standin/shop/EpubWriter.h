#pragma once

#include <QList>
#include <QString>

namespace standin {

/// A plain ePub 2 of chapters. The same content always makes the same bytes.
struct EpubWriter {
    struct Chapter {
        QString title;
        /// XHTML, to stand under the heading.
        QString html;
    };

    QString id;
    QString title;
    QString author;
    /// A PNG file, or nothing.
    QByteArray cover;
    QList<Chapter> chapters;

    QByteArray bytes() const;
};

} // namespace standin
