/*
 * Checks the HTML made from a book's files: what is kept, removed or rewritten, how encodings and
 * styles are treated, what search sees, and how stored pages survive a full disk or damage. The
 * tests import a small book and read the page through pageOf, which looks up the combined section
 * first, so several files may stand in one page. StyleSheet is also tested alone, without a
 * library.
 */
#include "LibraryTest.h"
#include "books/page/StyleSheet.h"
#include "testsupport/FullDisk.h"

#include <QStringEncoder>

namespace {

using Page = LibraryTest;

TEST_F(Page, ContentIsKeptAndWhatCouldActIsNot)
{
    // Each body is paired with the exact HTML expected. Scripts, event handlers, forms, frames and
    // script links go, but the text around them stays. Ids and attributes that the reader uses
    // itself, such as J_OC, roskid or the highlight tag, are taken from the book's markup.
    // References that leave the book lose their address. The attribute data-latin marks blocks or
    // inline parts with Latin punctuation but no Chinese, and data-picture marks paragraphs that
    // hold only a picture.
    const std::pair<QByteArray, std::string> cases[] = {
        {"<p onclick='x()' class='c'>a<script>x('</p>')</script><!-- c --></p>", R"(<p class="c">a</p>)"},
        {"<p><a id='e'/>a<br/>&mdash; &lt;b&gt;<![CDATA[1<2]]></p>",
         R"(<p data-latin><a id="e"></a>a<br>— &lt;b&gt;1&lt;2</p>)"},
        {"<p><a href=' javascript:x()'>a</a><a href='java&#9;script:x()'>b</a><a "
         "href='web:getbookurlclick:{}'>c</a></p>",
         "<p><a>a</a><a>b</a><a>c</a></p>"},
        {"<p><a href='https://example.org/?a&amp;b'>a</a><a href='b.xhtml#n'>b</a><a href='#n'>c</a></p>",
         R"(<p><a href="https://example.org/?a&amp;b">a</a><a href="Text/b.xhtml#n">b</a><a href="#n">c</a></p>)"},
        {"<p><img src='../Images/图 1.png'/><img src='../../../other/x.png'/><img src='..%2f..%2f..%2fx'/>"
         "<img src='/etc/passwd'/><img src='file:///etc/passwd'/><img src='//example.org/x' "
         "srcset='//example.org/y'/></p>",
         R"(<p data-picture><img src="Images/%E5%9B%BE%201.png"><img><img><img><img><img></p>)"},
        {"<p style='background:url(http://example.org/x) , url(x.png)'>a</p>",
         R"x(<p style="background:none , url(&quot;Text/x.png&quot;)">a</p>)x"},
        {"<meta http-equiv='refresh' content='0'/><base href='/'/><iframe src='a.xhtml'>i</iframe>"
         "<form action='x'><object data='a.swf'><p>a</p></object></form>",
         "<p>a</p>"},
        {"<p><object id='o' data='a.svg' onload='x()'>no picture</object><embed src='b' type='image/png'>c</p>"
         "<object data='http://example.org/a.png'>d</object>",
         R"(<p><img src="Text/a.svg" id="o"><img src="Text/b">c</p>d)"},
        {"<p>“Don’t,” <i>he said</i></p><p>“别，”<i>he’d said</i></p><p>……</p>",
         "<p data-latin>“Don’t,” <i>he said</i></p><p>“别，”<i data-latin>he’d said</i></p><p>……</p>"},
        {"<p><svg:svg onload='x()'><svg:script>x()</svg:script><set to='javascript:x()'/>"
         "<image xlink:href='c.jpg'/></svg:svg></p>",
         R"(<p data-picture><svg><image xlink:href="Text/c.jpg"></image></svg></p>)"},
        {"<noscript><p title='</noscript><img onerror=\"x()\">'>a</p></noscript>",
         R"x(<p title="&lt;/noscript&gt;&lt;img onerror=&quot;x()&quot;&gt;">a</p>)x"},
        {"<p id='J_OC' roskid='a' md5='0'><a id='rsok:highlight;1' href='rsok:highlight;1'>a</a><b id='cover'/></p>",
         "<p><a>a</a><b></b></p>"},
        {"<div>bar</div><div class='m-content'><p>a</p></div><p>b</p><div id='book-bottom'>c</div>",
         "<p>a</p><p>b</p>"},
        {"<div>a</div>", "<div>a</div>"},
        {"<div> <i></i></div>", "<div> <i></i></div><p>&nbsp;</p>"},
    };
    for (const auto& [body, expected] : cases) {
        // The empty cover lies one folder above the page, and links are rewritten to start from
        // there: b.xhtml becomes Text/b.xhtml, and ../Images/ becomes Images/.
        const auto book = import(SampleEpub().page("cover", "cover.xhtml", "").page("a", "Text/a.xhtml", body));
        // With the block's start before it and the next block after it, the expected text must be
        // the whole content; anything left over fails the case.
        EXPECT_THAT(pageOf(*book, "a"),
                    HasSubstr(R"(id="a" class="chapter">)" + expected + R"(</div><div id="J_OC">)"));
    }
}

TEST_F(Page, FilesOfAnyEncodingAndKindAreJoined)
{
    SampleEpub epub;
    // The declared encodings do not quite fit the bytes: 𠮷 needs GB18030 though gb2312 is named,
    // the quotes \x93 and \x94 are letters of Windows-1252 and not of ISO-8859-1, and stale.html
    // names gbk but is UTF-8. The picture has markup among its bytes that must not be read as a
    // page.
    epub.files = {
        {"gb.html", QStringEncoder("GB18030")(u"<meta charset=gb2312><p>灯塔𠮷</p>")},
        {"latin.html", "<?xml version='1.0' encoding='ISO-8859-1'?><html><body><p>\x93"
                       "caf\xe9\x94</p></body></html>"},
        {"wide.html", QStringEncoder(QStringEncoder::Utf16BE, QStringEncoder::Flag::WriteBom)(u"<p>石阶</p>")},
        {"stale.html", "<meta charset=gbk><p>海岛</p>"},
        {"cover.svg", "<?xml version='1.0'?><svg viewBox='0 0 1 1'><script>x()</script><rect/></svg>"},
        {"plate.jpg", "\xff\xd8\xff<p>bytes</p>"},
    };
    for (const QString& name : epub.files.keys())
        epub.list(name.toUtf8(), name.toUtf8());
    // All files are short enough to share one page, so the page of the first shows every one of
    // them.
    const std::string page = pageOf(*import(epub), "gb.html");
    for (const char* part : {"<p>灯塔𠮷</p>", ">“café”</p>", "<p>石阶</p>", "<p>海岛</p>", R"(<img src="plate.jpg">)",
                             R"(<svg viewbox="0 0 1 1"><rect></rect></svg>)"})
        EXPECT_THAT(page, HasSubstr(part));
}

TEST_F(Page, TheDeclarationsOfADoctypeAreNoText)
{
    SampleEpub epub = SampleEpub().list("a", "a.xhtml");
    // The doctype ends with a space between ] and >, so the first literal ]> of the file stands in
    // the body. Looking for that pair would swallow the start of the text, and stopping at the
    // first ] would end inside an entity's value.
    epub.files["a.xhtml"] = "<?xml version='1.0'?><!DOCTYPE html [\n<!ENTITY nbsp '&#160;'>\n<!ENTITY x '[1]'>\n] >"
                            "<html><body><p>a[0]>b</p></body></html>";
    EXPECT_THAT(pageOf(*import(epub), "a"), HasSubstr(R"(class="chapter"><p>a[0]&gt;b</p></div>)"));
}

TEST_F(Page, TagsThatAreNeverClosedLoseNoText)
{
    // Unclosed, these tags nest 600 deep. Every line must still be found once, wherever the page
    // is cut.
    for (const QByteArray line : {"<font size=2>line<br>", "<DIV>line"}) {
        const auto book = import(SampleEpub().page("a", "a.html", line.repeated(600)));
        EXPECT_EQ(search(*book, "line").size(), 600) << line.toStdString();
    }
}

TEST_F(Page, WhatTheBodySaysHoldsForItsBlock)
{
    SampleEpub epub = SampleEpub().list("a", "a.html");
    // The section's block takes the place of html and body, so it gets their direction and style.
    // The body has the class poem, so body.poem becomes #a; it lacks prose, so that class stays in
    // the selector and the rule does not match.
    epub.files["a.html"] = "<html dir='rtl'><style>body.poem p {a:b} body.prose p {c:d}</style>"
                           "<body class='poem' style='background:url(//example.org/x)'><p>a</p></body></html>";
    EXPECT_THAT(pageOf(*import(epub), "a"),
                testing::AllOf(HasSubstr(R"(class="chapter" dir="rtl" style="background:none">)"),
                               HasSubstr("#a p { a:b }\n#a.prose p { c:d }")));
}

TEST_F(Page, StylesAreLinkedOnceAndNeverFromTheNetwork)
{
    // Both pages carry the same head, so each sheet is wanted twice but may be linked only once.
    // The value of rel is compared without regard to case.
    const QByteArray head =
        "<link rel='Stylesheet' href='../book.css'/><link rel='stylesheet' href='style-ipad2.0.css'/>"
        "<link rel='stylesheet' href='http://example.org/x.css'/><link rel='prefetch' href='p'/>"
        "<style>@import url(more.css); p { color: red }</style>";
    const auto book = import(SampleEpub().page("a", "Text/a.xhtml", "a", head).page("b", "Text/b.xhtml", "b", head));
    const QString page = QString::fromStdString(pageOf(*book, "a"));
    QStringList links;
    for (const auto& match : QRegularExpression(R"re(<link [^>]*href="([^"]*))re").globalMatch(page))
        links.append(match.captured(1));
    // The reader's own sheet comes first, then the book's, so the book's rules can win. The sheet
    // named by @import becomes a link, while the network address and the prefetch are gone.
    EXPECT_THAT(links, ElementsAre("style-iphone.css", "../book.css", "more.css"));
    EXPECT_FALSE(QFileInfo::exists(book->pages()->pageFolder() + '/' + links[0])) << "it is served from the package";
    EXPECT_TRUE(page.contains("#a p { color: red }\n#b p { color: red }\n</style>"));
}

TEST(StyleSheet, EverySelectorIsConfinedToItsSection)
{
    // Commas inside :is() do not separate selectors, and bodyguard is not body. Braces in strings
    // and comments do not count, and a block left open at the end is closed. Rules inside @media
    // are confined as well, while @charset and @page are dropped. In strings, < is escaped, so
    // that </style> cannot end the element that holds the sheet.
    const std::pair<QString, QString> cases[] = {
        {"h1, p:is(a, b) > i {x:y}", "#s h1, #s p:is(a, b) > i { x:y }"},
        {"body {x:y} html > body.c p, :root, bodyguard {x:y}", "#s { x:y } #s p, #s, #s bodyguard { x:y }"},
        {"body.c.other p {x:y}", "#s.other p { x:y }"},
        {"/* } */ a[b='{,'] {content:'}/*'} b {x:y", "#s a[b='{,'] { content:'}/*' } #s b { x:y }"},
        {"@charset 'x'; @media print { p {x:y} } @page {x:y} } i {x:y}", "@media print { #s p { x:y } } #s i { x:y }"},
        {"@font-face {src:url( '../f.ttf' ), url(//example.org/f)}", R"(@font-face { src:url("f.ttf"), none })"},
        {"p {content:'</style><script>'}", R"(#s p { content:'\3c /style>\3c script>' })"},
    };
    // The section has the id s and the body class c, so body.c turns into #s and body.c.other into
    // #s.other. Addresses are rewritten from OEBPS/Text to OEBPS, which makes ../f.ttf into f.ttf.
    for (const auto& [css, expected] : cases)
        EXPECT_EQ(StyleSheet::scope(css, {"s", {"c"}}, {"OEBPS/Text", "OEBPS"}).rules.simplified(), expected);
    // An id may not start with a digit or hold bare punctuation in a selector, so such characters
    // become six-digit hexadecimal escapes: 1 is 31, the dot 2e and the brace 7b.
    EXPECT_EQ(StyleSheet::scope("p{}", {"1.x{"}, {}).rules.simplified(), R"(#\000031 \00002e x\00007b p { })");
}

TEST_F(Page, SearchCountsOnlyWhatCanBeSeen)
{
    // A character of two units stands where the words around a hit are cut.
    const QString before(99, u'一');
    const QString after(99, u'二');
    SampleEpub epub;
    // The id holds both kinds of quotes and a bracket, which would break a selector or script that
    // was put together from it carelessly.
    epub.navPoints =
        SampleEpub::navPoint("a&apos;\"]", "A", "a.xhtml", SampleEpub::navPoint("a2", "A2", "a.xhtml#two"));
    // 灯塔 also stands in a comment, an attribute, hidden paragraphs, the title and the style, none
    // of which may be found. Nor may the word that is parted by the b element.
    epub.page("a", "a.xhtml",
              "<!-- 灯塔 --><div id='own'><p title='灯塔'>𠮷" + (before + "灯塔灯塔" + after).toUtf8() +
                  "𠮷</p></div>"
                  "<p hidden=''>灯塔</p><p style='display: none'>灯塔</p><p>灯<b>塔</b></p>"
                  "<div><h2 id='two'>Keeper</h2></div><p> 灯塔\n aaaa R&amp;D </p>",
              "<title>灯塔</title><style>p:after { content: '灯塔' }</style>");
    const auto book = import(epub);
    // Up to 100 units are shown on each side. Before the first hit stand 99 characters and 𠮷,
    // which has two units: 101 in all. Cutting at 100 would halve it, so it is left out entirely.
    // After that hit come 灯塔 and 98 of the 99 characters, exactly 100.
    EXPECT_THAT(search(*book, "灯塔"),
                ElementsAre("A: " + before + "[灯塔]灯塔" + after.chopped(1),
                            "A: " + before.chopped(1) + "灯塔[灯塔]" + after, "A2:  [灯塔]\n aaaa R&D "));
    // White space in the keyword matches any in the text: the plain space stands for a newline
    // with a space, the wide one for a plain space.
    EXPECT_EQ(search(*book, "塔 aaaa　R&D").size(), 1);
    EXPECT_EQ(search(*book, " ").size(), 2);
    // Hits do not overlap, so aaaa gives two and not three.
    EXPECT_EQ(search(*book, "aa").size(), 2);
    EXPECT_EQ(search(*book, "R&D").size(), 1);
    // Search minds the case, does not look at class names, and finds nothing for an empty keyword.
    EXPECT_THAT(search(*book, "keeper") + search(*book, "chapter") + search(*book, ""), IsEmpty());

    // The marks are counted in the page that is shown, where a highlight parts the text.
    ASSERT_TRUE(highlight(*book, "a2", "aaaa R"));
    EXPECT_THAT(search(*book, "R&D"), IsEmpty());
}

TEST_F(Page, AFullDiskLeavesNoHalfPageAndKeepsTheHighlights)
{
    const auto book = import(SampleEpub().chapter("a", "<p>first</p>" + kLongText).chapter("b", kLongText));
    ASSERT_TRUE(highlight(*book, "a", "first"));
    // Taken before b is asked for. The comparison after the block then shows that neither failed
    // write left a file behind, not even a hidden one.
    const auto before = filesIn(book->pages()->bookFolder());
    {
        const FullDisk disk(1000);
        EXPECT_FALSE(highlight(*book, "a", "0123"));
        // The page of b cannot be written and so has no path, but its HTML is still delivered
        // complete.
        EXPECT_EQ(book->pages()->getBookSectionHtmlFilePath(sectionOf(*book, "b")), std::nullopt);
        EXPECT_TRUE(book->pages()->getBookSectionHtml(sectionOf(*book, "b")).value().endsWith("</html>\n"));
    }
    EXPECT_EQ(filesIn(book->pages()->bookFolder()), before);
    EXPECT_THAT(pageOf(*book, "a"), HasSubstr(kTag));
}

TEST_F(Page, ADamagedPageIsMadeAgainAndADamagedCopyKeptAside)
{
    const auto book = import(SampleEpub().chapter("a", "<p>first</p>"));
    const std::string page = pageOf(*book, "a");
    const Section& section = book->getBookCatalog().chapters[0].sections[0];
    const QString copy = book->pages()->readersCopyPath(section);
    // An empty file, one that lacks its last 40 bytes, and one of the same kind of length but only
    // zero bytes: each must be noticed by its content, as the file itself can be read.
    for (const QByteArray& damaged : {QByteArray(), QByteArray::fromStdString(page).chopped(40), QByteArray(500, 0)}) {
        for (const QString& path : {copy, book->pages()->pageFolder() + '/' + section.localPath}) {
            ASSERT_TRUE(Files::write(path, damaged));
            EXPECT_EQ(pageOf(*book, "a"), page);
        }
        // Only the reader's copy is kept aside, since the built page can be made again from the
        // book. Removing it lets the next round prove that it was written anew.
        EXPECT_EQ(Files::read(copy + ".damaged"), damaged);
        Files::remove(copy + ".damaged");
    }
    // Three damaged copies give a single report.
    EXPECT_THAT(Files::takeDamageReports(), ElementsAre("部分高亮"));
    ASSERT_TRUE(highlight(*book, "a", "first"));
    EXPECT_THAT(pageOf(*book, "a"), HasSubstr(kTag));
}

TEST_F(Page, ABookCannotBringPagesUnderTheLibrarysNames)
{
    SampleEpub epub = SampleEpub().chapter("a", "<p>text</p>");
    // The first import serves only to learn the name that the library gives to the page of this
    // section.
    const QString name = BookPaths::builtPageName(sectionOf(*import(epub), "a"));
    epub.files[name] = epub.files[BookPaths::readersCopyName(name)] = "<script>x()</script>";
    const auto book = import(epub, "hostile");
    // If the second book got another page name, the planted files would not be in the way and the
    // check below would prove nothing.
    ASSERT_EQ(BookPaths::builtPageName(sectionOf(*book, "a")), name);
    EXPECT_THAT(pageOf(*book, "a"), HasSubstr("<p>text</p>"));
}

} // namespace
