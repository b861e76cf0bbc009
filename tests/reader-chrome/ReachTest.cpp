/*
 * Checks in a real web view that a book's own styles cannot push text off the reader's pages, and
 * that quotation marks and alignment suit the language. A test builds a small book, load writes
 * one section into the book's folder and opens it, and call runs the functions of kMeasure there.
 * Their answers come back as JSON. The page is taken to be 320 wide and 513 high, both in the
 * script and in the frame of the view, so the two have to change together.
 */
#include "BookTest.h"

#include "books/BookPaths.h"
#include "ui/web/WebView.h"

#include <QDirIterator>

namespace {

/// Where the text of a section is drawn. A word is out of reach when it is on no page, sticks out of one, or lies in a
/// box that cuts it off.
constexpr char kMeasure[] = R"(
window.reach = () => {
    const range = new Range()
    const pages = Math.floor(document.getElementById('J_OC').getBoundingClientRect().left / 320) + 1
    const onPage = rect => {
        const page = Math.floor((rect.left + 1) / 320)
        return page >= 0 && page < pages && rect.right <= (page + 1) * 320 + 1 && rect.top >= -4 && rect.bottom <= 517
    }
    const isCut = element => element !== document.body &&
        (getComputedStyle(element).overflow !== 'visible' || isCut(element.parentElement))
    const result = { pages, characters: 0, lost: [], shortestLines: 1000 }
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
            if (off) result.lost.push(`${word[0].slice(0, 20)} in ${node.parentElement.localName} at ${[off.left % 320, off.top]};`)
        }
    }
    return result
}
window.widthOf = (id, sign) => {
    const range = new Range(), node = document.getElementById(id).firstChild
    range.setStart(node, node.data.indexOf(sign))
    range.setEnd(node, node.data.indexOf(sign) + 1)
    return range.getBoundingClientRect().width
}
window.alignmentOf = id => getComputedStyle(document.getElementById(id)).textAlign
window.setSize = level => { document.documentElement.dataset.fontSize = level }
)";

class Reach : public BookTest {
protected:
    Reach()
    {
        web->setFrame(0, 0, 320, 513);
        // The page count comes from the element J_OC, which marks the end of the text: at a left
        // edge of 700 it stands on the third page, as 700 / 320 rounds down to 2. A rectangle may
        // stick out by 1 point sideways and 4 up or down before it counts as lost.
        web->addScript(kMeasure);
    }

    QJsonValue call(const QString& function, const QJsonArray& arguments = {})
    {
        // Waits for the answer of the script, so calls can be written one after another.
        return answerOf<QJsonValue>([&](auto done) { web->call(web, function, arguments, done); });
    }

    void load(const Section& section)
    {
        const QByteArray layout = Files::read(BookPaths::pageResources() + "/style-iphone.css").value();
        QByteArray html = book->pages()->getBookSectionHtml(section.id).value();
        // Puts the layout into the page itself. The link has to match to the letter, as replace
        // leaves the page unchanged without a word when it finds nothing.
        html.replace(R"(<link rel="stylesheet" href="style-iphone.css">)", "<style>" + layout + "</style>");
        const QString inBook = QDir(book->pages()->bookFolder()).relativeFilePath(book->pages()->pageFolder());
        // Written next to the book's own pages, so that relative links to styles and pictures lead
        // to the same places.
        ASSERT_TRUE(Files::write(book->pages()->pageFolder() + "/measured.html", html));
        // The web view is given the whole book folder, and the path of the page within it.
        web->loadFile(book->pages()->bookFolder(), inBook + "/measured.html");
    }

    /// Answers how many characters it has seen.
    int expectAllInReach(const Section& section, const QString& what)
    {
        load(section);
        QJsonObject found;
        // Measures at two sizes of text, as a layout that holds at the smaller may break at the
        // larger. Size 6 is the largest that the overlay's test chooses.
        for (const int level : {4, 6}) {
            call("setSize", {level});
            found = call("reach").toObject();
            const QStringList lost = found["lost"].toVariant().toStringList();
            // Names at most three of the lost words, since one bad style can lose thousands.
            EXPECT_EQ(lost.size(), 0) << what.toStdString() << ": " << lost.mid(0, 3).join(' ').toStdString();
            // Guards against text squeezed into a narrow strip, which is on the page but hard to
            // read. It looks at the widest line of each text of more than five lines; without such
            // a text the value stays at 1000 and passes.
            EXPECT_GE(found["shortestLines"].toDouble(), 110) << what.toStdString();
        }
        // From the last size measured; the text is the same for both.
        return found["characters"].toInt();
    }

    WebView* web = blankView()->add<WebView>(WebView::Scripts::Off);
};

