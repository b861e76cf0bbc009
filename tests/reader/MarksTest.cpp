/*
 * Exercises what a reader does with the text on a page: looking words up, copying, highlighting,
 * writing notes and following links and footnotes. Words are found by asking the page where they
 * lie, and the touches then go to that place in the window. Outcomes are read from three sides:
 * the page's own markup, the notes stored with the book, and the requests that reach a local test
 * server. Several tests reopen the book or reload its page, to show that marks survive outside the
 * loaded page.
 */
#include "ReaderTest.h"

#include "KLWordBookManager/KLWordBook.h"
#include "core/Clock.h"
#include "reader/section/NRBookWebView.h"
#include "reader/section/SectionMenu.h"
#include "readerchrome/popups/CustomPopView.h"
#include "testsupport/FullDisk.h"
#include "ui/controls/ImageView.h"

#include <QClipboard>
#include <QGuiApplication>

#include <csignal>

using namespace person;
using namespace reading;

namespace {

class Marks : public ReaderTest {
protected:
    void readStory()
    {
        QByteArray more;
        // Forty more paragraphs spread the story over several pages, for the tests that turn them.
        for (int number = 0; number < 40; ++number)
            more += "<p>" + novel::paragraph(1, number).toUtf8() + "</p>";
        // The phrases run across italics, spans, an entity and links, so a selection or highlight
        // has to cross the borders of elements.
        read(SampleEpub().chapter(
            "story", "<h1>The Keeper</h1><p>The <i>old</i> keeper climbed to the lighthouse, and "
                     "<span>lit </span><span>it</span>.</p><p>R&amp;D is <a href='other.xhtml'>elsewhere</a> zzqx"
                     "<sup><a href='#n1'>1</a></sup></p><p><a href='" +
                         server.url("/linked").toEncoded() + "'>A link</a></p>" + more +
                         "<p id='n1'>A word that nobody knows, and that no dictionary has ever heard of.</p>"));
    }

    /// "text:colour" for each, in order.
    static QString highlights()
    {
        settle();
        // One highlight may consist of several elements with the same tag, such as "old" in
        // italics and " keeper climbed" after it. Their texts are joined under that tag, and the
        // map keeps the order in which the tags first appear on the page.
        return askPage(R"(const all = new Map()
            for (const piece of document.querySelectorAll('[data-highlight]')) {
                const tag = piece.dataset.highlight
                all.set(tag, [(all.get(tag)?.[0] ?? '') + piece.textContent, piece.style.backgroundColor])
            }
            Array.from(all.values(), one => one.join(':')).join('|'))")
            .toString();
    }
    static std::vector<BookMemo> notes() { return screen().bookInfo().book().getBookMemoInBook(); }

