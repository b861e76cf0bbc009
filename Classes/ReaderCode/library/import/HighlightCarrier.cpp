#include "books/import/HighlightCarrier.h"

#include "books/BookPaths.h"
#include "books/import/RevisedHighlights.h"
#include "books/model/BookPosition.h"
#include "core/Files.h"

#include <QDir>

namespace {

QStringList highlightsIn(MarkupNode block)
{
    QStringList ids;
    for (const char* name : {"a", "mark"}) {
        for (const MarkupNode piece : block.descendants(name)) {
            if (QString id = piece.attribute("id"); id.startsWith(BookMemo::kHighlightPrefix))
                ids.append(id.replace("%20", " "));
        }
    }
    return ids;
}

void addHighlightedBlocks(SectionPages::HighlightedBlocks& blocks, const Markup& copy, const QString& folder)
{
    for (const MarkupNode block : copy.document().descendants("div")) {
        if (!block.attribute("md5").isEmpty() && !highlightsIn(block).isEmpty())
            blocks.insert(block.attribute("md5"), {block, folder});
    }
}

/// For the blocks whose page file has changed. Their passages can only be in files that are new.
bool carryRevised(const SectionPages::HighlightedBlocks& blocks, const BookCatalog& formerOriginal,
                  const SectionPages& pages, MovedHighlights& moved)
{
    QSet<QString> formerFiles;
    for (const Section& original : formerOriginal.sections())
        formerFiles.insert(original.md5);
    const auto isNew = [&](const Section* original) { return !formerFiles.contains(original->md5); };

    RevisedHighlights revised;
    for (const CombinedPage::Highlighted& highlighted : blocks)
        revised.add(highlighted.block);
    for (const Section& section : pages.snapshot().combined().sections()) {
        if (revised.isSearching() && std::ranges::any_of(pages.snapshot().originalSectionsOf(section), isNew))
            revised.search(section.id, QString::fromUtf8(pages.getBookSectionHtml(section.id).value_or(QByteArray())));
    }
    for (const QString& sectionId : revised.sections()) {
        const auto html = pages.getBookSectionHtml(sectionId);
        if (!html)
            return false;
        QString page = QString::fromUtf8(*html);
        for (const QString& id : revised.mark(sectionId, page))
            moved.insert(id, sectionId);
        if (!pages.saveBookSectionHtml(sectionId, page))
            return false;
    }
    return true;
}

} // namespace

std::optional<MovedHighlights> carryHighlights(const QString& formerBook, const BookCatalog& formerOriginal,
                                               const SectionPages& pages)
{
    const PageMap& map = pages.snapshot();
    const QString& formerPages = formerOriginal.localPath;
    QSet<QString> unchanged;
    for (const Section& section : map.combined().sections()) {
        if (formerPages == map.original().localPath)
            unchanged.insert(BookPaths::readersCopyName(section.localPath));
    }

    std::vector<Markup> copies;
    SectionPages::HighlightedBlocks blocks;
    const QDir former(formerBook + '/' + formerPages);
    for (const QString& name :
         former.entryList({BookPaths::readersCopyName(BookPaths::builtPageName("*"))}, QDir::Files)) {
        if (!BookPaths::isLibraryPage(name))
            continue;
        const auto html = Files::read(former.filePath(name));
        if (!html || (unchanged.contains(name) && !Files::write(pages.pageFolder() + '/' + name, *html)))
            return std::nullopt;
        if (!unchanged.contains(name))
            addHighlightedBlocks(blocks, copies.emplace_back(Markup::fromHtml(*html)), formerPages);
    }

    MovedHighlights moved;
    for (const Section& section : map.combined().sections()) {
        if (blocks.isEmpty() || QFileInfo::exists(pages.readersCopyPath(section)))
            continue;
        SectionPages::HighlightedBlocks own;
        for (const Section* original : map.originalSectionsOf(section)) {
            if (!blocks.contains(original->md5))
                continue;
            const auto highlighted = own.insert(original->md5, blocks.take(original->md5));
            for (const QString& id : highlightsIn(highlighted->block))
                moved.insert(id, section.id);
        }
        if (own.isEmpty())
            continue;
        const auto html = pages.combineOneSection(section, own);
        if (!html || !Files::write(pages.readersCopyPath(section), *html))
            return std::nullopt;
    }
    return carryRevised(blocks, formerOriginal, pages, moved) ? std::optional(moved) : std::nullopt;
}
