#pragma once

#include "books/markup/BookLink.h"
#include "books/markup/Markup.h"
#include "books/model/BookCatalog.h"

#include <QSet>

/// Builds the web page of a combined section from the packaged template and the book's own page files.
///
/// Each file becomes a `div` of class "chapter" with the id of its first section. A later section of the file begins at
/// the element whose `roskid` lists its id: `[roskid~="…"]`. The element "J_OC" stands behind everything.
class CombinedPage {
public:
    /// A block of an earlier reader's copy that is to be used in place of the file's own content.
    struct Highlighted {
        MarkupNode block;
        /// The folder in which that copy lay.
        QString folder;
    };

    /// The page will lie in `pageFolder`, relative to the book's folder.
    CombinedPage(QString pageFolder, QStringList sectionIds);

    /// Adds the next page file, which holds `sections`.
    void add(const std::vector<const Section*>& sections, const QByteArray& file,
             const std::optional<Highlighted>& highlighted = {});

    /// Whether a page that was stored has all of its parts. The end marker is the last of them.
    static bool isWhole(const QByteArray& html);

    /// In UTF-8. Nothing when the template lacks its head or its content block.
    std::optional<QByteArray> html(QByteArray pageTemplate) const;

private:
    void addStyles(MarkupNode page, const Section& section, const LinkMover& move);
    void addLink(const QString& href, const Section& section);

    const QString pageFolder_;
    const QStringList sectionIds_;
    QSet<QString> linked_;
    QByteArray links_;
    QString rules_;
    QByteArray blocks_;
};
