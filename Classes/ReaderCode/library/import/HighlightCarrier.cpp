#include "books/import/HighlightCarrier.h"

#include "books/BookPaths.h"
#include "books/model/BookPosition.h"
#include "core/Files.h"

#include <QDir>

namespace {

QStringList highlightsIn(MarkupNode block)
{
    QStringList ids;
    for (const MarkupNode link : block.descendants("a")) {
        if (QString id = link.attribute("id"); id.startsWith(BookMemo::kHighlightPrefix))
            ids.append(id.replace("%20", " "));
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

} // namespace

std::optional<MovedHighlights> carryHighlights(const QString& formerBook, const QString& formerPages,
                                               const SectionPages& pages)
{
    const PageMap& map = pages.snapshot();
    QSet<QString> unchanged;
    for (const Section& section : map.combined().sections()) {
        if (formerPages == map.combined().localPath)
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
    return moved;
}
