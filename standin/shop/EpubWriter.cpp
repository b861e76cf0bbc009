/*
 * Packs chapters into an ePub 2 archive in memory. bytes() goes through the chapters once, writing
 * a page for each and collecting its entries for the manifest, the spine and the table of
 * contents, so the two index files can only be written after the loop. No date or random value is
 * added here, which keeps the output repeatable.
 */
#include "standin/shop/EpubWriter.h"

#include "core/Zip.h"

#include <QRegularExpression>

namespace standin {
namespace {

const char kContainer[] = R"(<container version="1.0" xmlns="urn:oasis:names:tc:opendocument:xmlns:container">
<rootfiles><rootfile full-path="OEBPS/content.opf" media-type="application/oebps-package+xml"/></rootfiles></container>)";

const char kPackage[] = R"(<package version="2.0" unique-identifier="id" xmlns="http://www.idpf.org/2007/opf">
<metadata xmlns:dc="http://purl.org/dc/elements/1.1/"><dc:identifier id="id">%1</dc:identifier><dc:title>%2</dc:title>
<dc:creator>%3</dc:creator><dc:language>%4</dc:language>%5</metadata>
<manifest><item id="ncx" href="toc.ncx" media-type="application/x-dtbncx+xml"/>%6</manifest>
<spine toc="ncx">%7</spine></package>)";

const char kContents[] = R"(<ncx version="2005-1" xmlns="http://www.daisy.org/z3986/2005/ncx/">
<docTitle><text>%1</text></docTitle><navMap>%2</navMap></ncx>)";

const char kNavPoint[] =
    R"(<navPoint id="%1"><navLabel><text>%2</text></navLabel><content src="%1.xhtml"/></navPoint>)";

const char kPage[] = R"(<html xmlns="http://www.w3.org/1999/xhtml" lang="%1"><head><title>%2</title></head>
<body><h1>%2</h1>
%3
</body></html>)";

// The declaration has to be the very first thing in the file, so the templates above leave it out.
Zip::Entry document(const QString& name, const QString& xml)
{
    return {name, R"(<?xml version="1.0" encoding="utf-8"?>)" + xml.toUtf8()};
}

} // namespace

QByteArray EpubWriter::bytes() const
{
    static const QRegularExpression han(R"(\p{Han})");
    // The first chapter alone decides the language. With no chapters, value(0) is an empty one and
    // the book counts as English.
    const QString language = chapters.value(0).html.contains(han) ? "zh" : "en";
    // Readers recognise an ePub by the "mimetype" entry, which must come first and be stored
    // uncompressed.
    QList<Zip::Entry> entries{{"mimetype", "application/epub+zip", false},
                              document("META-INF/container.xml", kContainer)};
    QString coverMeta, manifest, spine, navPoints;
    if (!cover.isEmpty()) {
        entries.append({"OEBPS/cover.png", cover, false});
        coverMeta = R"(<meta name="cover" content="cover"/>)";
        manifest = R"(<item id="cover" href="cover.png" media-type="image/png"/>)";
    }
    for (qsizetype index = 0; index < chapters.size(); ++index) {
        // One name serves as file name, manifest id and navigation id: the first chapter is "c1"
        // in "OEBPS/c1.xhtml".
        const QString name = QString("c%1").arg(index + 1);
        const QString heading = chapters[index].title.toHtmlEscaped();
        // The html goes in unescaped, so it must be well-formed. One arg() call with all the
        // values leaves a "%1" in the text alone.
        entries.append(
            document("OEBPS/" + name + ".xhtml", QString(kPage).arg(language, heading, chapters[index].html)));
        manifest += QString(R"(<item id="%1" href="%1.xhtml" media-type="application/xhtml+xml"/>)").arg(name);
        spine += QString(R"(<itemref idref="%1"/>)").arg(name);
        navPoints += QString(kNavPoint).arg(name, heading);
    }
    entries.append(document("OEBPS/toc.ncx", QString(kContents).arg(title.toHtmlEscaped(), navPoints)));
    entries.append(
        document("OEBPS/content.opf", QString(kPackage).arg(id, title.toHtmlEscaped(), author.toHtmlEscaped(), language,
                                                            coverMeta, manifest, spine)));
    return Zip::pack(entries);
}

} // namespace standin
