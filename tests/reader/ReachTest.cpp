#include "ReaderTest.h"

#include "core/Files.h"

namespace {

/// Where the text of a section is drawn. A word is out of reach when it is on no page, sticks out of one, or lies in a
/// box that cuts it off.
const QString kMeasures = R"(
function reach(pages) {
    const range = new Range()
    const origin = document.body.getBoundingClientRect().left
    const onPage = rect => {
        const page = Math.floor((rect.left - origin + 1) / 320)
        return page >= 0 && page < pages && rect.right - origin <= (page + 1) * 320 + 1 && rect.top >= -4 && rect.bottom <= 517
    }
    const isCut = element => element !== document.body &&
        (getComputedStyle(element).overflow !== 'visible' || isCut(element.parentElement))
    const result = { characters: 0, lost: [], shortestLines: 1000 }
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    for (let node; (node = texts.nextNode());) {
        range.selectNodeContents(node)
        const lines = [...range.getClientRects()]
        if (!lines.length || !node.data.trim() || node.parentElement.closest('svg')) continue
        result.characters += node.length
        if (lines.length > 5 && !node.parentElement.closest('table, pre'))
            result.shortestLines = Math.min(result.shortestLines, Math.max(...lines.map(line => line.width)))
        const cut = isCut(node.parentElement)
        if (!cut && lines.every(onPage)) continue
        // Blanks may hang beyond the end of a line.
        for (const word of node.data.matchAll(/\S+/g)) {
            range.setStart(node, word.index)
            range.setEnd(node, word.index + word[0].length)
            const off = [...range.getClientRects()].find(rect => cut || !onPage(rect))
            if (off) result.lost.push(`${word[0].slice(0, 20)} in ${node.parentElement.localName} at ${[off.left - origin, off.top]};`)
        }
    }
    return result
}
function widthOf(id, sign) {
    const range = new Range(), node = document.getElementById(id).firstChild
    range.setStart(node, node.data.indexOf(sign))
    range.setEnd(node, node.data.indexOf(sign) + 1)
    return range.getBoundingClientRect().width
}
function alignmentOf(id) { return getComputedStyle(document.getElementById(id)).textAlign }
)";

class Reach : public ReaderTest {
protected:
    static QJsonValue ask(const QString& question) { return reading::askPage(kMeasures + question); }

    /// Goes through every section of the book, at the usual size and the largest. Answers how many characters it saw.
    static int expectAllInReach(const QString& book, const QString& what)
    {
        int characters = 0;
        for (const int level : {4, 6}) {
            MSSettings::setValueForBookFontSize(level);
            reading::open(book);
            characters = 0;
            for (const Section* section : reading::screen().bookInfo().sectionsArray()) {
                reading::pages().setCurrentPage(section->pages({level}).offset);
                reading::waitForPage();
                const QJsonValue found = ask(QString("reach(%1)").arg(reading::shown().numberOfPages()));
                const std::string where = (what + ", " + section->originalIds.first() + ": ").toStdString();
                const QStringList lost = found["lost"].toVariant().toStringList();
                EXPECT_EQ(lost.size(), 0) << where << lost.mid(0, 3).join(' ').toStdString();
                EXPECT_GE(found["shortestLines"].toDouble(), 110) << where;
                characters += found["characters"].toInt();
            }
            reading::close();
        }
        return characters;
    }
};

