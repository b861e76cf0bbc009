/*
 * Turns the parsed documents of an EPUB into catalogs, columns and file lists. A catalog gets a
 * single chapter: the spine alone gives untitled pages in reading order, the NCX or navigation
 * document gives titled entries, and merged() lays those entries on the spine's pages by file
 * name. The column functions fill in a book's description and cover and leave the other fields of
 * the given column alone.
 */
#include "bookslegacy/epub/EpubConverters.h"

#include "core/Files.h"
#include "util/Md5.h"

namespace Epub {

namespace {

// The pointer leads into `package` and must not outlive it. An empty id finds nothing, even if an
// item has no id.
const OpfManifestItem* itemWithId(const OpfPackage& package, const QString& id)
{
    const auto found = std::ranges::find(package.manifest.items, id, &OpfManifestItem::id);
    return id.isEmpty() || found == package.manifest.items.end() ? nullptr : &*found;
}

/// The chapter takes the first id that `namers` have.
BookCatalog catalogOf(std::vector<Section> sections, const auto& namers)
{
    const auto named = std::ranges::find_if(namers, [](const auto& namer) { return !namer.id.isEmpty(); });
    return {.chapters = {{.id = named == namers.end() ? QString() : named->id, .sections = std::move(sections)}}};
}

void appendEntry(std::vector<Section>& sections, const NcxNavPoint& point, int indexId, int level)
{
    const QString file = point.content.src.section('#', 0, 0);
    // "a.html#s2" splits into the file a.html and the anchor s2. The anchor is kept only when the
    // section before it lies in the same file, so the first of a run has none.
    const bool followsInFile = !sections.empty() && sections.back().localPath == file;
    sections.push_back({.id = point.id,
                        .title = point.navLabel.text,
                        .type = level,
                        .indexId = indexId,
                        .sectionLink = point.link,
                        .localPath = file,
                        .anchor = followsInFile ? point.content.src.section('#', 1) : QString()});
}

/// Siblings are numbered in a row whatever lies below them, so numbers may come twice. Combining gives new ones.
void addSection2Chapter(std::vector<Section>& sections, const NcxNavPoint& parent, int& counter, int parentLevel)
{
    int indexId = counter;
    for (const NcxNavPoint& child : parent.navPoints) {
        // `indexId` stays with the siblings while `counter` goes down a level. Below a first top
        // entry at 0, the children get 2 and 3, and a child of the first gets 3 as well.
        counter = ++indexId;
        appendEntry(sections, child, indexId, parentLevel + 1);
        addSection2Chapter(sections, child, counter, parentLevel + 1);
    }
}

enum class PageId { OfTheManifest, OfItsFirstEntry };

// Entries for files outside the spine are dropped. With pages a and b and the entries One in a,
// Two in a and Three in b, the sections become One, Two, Three.
BookCatalog merged(const OpfPackage& package, const std::optional<BookCatalog>& contents, PageId pageId)
{
    BookCatalog catalog = opfPackage2BookCatalog(package);
    if (!contents)
        return catalog;
    std::vector<Section>& sections = catalog.chapters.front().sections;
    for (const Section& entry : contents->sections()) {
        const int index = getSpineIndexByFileName(sections, entry.localPath);
        if (index < 0)
            continue;
        Section& page = sections[index];
        // Spine pages have no title, so a title shows that an earlier entry took the page, and
        // this one goes right behind the file's last section. The insert invalidates `page`, which
        // must not be used after it.
        if (!page.title.isEmpty()) {
            sections.insert(sections.begin() + index + 1, entry);
            continue;
        }
        Section named = entry;
        named.indexId = page.indexId;
        if (pageId == PageId::OfTheManifest)
            named.id = page.id;
        page = std::move(named);
    }
    return catalog;
}

QString coverFile(const OpfPackage& package)
{
    const auto& metas = package.metadata.dcMetadata.metas;
    const auto cover = std::ranges::find(metas, QString("cover"), &OpfXMetadataName::name);
    if (cover == metas.end())
        return {};
    // It should be the id of an item, and is sometimes the file itself.
    const OpfManifestItem* item = itemWithId(package, cover->content);
    return item ? item->href : cover->content;
}

} // namespace

BookCatalog opfPackage2BookCatalog(const OpfPackage& package)
{
    std::vector<Section> pages;
    for (const OpfSpineItem& reference : package.spine.idrefs) {
        // The index counts the pages kept, so a reference without an item or file leaves no gap.
        if (const OpfManifestItem* item = itemWithId(package, reference.idref); item && !item->href.isEmpty())
            pages.push_back({.id = item->id, .indexId = int(pages.size()), .localPath = item->href});
    }
    // Copied, not moved, because catalogOf() also reads the ids from `pages`.
    return catalogOf(pages, pages);
}

std::optional<BookCatalog> ncxPackage2BookCatalog(const NcxPackage& ncx)
{
    if (ncx.navMap.navPoints.empty())
        return std::nullopt;
    std::vector<Section> sections;
    int counter = 0;
    for (const NcxNavPoint& point : ncx.navMap.navPoints) {
        appendEntry(sections, point, counter++, Section::kTopLevel);
        addSection2Chapter(sections, point, counter, Section::kTopLevel);
    }
    return catalogOf(std::move(sections), ncx.navMap.navPoints);
}

BookCatalog nav2BookCatalog(const TocSection& section)
{
    std::vector<Section> sections;
    for (const TocLi& item : section.nav.ol.lis) {
        // An item without a link gets an empty title and file, and merged() then finds no page for
        // it.
        const TocA link = item.a.value_or(TocA());
        sections.push_back(
            {.id = item.id, .title = link.title, .indexId = int(sections.size()), .localPath = link.href});
    }
    return catalogOf(std::move(sections), section.nav.ol.lis);
}

BookCatalog opf_ncx2BookCatalog(const std::optional<NcxPackage>& ncx, const OpfPackage& package)
{
    return merged(package, ncx ? ncxPackage2BookCatalog(*ncx) : std::nullopt, PageId::OfItsFirstEntry);
}

BookCatalog opf_nav2BookCatalog(const std::optional<TocSection>& section, const OpfPackage& package)
{
    return merged(package, section ? std::optional(nav2BookCatalog(*section)) : std::nullopt, PageId::OfTheManifest);
}

// Searches from the end, so the last of several sections with the file is found. With three
// sections and a match at index 1, the distance to rend() is 2 and the result 1; without a match
// they are 0 and -1.
int getSpineIndexByFileName(const std::vector<Section>& sections, const QString& file)
{
    const auto last = std::ranges::find(sections.rbegin(), sections.rend(), file, &Section::localPath);
    return int(sections.rend() - last) - 1;
}

Column tocPackage2Column(const OpfPackage& package, const QString& bookId, Column column)
{
    const OpfDcMetadata& about = package.metadata.dcMetadata;
    column.entryId = bookId;
    column.title = about.title;
    column.summary = about.description;
    column.author = {about.creator};
    column.roskEntryStatus = {RoskEntryStatus::kBook};
    column.roskBook.publisher = about.publisher;
    return column;
}

Column ncxPackage2Column(const OpfPackage& package, const QString& bookDir, const QString& bookId, Column column)
{
    column = tocPackage2Column(package, bookId, std::move(column));
    const QString file = coverFile(package);
    const auto cover = Files::inside("Library/Books/" + Md5::encode(bookId), "./" + bookDir + '/' + file);
    for (Link* link : {&column.coverImageLink, &column.coverImageThumbnailLink}) {
        // A link that is already set stays as it is.
        if (!file.isEmpty() && cover && *link == Link())
            link->href = *cover;
    }
    return column;
}

std::optional<QStringList> allocMakeOpfSpineArrayByOpf(const OpfPackage& package)
{
    if (package.spine.idrefs.empty() || package.manifest.items.empty())
        return std::nullopt;
    QStringList files;
    // The catalog is named in the loop's head so that it outlives the sections being read.
    for (const BookCatalog catalog = opfPackage2BookCatalog(package); const Section& page : catalog.sections())
        files.append(page.localPath);
    return files;
}

std::optional<QStringList> allocMakeOpfSpineArrayByBookCatalog(const BookCatalog& catalog)
{
    if (catalog.chapters.empty())
        return std::nullopt;
    QStringList files;
    for (const Section& section : catalog.chapters.front().sections) {
        if (!section.localPath.isEmpty())
            files.append(section.localPath);
    }
    // Several sections may share a file. The first keeps its place: a, a, b becomes a, b.
    files.removeDuplicates();
    return files;
}

} // namespace Epub
