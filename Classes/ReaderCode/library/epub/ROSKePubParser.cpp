#include "books/epub/ROSKePubParser.h"

#include "books/markup/BookLink.h"
#include "books/markup/Markup.h"

#include <QHash>
#include <QRegularExpression>

namespace {

/// The files of a package, by what names them.
class Manifest {
public:
    Manifest(MarkupNode manifest, const QString& folder) : items_(manifest.children("item")), folder_(folder)
    {
        for (const MarkupNode item : items_ | std::views::reverse)
            byId_.insert(item.attribute("id"), item);
        byId_.remove({});
    }

    QString pathOfId(const QString& id) const { return pathOf(byId_.value(id).attribute("href")); }

    /// Whether the item names a place inside a file.
    bool isFragment(const QString& id) const { return byId_.value(id).attribute("href").contains('#'); }

    QString pathWhere(std::string_view attribute, const QString& word) const
    {
        const auto found =
            std::ranges::find_if(items_, [&](MarkupNode item) { return item.attributeLists(attribute, word); });
        return found == items_.end() ? QString() : pathOf(found->attribute("href"));
    }

    QString pathOf(const QString& href) const { return BookLink::resolve(folder_, href).value_or(BookLink()).path; }

private:
    const std::vector<MarkupNode> items_;
    const QString folder_;
    QHash<QString, MarkupNode> byId_;
};

QString firstFilled(std::initializer_list<QString> candidates)
{
    const auto found = std::ranges::find_if_not(candidates, &QString::isEmpty);
    return found == candidates.end() ? QString() : *found;
}

/// Undoes the layout of the XML. Unlike QString::simplified(), it keeps the wide blanks of Chinese titles.
QString oneLine(const QString& text)
{
    return text.trimmed().toUtf8().simplified();
}

QString lastText(MarkupNode metadata, std::string_view name)
{
    const auto elements = metadata.descendants(name);
    return elements.empty() ? QString() : elements.back().text().trimmed();
}

/// Version 3 has subtitles among the titles, and says which is which.
QString mainTitle(MarkupNode metadata)
{
    const auto metas = metadata.children("meta");
    const auto main = std::ranges::find_if(metas, [](MarkupNode meta) {
        return meta.attribute("property") == "title-type" && meta.text().trimmed() == "main";
    });
    for (const MarkupNode title : metadata.children("title")) {
        if (main != metas.end() && main->attribute("refines") == '#' + title.attribute("id"))
            return title.text();
    }
    return lastText(metadata, "title");
}

QString coverPath(MarkupNode metadata, const Manifest& manifest)
{
    const auto metas = metadata.descendants("meta");
    const auto meta = std::ranges::find_if(metas, [](MarkupNode meta) { return meta.attribute("name") == "cover"; });
    // It should be the id of an item, and is sometimes the file itself.
    const QString named = meta == metas.end() ? QString() : meta->attribute("content");
    return firstFilled(
        {manifest.pathOfId(named), manifest.pathWhere("properties", "cover-image"), manifest.pathOf(named)});
}

TocEntry makeEntry(MarkupNode element, MarkupNode label, const QString& href, const QString& document, int depth)
{
    const auto target = href.startsWith('#')
                            ? BookLink{document, href.sliced(1)}
                            : BookLink::resolve(BookLink::folderOf(document), href).value_or(BookLink());
    return {element.attribute("id"), oneLine(label.text()), target.path, target.fragment, depth};
}

void addNavPoints(QList<TocEntry>& entries, MarkupNode parent, const QString& document, int depth)
{
    for (const MarkupNode point : parent.children("navPoint")) {
        TocEntry entry = makeEntry(point, point.child("navLabel").child("text"),
                                   point.child("content").attribute("src"), document, depth);
        const MarkupNode link = point.child("link");
        entry.link = {
            .rel = link.attribute("rel"), .type = link.attribute("type"), .hreflang = link.attribute("hreflang")};
        entry.namesPage = true;
        entries.append(entry);
        addNavPoints(entries, point, document, depth + 1);
    }
}

void addListItems(QList<TocEntry>& entries, MarkupNode parent, const QString& document, int depth)
{
    for (const MarkupNode item : (parent.child("ol") ? parent.child("ol") : parent.child("ul")).children("li")) {
        if (const MarkupNode link = item.child("a"))
            entries.append(makeEntry(item, link, link.attribute("href"), document, depth));
        addListItems(entries, item, document, depth + 1);
    }
}

/// Hands out section ids. They become ids of elements, and words in a list of such.
class UniqueIds {
public:
    QString take(QString wanted)
    {
        static const QRegularExpression blank(R"(\s)", QRegularExpression::UseUnicodePropertiesOption);
        wanted = wanted.left(kLongestId).replace(blank, "_");
        QString id = wanted;
        while (uses_.contains(id))
            id = wanted + '-' + QString::number(++uses_[wanted]);
        uses_.insert(id, 1);
        return id;
    }

private:
    /// An id is repeated before every selector of its section's styles.
    static constexpr qsizetype kLongestId = 200;
    /// The end marker of the page template has the first.
    QHash<QString, int> uses_{{"J_OC", 1}};
};

/// The sections of each page of the reading order.
std::vector<std::vector<Section>> splitPages(const OpfPackage& package, const QList<TocEntry>& contents)
{
    std::vector<std::vector<Section>> pages;
    QHash<QString, std::size_t> pageOfPath;
    for (const OpfPackage::Page& page : package.spine) {
        pageOfPath[page.path] = pages.size();
        pages.push_back({{.id = page.id, .localPath = BookLink{page.path}.pathFrom(package.folder)}});
    }
    for (const TocEntry& entry : contents) {
        if (!pageOfPath.contains(entry.path))
            continue;
        std::vector<Section>& sections = pages[pageOfPath[entry.path]];
        if (!sections.back().title.isEmpty())
            sections.push_back({.id = sections.front().id, .localPath = sections.front().localPath});
        Section& section = sections.back();
        if (!entry.id.isEmpty() && (entry.namesPage || sections.size() > 1))
            section.id = entry.id;
        section.title = entry.title;
        section.type = Section::kTopLevel + entry.depth;
        section.sectionLink = entry.link;
        // The first section of a page begins at its top, or the text before the anchor would belong to none.
        section.anchor = sections.size() > 1 ? entry.anchor : QString();
    }
    return pages;
}

} // namespace