    static inline const QString kYellow = "rgb(249, 225, 153)";
    static inline const QString kBlue = "rgb(195, 222, 250)";
    TestServer server;
};

TEST_F(Marks, AWordIsLookedUpBesideItselfHeardAndKept)
{
    readStory();
    EXPECT_THAT(textOnPage(), Says("lit it"));
    selectWord("lighthouse");
    takePicture("reader-selection");
    tap("词典");
    const QRectF popup = waitFor("词典释义")->frameInWindow();
    // The popup stays at least 10 away from the left and top, and ends by 310 across and 558 down.
    EXPECT_TRUE(QRectF(10, 10, 300, 548).contains(popup));
    EXPECT_NEAR(popup.top(), placeOf("lighthouse").bottom() + 10, 2);
    waitForPart("灯塔");
    takePicture("reader-dictionary");

    tap(waitForPart("英["));
    EXPECT_TRUE(server.waitForRequests("/dictvoice"));
    tap("添加到单词本");
    waitFor("已在单词本中");
    EXPECT_TRUE(KLWordBook::sharedInstance().hasWord("lighthouse"));
    QString phonetic;
    KLWordBook::sharedInstance().preloadWordListWithCategory(
        Owner::app(), {}, [&](const auto& saved) { phonetic = saved.groups.at(0).words.at(0).phonetic(); });
    // The saved words arrive later through the callback, so the phonetic is awaited and not read
    // at once.
    EXPECT_TRUE(waitUntil([&] { return phonetic.contains("laɪt"); }));

    // The tap that closes the popup turns nothing.
    tapAt({300, 520});
    waitUntilGone("词典释义");
    EXPECT_EQ(pages().currentPage(), 0);
    EXPECT_EQ(askPage("getSelection().toString()").toString("?"), "");

    rightClick(placeOf("zzqx").center());
    tap("词典");
    waitFor("本地释义无结果！");
    // With no meaning found there is nothing to keep, so the button is there but disabled.
    EXPECT_TRUE(waitFor("添加到单词本")->accessibleState().disabled);
    press(Qt::Key_Escape);
    waitUntilGone("词典释义");

    // Low on a later page, in Chinese, at night.
    choose("夜间");
    turn(2);
    // Takes whichever of the two words this page of the novel holds.
    const QString word = textOnPage().contains("台阶") ? "台阶" : "箱子";
    selectWord(word);
    tap("词典");
    EXPECT_TRUE(QRectF(10, 10, 300, 548).contains(waitFor("词典释义")->frameInWindow()));
    // Low on the page there is no room below the word, and the popup must not cover it either.
    EXPECT_FALSE(waitFor("词典释义")->frameInWindow().intersects(placeOf(word)));
    waitFor(word);
    takePicture("reader-dictionary-night");
}

TEST_F(Marks, ASelectionIsCopiedOrSentToTheWeb)
{
    readStory();
    selectRange("old", "climbed");
    tap("复制");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "old keeper climbed");

    selectRange("keeper", "lighthouse");
    press(Qt::Key_C, Qt::ControlModifier);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "keeper climbed to the lighthouse");

    selectWord("keeper");
    // A tap beside the selection just drops it. The same tap would otherwise turn the page.
    tapAt({300, 520});
    waitUntilGone("词典");
    EXPECT_EQ(pages().currentPage(), 0);

    selectRange("R&D", "is");
    shown().menu().menuAction(MenuAction::Translate);
    ASSERT_TRUE(server.waitForRequests("/dp/fy"));
    // The page holds the ampersand as an entity, but the service must get the plain character,
    // encoded so that it doesn't split the query.
    EXPECT_EQ(server.requests("/dp/fy").first().query("i"), "R&D is");
    waitForRest();
    press(Qt::Key_Escape);

    selectWord("keeper");
    shown().menu().menuAction(MenuAction::Baike);
    tap("维基");
    ASSERT_TRUE(server.waitForRequests("/html/search.atom"));
    EXPECT_EQ(server.requests("/html/search.atom").first().query("search"), "keeper");
    EXPECT_EQ(server.requests("/html/search.atom").first().query("from"), "wikipedia");
}

using Selecting = BothPageModes;
// Names the two runs by their place in the list of values, so the names must change if the order
// does.
INSTANTIATE_TEST_SUITE_P(, Selecting,
                         testing::Values(MSSettings::PageMode::SectionBySection, MSSettings::PageMode::PageByPage),
                         [](const auto& info) { return info.index == 0 ? "Sliding" : "Curling"; });

