/*
 * Serves hand-written XML from a local test server, lets the parser fetch it and compares the HTML
 * page it hands back. pageOf() is the path for most cases: it sets the route and both callbacks,
 * waits for the page and trims it. The reports of whether an entry was found pile up in one list,
 * so a test that loads two pages sees the reports of both in order. The last test sets its own
 * callbacks, because it needs a second request to start inside the first.
 */
#include "resultready/XMLBaikeParser.h"
#include "core/Database.h"
#include "core/Paths.h"
#include "testsupport/TestServer.h"

namespace {

using testing::ElementsAre;

class BaikeXml : public testing::Test {
protected:
    /// Less the first line, and with the server's address shortened.
    QString pageOf(const QByteArray& xml)
    {
        // The handler keeps its own copy of the XML, as it stays with the server after this call.
        // Setting the same path again replaces the answer, so one test can load several pages.
        server.route("/bk", [xml](const standin::Request&) { return standin::Reply::xml(xml); });
        parser.setDidfind = [this](bool did) { found.append(did); };
        QString html = answerOf<QString>([&](auto done) {
            parser.didFindBaikeResult = done;
            parser.parseXMLFileAtURL(server.url("/bk"));
        });
        // The tilde stands for the server's search address, so '~c' in an expected page means a
        // link to /search?q=bk:c on this server.
        return html.remove(QRegularExpression("^<meta [^>]*>")).replace(server.address() + "/search?q=bk:", "~");
    }

    // The first closing div ends the credit, the second ends the div that opens the page. Expected
    // pages with the credit therefore leave their outer div open.
    const QString credit = "<div><font size=-1>百科内容来自于：百科来源 <a href='https://baike.example'>"
                           "https://baike.example</a></font></div></div><br/><br/>";
    TestServer server;
    // Declared before the parser, which is built from it; members are initialised in the order of
    // their declaration.
    const std::shared_ptr<Database> trace =
        std::make_shared<Database>(Paths::documents("trace.db"), QString(), Database::Prepare());
    XMLBaikeParser parser{QUrl("https://baike.example"), trace};
    QList<bool> found;
};

} // namespace

TEST_F(BaikeXml, AnEntryKeepsItsLinksAndNothingThatRuns)
{
    // The quote in the link has to become %27, since the page puts its addresses in single quotes.
    // The image comes out as escaped text, while the onclick and the unknown element are dropped.
    EXPECT_EQ(pageOf(R"(<r><input>bk:鲸</input><BAIKE-DETAILS><title> R&amp;D &lt;b> </title><content><![CDATA[
        <p><a href="app:bk:it's" onclick=x>海</a>&nbsp;<img src=x onerror=y()></p>]]><subtitle>二</subtitle>尾
        </content><other>no</other></BAIKE-DETAILS></r>)"),
              "<div><div><b>R&amp;D &lt;b&gt;</b></div><p><a href='~it%27s'>海</a>&nbsp;"
              "&lt;img src=x onerror=y()&gt;</p><div><b>二</b></div>尾" +
                  credit);
    EXPECT_EQ(parser.curInput(), "鲸");
    // One request reports twice here: false first, then true for the entry.
    EXPECT_THAT(found, ElementsAre(false, true));
}

TEST_F(BaikeXml, HitsAndSpellingsLinkToSearches)
{
    EXPECT_EQ(pageOf("<r><typos><typo>a b</typo><typo>c</typo></typos></r>"),
              "<div><p>您要找的是不是&nbsp;<a href='~a%20b'>a b</a>&nbsp;&nbsp;<a href='~c'>c</a>&nbsp;</div>");
    EXPECT_THAT(found, ElementsAre(false));
    // The ampersand needs two forms: %26 in the address, where a bare one would start another
    // parameter, and an entity in the visible text.
    EXPECT_EQ(pageOf("<BAIKE-SEARCH><hit><title>A&amp;B</title><summary>1 &lt; 2</summary></hit></BAIKE-SEARCH>"),
              "<div style='margin: 0px 0px 0px -20px;'><ol><li><b><a href='~A%26B'>A&amp;B</a></b></li>"
              "<p>1 &lt; 2⋯⋯</p>" +
                  credit);
}

TEST_F(BaikeXml, ABrokenAnswerIsApologisedForAndNoted)
{
    // The entity is undefined and the elements stay open, so although an entry has begun, found
    // gets no true.
    EXPECT_TRUE(pageOf("<BAIKE-DETAILS><title>&unknown;").startsWith("<p>对不起！"));
    server.fail("/bk", standin::Fault::ServerError);
    EXPECT_TRUE(pageOf("<r/>").startsWith("<p>对不起！"));
    settle();
    EXPECT_EQ(trace->value("SELECT count(*) FROM ERRORTRACE WHERE TYPE = 'BaikeParser'"), 2);
    EXPECT_THAT(found, ElementsAre(false, false));
}

TEST_F(BaikeXml, OddLinksNeitherRunNorTakeForEver)
{
    const auto entry = [this](const QByteArray& html) {
        // Without the credit, the expected strings hold just the opening div and the content.
        return pageOf("<BAIKE-DETAILS><content><![CDATA[" + html + "]]></content></BAIKE-DETAILS>").remove(credit);
    };
    // An empty word still gives a link, and &amp; is decoded before it is encoded for the address,
    // hence R%26D and not R%26amp%3BD.
    EXPECT_EQ(entry(R"(<a href="app:bk:" onclick=x><a href="app:bk:R&amp;D">)"), "<div><a href='~'><a href='~R%26D'>");
    // Any of the quotes might close the address, and nothing closes the tag.
    EXPECT_TRUE(entry("<a href='app:bk:" + QByteArray(1'000'000, '\'')).startsWith("<div>&lt;a href="));
}

TEST_F(BaikeXml, AnAnswerEndsWhereANewerRequestIsMade)
{
    server.route("/old", [](const auto&) { return standin::Reply::xml("<typo>old</typo>"); });
    server.route("/new", [](const auto&) { return standin::Reply::xml("<typo>new</typo>"); });
    parser.setDidfind = [this](bool did) {
        found.append(did);
        // Limits the second request to the first report. Without the check, the new request's own
        // report would start yet another one.
        if (found.size() == 1)
            parser.parseXMLFileAtURL(server.url("/new"));
    };
    QStringList pages;
    parser.didFindBaikeResult = [&](const QString& page) { pages.append(page); };
    parser.parseXMLFileAtURL(server.url("/old"));
    ASSERT_TRUE(waitUntil([&] { return pages.join(QString()).contains(">new</a>"); }));
    // The page of the old request must not arrive at all, neither before nor after the new one.
    EXPECT_EQ(pages.size(), 1);
}
