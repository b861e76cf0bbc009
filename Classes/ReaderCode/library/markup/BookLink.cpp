/*
 * Turns the references written in a book's files into paths from the book's root and back into
 * addresses. LinkMover joins both directions: it resolves an href against the old folder and
 * writes it anew for the other one.
 */
#include "books/markup/BookLink.h"

#include "core/Files.h"
#include "core/Percent.h"

#include <QRegularExpression>
#include <QUrl>

namespace {

/// Some books have a bare "%" in their names.
QString unescaped(const QString& text)
{
    return Percent::decode(text).value_or(text);
}

} // namespace

std::optional<BookLink> BookLink::resolve(const QString& folder, const QString& href)
{
    // The fragment and query are cut off before decoding, so an escaped "#" stays in the name:
    // "a%23b.htm#top" gives "a#b.htm" and "top".
    const QString address = href.trimmed().section('#', 0, 0).section('?', 0, 0);
    const QString relative = unescaped(address).replace('\\', '/');
    // A colon before the first slash marks a scheme, as in "http:"; one further on is part of a
    // name.
    if (relative.isEmpty() || relative.startsWith('/') || address.section('/', 0, 0).contains(':'))
        return std::nullopt;
    const QString book = "book";
    const auto path = Files::inside(book, "./" + folder + '/' + relative);
    if (!path)
        return std::nullopt;
    return BookLink{path->sliced(book.size() + 1), unescaped(href.trimmed().section('#', 1))};
}

QString BookLink::folderOf(const QString& path)
{
    return path.left(std::max<qsizetype>(path.lastIndexOf('/'), 0));
}

QString BookLink::pathFrom(const QString& folder) const
{
    QStringList from = folder.split('/', Qt::SkipEmptyParts);
    QStringList to = path.split('/');
    // The file name itself is never dropped. From "OEBPS/text", "OEBPS/img/a.png" loses the shared
    // "OEBPS" and becomes "../img/a.png".
    while (!from.isEmpty() && to.size() > 1 && from.first() == to.first()) {
        from.removeFirst();
        to.removeFirst();
    }
    return QString("../").repeated(from.size()) + to.join('/');
}

QString BookLink::hrefFrom(const QString& folder) const
{
    const QString address = QUrl::toPercentEncoding(pathFrom(folder), "/");
    return fragment.isEmpty() ? address : address + '#' + Percent::encode(fragment);
}

std::optional<QString> LinkMover::operator()(const QString& href) const
{
    static const QRegularExpression embedded("^data:(image/|font/|application/(x-)?font)");
    if (href.startsWith('#') || embedded.match(href).hasMatch())
        return href;
    const auto link = BookLink::resolve(from, href);
    return link ? std::optional(link->hrefFrom(to)) : std::nullopt;
}
