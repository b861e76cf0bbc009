#include "StorePagesTest.h"
#include "books/DataEngine.h"
#include "core/Http.h"
#include "storecore/download/ItemFiles.h"
#include "testreader/Reading.h"

using namespace person;
using enum DownloadStatus;

namespace {

class Journey : public StorePagesTest {
protected:
    /// With the real reader.
    void SetUp() override { launch(); }

    static QString highlighted()
    {
        return reading::askPage(
                   "Array.from(document.querySelectorAll('[data-highlight]'), one => one.textContent).join()")
            .toString();
    }
    static int chapters(const QString& id)
    {
        return int(
            std::ranges::distance(DataEngine::sharedInstance().openBook(id)->getBookCatalogOriginal().sections()));
    }
    void backToShelf()
    {
        while (&top() != top().navigationController()->root()) {
            press(Qt::Key_Escape);
            waitForRest();
        }
    }
};

TEST_F(Journey, ABookIsFoundBoughtReadUpdatedAndDeleted)
{
    const QString id = "1003";
    const ItemFiles files = *ItemFiles::of(id);
    logIn();
    tap("云图书");
    waitFor("唐诗三百首");
    tap("去书城");
    tap("搜索");
    waitFor("大家都在找");
    waitForRest();
    type("Queequeg");
    press(Qt::Key_Return);
    tap("2.00");
    waitFor("下载试读");
    waitForRest();
    tap("2.00");
    submitPayPage(waitForPayPage());

    server.fail(kDownloads, standin::Fault::Trickling, {.times = 1, .delay = std::chrono::seconds(40)});
    tap("下载");
    ASSERT_TRUE(waitUntil([&] { return Http::partialSize(files.filePath()) > 0; }));
    tap("暂停");
    EXPECT_EQ(statusOf(id), Stopped);
    tap("下载");
    tap("阅读");
    EXPECT_NE(server.requests(kDownloads).last().header("Range"), "");

    reading::waitForOpening();
    takePicture("journey-reading");
    press(Qt::Key_Right);
    reading::waitForPage();
    const QString page = reading::textOnPage();
    const QString word = QRegularExpression(R"(\b[a-z]{7,}\b)").match(page, page.size() / 3).captured();
    reading::selectWord(word);
    tap("高亮");
    ASSERT_TRUE(waitUntil([&] { return highlighted() == word; }));
    reading::close();
    const int before = chapters(id);

    // The next start hears of the new edition by itself.
    quit();
    shop().publishNewVersion(id);
    launch();
    tap("云图书");
    waitFor("更新");
    takeFinishedPicture("journey-update");
    tap("Queequeg");
    waitFor("阅读");
    tap("更新");
    ASSERT_TRUE(reaches(id, Done));
    EXPECT_EQ(chapters(id), before + 1);
    backToShelf();
    waitUntilGone("更新");
    tap("Queequeg");
    reading::waitForOpening();
    EXPECT_EQ(reading::textOnPage(), page);
    EXPECT_EQ(highlighted(), word);
    takePicture("journey-highlight");
    reading::close();

    tap("编辑");
    tap("删除Queequeg");
    waitUntilGone("Queequeg");
    settle();
    EXPECT_FALSE(QFile::exists(files.folder()));
    EXPECT_TRUE(DataEngine::sharedInstance().getColumnsFromLocal().empty());
}

} // namespace
