#pragma once

#include <QHash>
#include <QJsonValue>
#include <QRectF>

/// Something in a section that can be tapped. Its rectangles lie in the row of pages.
struct SectionLink {
    enum class Kind {
        Highlight, ///< the value is its tag
        Footnote,  ///< its text
        Web,       ///< an address
        Picture,   ///< a path inside the book's folder
        ReadOn,    ///< the original section that is missing
        Download,  ///< likewise
        Inside,    ///< another place in the book, which is not followed
    };

    static QList<SectionLink> listFrom(const QJsonValue& links);

    Kind kind = Kind::Highlight;
    QString value;
    QString title;
    QList<QRectF> rects;
};

/// What the page has said of itself. Questions are answered from here, never by asking the page.
struct SectionReport {
    /// `ids` are those that the page was asked about.
    static SectionReport from(const QJsonValue& measured, const QStringList& ids);
    static QList<QRectF> rectsFrom(const QJsonValue& rects);

    /// The innermost; null beside them all.
    const SectionLink* linkAt(QPointF point) const;
    /// Line by line; empty when the section has no such highlight.
    QList<QRectF> rectsOfHighlight(const QString& tag) const;

    /// At least 1.
    int pages = 1;
    QHash<QString, int> pageOfId;
    QList<SectionLink> links;
};
