/*
 * Checks the records that hold the service's data, the readers of an EPUB's own documents, and the
 * converters that turn those documents into catalogs and shelf entries. The Documents tests parse
 * small texts, many of them first written to a file, and look at the resulting Epub structures.
 * The converter tests skip parsing and start from hand-built structures, so a failure there points
 * to the conversion itself. They compare catalogs through outline(), which turns each section into
 * one line.
 */
#include "../books/ArchiveCheck.h"
#include "../books/LibraryTest.h"
#include "bookslegacy/ServiceSettings.h"
#include "bookslegacy/epub/EpubConverters.h"
#include "bookslegacy/model/Description.h"
#include "bookslegacy/model/FeedKeys.h"
#include "bookslegacy/model/Link.h"
#include "core/UserDefaults.h"
#include "util/Md5.h"

TEST(Records, AnArchiveKeepsWhatTheServiceSays)
{
    // The namespace Rosk is not part of the class name kept in the archive.
    EXPECT_EQ(throughArchive<Rosk::Entry>()["$class"], "Entry");
    EXPECT_EQ(keyCount(throughArchive<Rosk::Feed>()), 5);
    EXPECT_TRUE(throughArchive<Rosk::Font>()["auto"].toBool());
}

TEST(Records, AShelfEntryIsDescribedAndRepaired)
{
    // The line break in the title becomes a space, which keeps each field on a line of its own;
    // the split below depends on that.
    const Column entry{{.entryId = "42", .title = "灯塔\n看守人", .author = {"林海"}}, 7, true};
    EXPECT_THAT(description(entry).split('\n'),
                testing::IsSupersetOf({"isLocalColumn = YES", "title = 灯塔 看守人", "author = (name: 林海)"}));

    // The folder "old" next to the present container plays the part of a former container. A path
    // into its Library is moved to the same place in the present one.
    const QString beside = QFileInfo(Paths::container()).path();
    const auto repaired = [](Link link) { return repairHref(link); };
    EXPECT_EQ(repaired({beside + "/old/Library/old.png"}), Paths::container() + "/Library/old.png");
    // These stay as they are: a web address, although it has a folder "old" too, a file lying
    // directly beside the container, and a path already in the documents folder.
    for (const QString& href : {QString("https://a.example/old/x.png"), beside + "/x.png", Paths::documents("x.png")})
        EXPECT_EQ(repaired({href}), href);
}

TEST(Records, TheServiceSettingsStoreTheirDefaultsExceptTheFontStyle)
{
    // The getters come first because reading a setting also stores its default, as the flag below
    // shows. The font style returns its default 0 but leaves no key behind.
    EXPECT_TRUE(MSSettings::valueForMailPush());
    EXPECT_EQ(MSSettings::valueForHomePageMode(), 10000);
    EXPECT_EQ(MSSettings::valueForFontStyle(), 0);
    EXPECT_TRUE(UserDefaults::standard().flag("kKeeForMailPush"));
    EXPECT_FALSE(UserDefaults::standard().contains("kKeyForFontStyle"));
    MSSettings::setValueForPicMode(2);
    EXPECT_EQ(MSSettings::valueForPicMode(), 2);
}

// Takes download() from LibraryTest to turn a text into a file that the parsers can open.
class Documents : public LibraryTest {};

TEST_F(Documents, ThePackageIsReadWithAllItsMetadataAndItsGuide)
{
    const auto container = Epub::allocParseContainerFile(download(
        "c.xml", R"(<container><rootfiles><rootfile full-path="a.opf" media-type="t"/></rootfiles></container>)"));
    EXPECT_EQ(container.value().rootfiles.at(0).mediaType, "t");
    EXPECT_FALSE(Epub::allocParseContainerData("<container><rootfile/></container>"));
    // The first item is complete, yet a document cut off inside the second gives no package at all
    // instead of one with a single item.
    EXPECT_FALSE(Epub::allocParseOpfData("<package><manifest><item id='a' href='a.html'/><item id='cut"));
    EXPECT_FALSE(Epub::allocParseOpfFile(Paths::caches("missing.opf")));

    // The last title with text of its own wins, here B. The empty title after it and the one whose
    // text sits in a child element do not replace it.
    const QByteArray dc = R"(<dc:title>A</dc:title><dc:title>B</dc:title><dc:title/><dc:title><b>C</b></dc:title>
        <dc:language>zh</dc:language>
        <dc:identifier>urn:1</dc:identifier><dc:date>1851</dc:date><meta name="cover" content="c"/>)";
    // The same elements must read alike whether they stand directly in metadata or inside
    // dc-metadata.
    for (const QByteArray& metadata : {dc, QByteArray("<dc-metadata>" + dc + "</dc-metadata>")}) {
        const auto package = Epub::allocParseOpfData(
            R"(<package xmlns:dc="dc" version="3.0.1" unique-identifier="uid"><metadata>)" + metadata +
            R"(<x-metadata><meta name="x" content="y"/></x-metadata></metadata>
            <manifest><item id="a" href="a%20b.html" media-type="text/html" media-overlay="s"/></manifest>
            <spine toc="ncx"><itemref idref="a" linear="yes"/><itemref idref="b" linear="Yes"/></spine>
            <guide><reference title="封面" href="c.html" type="cover"/></guide></package>)");
        ASSERT_TRUE(package);
        const Epub::OpfDcMetadata& about = package->metadata.dcMetadata;
        // The package id is the attribute "uid", while the metadata id is the text of
        // dc:identifier. The href keeps its percent encoding, so "%20" is not yet a space.
        EXPECT_THAT(
            (QStringList{package->id, about.title, about.language, about.id, about.date, about.metas.at(0).content,
                         package->metadata.xMetadata.xnames.at(0).content, package->manifest.items.at(0).href,
                         package->manifest.items.at(0).media_overlay, package->guide.items.at(0).title}),
            ElementsAre("uid", "B", "zh", "urn:1", "1851", "c", "y", "a%20b.html", "s", "封面"));
        // Just the leading number of "3.0.1" is kept.
        EXPECT_EQ(package->version, 3);
        EXPECT_TRUE(package->spine.idrefs.at(0).linear);
        // The comparison is case-sensitive: "Yes" does not count as "yes".
        EXPECT_FALSE(package->spine.idrefs.at(1).linear);
    }
}