QString ROSKePubParser::parseContainerData(const QByteArray& bytes)
{
    return Markup::fromXml(bytes).root().child("rootfiles").child("rootfile").attribute("full-path");
}

QSet<QString> ROSKePubParser::parseEncryptionData(const QByteArray& bytes)
{
    const Markup document = Markup::fromXml(bytes);
    QSet<QString> paths;
    for (const MarkupNode reference : document.root().descendants("CipherReference")) {
        if (const auto link = BookLink::resolve({}, reference.attribute("URI")))
            paths.insert(link->path);
    }
    return paths;
}

OpfPackage ROSKePubParser::parseOpfData(const QByteArray& bytes, const QString& path)
{
    const Markup document = Markup::fromXml(bytes);
    const MarkupNode metadata = document.root().child("metadata");
    const MarkupNode spine = document.root().child("spine");
    const Manifest manifest(document.root().child("manifest"), BookLink::folderOf(path));

    OpfPackage package{
        .version = document.root().attribute("version").left(3).toFloat(),
        .title = oneLine(mainTitle(metadata)),
        .creator = oneLine(lastText(metadata, "creator")),
        .description = lastText(metadata, "description"),
        .publisher = oneLine(lastText(metadata, "publisher")),
        .folder = BookLink::folderOf(path),
        .coverPath = coverPath(metadata, manifest),
        .navPath = firstFilled({manifest.pathWhere("properties", "nav"), manifest.pathOfId("nav")}),
        .ncxPath = firstFilled({manifest.pathOfId(spine.attribute("toc")),
                                manifest.pathWhere("media-type", "application/x-dtbncx+xml"), manifest.pathOfId("toc"),
                                manifest.pathOf("toc.ncx")}),
    };
    QSet<QString> listed;
    for (const MarkupNode item : spine.children("itemref")) {
        const QString id = item.attribute("idref");
        const QString page = manifest.pathOfId(id);
        // Some books list every heading of a page file, which is read whole all the same.
        if (page.isEmpty() || (manifest.isFragment(id) && listed.contains(page)))
            continue;
        package.spine.append({id, page});
        listed.insert(page);
    }
    return package;
}

QList<TocEntry> ROSKePubParser::parseNcxData(const QByteArray& bytes, const QString& path)
{
    QList<TocEntry> entries;
    addNavPoints(entries, Markup::fromXml(bytes).root().child("navMap"), path, 0);
    return entries;
}

QList<TocEntry> ROSKePubParser::parseNavData(const QByteArray& bytes, const QString& path)
{
    const Markup document = Markup::fromHtml(bytes);
    const auto lists = document.root().descendants("nav");
    auto contents = std::ranges::find_if(lists, [](MarkupNode nav) { return nav.attributeLists("type", "toc"); });
    if (contents == lists.end())
        contents = std::ranges::find_if(lists, [](MarkupNode nav) { return !nav.hasAttribute("type"); });

    QList<TocEntry> entries;
    if (contents != lists.end())
        addListItems(entries, *contents, path, 0);
    return entries;
}

BookCatalog ROSKePubParser::makeBookCatalog(const OpfPackage& package, const QList<TocEntry>& contents)
{
    BookCatalog catalog{.localPath = package.folder, .fileType = BookFileType::Epub};
    Chapter& chapter = catalog.chapters.emplace_back(Chapter{.id = package.spine.value(0).id});
    UniqueIds ids;
    for (std::vector<Section>& sections : splitPages(package, contents)) {
        catalog.spineArray.append(sections.front().localPath);
        for (Section& section : sections) {
            section.id = ids.take(section.id);
            section.indexId = int(chapter.sections.size());
            chapter.sections.push_back(std::move(section));
        }
    }
    return catalog;
}