TEST_F(Reach, NoStyleOfABookPutsTextOutOfReach)
{
    const QByteArray prose = "<p>" + QByteArray("The keeper didn't wave. 老看守人站在石阶上。").repeated(8) + "</p>";
    const QByteArray code = QByteArray("    call(" + QByteArray("argument_").repeated(20) + ");\n").repeated(30);
    const auto table = [](int columns) {
        const QByteArray row = "<tr>" + QByteArray("<td nowrap='' width='200'>lighthouse 1234</td>").repeated(columns);
        return "<table width='2000'>" + (row + "</tr>").repeated(25) + "</table>";
    };
    const QByteArray body = "<div class='w'><div class='w'><div class='w'>" + prose.repeated(6) + "<pre>" + code +
                            "</pre>" + table(3) + table(6) + table(14) + table(30) + "</div></div></div>";
    const QByteArray styles[] = {
        "color: black",
        "min-width: 800px",
        "width: 1000px; margin-left: 2em",
        "overflow: hidden; height: 300px",
        "overflow: auto !important; max-height: 90vh",
        "display: inline-block",
        "display: flex",
        "float: left; width: 600px",
        "margin: 0 25%; padding: 0 5em",
        "margin-left: -200px; text-indent: -9em",
        "position: absolute; left: 400px; top: 600px",
        "white-space: nowrap",
        "white-space: pre",
        "columns: 3; writing-mode: vertical-rl",
    };
    for (int number = 0; const QByteArray& style : styles) {
        // In turn from each of the places where a book may say it.
        const QByteArray rules = ".w, pre { " + style + " }";
        SampleEpub epub;
        if (const int place = number++ % 3; place == 0)
            epub.page("a", "a.xhtml", body, "<style>" + rules + "</style>");
        else if (place == 1)
            epub.page("a", "a.xhtml", QByteArray(body).replace("class='w'", "style='" + style + "'"));
        else
            epub.page("a", "a.xhtml", body, "<link rel='stylesheet' href='s.css'/>").files["s.css"] = rules;
        EXPECT_GT(expectAllInReach(novel::shelve(QString("%1.epub").arg(number), epub.bytes()), style), 20'000);
    }
}

TEST_F(Reach, QuotationMarksHaveTheWidthOfTheirLanguage)
{
    read(SampleEpub().page("a", "a.xhtml", "<p id='en'>“I don’t.”</p><p id='zh'>他说“don’t”就走了。</p>"));
    EXPECT_LT(ask("widthOf('en', '“')").toDouble(), 10);
    EXPECT_LT(ask("widthOf('en', '’')").toDouble(), 7);
    EXPECT_LT(ask("widthOf('zh', '’')").toDouble(), 7);
    EXPECT_NEAR(ask("widthOf('zh', '“')").toDouble(), 17.5, 1);
}

TEST_F(Reach, OnlyChineseIsJustified)
{
    const QByteArray english = QByteArray("Call me Ishmael. ").repeated(6);
    const QByteArray style = "<style>.j { text-align: justify } .c { text-align: center }</style>";
    read(SampleEpub()
             .page("a", "a.xhtml", "<p id='zh' class='j'>船在雾里</p><p id='en' class='j'>" + english + "</p>", style)
             .page("b", "b.xhtml", "<p id='short'>Yes.</p><div class='c'><p id='title'>" + english + "</p></div>",
                   style));
    for (const auto& [id, alignment] :
         {std::pair{"zh", "justify"}, {"en", "start"}, {"short", "start"}, {"title", "center"}})
        EXPECT_EQ(ask(QString("alignmentOf('%1')").arg(id)).toString(), alignment) << id;
}

TEST_F(Reach, ABooksDarkColoursGiveWayAtNight)
{
    read(SampleEpub().page("a", "a.xhtml", "<p id='text'>a <a id='link' href='#text'>b</a></p>",
                           "<style>p { color: black } a:link { color: navy }</style>"));
    choose("夜间");
    EXPECT_EQ(ask("getComputedStyle(document.getElementById('text')).color").toString(), "rgb(155, 149, 139)");
    EXPECT_EQ(ask("getComputedStyle(document.getElementById('link')).color").toString(), "rgb(91, 168, 220)");
}

TEST_F(Reach, ABooksWhiteIsThePaper)
{
    read(SampleEpub().page("a", "a.xhtml",
                           "<div id='white'><pre id='grey'>a</pre><div id='dark'><p id='inside'>b</p></div></div>",
                           "<style>div, p { background: white } pre { background: #E6E6E6 }"
                           "#dark { background: navy }</style>"));
    for (const auto& [id, colour] : {std::pair{"white", "rgba(0, 0, 0, 0)"},
                                     {"grey", "rgba(0, 0, 0, 0.098)"},
                                     {"dark", "rgb(0, 0, 128)"},
                                     {"inside", "rgb(255, 255, 255)"}})
        EXPECT_EQ(ask(QString("getComputedStyle(document.getElementById('%1')).backgroundColor").arg(id)), colour)
            << id;
}

/// For trying books that cannot be part of the project.
TEST_F(Reach, EveryBookInTheFolderThatTheEnvironmentNames)
{
    if (qEnvironmentVariableIsEmpty("KEMLIN_BOOKS"))
        GTEST_SKIP() << "KEMLIN_BOOKS names no folder of books";
    for (const QFileInfo& file : QDir(qEnvironmentVariable("KEMLIN_BOOKS")).entryInfoList({"*.epub", "*.txt"})) {
        const QString book = novel::shelve(file.fileName(), Files::read(file.filePath()).value());
        qInfo() << file.fileName() << "has" << expectAllInReach(book, file.fileName()) << "characters";
    }
}

} // namespace
