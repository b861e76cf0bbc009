/*
 * Tries the contents screen with its two lists, chapters and bookmarks. The fixture is both the
 * source of the screen's answers and its delegate: it notes each report in heard and accepts a
 * selection unless loading is set. A test opens a book and sets the page before it shows the
 * screen. Later changes to the book's entry or its bookmarks are followed by appearAgain, after
 * which the screen is looked at anew.
 */
#include "BookTest.h"

#include "readerchrome/contents/NRBookCatalogController.h"

namespace {

class Contents : public BookTest, public NRBookCatalogDelegate {
protected:
    bool catalogControllerPageIndexSelected(NRBookCatalogController&, int target, const Section* section) override
    {
        heard.append(QString("%1 %2").arg(target).arg(section->id));
        // The answer decides whether the screen goes on to close: after true a "close" follows in
        // heard, after false nothing does.
        return !loading;
    }
    bool catalogControllerBookmarkSelected(NRBookCatalogController&, const Bookmark& bookmark) override
    {
        heard.append(bookmark.indexId);
        return !loading;
    }
    void catalogControllerContinueButtonPressed(NRBookCatalogController&) override { heard.append("close"); }
    void catalogControllerUpdateButtonPressed(NRBookCatalogController&) override { heard.append("update"); }

    // Leaves and returns without animation, which makes the screen take up what has changed
    // meanwhile.
    void appearAgain()
    {
        contents->beginAppearance(false, false);
        contents->beginAppearance(true, false);
    }

    std::shared_ptr<NRBookCatalogController> contents = makeScreen<NRBookCatalogController>(*this, this);
};

TEST_F(Contents, OpensAtTheSectionBeingReadAndLeadsToAnother)
{
    open(novel());
    // The second page of the chapter, so the row has to be found from a page in the middle of a
    // section.
    page = firstPageOf("c20") + 1;
    show(contents);
    // The list reaches from 103 to 568, so the row being read stands around 335.5.
    EXPECT_NEAR(waitFor("第20章 上岛")->frameInWindow().center().y(), (103 + 568) / 2.0, 1);
    EXPECT_TRUE(sees(QString::number(firstPageOf("c20") + 1)));
    EXPECT_FALSE(sees("刷新")) << "an imported book has no other edition";
    takePicture("contents");

    tap("第22章 上岛");
    // From here on the delegate refuses, so chapter 21 is reported without a "close" behind it.
    loading = true;
    tap("第21章 上岛");
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(QString("%1 c22").arg(firstPageOf("c22")), "close",
                                                      QString("%1 c21").arg(firstPageOf("c21"))));

    // An entry that is not local gets the refresh button, which was missing above.
    entry.isLocalColumn = false;
    appearAgain();
    tap("刷新");
    tap("续读");
    press(Qt::Key_Escape);
    drag({250, 300}, {50, 300});
    EXPECT_THAT(heard, ElementsAre("update", "close", "close", "close"));
}

TEST_F(Contents, EntriesAreIndentedByTheirDepthAndNoneIsBlank)
{
    SampleEpub epub = SampleEpub().page("a", "a.xhtml", "<p id='b'>b</p><p id='c'>c</p>").page("z", "z.xhtml", "z");
    // Three levels, one inside the other. The page z has no entry here and must turn up as
    // untitled.
    epub.navPoints = SampleEpub::navPoint(
        "a", "卷", "a.xhtml",
        SampleEpub::navPoint("b", "章", "a.xhtml#b", SampleEpub::navPoint("c", "节", "a.xhtml#c")));
    open(epub);
    show(contents);
    // Two levels lie between the entries, 20 points for each.
    EXPECT_EQ(waitFor("节")->frameInWindow().left() - waitFor("卷")->frameInWindow().left(), 40);
    EXPECT_EQ(waitFor("节")->width(), 170);
    EXPECT_TRUE(sees("无标题"));
}

TEST_F(Contents, ListsBookmarksByTheirPageInTheBook)
{
    open(novel());
    turnToNight();
    show(contents);
    tap("书签");
    waitForPart("还没有书签");
    takePicture("bookmarks-empty-night");

    const Section& section = *book->sectionsArray()[1];
    // The page is counted within the section; the list adds the section's offset and counts from
    // 1. An offset of 10, for instance, would give 10 + 4 + 1 = 15.
    Bookmark bookmark{{.sectionId = section.id, .portraitPage = 4, .fontSize = 4}, "id", "2024-03-09 13:05:00"};
    ASSERT_TRUE(book->book().setBookmark(bookmark));
    appearAgain();
    // Coming back always starts with the chapters, so the bookmarks have to be chosen again.
    EXPECT_EQ(contents->showType(), NRBookCatalogController::ShowType::Contents);
    tap("书签");
    const int marked = section.pages(NRBookInfo::currentLayout()).offset + 4;
    waitFor(QString("%1页").arg(marked + 1));
    takePicture("bookmarks-night");
    tap("2024-03-09 13:05:00");
    EXPECT_THAT(heard, ElementsAre("id", "close"));
}

} // namespace
