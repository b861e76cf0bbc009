/*
 * Checks the curling page turn by comparing pictures: the images the curl is drawn from must match
 * what the screen shows at rest before and after it. A turn is started by touch or key, filmed
 * until the animation ends, and then the page is awaited again. The same comparison is used for
 * bookmarks, night colours and chapters not loaded yet. The last tests hold a page by its corner
 * or edge, then put it back or close the book under it.
 */
#include "ReaderTest.h"

#include "grid/GridView.h"
#include "grid/turn/EAGLView.h"

namespace {

/// The share of the pixels that a person could tell apart.
double difference(const QImage& one, const QImage& other)
{
    // Pictures of different sizes count as wholly different, which also keeps the loops from
    // reading outside the smaller one.
    if (one.size() != other.size())
        return 1;
    int differing = 0;
    for (int y = 0; y < one.height(); y += 2) {
        for (int x = 0; x < one.width(); x += 2)
            differing += std::abs(qGray(one.pixel(x, y)) - qGray(other.pixel(x, y))) > 40;
    }
    // One pixel in four is sampled, hence the 4. In a picture of 200 by 100, 50 differing samples
    // give 4 * 50 / 20000 = 0.01.
    return 4.0 * differing / (one.width() * one.height());
}

class Curl : public ReaderTest {
protected:
    Curl() { MSSettings::setValueForBookPageMode(MSSettings::PageMode::PageByPage); }

    static GridView& grid() { return *person::find<GridView>(); }

    /// The screen, once the page has drawn and could be turned at once.
    static QImage pageAtRest()
    {
        reading::waitForPage();
        const auto picture =
            answerOf<QImage>([](auto done) { reading::screen().view()->snapshot(Owner::app(), done); });
        EXPECT_TRUE(waitUntil([] { return !grid().getTopImage().isNull(); }));
        return picture;
    }

    /// The turn must be drawn from just what the screen shows before it and after it.
    static void expectTrueTurn(const QString& name, int step, const std::function<void()>& start)
    {
        SCOPED_TRACE(name.toStdString());
        const QImage before = pageAtRest();
        const int page = reading::pages().currentPage();
        start();
        // Without a running turn film would return at once, and the comparisons below would be
        // about some earlier turn.
        ASSERT_TRUE(grid().isAnimation());
        film(name);
        const QImage after = pageAtRest();
        EXPECT_EQ(reading::pages().currentPage(), page + step);
        // Two pages that look alike would make the checks below pass whichever image was used.
        EXPECT_GT(difference(before, after), 0.005);
        // Going back, the former page is the one that moves.
        EXPECT_LT(difference(grid().flipView()->getTopImage(), step > 0 ? before : after), 0.0001);
        EXPECT_LT(difference(grid().flipView()->getBottomImage(), step > 0 ? after : before), 0.0001);
    }

    /// Saves the frames of the running turn where pictures are wanted.
    static void film(const QString& name)
    {
        // Without a folder nothing is saved, but the wait for the end of the turn still happens,
        // and the callers depend on it.
        const QString folder = qEnvironmentVariable("KEMLIN_PICTURES");
        QList<QImage> frames;
        EXPECT_TRUE(waitUntil([&] {
            if (!folder.isEmpty())
                frames.append(person::picture());
            return !grid().isAnimation();
        }));
        for (int frame = 0; frame < frames.size(); ++frame)
            frames[frame].save(QString("%1/curl-%2-%3.png").arg(folder, name).arg(frame, 3, 10, QChar('0')));
    }

    static void pressRight() { person::press(Qt::Key_Right); }
    static void pressLeft() { person::press(Qt::Key_Left); }
};

} // namespace

TEST_F(Curl, ShowsThePagesAsTheyAreByDayAndByNight)
{
    readNovel();
    expectTrueTurn("forward", 1, [] { person::drag({290, 450}, {120, 380}); });
    expectTrueTurn("backward", -1, [] { person::drag({60, 300}, {200, 300}); });
    // The bookmark shows on the page, so an image kept from before it was set would no longer
    // match. The same goes for the night colours below.
    choose("书签");
    expectTrueTurn("bookmarked", 1, pressRight);
    choose("夜间");
    expectTrueTurn("night-backward", -1, pressLeft);
    expectTrueTurn("night-forward", 1, [] { person::tapAt({290, 300}); });
}

TEST_F(Curl, CrossesIntoChaptersThatHaveYetToLoad)
{
    readNovel(4);
    goToChapter(3);
    const QString opening = reading::textOnPage();
    person::drag({60, 300}, {200, 300});
    film("into-chapter");
    const QImage arrived = pageAtRest();
    // Going back, the moving page is the one arrived at, so it must already show the loaded
    // chapter and not a blank.
    EXPECT_LT(difference(grid().flipView()->getTopImage(), arrived), 0.0001);
    EXPECT_THAT(reading::textOnPage(), Says(novel::signOf(2, kParagraphs - 1)));
    expectTrueTurn("out-of-chapter", 1, pressRight);
    EXPECT_EQ(reading::textOnPage(), opening);
}

TEST_F(Curl, ACornerIsTakenAtLeisureAndMayBePutBack)
{
    readNovel();
    const QImage before = pageAtRest();
    // For longer than it takes to select a word.
    bool hasRested = false;
    auto* rest = reading::screen().view()->addGesture<LongPressGesture>([&] { hasRested = true; });
    rest->duration = std::chrono::milliseconds(700);
    // Lets the page's own gestures go on following the same touch.
    rest->exclusive = false;
    for (const QPointF corner : {QPointF(318, 565), QPointF(305, 500), QPointF(310, 10)}) {
        SCOPED_TRACE(corner.y());
        // Points from the corner into the page, up from the lower corners and down from the upper
        // one. From (318, 565) a way of 80 leads to (238, 445), and 40 back to (278, 505).
        const QPointF inwards(-1, corner.y() > 300 ? -1.5 : 1.5);
        person::touchDown(corner);
        // Exchanging the flag clears it for the next corner.
        ASSERT_TRUE(waitUntil([&] { return std::exchange(hasRested, false); }));
        for (const int way : {10, 80, 40})
            person::touchMove(corner + way * inwards);
        ASSERT_TRUE(waitUntil([] { return grid().flipView() && grid().flipView()->progress() > 0.05; }));
        // The finger lets go on its way back to the corner, so the page falls back and no turn is
        // made.
        person::touchUp(corner + 40 * inwards);
        film("put-back");
        EXPECT_LT(difference(pageAtRest(), before), 0.0001);
    }
}

TEST_F(Curl, ABookThatIsClosedUnderAHeldPageStaysOnThatPage)
{
    readNovel();
    turn(2);
    pageAtRest();
    person::touchDown({290, 300});
    person::touchMove({270, 300});
    ASSERT_TRUE(grid().isAnimation());
    reading::close();
    // The finger lifts after the reader has closed, and the turn it had begun must not be counted:
    // the book reopens on page 2, not 3.
    person::touchUp({270, 300});
    reading::open(bookId);
    EXPECT_EQ(reading::pages().currentPage(), 2);
}
