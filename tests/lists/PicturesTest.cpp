/*
 * Pictures served by a local test server are loaded through the shared image cache, directly or by
 * way of the views that show them, and judged by size, colour, file date and number of requests.
 * The fixture's server paints a plain picture of whatever colour the address ends in, so a pixel
 * in the middle of the window tells which address is on show. Before reading that pixel the tests
 * wait for the window to come to rest.
 */
#include "core/Files.h"
#include "core/Paths.h"
#include "kit/screens/PhotoBrowser.h"
#include "testsupport/TestServer.h"
#include "testui/WindowTest.h"
#include "ui/controls/RemoteImageView.h"
#include "ui/view/ImageCache.h"

#include <QBuffer>
#include <QTemporaryDir>

using namespace person;

namespace {

class Pictures : public WindowTest {
protected:
    Pictures()
    {
        server.route("/color/", [](const standin::Request& request) {
            QImage image(400, 200, QImage::Format_RGB32);
            image.fill(QColor(request.path.section('/', -1)));
            QBuffer file;
            image.save(&file, "png");
            return standin::Reply{.type = "image/png", .body = file.data()};
        });
    }

    QString url(const QString& color) const { return server.address() + "/color/" + color; }
    // Blocks until the cache has answered, so the tests can treat loading as a plain call; a
    // failed load comes back as a null image.
    QImage load(const QString& address, QSize pixels)
    {
        return answerOf<QImage>([&](auto done) { ImageCache::shared().load(Owner::app(), address, pixels, done); });
    }
    static QColor colorInTheMiddle()
    {
        waitForRest();
        const QImage shot = picture();
        return shot.pixelColor(shot.rect().center());
    }

