#include "ReaderTest.h"

#include "core/Clock.h"

using namespace std::chrono_literals;
using namespace person;
using namespace reading;

namespace {

constexpr int kChapters = 4;

/// Short lines take some three times the pages that their bytes let expect, so whatever goes by the estimates goes
/// astray.
SampleEpub poem()
{
    SampleEpub epub;
    for (int chapter = 1; chapter <= kChapters; ++chapter) {
        QString body = "<h1>" + novel::titleOf(chapter) + "</h1>";
        for (int line = 0; line < 2400; ++line)
            body += "<p>" + novel::signOf(chapter, line) + "</p>";
        const QByteArray id = "chapter" + QByteArray::number(chapter);
        epub.page(id, id + ".xhtml", body.toUtf8());
        epub.navPoints += SampleEpub::navPoint(id, novel::titleOf(chapter).toUtf8(), id + ".xhtml");
    }
    return epub;
}

class Places : public BothPageModes {
protected:
    static QString firstLine() { return textOnPage().section('x', 0, 0) + 'x'; }

    static void goTo(int chapter, int page)
    {
        goToChapter(chapter);
        pages().setCurrentPage(pages().currentPage() + page);
        waitForPage();
    }
    static void openBookmark(const QString& time)
    {
        showOverlay();
        tap("目录");
        waitFor("续读");
        tap("书签");
        tap(time);
        waitUntilGone("续读");
        waitForPage();
    }
    static View* showProgress()
    {
        showOverlay();
        tap("进度");
        return waitFor("阅读进度");
    }
    static void goBack()
    {
        showProgress();
        tap("回到跳转前");
        closeOverlay();
    }
    static void closeOverlay()
    {
        tapAt({160, 120});
        waitUntilGone("进度");
        waitForPage();
    }
    static QString titleOfPage()
    {
        return screen().bookInfo().originalSectionWithPageIndex(pages().currentPage(), {})->title;
    }
};
INSTANTIATE_TEST_SUITE_P(, Places,
                         testing::Values(MSSettings::PageMode::SectionBySection, MSSettings::PageMode::PageByPage),
                         [](const auto& info) { return info.index == 0 ? "Sliding" : "Curling"; });

TEST_P(Places, ABookmarkOpensItsPageInAnySizeAndAfterAnUpdate)
{
    read(poem());
    QMap<QString, QString> marked;
    for (const auto& [chapter, page] : {std::pair(2, 71), {3, 40}, {3, 103}}) {
        Clock::set(QDateTime({2024, 3, 9}, {13, chapter, page % 60}));
        goTo(chapter, page);
        choose("书签");
        marked[Clock::now().toString("yyyy-MM-dd HH:mm:ss")] = firstLine();
    }
    ASSERT_EQ(marked.size(), 3);

    const auto expectAll = [&](const char* when) {
        goToChapter(1);
        for (const auto& [time, line] : marked.toStdMap()) {
            openBookmark(time);
            EXPECT_THAT(textOnPage(), Says(line)) << when;
            EXPECT_TRUE(sees("本页的书签")) << when;
        }
    };
    choose("极大");
    expectAll("in another size");
    novel::shelve("book.epub", poem().bytes(), {.by = ImportMode::Replace, .column = {{.entryId = bookId}}});
    ASSERT_TRUE(waitUntil([] { return screen().bookInfo().book().isCurrent(); }));
    expectAll("in another size and edition");
    choose("中");
    expectAll("in another edition");
    EXPECT_EQ(firstLine(), marked.last());
}

TEST_P(Places, OneJumpsBackToThePageThatAnyJumpHasLeft)
{
    read(poem());
    goTo(3, 90);
    const QString line = firstLine();
    const auto search = [](int chapter) {
        press(Qt::Key_F, Qt::ControlModifier);
        waitFor("书内搜索");
        waitForRest();
        if (!sees("c1p700x"))
            type("p700x\n");
        tap(waitForPart(QString("c%1p700x").arg(chapter)));
        waitUntilGone("书内搜索");
        EXPECT_THAT(textOnPage(), Says(novel::signOf(chapter, 700)));
    };

    goToChapter(1);
    goBack();
    EXPECT_EQ(firstLine(), line);

    for (const auto& hits : {std::pair(2, 4), {4, 1}}) {
        search(hits.first);
        search(hits.second);
        goBack();
        EXPECT_EQ(firstLine(), line) << "a look at some hits does not cost the place";
    }

    const QRectF slider = showProgress()->frameInWindow();
    drag(slider.center(), {slider.left() + 15, slider.center().y()});
    closeOverlay();
    EXPECT_NE(firstLine(), line);
    choose("大");
    goBack();
    EXPECT_THAT(textOnPage(), Says(line));
    EXPECT_FALSE(pages().canJumpBack());
}

TEST_P(Places, TheSliderOpensTheChapterThatItNamesAndATouchOfItNothing)
{
    read(poem());
    for (const double share : {0.9, 0.3, 0.55, 0.7, 0.45}) {
        const View* slider = showProgress();
        const QRectF frame = slider->frameInWindow();
        touchDown({frame.left() + 10, frame.center().y()});
        touchMove({frame.left() + share * frame.width(), frame.center().y()});
        const QString bubble = everythingSeen().filter("章").value(0);
        touchUp({frame.left() + share * frame.width(), frame.center().y()});
        waitForPage();
        EXPECT_EQ(titleOfPage(), bubble);

        const int page = pages().currentPage();
        const double thumb = frame.left() + 10 + double(page) / pages().pageCount() * (frame.width() - 20);
        tapAt({thumb + 3, frame.center().y()});
        waitForPage();
        EXPECT_EQ(pages().currentPage(), page);
        closeOverlay();
    }
}

} // namespace
