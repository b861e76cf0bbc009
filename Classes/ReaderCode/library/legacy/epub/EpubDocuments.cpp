/*
 * Turns the XML of ePub documents into plain structs. Each public reader goes through parse(),
 * which walks from the root to a starting element and hands it to one private reader; that one
 * fills its struct from attributes, texts and further private readers for the nested elements. The
 * readers that take a path load the bytes first and then go the same way. Optional parts that are
 * absent do not stop a reader: it goes on with an empty node and leaves the fields empty.
 */
#include "bookslegacy/epub/EpubDocuments.h"

#include "books/markup/Markup.h"
#include "core/Files.h"

#include <QRegularExpression>

namespace Epub {

namespace {

// Without a match this answers an empty node. Callers ask it for attributes, texts and children
// without testing it, so an empty node has to keep answering such calls.
MarkupNode last(MarkupNode parent, std::string_view name)
{
    const auto found = parent.children(name);
    return found.empty() ? MarkupNode() : found.back();
}

QString firstText(MarkupNode element)
{
    // Only the first child node is asked: for a title made of the text "Part " and then a bold
    // "one", this gives "Part " with its space.
    return QString::fromUtf8(element.firstChild().content());
}

/// An empty element does not wipe out the one before it.
QString lastText(MarkupNode parent, std::string_view name)
{
    QString text;
    // Titles "A", "B" and an empty one, in this order, give "B".
    for (const MarkupNode child : parent.children(name)) {
        if (const QString own = firstText(child); !own.isEmpty())
            text = own;
    }
    return text;
}

// Makes one record for each match, in the order of children(), and an empty vector without a
// match. `read` is a plain function pointer, so a reader can pass itself, as navPoint() does.
template <class Record>
std::vector<Record> each(MarkupNode parent, std::string_view name, Record (*read)(MarkupNode))
{
    std::vector<Record> records;
    std::ranges::transform(parent.children(name), std::back_inserter(records), read);
    return records;
}

/// `path` leads from the root to the element that is read.
template <class Record>
std::optional<Record> parse(const QByteArray& bytes, Record (*read)(MarkupNode),
                            std::initializer_list<std::string_view> path = {})
{
    const Markup document = Markup::fromXml(bytes);
    MarkupNode node = document.root();
    for (const std::string_view name : path)
        node = node.child(name);
    // A document that is not well formed is refused even when the wanted element was found, so no
    // half-read record gets out.
    return node && document.isWellFormed() ? std::optional(read(node)) : std::nullopt;
}

/// The number with which the text begins, or 0.
double leadingNumber(const QString& text)
{
    // "2.0.1" gives 2 and "-3 pages" gives -3. ".5" does not match, as a digit must come first,
    // and the empty capture then converts to 0.
    static const QRegularExpression number(R"(^\s*[-+]?\d+(\.\d+)?)");
    return number.match(text).captured().toDouble();
}

int clamped(double number)
{
    // Converting a double beyond the range of int is undefined in C++, so the limits come before
    // the cast: "99999999999" ends as 2147483647.
    return int(std::clamp<double>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

Rootfile rootfile(MarkupNode node)
{
    return {node.attribute("full-path"), node.attribute("media-type")};
}

ContainerPackage container(MarkupNode node)
{
    return {each(node, "rootfile", rootfile)};
}

OpfXMetadataName meta(MarkupNode node)
{
    return {node.attribute("name"), node.attribute("content")};
}

OpfMetadata metadata(MarkupNode node)
{
    // With a wrapper, titles, metas and the rest come from inside it alone, and those standing
    // beside it are left out. "x-metadata" is looked up in the outer node in either case.
    const MarkupNode dc = node.child("dc-metadata") ? last(node, "dc-metadata") : node;
    return {{.title = lastText(dc, "title"),
             .creator = lastText(dc, "creator"),
             .description = lastText(dc, "description"),
             .publisher = lastText(dc, "publisher"),
             .date = lastText(dc, "date"),
             .subject = lastText(dc, "subject"),
             .language = lastText(dc, "language"),
             .id = lastText(dc, "identifier"),
             .metas = each(dc, "meta", meta)},
            {each(last(node, "x-metadata"), "meta", meta)}};
}

OpfManifestItem manifestItem(MarkupNode node)
{
    return {node.attribute("id"), node.attribute("href"), node.attribute("media-type"),
            node.attribute("media-overlay")};
}

OpfSpineItem spineItem(MarkupNode node)
{
    // The comparison is exact: a missing attribute, "no" and "YES" all give false.
    return {node.attribute("idref"), node.attribute("linear") == "yes"};
}

OpfGuideItem guideItem(MarkupNode node)
{
    return {node.attribute("title"), node.attribute("href"), node.attribute("type")};
}

OpfPackage package(MarkupNode node)
{
    // Held in a variable because both its own "toc" attribute and its items are needed. A missing
    // section gives empty texts and lists, not a failure of the whole package.
    const MarkupNode spine = last(node, "spine");
    return {.version = float(leadingNumber(node.attribute("version"))),
            .id = node.attribute("unique-identifier"),
            .metadata = metadata(last(node, "metadata")),
            .manifest = {each(last(node, "manifest"), "item", manifestItem)},
            .spine = {spine.attribute("toc"), each(spine, "itemref", spineItem)},
            .guide = {each(last(node, "guide"), "reference", guideItem)}};
}

NcxText label(MarkupNode parent, std::string_view name)
{
    // Two levels: the last element called `name`, and in it the last "text" that is not empty.
    return {lastText(last(parent, name), "text")};
}

// Calls itself through each() for nested entries, so the depth of the calls follows the nesting in
// the file. Entries keep the order of the document; playOrder is stored but sorts nothing.
NcxNavPoint navPoint(MarkupNode node)
{
    const MarkupNode link = last(node, "link");
    return {
        .id = node.attribute("id"),
        .playOrder = clamped(leadingNumber(node.attribute("playOrder"))),
        .navLabel = label(node, "navLabel"),
        .content = {last(node, "content").attribute("src")},
        .link = {.rel = link.attribute("rel"), .type = link.attribute("type"), .hreflang = link.attribute("hreflang")},
        .navPoints = each(node, "navPoint", navPoint)};
}

NcxPackage ncx(MarkupNode node)
{
    return {label(node, "docTitle"), label(node, "docAuthor"), {each(last(node, "navMap"), "navPoint", navPoint)}};
}

TocLi listItem(MarkupNode node)
{
    const MarkupNode link = last(node, "a");
    const TocA target{link.attribute("href"), firstText(link)};
    // A link without a text is dropped together with its address, while the list item itself
    // stays.
    return {node.attribute("class"), node.attribute("id"),
            target.title.isEmpty() ? std::nullopt : std::optional(target)};
}

TocSection section(MarkupNode node)
{
    const MarkupNode nav = last(node, "nav");
    // Just the items of the last "ol" in the last "nav" are read; listItem() does not go down into
    // lists inside them.
    return {.class_ = node.attribute("class"),
            .type = node.attribute("type"),
            .header = {lastText(last(node, "header"), "h1")},
            .nav = {nav.attribute("type"), nav.attribute("id"), {each(last(nav, "ol"), "li", listItem)}}};
}

int clockValue(const QString& text)
{
    const QStringList parts = text.split(':');
    // A value without a colon, such as "5s", has one part and counts as 0.
    if (parts.size() != 2 && parts.size() != 3)
        return 0;
    double seconds = 0;
    // Each part moves the sum up by a factor of 60 and loses its fraction: "1:02:03.9" goes 1, 62,
    // 3723.
    for (const QString& part : parts)
        seconds = seconds * 60 + std::trunc(leadingNumber(part));
    return clamped(seconds);
}

SmilClip clip(MarkupNode node)
{
    return {node.attribute("src"), clockValue(node.attribute("clipBegin")), clockValue(node.attribute("clipEnd"))};
}

/// Puts a text, picture, sound or film into its place, and answers which it was.
std::optional<SmilMedia::Type> fill(SmilMedia& media, MarkupNode node)
{
    // Each kind has a place of its own, so a group can hold a text and a sound together, while a
    // second text replaces the first. Other names leave `media` untouched.
    if (node.name() == "text") {
        media.text = {node.attribute("src")};
        return SmilMedia::Type::Text;
    }
    if (node.name() == "img") {
        media.img = {node.attribute("src")};
        return SmilMedia::Type::Image;
    }
    if (node.name() == "audio") {
        media.audio = clip(node);
        return SmilMedia::Type::Audio;
    }
    if (node.name() == "video") {
        media.video = clip(node);
        return SmilMedia::Type::Video;
    }
    return std::nullopt;
}

std::optional<SmilMedia> media(MarkupNode node)
{
    SmilMedia found;
    // The answers of fill() are ignored for the children, so the type stays Group, and a child of
    // another kind, even a nested "par", is skipped.
    if (node.name() == "par") {
        found = {.eType = SmilMedia::Type::Group, .id = node.attribute("id")};
        for (MarkupNode child = node.firstChild(); child; child = child.nextSibling())
            fill(found, child);
    } else if (const auto type = fill(found, node)) {
        // Set after fill(), since the default type is Text. A medium outside a group keeps an
        // empty id.
        found.eType = *type;
    } else {
        return std::nullopt;
    }
    return found;
}

SmilPackage overlay(MarkupNode node)
{
    const MarkupNode sequence = last(last(node, "body"), "seq");
    SmilSeq seq{sequence.attribute("id"), sequence.attribute("textref"), sequence.attribute("type")};
    // The order of the document is kept. A nested "seq" gets nothing from media() and is left out
    // with all it holds.
    for (MarkupNode child = sequence.firstChild(); child; child = child.nextSibling()) {
        if (auto found = media(child))
            seq.medias.push_back(std::move(*found));
    }
    // The head is recorded as present or not; its content is not read. Without a body the package
    // still comes back, with an empty sequence.
    return {node.child("head") ? std::optional(SmilHead()) : std::nullopt, {std::move(seq)}};
}

QByteArray contentOf(const QString& path)
{
    // A failed read turns into empty bytes. These are not well-formed XML, so parse() answers
    // nothing, and the file readers need no error path of their own.
    return Files::read(path).value_or(QByteArray());
}

} // namespace

std::optional<ContainerPackage> allocParseContainerData(const QByteArray& bytes)
{
    return parse(bytes, container, {"rootfiles"});
}

std::optional<OpfPackage> allocParseOpfData(const QByteArray& bytes)
{
    return parse(bytes, package);
}

std::optional<NcxPackage> allocParseNcxPackage(const QByteArray& bytes)
{
    return parse(bytes, ncx);
}

std::optional<SmilPackage> allocParseSmilData(const QByteArray& bytes)
{
    return parse(bytes, overlay);
}

std::optional<ContainerPackage> allocParseContainerFile(const QString& path)
{
    return allocParseContainerData(contentOf(path));
}

std::optional<OpfPackage> allocParseOpfFile(const QString& path)
{
    return allocParseOpfData(contentOf(path));
}

std::optional<NcxPackage> allocParseNcxFile(const QString& path)
{
    return allocParseNcxPackage(contentOf(path));
}

std::optional<TocSection> allocParseTocFile(const QString& path)
{
    // The path starts below the root, so "body" is looked for among the root's children.
    return parse(contentOf(path), section, {"body", "section"});
}

std::optional<SmilPackage> allocParseSmilFile(const QString& path)
{
    return allocParseSmilData(contentOf(path));
}

} // namespace Epub