TEST_P(Selecting, ADoubleClickTakesTheWordAndItsEndsCanBeMoved)
{
    read(SampleEpub().chapter("story",
                              "<h1>The Keeper</h1><p>The old keeper climbed to the lighthouse, and lit it.</p>" +
                                  QByteArray("<p>Nothing happened.</p>").repeated(99)));
    const auto selected = [] { return askPage("getSelection().toString()").toString(); };
    // Drags a handle by an offset, not to a place. The offset is the distance between two words,
    // so it doesn't matter where on the handle the finger sits.
    const auto move = [](const QString& handle, double across, double down) {
        const QPointF from = waitFor(handle)->frameInWindow().center();
        drag(from, from + QPointF(across, down));
        waitFor("词典");
    };
    tapAt(placeOf("climbed").center(), 2);
    waitFor("词典");
    EXPECT_EQ(selected(), "climbed");

    // Both places are measured before the first drag, as the offsets start from the word first
    // selected.
    const QRectF word = placeOf("climbed");
    const QRectF last = placeOf("lighthouse");
    // Takes the end from the right edge of "climbed" to that of "lighthouse", and down as many
    // lines as lie between them.
    move("所选文字的结尾", last.right() - word.right(), last.top() - word.top());
    move("所选文字的开头", placeOf("old").left() - word.left(), 0);
    takePicture("reader-handles");
    tap("复制");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "old keeper climbed to the lighthouse");
    EXPECT_FALSE(sees("所选文字的开头"));
    EXPECT_EQ(pages().currentPage(), 0);

    // One click turns all the same, and so does every further one, there or beside the text.
    tapAt({260, 300});
    ASSERT_TRUE(waitUntil([] { return pages().currentPage() == 1; }));
    tapAt({260, 300}, 2);
    tapAt({305, 200}, 2);
    waitForPage();
    // From page 1, two double clicks make four turns, so the book stands on page 5.
    EXPECT_EQ(pages().currentPage(), 5);

    // Until one has rested there.
    const QPointF place = placeOf("Nothing").center();
    tapAt(place);
    // The single click goes back from 5 to 4. The wait is meant to run out: it shows that no
    // second turn follows, and it gives the rest after which a double click selects again.
    EXPECT_FALSE(waitUntil([] { return pages().currentPage() < 4; }, std::chrono::milliseconds(1500)));
    tapAt(place, 2);
    waitFor("词典");
    EXPECT_EQ(selected(), "Nothing");
    EXPECT_EQ(pages().currentPage(), 4);
}

TEST_F(Marks, FootnotesOpenInABubbleAndWebLinksInTheBrowser)
{
    readStory();
    // Aims just inside the upper right end of the text, where the small raised 1 is.
    tapAt(placeOf("zzqx1").topRight() + QPointF(-4, 8));
    waitForPart("A word that nobody knows");
    waitForRest();
    takePicture("reader-footnote");
    tapAt({160, 520});
    // The tap closes the bubble and, as checked next, turns no page.
    EXPECT_TRUE(waitUntil([] { return everythingSeen().filter("nobody knows").isEmpty(); }));
    EXPECT_EQ(pages().currentPage(), 0);

    tapAt(placeOf("A link").center());
    EXPECT_TRUE(server.waitForRequests("/linked"));
    waitForRest();
    press(Qt::Key_Escape);
    waitForRest();
    screen().onShowUserProcotol();
    EXPECT_TRUE(server.waitForRequests("/agree/iphone"));
}

TEST_F(Marks, ALinkInsideTheBookTurnsNoPage)
{
    // Aligned right so that the link lies in the part of the page where a tap turns forward. The
    // paragraphs put its target on a later page.
    read(SampleEpub().chapter("story", "<p style='text-align: right'><a href='#end'>To the end</a></p>" +
                                           QByteArray("<p>Call me Ishmael.</p>").repeated(60) +
                                           "<p id='end'>Yes.</p>"));
    // Where a tap on anything else turns the page.
    const QPointF link = placeOf("To the end").bottomRight() - QPointF(6, 8);
    tapAt(link);
    waitForPage();
    EXPECT_EQ(pages().currentPage(), 0);
    // The same distance across but 100 lower there is no link, and the page turns. That proves the
    // first tap was in the turning area.
    tapAt(link + QPointF(0, 100));
    waitForPage();
    EXPECT_EQ(pages().currentPage(), 1);
}

