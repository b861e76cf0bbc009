/*
 * Turns a parsed catalog into a prepared one and packs its sections into larger combined ones.
 * prepareCatalog has to run first: it settles the paths, finds the page files through them, and
 * records digests, availability, same-file flags and estimated page counts. combineBookSections
 * groups by those results and derives ids and page counts from each group's members. It also
 * writes to the catalog it is given, setting mappingId and sometimes lengthening a section, so the
 * two catalogs belong together as a pair.
 */
#include "books/catalog/CatalogBuilder.h"

#include "books/BookPaths.h"
#include "util/Md5.h"

#include <QDir>
#include <QRandomGenerator>

namespace {

struct Density {
    int fontSize;
    int bytesInPortraitPage;
};
constexpr Density kDensities[] = {{2, 1051}, {3, 800}, {4, 800}, {5, 663}, {6, 453}};
constexpr int kBytesInLandscapePage = 1500;

/// A combined section is closed once it has this many pages in this layout.
constexpr int kEnoughPages = 21;
constexpr PageLayout kGroupingLayout{2, Orientation::Landscape};

using Group = std::vector<Section*>;

std::vector<PageInfo> fixedPages(int portrait, int landscape)
{
    std::vector<PageInfo> infos;
    for (const Density& density : kDensities)
        infos.push_back({density.fontSize, {.count = portrait}, {.count = landscape}});
    return infos;
}

// The added 1 covers the remainder and gives an empty file one page. 8000 bytes at font size 2
// make 8000 / 1051 + 1 = 8 portrait pages and 8000 / 1500 + 1 = 6 landscape ones.
std::vector<PageInfo> estimatedPages(qint64 bytes)
{
    std::vector<PageInfo> infos;
    for (const Density& density : kDensities) {
        infos.push_back({density.fontSize,
                         {.count = int(bytes / density.bytesInPortraitPage + 1)},
                         {.count = int(bytes / kBytesInLandscapePage + 1)}});
    }
    return infos;
}

/// Moves the catalog's folder to the deepest one that holds every page.
void settlePaths(BookCatalog& catalog)
{
    catalog.pathForExport = catalog.localPath.isEmpty() ? "/" : catalog.localPath;
    std::optional<QString> common;
    for (Section& section : catalog.sections()) {
        section.pathForExport = section.localPath;
        section.localPath = QDir::cleanPath('/' + catalog.localPath + '/' + section.localPath);
        if (!common)
            common = section.localPath;
        // Cuts back to a slash that all paths so far share, at the latest the leading one.
        // "/book/text/a.html" followed by "/book/img/b.html" leaves "/book/".
        while (!common->endsWith('/') || !section.localPath.startsWith(*common))
            common->chop(1);
    }
    const QString folder = common.value_or("/");
    for (Section& section : catalog.sections())
        section.originalLocalPath = section.localPath = section.localPath.sliced(folder.size());
    // Drops the outer slashes, so "/book/" is stored as "book". A lone "/" is too short for that
    // and stays.
    catalog.localPath = folder == "/" ? folder : folder.sliced(1, folder.size() - 2);
}

/// The runs of sections that share a page file.
std::vector<Group> groupByFile(BookCatalog& catalog)
{
    std::vector<Group> files;
    for (Section& section : catalog.sections()) {
        if (files.empty() || files.back().back()->localPath != section.localPath)
            files.emplace_back();
        files.back().push_back(&section);
    }
    return files;
}

void markUnavailable(Section& section, CatalogType type)
{
    section.unavailable = true;
    section.anchor.clear();
    // A preview leaves out what it lacks; other copies show a page that says so.
    const bool shown = type != CatalogType::Preview;
    section.pageInfos = shown ? fixedPages(1, 1) : fixedPages(0, 0);
    if (shown)
        section.localPath = BookPaths::kPlaceholderPage;
}

void pretreatSectionPages(BookCatalog& catalog, const QString& bookFolder, CatalogType type)
{
    // groupByFile joins only neighbours, so one file can turn up in several runs; the cache spares
    // hashing it again.
    QHash<QString, QString> digests;
    for (const Group& sections : groupByFile(catalog)) {
        const QFileInfo file(bookFolder + '/' + catalog.localPath + '/' + sections.front()->localPath);
        for (Section* section : sections) {
            if (!file.isFile()) {
                markUnavailable(*section, type);
            } else if (!hasPages(catalog.fileType)) {
                section->pageInfos = fixedPages(1, 2);
            } else {
                QString& digest = digests[section->localPath];
                if (digest.isEmpty())
                    digest = Md5::md5OfFile(file.filePath());
                section->md5 = digest;
                section->sameSectionWithLast = section != sections.front();
                // Sections in one file have no sizes of their own, so each takes an equal share:
                // 30000 bytes among three count as 10000 each.
                section->pageInfos = estimatedPages(file.size() / std::ssize(sections));
            }
        }
    }
}

/// A page file is never split, and what is missing is never joined to what is there.
std::vector<Group> outputMappingRule(BookCatalog& catalog, CatalogType type)
{
    std::vector<Group> groups;
    int pages = 0;
    for (Section& section : catalog.sections()) {
        if (section.unavailable && type == CatalogType::Preview)
            continue;
        // The limit is tested before a section is added, so a group may run over it: at 20 pages
        // it still takes a file of 10, and the next file opens a new group. Formats without pages
        // get one group per section.
        if (groups.empty() || !hasPages(catalog.fileType) || section.unavailable != groups.back().back()->unavailable ||
            (pages >= kEnoughPages && !section.sameSectionWithLast)) {
            groups.emplace_back();
            pages = 0;
        }
        groups.back().push_back(&section);
        pages += section.pages(kGroupingLayout).count;
    }
    return groups;
}

// Each step hashes the previous id together with the next section, so the order of the sections
// counts as well as their content.
QString combinedId(const Group& group)
{
    QString id = "(null)";
    for (const Section* section : group) {
        const QString digest = section->md5.isEmpty() ? "(null)" : section->md5;
        id = Md5::encode(
            QStringList{section->id, digest, section->localPath, QString::number(section->unavailable), id}.join('+'));
    }
    return id;
}

PageInfo sumPages(const Group& group, int fontSize)
{
    const PageLayout landscape{fontSize, Orientation::Landscape};
    PageInfo sum{.fontSize = fontSize};
    for (const Section* section : group) {
        sum.portrait.count += section->pages({fontSize}).count;
        sum.landscape.count += section->pages(landscape).count;
    }
    // Landscape shows two pages at a time.
    if (sum.landscape.count % 2 != 0) {
        // The extra page also goes to the last original section, so that the parts still add up: 7
        // + 6 = 13 becomes 14, and that section now has 7.
        ++sum.landscape.count;
        group.back()->setPageCount(landscape, group.back()->pages(landscape).count + 1);
    }
    return sum;
}

Section combine(const Group& group)
{
    Section combined{.id = combinedId(group), .title = "测试"};
    // originalIds keeps the order of the group, by which PageMap::calibratePage matches start
    // pages to sections.
    for (Section* section : group) {
        section->mappingId = combined.id;
        combined.originalIds.append(section->id);
    }
    for (const Density& density : kDensities)
        combined.pageInfos.push_back(sumPages(group, density.fontSize));
    return combined;
}

} // namespace

