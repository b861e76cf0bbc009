#pragma once

#include "books/markup/BookLink.h"
#include "books/markup/Markup.h"
#include "books/model/BookCatalog.h"

#include <QHash>
#include <QSet>

/// Writes the content of one page file as a `div` of a combined page.
///
/// The result is written afresh, every text and value escaped, so that a browser sees exactly the elements that were
/// let through: nothing that runs, submits or navigates by itself, and no reference to anything outside the book.
class BlockWriter {
public:
    /// A reader's copy has highlights to keep; a book must not pretend to have any.
    enum class Source { Book, ReadersCopy };

    /// `sections` are those that lie in the file; `sectionIds` those of the whole combined page.
    BlockWriter(std::vector<const Section*> sections, QStringList sectionIds, LinkMover move, Source source);

    /// `page` is a document, or a block of a reader's copy.
    QByteArray write(MarkupNode page);

    static void appendAttribute(QByteArray& html, std::string_view name, const QString& value);

private:
    void writeChildren(MarkupNode parent);
    void writeNode(MarkupNode node);
    void writeText(std::string_view text);
    void writeElement(MarkupNode element);
    void writeEmbeddedPicture(MarkupNode element, const QString& address);
    /// All of them, unless `only` names some.
    void writeAttributes(MarkupNode element, std::initializer_list<std::string_view> only = {});
    std::optional<QString> safeValue(std::string_view element, std::string_view name, const QString& value) const;
    QString commandOf(MarkupNode element);
    bool isReserved(const QString& id) const;

    const std::vector<const Section*> sections_;
    const QSet<QString> sectionIds_;
    const LinkMover move_;
    const Source source_;
    /// The ids of the later sections whose anchor has not come yet, by anchor.
    QHash<QString, QStringList> waiting_;
    QSet<QString> commandsGiven_;
    /// The block says so for all that is in it.
    bool isLatin_ = false;
    bool showsSomething_ = false;
    QByteArray html_;
};
