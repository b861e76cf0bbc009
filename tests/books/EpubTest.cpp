/*
 * Builds small EPUB archives in memory, imports them from the download folder, and compares the
 * table of contents, page HTML, search hits and shelf entry with what the archive says. SampleEpub
 * gathers manifest, spine and navigation; the fixture's import writes its bytes to a file and
 * returns the open book that the checks read. Two tests start outside programs through run
 * instead, so those programs and the sample sources must be present. The section ids in the checks
 * come from navigation entries, or from manifest items where no entry points to the file.
 */
#include "LibraryTest.h"

#include <QProcess>

namespace {

using Epub = LibraryTest;
// A generic lambda, unlike a function pointer, keeps default arguments and overloads usable:
// navPoint is called here both with and without nested entries.
constexpr auto kNavPoint = [](auto... arguments) { return SampleEpub::navPoint(arguments...); };

// Relative names such as lighthouse.md resolve against the sources folder, which must be set
// before the start. A program that cannot start, needs more than 200 seconds or ends with a code
// other than 0 throws, which fails the calling test with the program's own error output.
QByteArray run(const QString& program, const QStringList& arguments)
{
    QProcess process;
    process.setWorkingDirectory(SOURCES_DIR);
    process.start(program, arguments);
    if (!process.waitForFinished(200'000) || process.exitCode() != 0)
        throw std::runtime_error(
            (program + ": " + process.errorString() + process.readAllStandardError()).toStdString());
    return process.readAllStandardOutput();
}

/// The files that a page refers to must be where it says.
int countReferences(const QString& pagePath)
{
    int count = 0;
    const QString html = Files::read(pagePath).value();
    // The captured part ends before a #, so ch001.xhtml#x is checked as ch001.xhtml, and a link
    // such as #x within the page is neither matched nor counted.
    for (const auto& match : QRegularExpression(R"re((?:src|href)="([^"#]+))re").globalMatch(html)) {
        // Resolving against the page's own URL takes care of ../ and percent escapes. A name that
        // is not found there may still be one of the shared page resources.
        const QString inBook = QUrl::fromLocalFile(pagePath).resolved(QUrl(match.captured(1))).toLocalFile();
        EXPECT_TRUE(QFileInfo::exists(inBook) ||
                    QFileInfo::exists(BookPaths::pageResources() + '/' + match.captured(1)))
            << match.captured(1);
        ++count;
    }
    return count;
}

TEST_F(Epub, AFileThatIsListedOnceForEachHeadingIsReadOnce)
{
    // a.xhtml is listed plainly and again as a.xhtml#s, b.xhtml only with a fragment. The contents
    // still have just the three navigation entries, and B shows no anchor because its entry names
    // the whole file.
    SampleEpub epub = SampleEpub().page("a", "a.xhtml", "<p>x</p><h2 id='s'>S</h2>").list("a-s", "a.xhtml#s");
    epub.list("b-t", "b.xhtml#t").files["b.xhtml"] = SampleEpub::xhtml("<p id='t'>y</p>");
    epub.navPoints = kNavPoint("A", "A", "a.xhtml", kNavPoint("S", "S", "a.xhtml#s")) + kNavPoint("B", "B", "b.xhtml");
    EXPECT_THAT(contentsOf(*import(epub)), ElementsAre("A|a.xhtml", "-S|a.xhtml#s", "B|b.xhtml"));
}

TEST_F(Epub, BooksMadeByPandocCanBeRead)
{
    const QString font = download("body.ttf", "font");
    for (const QString format : {"epub2", "epub3"}) {
        SCOPED_TRACE(format);
        // The file name without .epub becomes the entry id, so the shelf is asked for epub2 and
        // epub3 below.
        const QString file = Paths::temporary(format + ".epub");
        run("pandoc", {"lighthouse.md", "-t", format, "--toc", "--toc-depth=3", "--epub-cover-image=map.svg",
                       "--epub-embed-font=" + font, "-o", file});
        const auto book = importFile(file);

        const Column entry = library->getColumnFromLocal(format).value();
        EXPECT_EQ(entry.title + entry.author.name + entry.roskBook.publisher, "灯塔看守人林海海岛出版社");
        EXPECT_EQ(entry.coverImageData, Files::read(SOURCES_DIR "/map.svg"));
        // The first three lines are skipped. The others show the heading depth as dashes, and
        // anchors in plain characters instead of percent escapes.
        EXPECT_THAT(contentsOf(*book).sliced(3),
                    ElementsAre("第一章　上岛|text/ch001.xhtml", "-石阶|text/ch001.xhtml#石阶",
                                "--第一百零七级|text/ch001.xhtml#第一百零七级",
                                "Chapter 2: Oil & Wicks|text/ch002.xhtml"));
        EXPECT_THAT(search(*book, "头一夜"), ElementsAre("第一百零七级: “[头一夜]最长。”他说。灯还没点，海先黑了。"));
        // The keyword is plain text: its < has to match what the HTML writes as &lt;.
        EXPECT_THAT(search(*book, "oil < 3"), ElementsAre("Chapter 2: Oil & Wicks: [oil < 3]"));

        const QString page =
            book->pages()->getBookSectionHtmlFilePath(book->getBookReadInfo(kPortrait).sectionId).value();
        EXPECT_GE(countReferences(page), 4);
        EXPECT_THAT(Files::read(page)->toStdString(),
                    testing::AllOf(HasSubstr("<image "), Not(HasSubstr("document.title"))));
        EXPECT_EQ(Files::read(book->pages()->pageFolder() + "/fonts/body.ttf"), "font");
    }
}

TEST_F(Epub, TheCommandPrintsABookMadeByAnotherConverter)
{
    const QString file = Paths::temporary("converted.epub");
    run("ebook2epub", {"lighthouse.fb2", file});
    const QString printed =
        run(KEMLIN_BOOK, {"--data", Paths::temporary("data"), "--search", "keeper", "--pages", file});
    EXPECT_THAT(printed.toStdString(),
                testing::AllOf(HasSubstr("Lin Hai"), HasSubstr("1  第一章　上岛  (section0001.xhtml)"),
                               HasSubstr("The [keeper] wrote oil")));
    // The last printed line is taken as the path of a page. Without trimming, a final newline
    // would make that last field empty.
    EXPECT_EQ(countReferences(printed.trimmed().section('\n', -1)), 2);
}

TEST_F(Epub, ContentsNameAndSplitTheReadingOrder)
{
    SampleEpub epub;
    // Page c lies beside the package's folder, so the paths in the contents start one level
    // higher, with OEBPS/ or Extra/. The item named outside leads out of the archive and must give
    // no section, just like the unknown spine reference below.
    epub.page("cover", "cover.xhtml", "<p>cover</p>")
        .page("a", "Text/a b.xhtml", "<p>preface</p><h1 id='top'>A</h1><a name='部分'/><p>part</p>")
        .page("b", "Text/100%.xhtml", "<p>b</p>")
        .page("c", "../Extra/c.xhtml", "<p>c</p>")
        .list("outside", "../../neighbour/secret.xhtml");
    epub.spine += "<itemref idref='unknown'/>";
    // Three entries share the id n, and the same file is written once with %20 and once with a
    // bare space. Elsewhere points to no file and is dropped, but its child C keeps its depth,
    // hence -C.
    epub.navPoints =
        kNavPoint("n", "A", "Text/a%20b.xhtml#top", kNavPoint("n", "A1", "./Text/a b.xhtml#%E9%83%A8%E5%88%86")) +
        kNavPoint("x", "Elsewhere", "gone.xhtml", kNavPoint("n", "\n  C\n", "../Extra/c.xhtml"));
    const auto book = import(epub);

    // The cover and b have no entry and stand untitled at their place in the reading order. A
    // starts where its file starts although it names #top, so the preface before the heading is
    // kept.
    EXPECT_THAT(contentsOf(*book),
                ElementsAre("|OEBPS/cover.xhtml", "A|OEBPS/Text/a b.xhtml", "-A1|OEBPS/Text/a b.xhtml#部分",
                            "|OEBPS/Text/100%.xhtml", "-C|Extra/c.xhtml"));
    // Repeated ids are numbered n, n-2, n-3, so that each section can be found by its own id.
    EXPECT_THAT(book->getBookCatalog().chapters[0].sections[0].originalIds,
                ElementsAre("cover", "n", "n-2", "b", "n-3"));
    EXPECT_THAT(pageOf(*book, "n"), testing::AllOf(HasSubstr("<p>cover</p>"), HasSubstr("<p>preface</p>"),
                                                   HasSubstr(R"(<a name="部分" roskid="n-2">)"), HasSubstr("<p>b</p>"),
                                                   HasSubstr("<p>c</p>")));
}

TEST_F(Epub, TheTableOfContentsIsFoundWhereverItIs)
{
    const QByteArray toc =
        "<nav epub:type='toc'><ol><li><a href='../a.xhtml'><span>Nav</span>&nbsp;A</a></li></ol></nav>";
    const QByteArray landmarks = "<nav epub:type='landmarks'><ol><li><a href='../a.xhtml'>Start</a></li></ol></nav>";
    // An item with the property nav counts even among other properties, and only its toc list is
    // used, not the landmarks. The id nav alone is enough in version 3.0, and in 2.0 when there is
    // no NCX. With an NCX, 2.0 prefers it, and 3.0 falls back to it when the nav has no toc. If
    // neither is found, the page is listed without a title.
    const struct {
        QByteArray version, item, navBody;
        bool hasNcx;
        QString title;
    } cases[] = {
        {"3.0", "id='x' properties='scripted nav'", landmarks + toc + landmarks, true, "Nav\u00a0A"},
        {"3.0", "id='nav'", "<section><div>" + toc + "</div></section>", false, "Nav\u00a0A"},
        {"3.0", "id='nav'", landmarks, true, "Ncx"},
        {"2.0", "id='nav'", toc, true, "Ncx"},
        {"2.0", "id='nav'", toc, false, "Nav\u00a0A"},
        {"2.0", "id='x'", toc, false, ""},
    };
    for (const auto& each : cases) {
        SampleEpub epub{.version = each.version, .manifest = "<item href='nav/nav.xhtml' " + each.item + "/>"};
        epub.page("a", "a.xhtml", "<p>a</p>").files["nav/nav.xhtml"] = SampleEpub::xhtml(each.navBody);
        epub.navPoints = each.hasNcx ? kNavPoint("n", "Ncx", "a.xhtml") : "";
        // The pointer difference is the index of the failing case.
        EXPECT_THAT(contentsOf(*import(epub)), ElementsAre(each.title + "|a.xhtml")) << &each - cases;
    }
}

TEST_F(Epub, CarelessEscapesCostNoCharacters)
{
    SampleEpub epub{.metadata = "<dc:title>War & Peace &amp; caf&eacute; <![CDATA[<&amp;>]]></dc:title>"};
    epub.page("a", "a&b.xhtml", "<p>a</p>").navPoints =
        kNavPoint("n", "R&D&mdash;&#x706F;&lt;&unknown;", "a&amp;b.xhtml");
    // A bare & and an unknown entity stay as written, known ones are decoded (&#x706F; is 灯), and
    // CDATA is literal, so the &amp; in it stays five characters.
    EXPECT_THAT(contentsOf(*import(epub)), ElementsAre("R&D—灯<&unknown;|a&b.xhtml"));
    EXPECT_EQ(library->getColumnFromLocal("book").value().title, "War & Peace & café <&amp;>");
}

TEST_F(Epub, FileNamesInTheLocalEncodingAreUnderstood)
{
    // Names stand in an archive as they are, outside its check sums. These two are equally long.
    SampleEpub epub = SampleEpub().list("a", "灯塔.xhtml");
    epub.files["NAME.xhtml"] = "<p>text</p>";
    // The four bytes are 灯塔 in a local encoding, two bytes a character. As NAME is four bytes too,
    // no offset or length in the archive changes, and replace alters every occurrence, so the
    // local header and the central directory agree.
    const auto book = importFile(download("book.epub", epub.bytes().replace("NAME", "\xb5\xc6\xcb\xfe")));
    EXPECT_THAT(pageOf(*book, "a"), HasSubstr("<p>text</p>"));
}

TEST_F(Epub, EncryptedPagesAreRefusedButEncryptedFontsAreNot)
{
    const auto importWithEncrypted = [&](const QByteArray& path) {
        const Zip::Entry list{"META-INF/encryption.xml",
                              "<encryption><EncryptedData><CipherData><CipherReference URI='" + path +
                                  "'/></CipherData></EncryptedData></encryption>"};
        return library->importLocalBook(
            download("book.epub", Zip::pack(SampleEpub().chapter("a", "a").entries() << list)));
    };
    // The listed URIs start at the root of the archive. One that names a page of the book ends the
    // import, while one that names a font does not.
    EXPECT_EQ(importWithEncrypted("OEBPS/a.xhtml").error(), ImportError::Encrypted);
    EXPECT_TRUE(importWithEncrypted("OEBPS/body.otf"));
}

TEST_F(Epub, TitleAndCoverComeFromThePackageAndMoveWithTheContainer)
{
    SampleEpub epub{.version = "3.0",
                    .metadata = "<dc:title id='t'>灯塔 𠮷</dc:title><dc:title>副题</dc:title>"
                                "<meta refines='#t' property='title-type'>main</meta>",
                    .manifest = "<item id='c' href='art/my%20cover.png' properties='cover-image'/>",
                    .files = {{"art/my cover.png", "picture"}}};
    import(epub.chapter("a", "<p>a</p>"));
    import(SampleEpub{.metadata = "<meta name='cover' content='../../book/book.epub'/>"}.chapter("a", "a"), "plain");

    // Reopening the library under another container path shows that nothing stored depends on the
    // old absolute path. It is closed before the folder is renamed, so that the new engine has
    // only the stored data to go by.
    const QString moved = Paths::container() + "-moved";
    const QString home = Paths::container();
    library.reset();
    ASSERT_TRUE(QDir().rename(home, moved));
    Paths::setContainer(moved);
    library.emplace();
    const Column entry = library->getColumnFromLocal("book").value();
    const Column plain = library->getColumnFromLocal("plain").value();
    QDir().rename(moved, home);

    EXPECT_EQ(entry.title, "灯塔 𠮷");
    EXPECT_EQ(entry.coverImageThumbnailData, "picture");
    EXPECT_EQ(plain.title, "plain");
    // The second book names a file outside its own folder, the first book's archive, as its cover.
    // That link is dropped, and the entry falls back to its file name and the EPUB icon.
    EXPECT_EQ(plain.coverImageLink.href, "");
    EXPECT_EQ(plain.iconName(), "home_epub");
}

TEST_F(Epub, ShortSectionsAreJoinedAndAFileIsNeverSplit)
{
    SampleEpub epub;
    // A paragraph of kLongText has 50 bytes, so a and b get 280 whole paragraphs each and c gets
    // 700: 14,000 + 14,000 + 35,000 bytes. The first two are short enough to be joined with the
    // next, and c closes the group.
    epub.chapter("a", kLongText.left(14'000)).chapter("b", kLongText.left(14'000)).chapter("c", kLongText);
    // Both entries point into c.xhtml, one without an anchor and one with an anchor that does not
    // exist. Neither gives a place to cut, so the file stays whole and c2 and c3 become further
    // ids of its block.
    epub.navPoints += kNavPoint("c2", "c2", "c.xhtml") + kNavPoint("c3", "c3", "c.xhtml#nowhere");
    epub.chapter("d", "<p>d</p>").chapter("missing", "").chapter("e", "<p>e</p>").files.remove("missing.xhtml");
    const auto book = import(epub);

    QStringList groups;
    for (const Section& section : book->getBookCatalog().sections()) {
        groups.append(section.originalIds.join(' '));
        EXPECT_EQ(section.pages(kLandscape).count % 2, 0);
        for (const PageLayout layout : {kPortrait, kLandscape, PageLayout{6}})
            EXPECT_EQ(section.pages(layout).offset,
                      book->pageMap().originalSectionsOf(section)[0]->pages(layout).offset);
    }
    EXPECT_THAT(groups, ElementsAre("a b c c2 c3", "d", "missing", "e"));
    // 63 KB at 800 bytes a page, however many entries point into it.
    EXPECT_NEAR(book->getBookCatalog().pageCount(kPortrait), 83, 2);
    EXPECT_THAT(pageOf(*book, "c"), HasSubstr(R"(id="c" class="chapter" roskid="c2 c3">)"));

    EXPECT_THAT(pageOf(*book, "missing"),
                testing::AllOf(HasSubstr("<h1>missing</h1>"), HasSubstr(R"(href="rosk:DownloadSection;missing")"),
                               HasSubstr(R"(href="rosk:nextload;missing")")));
    // The missing section takes one page in portrait. Going on from d therefore skips to gap + 1,
    // going back from e to gap - 1, and after e there is nothing left.
    const int gap = book->pageMap().searchSectionOriginal("missing")->pages(kPortrait).offset;
    EXPECT_EQ(book->pageMap().getAvailablePageAfterOriginalSection("d", kPortrait), gap + 1);
    EXPECT_EQ(book->pageMap().getAvailablePageBeforeOriginalSection("e", kPortrait), gap - 1);
    EXPECT_EQ(book->pageMap().getAvailablePageAfterOriginalSection("e", kPortrait), std::nullopt);
}

} // namespace