BookCatalog CatalogBuilder::prepareCatalog(BookCatalog catalog, const QString& bookFolder, CatalogType type)
{
    for (Chapter& chapter : catalog.chapters) {
        for (Section& section : chapter.sections)
            section.parentId = chapter.id;
    }
    settlePaths(catalog);
    pretreatSectionPages(catalog, bookFolder, type);
    catalog.calibrate();
    return catalog;
}

BookCatalog CatalogBuilder::combineBookSections(BookCatalog& original, CatalogType type)
{
    BookCatalog combined{.localPath = original.localPath, .fileType = original.fileType, .version = original.version};
    Chapter& chapter = combined.chapters.emplace_back();
    chapter.id = QString::number(QRandomGenerator::global()->generate());
    // The grouping is finished before the first combine, so pages added by rounding cannot shift
    // it.
    for (const Group& group : outputMappingRule(original, type)) {
        Section& section = chapter.sections.emplace_back(combine(group));
        // Counted from 1, because the section is already in the list.
        section.indexId = int(chapter.sections.size());
        section.parentId = chapter.id;
        section.localPath =
            hasPages(original.fileType) ? BookPaths::builtPageName(section.id) : group.back()->localPath;
    }
    // sumPages may have lengthened original sections, so this catalog is calibrated again too.
    original.calibrate();
    combined.calibrate();
    return combined;
}
