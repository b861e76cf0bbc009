#include "ReaderTest.h"

#include "core/Clock.h"
#include "core/Files.h"
#include "kit/Routes.h"
#include "reader/screen/BookUpdatePanel.h"
#include "readerchrome/util/BrightnessWindow.h"
#include "readerchrome/util/ViewUtil.h"
#include "ui/controls/Slider.h"

using namespace std::chrono_literals;
using namespace person;
using namespace reading;

namespace {

using Paging = BothPageModes;
INSTANTIATE_TEST_SUITE_P(, Paging,
                         testing::Values(MSSettings::PageMode::SectionBySection, MSSettings::PageMode::PageByPage),
                         [](const auto& info) { return info.index == 0 ? "Sliding" : "Curling"; });

QString footer()
{
    return QString("%1/%2").arg(pages().currentPage() + 1).arg(pages().pageCount());
}

/// How much of the text's area differs from the paper, from 0 to 1.
double inkIn(const QImage& window)
{
    const QImage small = window.scaled(320, 568);
    const int paper = qGray(small.pixel(316, 530));
    int inked = 0;
    for (int y = 30; y < 510; y += 2) {
        for (int x = 0; x < 320; x += 2)
            inked += std::abs(qGray(small.pixel(x, y)) - paper) > 40;
    }
    return inked / (240.0 * 160);
}

TEST_P(Paging, TurnsByTapDragKeyAndWheelAndComesBackToTheSamePage)
{
    readNovel();
    EXPECT_THAT(textOnPage(), Begins(novel::titleOf(1)));
    EXPECT_TRUE(sees("灯塔看守人"));
    EXPECT_THAT(footer(), Begins("1/"));
    takePicture("reader-first-page");

    const std::pair<std::function<void()>, int> moves[] = {
        {[] { tapAt({15, 300}); }, 0},
        {[] { tapAt({290, 300}); }, 1},
        {[] { drag({280, 300}, {60, 320}); }, 2},
        {[] { drag({280, 300}, {60, 320}, 100ms, Hand::Finger); }, 3},
        {[] { press(Qt::Key_PageDown); }, 4},
        {[] { press(Qt::Key_Space); }, 5},
        {[] { wheel({160, 300}, 60); }, 6},
        {[] { wheel({160, 300}, -400); }, 5},
        {[] { drag({40, 300}, {280, 300}); }, 4},
        {[] { tapAt({15, 300}); }, 3},
    };
    QMap<int, QString> texts;
    for (const auto& [move, page] : moves) {
        move();
        const QString text = textOnPage();
        ASSERT_EQ(pages().currentPage(), page);
        EXPECT_TRUE(sees(footer()));
        EXPECT_EQ(text, texts.value(page, text));
        texts[page] = text;
    }
    EXPECT_THAT(firstChapter(), Begins(texts.values().join(QString())));

    reopen();
    EXPECT_EQ(textOnPage(), texts[3]);
}

TEST_P(Paging, TwentyQuickPressesTurnTwentyPagesAcrossAChaptersEndToo)
{
    readNovel();
    turn(20);
    EXPECT_EQ(shown().currentPage(), 20);

    goToChapter(3);
    turn(-20);
    EXPECT_THAT(textOnPage(), Says("c2p"));
    EXPECT_EQ(shown().currentPage(), shown().numberOfPages() - 20);
    turn(20);
    EXPECT_THAT(textOnPage(), Begins(novel::titleOf(3)));

    turn(200);
    EXPECT_THAT(textOnPage(), Says(novel::paragraph(3, kParagraphs - 1).right(6)));
    EXPECT_TRUE(sees(QString("%1/%1").arg(pages().pageCount())));
}

TEST_P(Paging, NoFrameIsBlankBetweenTwoChaptersInEitherDirection)
{
    readNovel();
    goToChapter(2);
    const double first = inkIn(picture());
    turn(-1);
    const double last = inkIn(picture());
    ASSERT_GT(std::min(first, last), 0.005);

    const auto leastInkWhile = [](const std::function<void()>& move) {
        double least = 1;
        move();
        EXPECT_TRUE(waitUntil([&] {
            least = std::min(least, inkIn(picture()));
            return pages().isAtRest();
        }));
        waitForPage();
        return std::min(least, inkIn(picture()));
    };
    const double enough = std::min(first, last) / 3;
    EXPECT_GT(leastInkWhile([] { press(Qt::Key_Right); }), enough);
    EXPECT_THAT(textOnPage(), Begins(novel::titleOf(2)));
    EXPECT_GT(leastInkWhile([] { drag({40, 300}, {280, 300}); }), enough);
    EXPECT_TRUE(shown().isLastPageInWebSection());
    // Into a chapter that has not been loaded ahead.
    EXPECT_GT(leastInkWhile([] { pages().showOriginalSection(*screen().bookInfo().originalSectionsArray()[2]); }),
              enough);
    EXPECT_GT(leastInkWhile([] { press(Qt::Key_Left); }), enough);
    EXPECT_THAT(textOnPage(), Says(novel::paragraph(2, kParagraphs - 1).right(6)));
}

TEST_P(Paging, AnotherSizeKeepsTheWordsOnTopAndThereAndBackDoesNotDrift)
{
    readNovel();
    turn(31);
    const QString before = textOnPage();
    const QString written = firstChapter();
    const qsizetype top = written.indexOf(before);
    for (const QString size : {"极大", "小", "大", "极大", "小"}) {
        choose(size);
        const QString now = textOnPage();
        EXPECT_NE(now, before);
        const qsizetype start = written.indexOf(now);
        EXPECT_TRUE(start >= 0 && start <= top && top < start + now.size()) << size.toStdString();
        EXPECT_TRUE(sees(footer()));
    }
    choose("中");
    EXPECT_EQ(textOnPage(), before);

    choose("极大");
    const QString large = textOnPage();
    takePicture("reader-largest");
    reopen();
    EXPECT_EQ(textOnPage(), large);
}

TEST_P(Paging, AJumpInsideTheSectionIsNotUndoneByTheNextPreload)
{
    readNovel();
    showOverlay();
    tap("进度");
    const QRectF slider = waitFor("阅读进度")->frameInWindow();
    drag({slider.left() + 10, slider.center().y()}, {slider.left() + slider.width() * 0.2, slider.center().y()});
    waitForPage();
    EXPECT_GT(shown().currentPage(), 10);
    EXPECT_THAT(textOnPage(), Says("c1p"));

    turn(shown().numberOfPages() - 2 - shown().currentPage());
    const QString text = textOnPage();
    waitForNeighbour();
    EXPECT_EQ(textOnPage(), text);
    EXPECT_TRUE(sees(footer()));
}

TEST_P(Paging, SearchLeadsToTheChosenHitAndMarksIt)
{
    SampleEpub epub = novel::epub(2, kParagraphs);
    QByteArray& chapter = epub.files["chapter2.xhtml"];
    for (const int number : {20, 90, 170})
        // The source breaks its lines anywhere, and so may a blank.
        chapter.replace(novel::signOf(2, number).toUtf8(),
                        (number == 90 ? "it's\n  \\海燕" : "it's \\海燕") + QByteArray::number(number));
    read(epub);

    press(Qt::Key_F, Qt::ControlModifier);
    waitFor("书内搜索");
    waitForRest();
    type("it's \\海燕\n");
    tap(waitForPart("海燕170"));
    waitUntilGone("书内搜索");
    EXPECT_THAT(textOnPage(), Says("海燕170"));
    EXPECT_EQ(askPage("document.querySelectorAll('mark').length").toInt(), 3);
    takePicture("reader-search-hit");

    press(Qt::Key_F, Qt::ControlModifier);
    waitForRest();
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    waitUntilGone("书内搜索");
    EXPECT_THAT(textOnPage(), Says("海燕20"));

    selectRange("海燕", "20");
    tap("高亮");
    EXPECT_EQ(askPage("Array.from(document.querySelectorAll('[data-highlight]'), one => one.textContent).join('')"),
              "海燕20");
    settle();
    EXPECT_FALSE(screen().bookInfo().pages()->getBookSectionHtml(shown().section()->id)->contains("<mark"));

    press(Qt::Key_F, Qt::ControlModifier);
    waitForRest();
    type("燕90\n");
    waitFor("当前共找到1个结果");
    tap(waitForPart("海燕90"));
    waitUntilGone("书内搜索");
    EXPECT_THAT(textOnPage(), Says("海燕90"));
    press(Qt::Key_F, Qt::ControlModifier);
    tap("取消");
    EXPECT_EQ(askPage("document.querySelectorAll('mark').length").toInt(-1), 0);
}

TEST_F(ReaderTest, ChangingThePageModeKeepsThePage)
{
    readNovel();
    goToChapter(2);
    turn(7);
    const QString text = textOnPage();
    for (const QString mode : {"仿真", "滑动"}) {
        choose(mode);
        EXPECT_EQ(textOnPage(), text);
        tapAt({290, 300});
        EXPECT_NE(textOnPage(), text);
        drag({40, 300}, {280, 300});
        EXPECT_EQ(textOnPage(), text);
    }
}

TEST_F(ReaderTest, NightThemesBookmarkAndBrightness)
{
    ViewUtil::setScreenBrightness(0.9);
    readNovel();
    ASSERT_TRUE(BrightnessWindow::existing());
    close();
    EXPECT_FALSE(BrightnessWindow::existing());
    EXPECT_EQ(ViewUtil::brightnessValue(), 0.9);
    ViewUtil::setScreenBrightness(1);
    open(bookId);

    const auto ink = [] { return askPage("getComputedStyle(document.querySelector('p')).color").toString(); };
    EXPECT_EQ(picture().pixelColor(5, 300), QColor("#F5EEDF"));
    choose("绿色");
    EXPECT_EQ(picture().pixelColor(5, 300), QColor("#CCE8CF"));
    EXPECT_EQ(ink(), "rgb(53, 68, 58)");

    choose("书签");
    EXPECT_TRUE(sees("本页的书签"));
    takePicture("reader-green-bookmark");
    turn(1);
    EXPECT_FALSE(sees("本页的书签"));
    turn(-1);
    EXPECT_TRUE(sees("本页的书签"));

    showOverlay();
    tap("夜间");
    EXPECT_TRUE(waitUntil([&] { return ink() == "rgb(155, 149, 139)"; }));
    takePicture("reader-night");
    press(Qt::Key_Escape);
    goToChapter(3);
    EXPECT_EQ(ink(), "rgb(155, 149, 139)");
    EXPECT_EQ(picture().pixelColor(5, 300), QColor("#1E1E1E"));

    const QImage shared = answerOf<QImage>([](auto done) { screen().shareSnappedImage(Owner::app(), done); });
    EXPECT_EQ(shared.size(), QSize(320, 568 + 51));
    EXPECT_GT(inkIn(shared), 0.01);

    const QImage text = answerOf<QImage>([](auto done) { screen().snapGridViewWithBackground(Owner::app(), done); });
    const QImage page = answerOf<QImage>([](auto done) { screen().snapViewPage(Owner::app(), done); });
    EXPECT_EQ(text.pixelColor(0, 0), QColor("#1E1E1E"));
    EXPECT_GT(inkIn(text), 0.01);
    EXPECT_NEAR(inkIn(page), inkIn(text), 0.005);
    const auto footerInk = [](const QImage& image) { return inkIn(image.copy(0, 530, 320, 38)); };
    EXPECT_GT(footerInk(page), footerInk(text));
}

TEST(ReadingScreen, ATimeExpiresOnceItHasPassed)
{
    Clock::set(QDateTime::fromMSecsSinceEpoch(5000));
    EXPECT_TRUE(NRBookController::isExpired(4999));
    EXPECT_FALSE(NRBookController::isExpired(5000));
}

TEST_F(ReaderTest, WhatIsSavedOnTheWayIsThePageBeingGoneTo)
{
    readNovel();
    pages().setCurrentPage(screen().bookInfo().sectionsArray()[2]->pages({}).offset + 9);
    ASSERT_TRUE(pages().isWaiting());
    app->didResignActive();
    const BookReadInfo saved = screen().bookInfo().book().getBookReadInfo({});
    EXPECT_EQ(saved.sectionId, screen().bookInfo().sectionsArray()[2]->id);
    EXPECT_EQ(saved.portraitPage, 9);
}

TEST_F(ReaderTest, ThePlaceOutlivesANewImportWhoseEstimatesAreTooSmall)
{
    // Short lines take more pages than their bytes let expect.
    QByteArray lines;
    for (int line = 0; line < 900; ++line)
        lines += "<p>" + QByteArray::number(line) + ";</p>";
    const SampleEpub epub = SampleEpub().chapter("poem", lines);
    const ImportOptions again{.by = ImportMode::Replace, .column = {{.entryId = "book", .title = "诗"}}};
    read(epub);
    turn(40);
    const QString text = textOnPage();

    // While it is open.
    novel::shelve("book.epub", epub.bytes(), again);
    ASSERT_TRUE(waitUntil([] { return screen().bookInfo().book().isCurrent(); }));
    EXPECT_EQ(textOnPage(), text);

    // And closed again before its section has been measured.
    close();
    novel::shelve("book.epub", epub.bytes(), again);
    ASSERT_LT(DataEngine::sharedInstance().openBook(bookId)->getBookCatalog().pageCount({}), 40);
    NRBookController::forBook(bookId)->view();
    open(bookId);
    EXPECT_EQ(textOnPage(), text);

    screen().updatePanel().uiShowAskUpdateView();
    tap("更新");
    EXPECT_FALSE(sees("这本书有了新的版本"));
    EXPECT_EQ(textOnPage(), text);
}

TEST_P(Paging, ASectionThatIsLostOrDamagedSaysSoAndTheOthersCanBeRead)
{
    SampleEpub epub = novel::epub(5, kParagraphs);
    epub.files.remove("chapter4.xhtml");
    bookId = novel::shelve("book.epub", epub.bytes());
    const auto book = DataEngine::sharedInstance().openBook(bookId);
    ASSERT_TRUE(Files::remove(book->pages()->pageFolder() + "/chapter2.xhtml"));
    // It is there, but cannot be read.
    ASSERT_TRUE(Files::remove(book->pages()->pageFolder() + "/chapter3.xhtml"));
    ASSERT_TRUE(Files::makeFolder(book->pages()->pageFolder() + "/chapter3.xhtml"));
    open(bookId);

    goToChapter(2);
    EXPECT_THAT(textOnPage(), Says("本章节已丢失"));
    turn(1);
    waitForPart("无法显示");
    takePicture("reader-damaged");
    turn(1);
    EXPECT_THAT(textOnPage(), Says("本章节还没有下载"));
    takePicture("reader-missing");
    QString wanted;
    routes().updateBook = [&](ViewController&, const QString& id, const QString&) { wanted = id; };
    tapAt(placeOf("下载本章").center());
    EXPECT_EQ(wanted, bookId);
    tapAt(placeOf("跳过本章").center());
    EXPECT_THAT(textOnPage(), Begins(novel::titleOf(5)));
    turn(-4);
    EXPECT_THAT(textOnPage(), Says(novel::paragraph(1, kParagraphs - 1).right(6)));
}

TEST_F(ReaderTest, AHugeChapterIsOneEntryAndIsReadThroughItsPieces)
{
    read(novel::epub(2, 3 * kParagraphs));
    const auto& sections = screen().bookInfo().sectionsArray();
    ASSERT_GT(sections.size(), 3u);
    const int last = askPage(R"(+document.body.textContent.match(/.*c1p(\d+)x/s)[1])").toInt();
    pages().setCurrentPage(sections[0]->pages({}).last());
    turn(1);
    EXPECT_THAT(textOnPage(), Begins(novel::signOf(1, last + 1)));
    showOverlay();
    tap("目录");
    waitFor(novel::titleOf(2));
    EXPECT_EQ(findAll(novel::titleOf(1)).size(), findAll(novel::titleOf(2)).size());
}

TEST_F(ReaderTest, APlainTextHasHeadingsAndIndents)
{
    open(novel::shelve("灯塔.txt", novel::text(3, 20)));
    EXPECT_THAT(textOnPage(), Begins(novel::titleOf(1) + novel::signOf(1, 0)));
    EXPECT_NEAR(placeOf(novel::titleOf(1)).left(), 20, 1);
    EXPECT_NEAR(placeOf(novel::signOf(1, 0)).left(), 20 + 2 * 17.5, 1);
    takePicture("reader-plain-text");
    goToChapter(3);
    EXPECT_THAT(textOnPage(), Begins(novel::titleOf(3)));
}

TEST_F(ReaderTest, APictureBookGivesEachPictureAPageOfItsOwn)
{
    SampleEpub epub;
    epub.page("story", "text/story.xhtml",
              "<p>前</p><p class='page'><img src='../art/a b.svg'/></p><p style='font-size:20px'>后</p>");
    epub.files["art/a b.svg"] = "<svg xmlns='http://www.w3.org/2000/svg' width='320' height='513'>"
                                "<rect width='320' height='400' fill='#ff0000'/></svg>";
    open(novel::shelve("book.epub", epub.bytes(), {.column = {{.entryId = "book", .roskBook = {.style = 1}}}}));
    EXPECT_EQ(textOnPage(), "前");
    EXPECT_TRUE(sees("1/3"));

    tapAt({290, 300});
    waitForPage();
    EXPECT_FALSE(sees("2/3"));
    const auto showsPicture = [] { return picture().scaled(320, 568).pixelColor(160, 280) == Qt::red; };
    EXPECT_TRUE(waitUntil(showsPicture));
    choose("极大");
    EXPECT_TRUE(waitUntil(showsPicture));
    // Where it is transparent, dark ink could not be seen at night.
    choose("夜间");
    EXPECT_TRUE(waitUntil([] { return picture().scaled(320, 568).pixelColor(160, 480) == QColor("#B8B2A8"); }));

    drag({280, 300}, {60, 300});
    EXPECT_EQ(textOnPage(), "后");
    EXPECT_EQ(askPage("getComputedStyle(document.querySelector('[style*=raw]')).fontSize").toString(), "26px");
}

} // namespace
