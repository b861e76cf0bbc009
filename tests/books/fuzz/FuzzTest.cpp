#include "books/epub/ROSKePubParser.h"
#include "books/import/txt2epub.h"
#include "books/page/CombinedPage.h"
#include "books/page/PageSearch.h"
#include "books/page/StyleSheet.h"
#include "samplebooks/SampleEpub.h"

#include <QBuffer>
#include <QSet>

#include <gtest/gtest.h>
#include <random>

/// The leak check needs to trace the process, which containers often forbid.
extern "C" const char* __asan_default_options()
{
    return "detect_leaks=0";
}

namespace {

const QByteArray kCss = R"(@import url("a.css"); /* c */ html > body.x p, a[b='{'] { background: url( ../i.png ) }
    @media screen { @supports (a:b) { h1::after { content: "\"}" } } } @font-face { src: url('f.ttf') })";

/// Calls `check` with mutations of `seed`, the same ones on every run. FUZZ_ROUNDS asks for more.
void fuzz(const QByteArray& seed, const std::function<void(const QByteArray&)>& check)
{
    static const QByteArrayList pieces =
        QByteArray(
            "<|>|</|/>|\"|'|&|&#0;|&#xD800;|\\|{|}|(|)|/*|*/|,|;|#|%|%2e%2e%2f|../|:|\n|\xff\xfe|\xf0\xa0|<!--|-->|"
            "<![CDATA[|]]>|<script>|</style>|<svg>|<title>|<div>| onload=x |javascript:|url(|@media |第1章")
            .split('|');
    std::mt19937 random(1);
    const auto below = [&](qsizetype limit) { return qsizetype(random() % limit); };
    const int rounds = std::max(qEnvironmentVariableIntValue("FUZZ_ROUNDS"), 1500);
    for (int round = 0; round < rounds && !testing::Test::HasFailure(); ++round) {
        QByteArray input = seed;
        for (qsizetype changes = 1 + below(6); changes > 0 && !input.isEmpty(); --changes) {
            const qsizetype at = below(input.size());
            switch (below(8)) {
            case 0: input[at] = char(random()); break;
            case 1: input.remove(at, below(40)); break;
            case 2: input.truncate(input.size() - below(at + 1)); break;
            case 3: input.insert(at, input.mid(below(input.size()), below(60)).repeated(1 + below(20))); break;
            default: input.insert(at, pieces[below(pieces.size())]);
            }
        }
        SCOPED_TRACE(input.toPercentEncoding(" <>/='\"").constData());
        check(input);
    }
}

bool staysInside(const QString& path)
{
    return !path.startsWith('/') && !path.split('/').contains("..");
}

void expectInert(MarkupNode parent)
{
    for (MarkupNode node = parent.firstChild(); node; node = node.nextSibling()) {
        EXPECT_TRUE(node.name() != "script" && node.name() != "iframe" && node.name() != "meta");
        for (const auto& [name, value] : node.attributes()) {
            EXPECT_FALSE(name.starts_with("on"));
            if (name == "href" || name == "src") {
                EXPECT_FALSE(value.starts_with("javascript:") || value.starts_with('/') || value.starts_with("../../"));
            }
        }
        expectInert(node);
    }
}

TEST(Fuzz, PackageDocuments)
{
    SampleEpub epub{.metadata = "<dc:title id='t'>T</dc:title><meta name='cover' content='a'/>"};
    epub.chapter("a", "").chapter("b", "").navPoints +=
        SampleEpub::navPoint("a", "A", "a.xhtml#x", SampleEpub::navPoint("c", "C", "../OEBPS/b.xhtml#y"));
    const QList<Zip::Entry> entries = epub.entries();
    const QByteArray nav = SampleEpub::xhtml("<nav epub:type='toc'><ol><li id='a'><a href='a.xhtml'>A</a><ol><li>"
                                             "<a href='a.xhtml#x'><b>B</b></a></li></ol></li></ol></nav>");
    const QString path = "OEBPS/document";
    const OpfPackage sound = ROSKePubParser::parseOpfData(entries[2].content, path);
    ASSERT_EQ(sound.spine.size(), 2);

    const auto check = [](const OpfPackage& package, const QList<TocEntry>& contents) {
        for (const QString& named : {package.coverPath, package.navPath, package.ncxPath})
            EXPECT_TRUE(staysInside(named));
        for (const OpfPackage::Page& page : package.spine)
            EXPECT_TRUE(staysInside(page.path));
        const BookCatalog catalog = ROSKePubParser::makeBookCatalog(package, contents);
        QSet<QString> ids;
        for (const Section& section : catalog.sections())
            ids.insert(section.id);
        EXPECT_EQ(ids.size(), std::ranges::distance(catalog.sections()));
        EXPECT_GE(ids.size(), package.spine.size());
    };
    fuzz(entries[1].content, ROSKePubParser::parseContainerData);
    fuzz(entries[2].content, [&](const QByteArray& opf) { check(ROSKePubParser::parseOpfData(opf, path), {}); });
    fuzz(entries[3].content, [&](const QByteArray& ncx) { check(sound, ROSKePubParser::parseNcxData(ncx, path)); });
    fuzz(nav, [&](const QByteArray& html) { check(sound, ROSKePubParser::parseNavData(html, path)); });
}

TEST(Fuzz, Pages)
{
    const Section first{.id = "a", .localPath = "Text/a.xhtml"};
    const Section second{.id = "b", .anchor = "x"};
    const PageMap map({.chapters = {{.sections = {first, second}}}}, {});
    const QByteArray seed = SampleEpub::xhtml(
        "<h1 id='x' onclick='x()'>灯塔𠮷</h1><p style='a:url(b)'><a href='javascript:x()'>&amp;</a><![CDATA[<]]>"
        "<img src='../../a.png'/></p><script>x()</script><svg><image xlink:href='c'/></svg><iframe src='a'></iframe>",
        "<meta charset='big5'/><link rel='stylesheet' href='a.css'/><style media='all'>" + kCss + "</style>");
    fuzz(seed, [&](const QByteArray& file) {
        CombinedPage page("OEBPS", {"a", "b"});
        page.add({&first, &second}, file);
        const QByteArray html = page.html(R"(<head></head><body><div class="m-content"></div></body>)").value();
        expectInert(Markup::fromHtml(html).document());
        EXPECT_TRUE(html.contains(R"(roskid="b")"));
        searchPage(file, "塔", first, map);
    });
}

TEST(Fuzz, Styles)
{
    fuzz(kCss, [](const QByteArray& css) {
        EXPECT_FALSE(StyleSheet::scope(css, {"a", {"c"}}, {"a/b", "a"}).rules.contains('<'));
    });
}

TEST(Fuzz, Texts)
{
    fuzz("第一章 灯塔𠮷\n第2回\n前言 <b>\r\n\n 第一章 灯塔𠮷\n  text  & more\u2028第2回\n第2回 完",
         [](QByteArray bytes) {
             QBuffer text(&bytes);
             text.open(QIODevice::ReadOnly);
             EXPECT_TRUE(txt2epub::convertTxtToEpub(text, "a", "b", [](const QString&, QByteArray html) {
                 return html.replace("<p>", "").replace("</p>", "").count('<') == 8 && !html.contains('\0');
             }));
         });
}

} // namespace