    TestServer server;
};

TEST_F(Pictures, AreFetchedOnceUntilTheCacheIsCleared)
{
    // The picture is 400 by 200. Asked to fill 50 by 50 it is reduced by four to 100 by 50, so the
    // shorter side fits; asked for 900 by 900 it keeps its own size and is not enlarged. Both
    // answers come from one request.
    EXPECT_EQ(load(url("red"), {50, 50}).size(), QSize(100, 50));
    EXPECT_EQ(load(url("red"), {900, 900}).size(), QSize(400, 200));
    EXPECT_EQ(server.requests("/color/").size(), 1);
    EXPECT_GT(answerOf<qint64>([](auto done) { ImageCache::shared().diskSize(Owner::app(), done); }), 0);

    ImageCache::shared().clear();
    EXPECT_FALSE(load(url("red"), {50, 50}).isNull());
    EXPECT_EQ(server.requests("/color/").size(), 2);
}

TEST_F(Pictures, OneThatIsReadIsNoLongerAmongTheOldestWhichGoFirst)
{
    load(url("red"), {50, 50});
    QFile file(ImageCache::pathFor(url("red")));
    ASSERT_TRUE(file.open(QFile::ReadOnly) &&
                file.setFileTime(QDateTime::currentDateTime().addYears(-1), QFile::FileModificationTime));
    load(url("red"), {90, 90});
    EXPECT_GT(QFileInfo(file.fileName()).lastModified(), QDateTime::currentDateTime().addDays(-1));
}

TEST_F(Pictures, ThoseOfTheProgramAreOnlyRead)
{
    const QTemporaryDir folder;
    const QString before = Paths::resources();
    Paths::setResources(folder.path());
    QFile file(folder.filePath("red.png"));
    QImage red(90, 90, QImage::Format_RGB32);
    red.fill(Qt::red);
    ASSERT_TRUE(red.save(file.fileName()) && file.open(QFile::ReadWrite));
    const QDateTime past = QDateTime::fromSecsSinceEpoch(1'000'000'000);
    ASSERT_TRUE(file.setFileTime(past, QFile::FileModificationTime));
    // The date set above must survive the load exactly, unlike that of a fetched picture, which
    // reading renews.
    EXPECT_FALSE(load("packaged:red.png", {90, 90}).isNull());
    EXPECT_EQ(QFileInfo(file.fileName()).lastModified(), past);
    Paths::setResources(before);
}

TEST_F(Pictures, NonsenseIsNeverKeptAndADamagedFileIsFetchedAgain)
{
    server.fail("/color/", standin::Fault::Nonsense, {.times = 1});
    EXPECT_TRUE(load(url("red"), {50, 50}).isNull());
    EXPECT_FALSE(QFile::exists(ImageCache::pathFor(url("red"))));

    // The fault was good for one reply only, so this load finds the broken file, goes back to the
    // server and gets the real picture.
    Files::write(ImageCache::pathFor(url("red")), "damaged");
    EXPECT_EQ(load(url("red"), {50, 50}).pixelColor(0, 0), QColor(Qt::red));
}

TEST_F(Pictures, ALateOneNeverLandsInAViewThatShowsAnother)
{
    auto* view = blankView()->add<RemoteImageView>(QSizeF(10, 10));
    view->fillSuperview();
    server.fail("/color/red", standin::Fault::Held);
    view->setImageUrl(url("red"));
    // The red request must be under way before the view turns to blue, or there would be no late
    // answer to test.
    ASSERT_TRUE(server.waitForRequests("/color/red"));
    view->setImageUrl(url("blue"));
    ASSERT_TRUE(waitUntil([&] { return view->hasLoaded(); }));
    server.release();
    // Waiting for red here gives the late answer time to arrive before the colour is checked.
    load(url("red"), (QSizeF(10, 10) * Metric::scale()).toSize());
    EXPECT_EQ(colorInTheMiddle(), QColor(Qt::blue));
}

TEST_F(Pictures, TheBrowserPagesZoomsAndCloses)
{
    blankView();
    window.present(makeScreen<PhotoBrowser>(QStringList{url("red"), url("blue"), server.address() + "/none"}, 1), true);
    waitFor("2 / 3");
    takePicture("photo-browser");
    ASSERT_TRUE(waitUntil([] { return colorInTheMiddle() == Qt::blue; }));
    drag({40, 280}, {280, 280});
    ASSERT_TRUE(waitUntil([] { return colorInTheMiddle() == Qt::red; }));

    // Enlarged, the picture moves under the finger instead of the pages.
    tapAt({160, 284}, 2);
    // Unenlarged, this drag to the left would turn to page 2.
    drag({280, 280}, {60, 280});
    waitForRest();
    EXPECT_TRUE(sees("1 / 3"));
    tapAt({160, 284}, 2);
    press(Qt::Key_Right);
    press(Qt::Key_Right);
    waitFor("图片加载失败");
    press(Qt::Key_Escape);
    waitUntilGone("3 / 3");
}

TEST_F(Pictures, APinchZoomsAroundTheFingersWithinLimitsAndTurnsNoPage)
{
    blankView();
    window.present(makeScreen<PhotoBrowser>(QStringList{url("red"), url("blue"), url("red")}, 1), true);
    ASSERT_TRUE(waitUntil([] { return colorInTheMiddle() == Qt::blue; }));
    const auto afterPinch = [](double fromSpan, double toSpan) {
        pinch({120, 284}, fromSpan, toSpan);
        waitForRest();
        EXPECT_TRUE(sees("2 / 3"));
        return find<RemoteImageView>()->frameInWindow().toRect();
    };
    // At rest the picture is 320 by 160 with its top at 204. Doubled around (120, 284), its left
    // edge goes to 120 - 2 * 120 = -120 and its top to 284 - 2 * 80 = 124.
    EXPECT_EQ(afterPinch(80, 160), QRect(-120, 124, 640, 320));
    // Zoom carries over between pinches: five times 640 would be 3200, but the limit is three
    // times the resting width, 960. The last pinch would shrink that to about 87 and stops at the
    // resting frame.
    EXPECT_EQ(afterPinch(40, 200).width(), 960);
    EXPECT_EQ(afterPinch(220, 20), QRect(0, 204, 320, 160));
}

} // namespace
