#include "ReaderTest.h"

#include "core/Files.h"

namespace {

/// Where the text and the pictures of a section are drawn. A word is out of reach when it is on no page, sticks out of
/// one, lies in a box that cuts it off, or under a picture. So is a picture. A page with nothing on it and a heading on
/// two pages are told too.
const QString kMeasures = R"(
function reach(pages) {
    const range = new Range()
    const origin = document.body.getBoundingClientRect().left
    const onPage = rect => {
        // The rectangle of a word is higher than its letters.
        const page = pageOf(rect), air = Math.min(rect.height / 3, 9)
        return page >= 0 && page < pages && rect.right - origin <= (page + 1) * 320 + 1 && rect.top >= -air && rect.bottom <= 513 + air
    }
    const isCut = element => element !== document.body &&
        (getComputedStyle(element).overflow !== 'visible' || isCut(element.parentElement))
    const result = { characters: 0, lost: [], shortestLines: 1000 }
    // Without the blanks, which may hang beyond the end of a line or stand beside a picture that leaves no room for words.
    const wordsOf = node => Array.from(node.data.matchAll(/\S+/g), word => {
        range.setStart(node, word.index)
        range.setEnd(node, word.index + word[0].length)
        return [word[0].slice(0, 20), [...range.getClientRects()]]
    })
    const drawn = []
    const filled = new Set()
    const pageOf = rect => Math.floor((rect.left - origin + 1) / 320)
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    for (let node; (node = texts.nextNode());) {
        range.selectNodeContents(node)
        const lines = [...range.getClientRects()]
        for (const line of lines) filled.add(pageOf(line))
        if (!lines.length || !node.data.trim() || node.parentElement.closest('svg')) continue
        result.characters += node.length
        drawn.push(...lines.map(rect => [node.data.trim().slice(0, 20), rect, node]))
        if (lines.length > 5 && !node.parentElement.closest('table, pre'))
            result.shortestLines = Math.min(result.shortestLines, Math.max(...lines.map(line => line.width)))
        const cut = isCut(node.parentElement)
        if (!cut && lines.every(onPage)) continue
        for (const [word, rects] of wordsOf(node)) {
            const off = rects.find(rect => cut || !onPage(rect))
            if (off) result.lost.push(`${word} in ${node.parentElement.localName} at ${[off.left - origin, off.top]};`)
        }
    }
    const overlap = (one, other) => Math.min(one.right, other.right) - Math.max(one.left, other.left) > 3 &&
        Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top) > 8
    for (const picture of document.querySelectorAll('img, svg:not(svg svg), video')) {
        const rect = picture.getBoundingClientRect(), name = picture.getAttribute('src') ?? picture.localName
        if (!rect.width || !rect.height) continue
        if (!onPage(rect)) result.lost.push(`${name} at ${[rect.left - origin, rect.top, rect.right - origin, rect.bottom]};`)
        const isUnder = ([, other, node]) => overlap(rect, other) &&
            (!node || wordsOf(node).some(([, rects]) => rects.some(word => overlap(rect, word))))
        const other = drawn.find(isUnder)
        if (other) result.lost.push(`${name} lies on ${other[0]};`)
        drawn.push([name, rect])
        filled.add(pageOf(rect))
    }
    for (let page = 0; page < pages; ++page) if (!filled.has(page)) result.lost.push(`nothing at ${page * 320 + 1};`)
    // In a list that is made of headings, one must break.
    const headings = 'h1, h2, h3, h4, h5, h6, .rosk-heading'
    for (const heading of document.querySelectorAll(headings))
        if (!heading.nextElementSibling?.matches(headings) && new Set(Array.from(heading.getClientRects(), pageOf)).size > 1) result.lost.push(`${heading.textContent} is on two pages;`)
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
                // The first page, or the first that is at fault.
                if (const int at = lost.value(0).section(" at ", -1).section(',', 0, 0).toDouble() / 320; at > 0) {
                    reading::pages().setCurrentPage(section->pages({level}).offset + at);
                    reading::waitForPage();
                }
                person::takePicture(QString("%1-%2-%3").arg(what).arg(level).arg(section->indexId));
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
    const QByteArray pictures = "<svg width='250' height='150'></svg><p><svg width='900' height='900'></svg></p>";
    const QByteArray body = "<div class='w'><div class='w'><div class='w'>" + prose.repeated(6) + pictures + "<pre>" +
                            code + "</pre>" + table(3) + table(6) + table(14) + table(30) + "</div></div></div>";
    const QByteArray styles[] = {
        "color: black; text-indent: 9em",
        "min-width: 800px",
        "width: 1000px; margin-left: 2em",
        "overflow: hidden; height: 300px",
        "overflow: auto !important; max-height: 90vh",
        "display: inline-block",
        "display: flex",
        "float: left; width: 600px",
        "margin: 0 25%; padding: 0 5em",
        "margin-left: -200px; text-indent: -9em",
        "position: absolute; left: 400px; top: 600px; transform: translate(-50%, -50%)",
        "white-space: nowrap",
        "white-space: pre",
        "columns: 3; writing-mode: vertical-rl",
    };
    for (int number = 0; const QByteArray& style : styles) {
        // In turn from each of the places where a book may say it.
        const QByteArray rules = ".w, pre, svg { " + style + " }";
        SampleEpub epub;
        if (const int place = number++ % 3; place == 0)
            epub.page("a", "a.xhtml", body, "<style>" + rules + "</style>");
        else if (place == 1)
            epub.page("a", "a.xhtml",
                      QByteArray(body)
                          .replace("class='w'", "style='" + style + "'")
                          .replace("<svg", "<svg style='" + style + "'"));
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

TEST_F(Reach, ASizeThatTheBookGivesFollowsTheReaders)
{
    const QByteArray styles[] = {"font-size: 14px; line-height: 21px", "font-size:10.5PT", "font-size: small",
                                 "font: italic 700 14px/1.5 'Times 12px', serif", "font: x-large serif"};
    QByteArray body =
        "<p><font id='font' size='2'>灯塔</font></p><svg><text id='drawn' style='font-size: 14px'/></svg>";
    for (const QByteArray& style : styles)
        body += "<p class='sized' style=\"" + style + "\">灯塔</p>";
    read(SampleEpub().page("a", "a.xhtml", body));
    const auto sizes = [] {
        return ask("[...document.querySelectorAll('.sized, #font, #drawn')].map(one => parseFloat(getComputedStyle(one)"
                   ".fontSize))")
            .toArray();
    };
    const QJsonArray usual = sizes();
    choose("极大");
    const QJsonArray largest = sizes();
    ASSERT_EQ(largest.size(), std::ssize(styles) + 2);
    for (qsizetype index = 0; index < largest.size(); ++index)
        EXPECT_NEAR(largest[index].toDouble() / usual[index].toDouble(), index == 1 ? 1 : 23.3 / 17.5, 0.01) << index;
}

TEST_F(Reach, OnlyChineseIsJustified)
{
    const QByteArray english = QByteArray("Call me Ishmael. ").repeated(6);
    const QByteArray coded = QByteArray("Call <code>me</code> Ishmael. ").repeated(6);
    const QByteArray entry = "<b>international</b> [ˌɪntəˈnæʃənəl]<br/>n. 国际比赛, 国际组织";
    const QByteArray style = "<style>.j { text-align: justify } .c { text-align: center }</style>";
    read(SampleEpub()
             .page("a", "a.xhtml",
                   "<p id='zh' class='j'>船在雾里</p><p id='en' class='j'>" + english + "</p><p id='code' class='j'>" +
                       coded + "</p><p id='entry'>" + entry + "</p>",
                   style)
             .page("b", "b.xhtml", "<p id='short'>Yes.</p><div class='c'><p id='title'>" + english + "</p></div>",
                   style));
    for (const auto& [id, alignment] : {std::pair{"zh", "justify"},
                                        {"en", "start"},
                                        {"code", "start"},
                                        {"entry", "start"},
                                        {"short", "start"},
                                        {"title", "center"}})
        EXPECT_EQ(ask(QString("alignmentOf('%1')").arg(id)).toString(), alignment) << id;
}

TEST_F(Reach, ABooksColoursGiveWayHoweverItInsists)
{
    const QByteArray body = "<p id='text'>The old keeper <a id='link' href='#text'>climbed</a> to the lighthouse."
                            "<img src='ink.svg'/></p>";
    const QByteArray rules = "html, body, p { background: white !important } body { padding: 0 !important }"
                             "p, p::first-letter, a:link { color: black !important }";
    const auto style = [](const QString& element, const QString& property, const QString& part = "") {
        const QString question = "getComputedStyle(document.querySelector('%1'), '%2').%3";
        return ask(question.arg(element, part, property)).toString();
    };
    for (const bool isLinked : {true, false}) {
        SCOPED_TRACE(isLinked);
        SampleEpub epub = SampleEpub().page(
            "a", "a.xhtml", body, isLinked ? "<link rel='stylesheet' href='s.css'/>" : "<style>" + rules + "</style>");
        epub.files["s.css"] = rules;
        epub.files["ink.svg"] = "<svg xmlns='http://www.w3.org/2000/svg' width='90' height='30'><path/></svg>";
        read(epub);
        reading::selectWord("lighthouse");
        person::tap("高亮");
        settle();
        for (const QString element : {"html", "body", ".chapter", "#text"})
            EXPECT_EQ(style(element, "backgroundColor"), "rgba(0, 0, 0, 0)") << element;
        EXPECT_EQ(style("body", "paddingLeft"), "20px");
        EXPECT_EQ(style("img", "backgroundImage"), "none");

        choose("夜间");
        for (const QString element : {"html", "body", ".chapter", "#text"})
            EXPECT_EQ(style(element, "backgroundColor"), "rgba(0, 0, 0, 0)") << element;
        EXPECT_EQ(style("#text", "color"), "rgb(155, 149, 139)");
        EXPECT_EQ(style("#text", "color", "::first-letter"), "rgb(155, 149, 139)");
        EXPECT_EQ(style("#link", "color"), "rgb(91, 168, 220)");
        EXPECT_EQ(style("[data-highlight]", "color"), "rgb(184, 178, 168)");
        EXPECT_THAT(style("img", "backgroundImage"), Begins("url(\"data:image/svg+xml"));
        choose("夜间");
    }
}

TEST_F(Reach, LinesNeitherGlareNorVanishAtNight)
{
    read(SampleEpub().page("a", "a.xhtml",
                           "<p id='pale'>a</p><p id='red'>b</p><p id='clear'>c</p><hr id='bar'/><table><tr>"
                           "<td id='black'>d</td></tr></table>",
                           "<style>#pale { border: 1px solid #EEEEEE } #red { border-left: 3px solid red }"
                           "#clear { border: 1px solid transparent } #bar { border: 0; height: 2px; background: black }"
                           "td { border: 1px solid black }</style>"));
    const auto colour = [](const QString& id, const QString& property) {
        return ask(QString("getComputedStyle(document.getElementById('%1')).%2").arg(id, property)).toString();
    };
    choose("夜间");
    for (const auto& [id, dimmed] : {std::pair{"pale", "rgb(103, 103, 103)"},
                                     {"black", "rgb(103, 103, 103)"},
                                     {"red", "rgb(192, 65, 65)"},
                                     {"clear", "rgba(103, 103, 103, 0)"}})
        EXPECT_EQ(colour(id, "borderLeftColor"), dimmed) << id;
    EXPECT_EQ(colour("bar", "backgroundColor"), "rgb(103, 103, 103)");
    choose("夜间");
    EXPECT_EQ(colour("pale", "borderLeftColor"), "rgb(238, 238, 238)");
}

TEST_F(Reach, TextThatWasMeantForADarkPageCanBeReadOnPaper)
{
    SampleEpub epub =
        SampleEpub().page("a", "a.xhtml", "<p id='text'>a <a id='link' href='#text'>b</a></p><pre id='code'>c</pre>",
                          "<link rel='stylesheet' href='s.css'/>");
    epub.files["s.css"] = "body { background: navy } p, pre { color: white } a:link { color: yellow }"
                          "pre { background: black }";
    read(epub);
    for (const auto& [id, colour] :
         {std::pair{"text", "rgb(71, 62, 52)"}, {"link", "rgb(27, 122, 196)"}, {"code", "rgb(255, 255, 255)"}})
        EXPECT_EQ(ask(QString("getComputedStyle(document.getElementById('%1')).color").arg(id)), colour) << id;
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
    const auto files = QDir(qEnvironmentVariable("KEMLIN_BOOKS")).entryInfoList({"*.epub", "*.txt"}, QDir::Files);
    EXPECT_FALSE(files.isEmpty()) << "the folder holds no book";
    for (const QFileInfo& file : files) {
        try {
            const QString book = novel::shelve(file.fileName(), Files::read(file.filePath()).value());
            qInfo() << file.fileName() << "has" << expectAllInReach(book, file.fileName()) << "characters";
        } catch (const std::exception& error) {
            ADD_FAILURE() << file.fileName().toStdString() << ": " << error.what();
        }
    }
}

} // namespace
