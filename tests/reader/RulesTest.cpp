/*
 * Checks the rules of the reader one at a time, mostly by calling a function with small inputs and
 * comparing the whole result. The markup, drag, note and title cases need no open book. The menu
 * case runs on the fixture, which launches the app before the test body builds a web view. The
 * book model case imports a generated novel, gives its first section a page count by hand and then
 * asks about pages on both sides of that boundary.
 */
#include "ReaderTest.h"

#include "reader/page/BlankTrimmer.h"
#include "reader/page/PictureBookMarkup.h"
#include "reader/screen/PageFooter.h"
#include "reader/section/NoteEditor.h"
#include "readerready/KLBookWebView.h"

using PictureBookMarkup::formatHtmlAttr;
using PictureBookMarkup::kSpacer;

namespace {

// A block loses blanks at its own edges, even when they sit inside inline tags, while blanks
// between inline pieces stay because they separate words. An asterisk at an edge counts as a blank
// too, so "&nbsp; *text* " becomes "text".
TEST(PageBuilder, TrimsTheEdgesOfBlocksAndNothingElse)
{
    // A null second value means that the markup must come back unchanged. That covers preformatted
    // text and code, a paragraph made of nothing but blanks and asterisks, asterisks in the middle
    // of a block, and markup that breaks off inside a tag. A picture counts as content, so the
    // blank after it is kept.
    const std::pair<const char*, const char*> cases[] = {
        {"<p>&nbsp; *text* </p>", "<p>text</p>"},
        {"<h1 class=\"a>b\">　　题　</h1>", "<h1 class=\"a>b\">题</h1>"},
        {"<p> <span> one </span> <b>two </b>\n</p>", "<p><span>one </span> <b>two</b></p>"},
        {"<div> a <p> b </p> c </div>", "<div>a <p>b</p> c</div>"},
        {"<p> <img src=\"a\"> b</p>", "<p><img src=\"a\"> b</p>"},
        {"<p>a &amp;</p>", nullptr},
        {"<p>2<span>*</span>3 <span> and </span>more</p>", nullptr},
        {"<pre><div>  *p <span> </span></div></pre>", nullptr},
        {"<p><code>*p *</code></p>", nullptr},
        {"<div style=\"white-space: pre\"><div>  a</div><div> b </div></div>", nullptr},
        {"<p>* * *</p><p>&nbsp;</p>", nullptr},
        {"<p>cut <a href=\"", nullptr},
    };
    for (const auto& [before, after] : cases)
        EXPECT_EQ(trimTitleBlank(before), after ? after : before);
}

// The size given by the book is kept as raw-fontsize beside the scaled one, so that a later change
// of size starts from the book's value and rounding never piles up. Sizes in em and text that
// merely looks like a style are left alone.
TEST(PageBuilder, ScalesFixedFontSizesFromWhatTheBookGave)
{
    QString html = R"(<body><p style="font-size:20px;color:red">font-size:9</p><p style="font-size:1.5em">)";
    formatHtmlAttr(html, 6);
    EXPECT_EQ(html, R"(<body style="font-size:23px !important"><p style="font-size:26px;raw-fontsize:20px;color:red">)"
                    R"(font-size:9</p><p style="font-size:1.5em">)");
    // This call gets the markup already scaled to 26px. The result is 18px, worked out from the
    // stored 20px and not from 26px.
    formatHtmlAttr(html, 2);
    EXPECT_THAT(html, Says("font-size:18px;raw-fontsize:20px;color"));
}

// Pictures are numbered from 0 in reading order, and the list returned pairs each id with its
// source. A spacer parts a picture from what follows or precedes it, but none goes before the
// first one at the start of the chapter.
TEST(PageBuilder, GivesPicturesAPageEachAndOnlyOnce)
{
    const auto picture = [](const QString& name) { return R"(<p class="page"><img src=")" + name + R"("></p>)"; };
    const auto page = [](int number, const QString& name) {
        return QString(R"(<p id="rosk_book_image_%1" class="page" src="%2" ispagebreakalready="1"><br></p>)")
            .arg(number)
            .arg(name);
    };
    const QString start = R"(<div class="chapter">)";
    QString html = start + picture("a.png") + picture("b.png") + "<p>text</p>" + picture("c.png") +
                   R"(<p class="pagebreak"> </p>)";
    const QString converted = start + page(0, "a.png") + kSpacer + page(1, "b.png") + kSpacer + "<p>text</p>" +
                              kSpacer + page(2, "c.png") + kSpacer;
    // The second round is fed the output of the first. It has to report the same three pictures
    // and add no further spacers or pages.
    for (int round = 0; round < 2; ++round) {
        EXPECT_THAT(formatHtmlAttr(html, 4), ElementsAre(FullPageImage{"rosk_book_image_0", "a.png"},
                                                         FullPageImage{"rosk_book_image_1", "b.png"},
                                                         FullPageImage{"rosk_book_image_2", "c.png"}));
        EXPECT_EQ(html, converted);
    }
}

// With a width of 320 the threshold is 32, so 30 stays and 40 turns, with the sign giving the
// direction. Coming back cancels the turn once it exceeds 5, measured from the last turning point:
// 60 then 54 cancels, 40 then 35 does not. Going forward again restores it by the same measure, so
// 60, 50, 56 turns and 60, 50, 55 does not.
TEST(PageDrag, TurnsBeyondATenthUnlessItComesBack)
{
    const std::pair<std::vector<double>, int> cases[] = {{{30}, 0},          {{40}, 1},         {{-40}, -1},
                                                         {{40, 35}, 1},      {{60, 54}, 0},     {{-60, -54}, 0},
                                                         {{60, 50, 55}, 0},  {{60, 50, 56}, 1}, {{60, 20}, 0},
                                                         {{60, 0, -50}, -1}, {{40, 90, 84}, 0}, {{90, 80, 50, 56}, 1}};
    for (const auto& [ways, step] : cases) {
        PageDrag drag(320);
        for (const double way : ways)
            drag.moveTo(way);
        EXPECT_EQ(drag.step(), step) << testing::PrintToString(ways);
    }
}

// The first argument is the note before the change and the second the note after it. The limit is
// 400 UTF-16 units, and only the inserted part is shortened: 380 units leave room for 20 of the 50
// new ones, and the text behind them survives.
TEST(NoteEditor, TakesAsMuchOfAChangeAsThereIsRoomFor)
{
    const QString a(190, 'a');
    const QString b(190, 'b');
    EXPECT_EQ(NoteEditor::limited(a + b, a + QString(50, 'x') + b), a + QString(20, 'x') + b);
    const QString full = a + QString(20, 'x') + b;
    EXPECT_EQ(NoteEditor::limited(full, 'y' + full), full);
    // One unit is free but the emoji takes two, so nothing is inserted, as half a surrogate pair
    // would be broken text.
    EXPECT_EQ(NoteEditor::limited(full.chopped(1), full.chopped(1) + "😀"), full.chopped(1));
}

// Full-width and plain brackets both count, and the colon cuts before a later bracket does. A
// title that opens with a bracket stays whole, since nothing would be left before it.
TEST(PageFooter, CutsALongTitleAtItsBracketsOrItsColon)
{
    EXPECT_EQ(PageFooter::shortTitle("灯塔看守人的一生（插图珍藏本第二版全）"), "灯塔看守人的一生");
    EXPECT_EQ(PageFooter::shortTitle("灯塔（上）"), "灯塔（上）");
    EXPECT_EQ(PageFooter::shortTitle("Moby-Dick: or, The Whale (1851)"), "Moby-Dick");
    EXPECT_EQ(PageFooter::shortTitle("(Almost) everything about whales"), "(Almost) everything about whales");
}

TEST_F(ReaderTest, AMenuRefusesWhatIsNotItsOwn)
{
    // Each row holds a menu type, whether it takes Share and whether it takes a colour. The last
    // type is a bare number, which must be refused everywhere and not fall back to another menu.
    const std::tuple<MenuType, bool, bool> menus[] = {
        {MenuType::Selection, true, false}, {MenuType::Colors, false, true}, {MenuType(9999), false, false}};
    for (const auto& [type, shares, colours] : menus) {
        EXPECT_EQ(BookMenu::accepts(type, MenuAction::Share), shares);
        EXPECT_EQ(BookMenu::accepts(type, MenuAction::ColorRed), colours);
    }
    EXPECT_THAT(BookMenu::actionsShown(MenuType(9999)), IsEmpty());

    KLBookWebView simple;
    simple.setText("灯塔", MenuType::Note);
    EXPECT_FALSE(simple.canPerformAction(MenuAction::Copy));
    // Running every item shows that each one hands its own action to the callback, and in the
    // order of the menu.
    std::vector<MenuAction> heard;
    for (const EditMenu::Item& item : KLBookWebView::menuItems([&](MenuAction action) { heard.push_back(action); }))
        item.action();
    EXPECT_THAT(heard, ElementsAre(MenuAction::Copy, MenuAction::Translate));
}

TEST(BookModel, KnowsItsSectionsTheirAncestorsAndTheirBookmarks)
{
    SampleEpub epub = novel::epub(3, 200);
    // Replaces the flat contents made by the generator with a nested one, so that the second
    // section has the first as its parent.
    epub.navPoints =
        SampleEpub::navPoint("one", "一", "chapter1.xhtml", SampleEpub::navPoint("two", "二", "chapter2.xhtml")) +
        SampleEpub::navPoint("three", "三", "chapter3.xhtml");
    EXPECT_FALSE(NRBookInfo::open("nothing", false));
    const auto book = NRBookInfo::open(novel::shelve("book.epub", epub.bytes()), false);
    const PageLayout layout;
    const Section& first = *book->sectionsArray()[0];
    const Section& second = *book->sectionsArray()[1];

    // Forty pages for the first section put its pages at 0 to 39 and the start of the second at
    // 40. An index equal to the page count is already past the end and finds no section.
    ASSERT_TRUE(book->updateSectionPagesWithOriginalIds(first.id, {0}, 40, layout));
    EXPECT_EQ(book->sectionWithPageIndex(39, layout), &first);
    EXPECT_EQ(book->sectionWithPageIndex(40, layout), &second);
    EXPECT_FALSE(book->sectionWithPageIndex(book->pageCountForFontSize(layout), layout));
    EXPECT_EQ(book->pageCountForFontSize({9}), -1);
    EXPECT_EQ(book->chapterForSectionWithSectionId(second.id)->id, second.parentId);

    // The path runs from the outermost ancestor to the section itself, joined by commas; a section
    // at the top level gives just its own id.
    EXPECT_EQ(book->originTitlePathForPageIndex(40, layout), "one,two");
    EXPECT_EQ(book->originTitlePathForSectionWithSectionId("three"), "three");
    EXPECT_EQ(book->searchResultArrayForKeyword(novel::signOf(2, 7), second).size(), 1u);

    // A bookmark counts pages within its section, so page 3 of the second section is page 40 + 3 =
    // 43 of the book. Page 3 of the book lies in the first section and stays unmarked.
    ASSERT_TRUE(book->book().setBookmark({{.sectionId = second.id, .portraitPage = 3, .fontSize = 4}, "mark"}));
    EXPECT_TRUE(book->isBookmarkEnableInPageIndex(43, layout));
    EXPECT_FALSE(book->isBookmarkEnableInPageIndex(3, layout));
}

} // namespace
