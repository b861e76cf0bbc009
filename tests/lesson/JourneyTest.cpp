/*
 * Follows whole paths of a reader through the app against the test server: finding, downloading,
 * hearing and practising a lesson, and going from one part of a series to the next. The steps
 * build on each other, as words saved and answers given early on show up in the summary at the
 * end. Between them the tests wait for the page, the player or the screen to reach the state that
 * the next tap needs.
 */
#include "KLWordBookManager/KLWordBook.h"
#include "LessonTest.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/BSDownloader.h"
#include "storecore/protocol/StoreClient.h"

using namespace person;

namespace {

class Journey : public OnlineLessonTest {
protected:
    // Returns once the record says that the book is there. The book needs a record beforehand,
    // since value() throws without one. A failed ASSERT leaves this helper but not the test that
    // called it.
    static void download(const QString& id)
    {
        BSDownloader::sharedInstance().download(BookRecords::bookInfoByID(id).value());
        ASSERT_TRUE(waitUntil([&] { return BookRecords::downloadStatusOfBook(id) == DownloadStatus::Done; }));
    }
};

TEST_F(Journey, ALessonIsDownloadedHeardAndLearntFrom)
{
    launch();
    tap("云图书");
    tap("去书城");
    tap("搜索");
    waitFor("大家都在找");
    waitForRest();
    type("灯塔的一夜");
    press(Qt::Key_Return);
    tap("免费");
    tap("下载");
    waitFor("阅读");
    // Goes back one screen at a time. The wait lets the change of screens finish before front() is
    // looked at again.
    while (&front() != front().navigationController()->root()) {
        press(Qt::Key_Escape);
        waitForRest();
    }
    tap("灯塔的一夜");
    tapInPage("[data-word=storm]");
    waitInPage("document.querySelector('[aria-pressed=true]')");
    waitUntilGone("添加到单词本成功");
    takePagePicture("lesson-intro");

    tapInPage("a", "开始听");
    waitInPage("document.querySelector('.word.saved')");
    ASSERT_TRUE(waitUntil([&] { return player().duration() > std::chrono::seconds(30); }));
    tap("播放");
    waitInPage("document.querySelector('#line-1.current')");
    takePagePicture("lesson-listening");
    tapInPage("#line-5 .speaker");
    waitInPage("dictIos.audioState.time >= lesson.spans[5].start");
    tapInPage(".word", "give");
    waitInPage("document.querySelector('.phrase').textContent.startsWith('give up')");
    // Opening the card of a word has paused the sound.
    EXPECT_FALSE(player().isPlaying());
    takePagePicture("lesson-word");
    tapInPage(".word-card .bookmark");
    // The two are storm, saved on the first page, and give.
    waitInPage("document.querySelectorAll('.word.saved').length === 2");
    EXPECT_TRUE(KLWordBook::sharedInstance().hasWord("give"));
    press(Qt::Key_Escape);
    waitInPage("!wordCard.isOpen");
    tapInPage("#line-9 .speaker");
    ASSERT_TRUE(waitUntil([&] { return player().isPlaying(); }));
    waitInPage("!document.querySelector('.current')");

    tap("下一页");
    tapInPage(".gap .speaker");
    waitInPage("document.querySelector('.current')");
    tapInPage(".choices button", "steep");
    tapInPage(".choices button", "goat");
    waitInPage("document.querySelector('.wrong') && !document.querySelector('.current')");
    EXPECT_FALSE(player().isPlaying());
    takePagePicture("lesson-practice");

    tapInPage("a", "看小结");
    // The last figure equals the number of words saved above, and 1/3 comes from the practice.
    waitInPage("[...document.querySelectorAll('dd')].map(one => one.textContent).join() === '1,1/3,2'");
    takePagePicture("lesson-summary");
    tapInPage("a", "完成");
    waitFor("去书城");
}

TEST_F(Journey, APartOfASeriesLeadsOnToTheNextOnceThatIsDownloaded)
{
    launch();
    const auto reply = answerOf<StoreReply>([&](auto done) {
        StoreClient::call(Owner::app(), BSRequestMethodFactory::requestMethodOfLibrary("8002"), done);
    });
    // Gives both parts their records, without which download() could not look them up.
    BookRecords::insertBooksWithLibInfo(BSMsgLibInfo(reply.value));
    download("8002-1");
    ViewController& opener = front();
    routes().openLesson(opener, {"8002-1", "在火车站"});
    waitInPage("dictIos.bookInfo.ids.join() === '8002-1'");
    // Part two is known but not yet on the device, so the lesson closes and its opener is in front
    // again. The 0 gives `ask` a plain result in place of what sendTexts returns.
    ask("sendTexts('openBook', '8002-2'), 0");
    waitUntilGone("在火车站");
    waitForRest();
    ASSERT_EQ(&front(), &opener);

    download("8002-2");
    routes().openLesson(opener, {"8002-1", "在火车站"});
    tapInPage("a", "开始听");
    waitFor("播放");
    takePagePicture("lesson-dialogue");
    tap("下一页");
    tap("下一页");
    tapInPage("#next");
    waitFor("在咖啡馆");
    waitInPage("dictIos.bookId === '8002-2'");
    // The opener and one lesson: part two took the place of part one instead of lying on top of
    // it.
    EXPECT_EQ(opener.navigationController()->screens().size(), 2);
}

} // namespace