TEST_F(Marks, AFootnoteOfTheFirstLineOpensBelowItsMark)
{
    read(SampleEpub().chapter("story", "<p>Ishmael<a href='#n'>[1]</a></p><p>Yes.</p><p id='n'>A name.</p>"));
    const QRectF mark = placeOf("[1]");
    tapAt(mark.center());
    waitFor("A name.");
    waitForRest();
    takePicture("reader-footnote-below");
    // The first line leaves no room above the mark, so the bubble's arrow has to start at its
    // lower edge, with 4 allowed for overlap.
    EXPECT_GT(find<CustomPopView>()->angleImageView()->frameInWindow().top(), mark.bottom() - 4);
}

TEST_F(Marks, HighlightsAreKeptRecolouredAndRemovedAndThePagesStayAsTheyWere)
{
    // The id of a highlight contains the time it was made, which is compared literally further
    // down.
    Clock::set(QDateTime({2015, 1, 2}, {10, 20, 30}));
    readStory();
    const int count = pages().pageCount();
    const QString text = textOnPage();

    selectRange("old", "climbed");
    tap("高亮");
    selectRange("is", "zzqx");
    tap("高亮");
    EXPECT_EQ(highlights(), "old keeper climbed:" + kYellow + "|is elsewhere zzqx:" + kYellow);

    tapAt(placeOf("climbed").center());
    tap("颜色");
    waitFor("紫色");
    takePicture("reader-colours");
    tap("蓝色");
    selectWord("lighthouse");
    tap("高亮");
    // The new highlight on "lighthouse" is blue without being asked, as the last colour chosen is
    // used again. It stands second because the list follows the page and not the order of making.
    const QString all = "old keeper climbed:" + kBlue + "|lighthouse:" + kBlue + "|is elsewhere zzqx:" + kYellow;
    EXPECT_EQ(highlights(), all);

    reopen();
    EXPECT_EQ(highlights(), all);
    EXPECT_EQ(pages().pageCount(), count);
    // Spaces are left out of the comparison; the words on the page must be the same.
    EXPECT_EQ(textOnPage().remove(' '), QString(text).remove(' '));
    const QByteArray saved = screen().bookInfo().pages()->getBookSectionHtml(shown().section()->id).value();
    // What is stored must be the book's own markup with the highlights, without the styles added
    // for showing it.
    EXPECT_TRUE(saved.startsWith("<!DOCTYPE html>"));
    EXPECT_FALSE(saved.contains("<style"));
    EXPECT_TRUE(saved.contains(R"(id="rsok:highlight;2015-01-02 10:20:30")"));

    // The next load of the view waits for the markup.
    tapAt(placeOf("elsewhere").center());
    tap("移除高亮");
    shown().loadSection(*shown().section(), {});
    waitForPage();
    EXPECT_EQ(highlights(), "old keeper climbed:" + kBlue + "|lighthouse:" + kBlue);
}

