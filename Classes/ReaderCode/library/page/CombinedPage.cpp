/*
 * Gathers the styles and contents of several page files and sets them into a template as one page.
 * Each call of add() collects a file's styles in links_ and rules_ and appends its content to
 * blocks_, so the calls must come in the order in which the files are to be read. html() then
 * places the three in a template and changes none of them.
 */
#include "books/page/CombinedPage.h"

#include "books/page/BlockWriter.h"
#include "books/page/StyleSheet.h"

#include <QRegularExpression>

namespace {

constexpr QByteArrayView kHeadEnd = "</head>";
constexpr QByteArrayView kContentStart = R"(<div class="m-content">)";
/// Stands for a page break: its margin is higher than any page.
constexpr QByteArrayView kSeparator = R"(<p style="margin-top:0px;margin-bottom:1500px"></p>)";

/// The reading order may hold a picture in place of a page. An SVG is markup and goes the usual way.
QByteArray asMarkup(const Section& section, const QByteArray& file)
{
    static const QRegularExpression picture(R"(\.(jpe?g|png|gif|webp)$)", QRegularExpression::CaseInsensitiveOption);
    if (!section.localPath.contains(picture))
        return file;
    // The file name alone is enough, because add() resolves addresses from the folder in which the
    // section lies.
    return "<img src=\"" + BookLink{section.localPath.section('/', -1)}.hrefFrom({}).toUtf8() + "\">";
}

/// Books from the reading service link to its style sheets. The template links to the packaged one in their place.
bool isServiceStyle(const QString& href)
{
    const QString name = href.section('/', -1).toLower();
    return name == "style-iphone.css" || name == "style-ipad2.0.css";
}

QStringList classesOf(MarkupNode page)
{
    const MarkupNode html = page.child("html");
    return (html.attribute("class") + ' ' + html.child("body").attribute("class")).simplified().split(' ');
}

} // namespace

CombinedPage::CombinedPage(QString pageFolder, QStringList sectionIds)
    : pageFolder_(std::move(pageFolder)), sectionIds_(std::move(sectionIds))
{
}

void CombinedPage::add(const std::vector<const Section*>& sections, const QByteArray& file,
                       const std::optional<Highlighted>& highlighted)
{
    // `sections` must not be empty. The first one stands for the whole file: its path, id and
    // checksum are used.
    const Section& section = *sections.front();
    const Markup page = Markup::fromHtml(asMarkup(section, file));
    const LinkMover move{BookLink::folderOf(pageFolder_ + '/' + section.localPath), pageFolder_};
    // Styles come from the book's file even if a highlighted block replaces its content below.
    addStyles(page.document(), section, move);

    if (!blocks_.isEmpty())
        blocks_ += kSeparator;
    if (highlighted) {
        blocks_ +=
            BlockWriter(sections, sectionIds_, {highlighted->folder, pageFolder_}, BlockWriter::Source::ReadersCopy)
                .write(highlighted->block);
    } else {
        blocks_ += BlockWriter(sections, sectionIds_, move, BlockWriter::Source::Book).write(page.document());
    }
}

void CombinedPage::addStyles(MarkupNode page, const Section& section, const LinkMover& move)
{
    for (const MarkupNode link : page.descendants("link")) {
        // An address that cannot be moved becomes an empty string, which addLink() skips.
        if (link.attributeLists("rel", "stylesheet") && !link.attributeLists("rel", "alternate"))
            addLink(move(link.attribute("href")).value_or(QString()), section);
    }
    for (const MarkupNode style : page.descendants("style")) {
        if (!style.attribute("type").isEmpty() && !style.attributeLists("type", "text/css"))
            continue;
        const QString media = style.attribute("media");
        // The media condition would be lost with the element, so it moves into the rules: "print"
        // gives "@media print{…}".
        const QString css = media.isEmpty() ? style.text() : "@media " + media + '{' + style.text() + '}';
        const StyleSheet::Scoped sheet = StyleSheet::scope(css, {section.id, classesOf(page)}, move);
        rules_ += sheet.rules;
        for (const QString& href : sheet.imports)
            addLink(href, section);
    }
}

void CombinedPage::addLink(const QString& href, const Section& section)
{
    // Addresses are compared after the move, so pages in different folders that share a sheet
    // yield one link. It carries the checksum of the section that asked first.
    if (href.isEmpty() || isServiceStyle(href) || linked_.contains(href))
        return;
    linked_.insert(href);
    links_ += R"(<link rel="stylesheet")";
    BlockWriter::appendAttribute(links_, "href", href);
    BlockWriter::appendAttribute(links_, "md5", section.md5);
    links_ += ">\n";
}

bool CombinedPage::isWhole(const QByteArray& html)
{
    constexpr QByteArrayView kParts[] = {kHeadEnd, "<body", R"(class="chapter")", R"(id="J_OC")"};
    return std::ranges::all_of(kParts, [&](QByteArrayView part) { return html.contains(part); });
}

std::optional<QByteArray> CombinedPage::html(QByteArray pageTemplate) const
{
    const qsizetype head = pageTemplate.indexOf(kHeadEnd);
    const qsizetype content = pageTemplate.indexOf(kContentStart);
    // As `head` is not negative here, the second test also catches a missing content block, whose
    // index is -1.
    if (head < 0 || content < head)
        return std::nullopt;
    const QByteArray style = rules_.isEmpty() ? "" : "<style type=\"text/css\">\n" + rules_.toUtf8() + "</style>\n";
    // The later position is filled first, so that `head` stays valid. With the head's end at 100
    // and the content block at 300, the blocks go in at 323 and the styles at 100.
    return pageTemplate.insert(content + kContentStart.size(), blocks_).insert(head, links_ + style);
}