TEST_F(Documents, BothTablesOfContentsAreRead)
{
    const QString path = download("toc.ncx", R"(<ncx><docAuthor><text>林海</text></docAuthor><navMap>
        <navPoint id="a" playOrder="12th"><navPoint><content src="a.html#p2"/></navPoint></navPoint></navMap></ncx>)");
    const Epub::NcxPackage ncx = Epub::allocParseNcxFile(path).value();
    EXPECT_EQ(ncx.docAuthor.text, "林海");
    // The digits at the start of "12th" are read and the rest is dropped.
    EXPECT_EQ(ncx.navMap.navPoints.at(0).playOrder, 12);
    EXPECT_EQ(ncx.navMap.navPoints.at(0).navPoints.at(0).content.src, "a.html#p2");
    EXPECT_FALSE(Epub::allocParseTocFile(path));

    const auto nav = Epub::allocParseTocFile(download("nav.xhtml", R"(<html xmlns:e="e"><body><section class="c">
        <header><h1>目录</h1></header><nav e:type="toc"><ol><li><a href="a.html">一</a></li>
        <li><a href="b.html"><span>二</span></a></li></ol></nav>
        </section></body></html>)"));
    ASSERT_TRUE(nav);
    EXPECT_THAT((QStringList{nav->header.h1, nav->nav.type, nav->nav.ol.lis.at(0).a.value().title}),
                ElementsAre("目录", "toc", "一"));
    // The text of this link lies in a span and not directly in the link. The list item keeps its
    // place but has no link.
    EXPECT_FALSE(nav->nav.ol.lis.at(1).a);

    // The section without a file is skipped and the second "a" is dropped, leaving the order of
    // first appearance.
    const BookCatalog catalog{{{.sections = {{.localPath = "a"}, {}, {.localPath = "a"}, {.localPath = "b"}}}}};
    EXPECT_THAT(Epub::allocMakeOpfSpineArrayByBookCatalog(catalog).value(), ElementsAre("a", "b"));
}

TEST_F(Documents, AMediaOverlayListsItsGroupsAndClips)
{
    const auto smil = Epub::allocParseSmilFile(download("a.smil", R"(<smil xmlns:e="e"><body><seq e:textref="a.html">
        <par id="p1"><text src="a.html#1"/><audio src="a.mp3" clipBegin="0:01:02.5" clipEnd="2:03"/></par>
        <other/><img src="a.png"/><video src="a.mp4" clipBegin="12.5s" clipEnd="99999999999:0:0"/></seq></body></smil>)"));
    ASSERT_TRUE(smil);
    using Type = Epub::SmilMedia::Type;
    const auto& medias = smil->body.seq.medias;
    ASSERT_EQ(medias.size(), 3u);
    EXPECT_EQ(smil->body.seq.textref, "a.html");
    // The element "other" is left out, so four children give three medias. The par becomes a group
    // that holds its text and audio.
    EXPECT_THAT((std::array{medias[0].eType, medias[1].eType, medias[2].eType}),
                ElementsAre(Type::Group, Type::Image, Type::Video));
    EXPECT_EQ(medias[0].text.value().src, "a.html#1");
    // Clip times are whole seconds: "0:01:02.5" is 60 + 2 = 62 with the fraction dropped, and
    // "2:03" is 2 * 60 + 3 = 123. "12.5s", with its unit, gives 0, and the huge hour count stops
    // at INT_MAX instead of overflowing.
    EXPECT_THAT((std::array{medias[0].audio.value().clipBegin, medias[0].audio->clipEnd,
                            medias[2].video.value().clipBegin, medias[2].video->clipEnd}),
                ElementsAre(62, 123, 0, INT_MAX));
}

namespace {

/// Its reading order is a, b, c.
Epub::OpfPackage threePages()
{
    // Two spine entries must fall out: "unlisted" has no manifest item and "fileless" has an item
    // without a file. The picture is in the manifest but not in the spine.
    return {.manifest = {{{"ia", "a"}, {"ib", "b"}, {"ic", "c"}, {"picture", "images/c.png"}, {"fileless"}}},
            .spine = {.idrefs = {{"unlisted"}, {"ia"}, {"ib"}, {"fileless"}, {"ic"}}}};
}

Epub::NcxNavPoint point(const QString& name, const QString& src, std::vector<Epub::NcxNavPoint> children = {})
{
    return {.id = name.toLower(), .navLabel = {name}, .content = {src}, .navPoints = std::move(children)};
}

/// "id title file#anchor level number" of each section.
QStringList outline(const BookCatalog& catalog)
{
    QStringList lines;
    for (const Section& each : catalog.sections()) {
        // The four strings fill %1 to %4 in one call; the numbers then take the lowest markers
        // left, %5 and then %6, so the order of the calls matters.
        lines.append(QString("%1 %2 %3#%4 %5 %6")
                         .arg(each.id, each.title, each.localPath, each.anchor)
                         .arg(each.type)
                         .arg(each.indexId));
    }
    return lines;
}

} // namespace

TEST(Converters, ATableOfContentsNamesAndSplitsTheReadingOrder)
{
    EXPECT_THAT(Epub::allocMakeOpfSpineArrayByOpf(threePages()).value(), ElementsAre("a", "b", "c"));
    EXPECT_FALSE(Epub::allocMakeOpfSpineArrayByOpf({}) || Epub::ncxPackage2BookCatalog({}));
    // With an empty table of contents the merge gives the same catalog as the package alone.
    EXPECT_TRUE(Epub::opf_ncx2BookCatalog({}, threePages()) == Epub::opfPackage2BookCatalog(threePages()));

    const Epub::NcxPackage ncx{
        .navMap = {{point("A", "a#top", {point("A1", "a#p2", {point("X", "elsewhere")}), point("A2", "a#p3")}),
                    point("C", "c#p")}}};
    // The level is 100 plus the depth, and the numbers run through the points in document order.
    // An anchor is kept just where the section before it has the same file: A1 follows A in a and
    // keeps p2, while A2 comes after X in another file and loses p3.
    EXPECT_THAT(
        outline(Epub::ncxPackage2BookCatalog(ncx).value()),
        ElementsAre("a A a# 100 0", "a1 A1 a#p2 101 2", "x X elsewhere# 102 3", "a2 A2 a# 101 3", "c C c# 100 3"));
    const BookCatalog merged = Epub::opf_ncx2BookCatalog(ncx, threePages());
    // The chapter takes the manifest's id, while its sections keep the ids of their points.
    EXPECT_EQ(merged.chapters.at(0).id, "ia");
    // X drops out because its file is not in the reading order, but A2 keeps number 3 and still
    // has no anchor. The file b, which no point names, gets an untitled section. The numbers of b
    // and c are their places in the reading order, counted from 0.
    EXPECT_THAT(outline(merged),
                ElementsAre("a A a# 100 0", "a1 A1 a#p2 101 2", "a2 A2 a# 101 3", "ib  b# 100 1", "c C c# 100 2"));

    Epub::TocSection nav;
    nav.nav.ol.lis = {
        {.id = "1", .a = {{"a#p", "A"}}}, {.id = "2"}, {.id = "3", .a = {{"b", "B"}}}, {.id = "4", .a = {{"b", "B2"}}}};
    // The link "a#p" does not name the file a, so that page stays untitled. The first link to b
    // gives the page its title; the second adds a section with the list item's id 4 and its place
    // 3, counted from 0.
    EXPECT_THAT(outline(Epub::opf_nav2BookCatalog(nav, threePages())),
                ElementsAre("ia  a# 100 0", "ib B b# 100 1", "4 B2 b# 100 3", "ic  c# 100 2"));
}

TEST(Converters, AShelfEntryGetsACoverFromInsideItsBookOnly)
{
    Epub::OpfPackage package = threePages();
    const QString folder = "Library/Books/" + Md5::encode("42") + "/OPS/";
    const Column given{{.coverImageThumbnailLink = {"own.png"}, .roskBook = {.style = 2}}};
    // The cover name is first sought as a manifest id, so "picture" gives images/c.png; "file.png"
    // is no id and is taken as a file name. An item without a file, or a path that leaves the
    // book, gives no cover. The meta named "other" comes first in the list and must be passed
    // over.
    for (const auto& [named, cover] :
         std::initializer_list<std::pair<QString, QString>>{{"picture", folder + "images/c.png"},
                                                            {"file.png", folder + "file.png"},
                                                            {"fileless", ""},
                                                            {"../../x", ""}}) {
        package.metadata.dcMetadata = {
            .title = "灯塔", .creator = "林海", .metas = {{"other", "ia"}, {"cover", named}}};
        const Column entry = Epub::ncxPackage2Column(package, "OPS", "42", given);
        EXPECT_EQ(entry.coverImageLink.href, cover);
        EXPECT_EQ(std::tuple(entry.coverImageThumbnailLink.href, entry.roskBook.style, entry.author.name,
                             entry.isBookColumn()),
                  std::tuple("own.png", 2, "林海", true));
    }
}
