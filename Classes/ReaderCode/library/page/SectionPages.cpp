/*
 * Answers for the page of one combined section: which file to load, its bytes, its search hits,
 * and the saving of a highlighted copy. A request looks the section up in the snapshot, takes a
 * whole page from disk through existingPage, and otherwise joins the files of the original
 * sections in combineOneSection. Files are written and put aside inside edition_.whileCurrent, and
 * a page that was read or built is given out only if the edition is still current afterwards.
 */
#include "books/page/SectionPages.h"

#include "books/BookPaths.h"
#include "books/page/PageSearch.h"
#include "core/Files.h"

#include <QDir>

namespace {

/// Stands for a page file that has gone since the import.
QByteArray lostPage(const Section& section)
{
    // The title is plain text and goes into markup, so it is escaped first.
    return (R"(<meta charset="utf-8"><div class="rosk-missing"><h1>)" + section.title.toHtmlEscaped() +
            "</h1><p>本章节已丢失，无法显示</p></div>")
        .toUtf8();
}

} // namespace

SectionPages::SectionPages(QString bookFolder, PageMap snapshot, Edition& edition)
    : bookFolder_(std::move(bookFolder)), map_(std::move(snapshot)), edition_(edition)
{
}

QString SectionPages::pageFolder() const
{
    return QDir::cleanPath(bookFolder_ + '/' + map_.original().localPath);
}

QString SectionPages::builtPagePath(const Section& section) const
{
    return pageFolder() + '/' + section.localPath;
}

QString SectionPages::readersCopyPath(const Section& section) const
{
    return pageFolder() + '/' + BookPaths::readersCopyName(section.localPath);
}

std::optional<QString> SectionPages::existingPage(const Section& section) const
{
    // A book whose file type has no pages needs only its file to exist. For the others the content
    // is checked too, and a file that cannot be read counts as an empty page.
    const auto isWhole = [&](const QString& path) {
        return QFileInfo(path).isFile() &&
               (!hasPages(map_.original().fileType) || CombinedPage::isWhole(Files::read(path).value_or(QByteArray())));
    };
    const QString copy = readersCopyPath(section);
    if (isWhole(copy))
        return copy;
    // A copy that exists at this point has failed the check. Whether or not it can be moved, the
    // built page is answered next.
    if (QFileInfo::exists(copy))
        edition_.whileCurrent([&] { return Files::putAside(copy, "部分高亮").has_value(); });
    const QString built = builtPagePath(section);
    return isWhole(built) ? std::optional(built) : std::nullopt;
}

std::optional<QString> SectionPages::getBookSectionHtmlFilePath(const QString& sectionId) const
{
    const Section* section = map_.searchSection(sectionId);
    if (!section || !edition_.isCurrent())
        return std::nullopt;
    // For a book without pages this is the only way to an answer, because getBookSectionHtml gives
    // nothing for it and so nothing is written below.
    if (auto path = existingPage(*section))
        return path;
    const auto html = getBookSectionHtml(sectionId);
    const QString path = builtPagePath(*section);
    return html && edition_.whileCurrent([&] { return Files::write(path, *html); }) ? std::optional(path)
                                                                                    : std::nullopt;
}

std::optional<QByteArray> SectionPages::getBookSectionHtml(const QString& sectionId) const
{
    const Section* section = map_.searchSection(sectionId);
    if (!section || !hasPages(map_.original().fileType))
        return std::nullopt;
    const auto path = existingPage(*section);
    auto html = path ? Files::read(*path) : combineOneSection(*section);
    // Asked last, because the book may be replaced while its files are being read or joined.
    return edition_.isCurrent() ? html : std::nullopt;
}

bool SectionPages::saveBookSectionHtml(const QString& sectionId, const QString& html) const
{
    const Section* section = map_.searchSection(sectionId);
    const QByteArray page = html.toUtf8();
    // The order matters: the lambda dereferences the section, and an incomplete page must be
    // turned down before anything is written.
    return section && CombinedPage::isWhole(page) &&
           edition_.whileCurrent([&] { return Files::write(readersCopyPath(*section), page); });
}

std::vector<BookSearchResult> SectionPages::searchInChapterOrSection(const QString& sectionId,
                                                                     const QString& keyword) const
{
    const auto html = getBookSectionHtml(sectionId);
    // The second lookup needs no test of its own, as there is html only when the section was
    // found.
    return html ? searchPage(*html, keyword, *map_.searchSection(sectionId), map_) : std::vector<BookSearchResult>();
}

std::optional<QByteArray> SectionPages::combineOneSection(const Section& section,
                                                          const HighlightedBlocks& highlighted) const
{
    CombinedPage page(map_.original().localPath, section.originalIds);
    const std::vector<const Section*> originals = map_.originalSectionsOf(section);
    // Each round takes a run of sections that share one file, so the file is read and added once.
    // With the flags false, true, false the runs are the first two sections and then the third.
    // The flag of a run's first section is not looked at here.
    for (auto first = originals.begin(); first != originals.end();) {
        const auto end =
            std::find_if(first + 1, originals.end(), [](auto* next) { return !next->sameSectionWithLast; });
        const Section& original = **first;
        const QString path =
            (original.unavailable ? BookPaths::pageResources() : pageFolder()) + '/' + original.localPath;
        // Blocks are keyed by the digest of the page file, so a block is reused only under an
        // unchanged digest. The file is passed along with it either way.
        const auto block = highlighted.find(original.md5);
        if (const auto file = Files::read(path))
            page.add({first, end}, *file, block == highlighted.end() ? std::nullopt : std::optional(*block));
        else if (QFileInfo::exists(path))
            return std::nullopt; // The trouble may pass, but a page with a gap would be kept for good.
        else
            page.add({first, end}, lostPage(original));
        first = end;
    }
    return page.html(Files::read(BookPaths::templatePage()).value_or(QByteArray()));
}