TEST_F(Marks, NotesAreWrittenReadAgainAndRemoved)
{
    readStory();
    selectWord("keeper");
    tap("备注");
    waitFor("备注内容");
    tapAt({160, 520});
    waitUntilGone("备注内容");
    // A note closed without text leaves no highlight behind on a word that had none.
    EXPECT_EQ(highlights(), "");

    selectWord("lighthouse");
    tap("备注");
    waitFor("备注内容");
    type("灯塔 a b");
    // While the note is open this key belongs to the editor. The check of the page number below
    // would notice a turn.
    press(Qt::Key_PageDown);
    takePicture("reader-note");
    // Closing with Escape keeps what was typed.
    press(Qt::Key_Escape);
    waitFor("备注：灯塔 a b");
    EXPECT_EQ(pages().currentPage(), 0);
    turn(1);
    // The mark of a note belongs to its page and goes out of sight with it.
    EXPECT_FALSE(sees("备注：灯塔 a b"));
    turn(-1);

    reopen();
    takePicture("reader-note-mark");
    tap("备注：灯塔 a b");
    EXPECT_EQ(waitFor("备注内容")->accessibleValue(), "灯塔 a b");
    press(Qt::Key_A, Qt::ControlModifier);
    press(Qt::Key_Backspace);
    tapAt({160, 520});
    ASSERT_EQ(notes().size(), 1u);
    // Emptying the text doesn't remove a note: the stored one stays as it was, and removing takes
    // the menu.
    EXPECT_EQ(notes()[0].memoString, "灯塔 a b");

    tapAt(placeOf("lighthouse").center());
    tap("颜色");
    tap("蓝色");
    EXPECT_EQ(notes()[0].color, 2);
    tapAt(placeOf("lighthouse").center());
    // Takes away the note but not the highlight below it, which stays blue and is used by the next
    // step.
    tap("移除备注");
    EXPECT_THAT(notes(), IsEmpty());
    EXPECT_FALSE(sees("备注：灯塔 a b"));

    // On a highlight that was there before, an empty note leaves it alone.
    tapAt(placeOf("lighthouse").center());
    tap("备注");
    waitFor("备注内容");
    tapAt({160, 520});
    EXPECT_EQ(highlights(), "lighthouse:" + kBlue);

    tapAt(placeOf("lighthouse").center());
    tap("备注");
    waitFor("备注内容");
    QGuiApplication::clipboard()->setText(QString(450, 'x'));
    press(Qt::Key_V, Qt::ControlModifier);
    // The editor is still open here. Losing the foreground must store the note by itself, cut from
    // 450 characters to 400.
    app->didResignActive();
    ASSERT_EQ(notes().size(), 1u);
    EXPECT_EQ(notes()[0].memoString, QString(400, 'x'));
}

TEST_F(Marks, TheNotesOfOneLineCanAllBeReadAndDimAtNight)
{
    readStory();
    // The words stand close together, so their marks compete for the same spot in the margin, and
    // each must still open its own note. They are written out of reading order on purpose, the
    // middle one second.
    for (const QString word : {"climbed", "keeper", "lighthouse"}) {
        selectWord(word);
        tap("备注");
        waitFor("备注内容");
        type(word);
        press(Qt::Key_Escape);
    }
    choose("夜间");
    takePicture("reader-notes-night");
    for (const QString word : {"climbed", "keeper", "lighthouse"}) {
        tap("备注：" + word);
        EXPECT_EQ(waitFor("备注内容")->accessibleValue(), word);
        press(Qt::Key_Escape);
    }
}

TEST_F(Marks, AHighlightThatCannotBeSavedSaysSoAndGoes)
{
    readStory();
    turn(1);
    const QString text = textOnPage();
    selectWord(text.contains("台阶") ? "台阶" : "箱子");
    {
        // The disk is full just for this block, so the message is awaited while saving still
        // fails.
        const FullDisk full;
        tap("高亮");
        waitForPart("高亮没能保存");
    }
    EXPECT_EQ(textOnPage(), text);
    // The highlight was put on the page before saving failed, so it has to be taken off again.
    EXPECT_EQ(highlights(), "");
}

TEST_F(Marks, APageWhoseProcessDiesComesBackAsItWas)
{
    readStory();
    selectWord("keeper");
    tap("高亮");
    turn(3);
    const QString text = textOnPage();
    // Lives as long as the loaded page does, so its end shows that the process is gone. Reading
    // the text before that could still be answered by the old page.
    const Owner before = shown().document().whileLoaded();
    kill(shown().bookWebView().childItems().first()->property("renderProcessPid").toInt(), SIGKILL);
    ASSERT_TRUE(waitUntil([&] { return !before.alive(); }));
    EXPECT_EQ(textOnPage(), text);
    // The new process knows nothing of the highlight, so it must come back from what was stored.
    EXPECT_EQ(highlights(), "keeper:" + kYellow);
}

} // namespace