TEST_F(Reach, NoStyleOfABookPutsTextOutOfReach)
{
    // Prose in two languages, code lines of 191 characters without a good place to break, and
    // tables of up to 30 columns that refuse to wrap: each is hard to fit into 320 points.
    const QByteArray prose = "<p>" + QByteArray("The keeper didn't wave. 老看守人站在石阶上。").repeated(8) + "</p>";
    const QByteArray code = QByteArray("    call(" + QByteArray("argument_").repeated(20) + ");\n").repeated(30);
    const auto table = [](int columns) {
        const QByteArray row = "<tr>" + QByteArray("<td nowrap='' width='200'>lighthouse 1234</td>").repeated(columns);
        return "<table width='2000'>" + (row + "</tr>").repeated(25) + "</table>";
    };
    // Three boxes inside one another, so that margins and widths in a style add up.
    const QByteArray body = "<div class='w'><div class='w'><div class='w'>" + prose.repeated(6) + "<pre>" + code +
                            "</pre>" + table(3) + table(6) + table(14) + table(30) + "</div></div></div>";
    // These are also placed in an attribute between single quotes, so none may contain one.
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
        // Place 0 is a style element, 1 an attribute and 2 a linked file. Each style is tried in
        // one of them, chosen by its position, so a new one in the middle moves those after it.
        // The attribute goes to the three boxes but not to pre.
        if (const int place = number++ % 3; place == 0)
            epub.page("a", "a.xhtml", body, "<style>" + rules + "</style>");
        else if (place == 1)
            epub.page("a", "a.xhtml", QByteArray(body).replace("class='w'", "style='" + style + "'"));
        else
            epub.page("a", "a.xhtml", body, "<link rel='stylesheet' href='s.css'/>").files["s.css"] = rules;
        open(epub);
        // Keeps a page that shows too little from passing. The table cells alone have 53 * 25 * 15
        // = 19875 characters, so code or prose must be there as well; together they make about
        // 27000.
        EXPECT_GT(expectAllInReach(*book->sectionsArray().front(), style), 20'000);
    }
}

TEST_F(Reach, QuotationMarksHaveTheWidthOfTheirLanguage)
{
    open(SampleEpub().page("a", "a.xhtml", "<p id='en'>“I don’t.”</p><p id='zh'>他说“don’t”就走了。</p>"));
    load(*book->sectionsArray().front());
    // An opening quotation mark is narrow in English but takes a full character in Chinese, here
    // about 17.5. The apostrophe in "don’t" stays narrow even within Chinese text.
    EXPECT_LT(call("widthOf", {"en", "“"}).toDouble(), 10);
    EXPECT_LT(call("widthOf", {"en", "’"}).toDouble(), 7);
    EXPECT_LT(call("widthOf", {"zh", "’"}).toDouble(), 7);
    EXPECT_NEAR(call("widthOf", {"zh", "“"}).toDouble(), 17.5, 1);
}

TEST_F(Reach, OnlyChineseIsJustified)
{
    const QByteArray english = QByteArray("Call me Ishmael. ").repeated(6);
    const QByteArray style = "<style>.j { text-align: justify } .c { text-align: center }</style>";
    // The book asks for justified text in both languages, and for a centred title in a box around
    // the paragraph.
    open(SampleEpub()
             .page("a", "a.xhtml", "<p id='zh' class='j'>船在雾里</p><p id='en' class='j'>" + english + "</p>", style)
             .page("b", "b.xhtml", "<p id='short'>Yes.</p><div class='c'><p id='title'>" + english + "</p></div>",
                   style));
    // Both pages are looked for in the first section, so this relies on short pages being combined
    // into one.
    load(*book->sectionsArray().front());
    // English loses its justification and starts at the left, while centring set by the book is
    // kept.
    for (const auto& [id, alignment] :
         {std::pair{"zh", "justify"}, {"en", "start"}, {"short", "start"}, {"title", "center"}})
        EXPECT_EQ(call("alignmentOf", {id}).toString(), alignment) << id;
}

/// For trying books that cannot be part of the project.
TEST_F(Reach, EveryBookInTheFolderThatTheEnvironmentNames)
{
    if (qEnvironmentVariableIsEmpty("KEMLIN_BOOKS"))
        GTEST_SKIP() << "KEMLIN_BOOKS names no folder of ePubs";
    // Looks at the files directly in the folder, not in those below it. Each book replaces the one
    // before, and entry is left as it was, since measuring needs the book alone.
    for (QDirIterator files(qEnvironmentVariable("KEMLIN_BOOKS"), {"*.epub", "*.txt"}); files.hasNext();) {
        book = NRBookInfo::open(DataEngine::sharedInstance().importLocalBook(files.next()).column().entryId, false);
        int characters = 0;
        for (const Section* section : book->sectionsArray())
            characters += expectAllInReach(*section, files.fileName() + ' ' + section->originalIds.first());
        // The count lets a person see whether a book was read in full, as a nearly empty one would
        // pass the checks above.
        qInfo() << files.fileName() << "has" << characters << "characters";
    }
}

} // namespace
