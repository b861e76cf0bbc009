/*
 * Tries the layer that shows full-page pictures over a row of pages, and the rule for fitting one
 * picture. The fixture writes pictures of one colour each into a book's folders and hands the
 * layer a map from page numbers to relative paths. Tests then move the row with setOffset and read
 * a pixel to learn which picture lies there. The last test needs no window: it checks the fitted
 * size and the zoom limits as plain numbers.
 */
#include "core/Paths.h"
#include "readerchrome/pictures/FullPageImageLayer.h"
#include "readerchrome/pictures/NRFullScreenImageViewController.h"
#include "testui/WindowTest.h"
#include "ui/lists/ZoomView.h"

using namespace person;

namespace {

class PicturePages : public WindowTest {
protected:
    /// Not the window's width: pictures stand in steps of their page's.
    static constexpr double kWidth = 313;

    PicturePages()
    {
        layer->setFrame(0, 0, kWidth, 513);
        save("book/pages/red.png", Qt::red);
        save("book/图 1.png", Qt::green);
        save("book/pages/scan.png", Qt::blue, {3000, 4500});
        save("other.png", Qt::black);
        // The paths are relative to the first folder and percent-encoded; the second folder is the
        // boundary. Page 4 climbs out of the page folder but stays in the book, while page 6
        // leaves the book.
        layer->setImages({{3, "red.png"}, {4, "../%E5%9B%BE%201.png"}, {5, "scan.png"}, {6, "../../other.png"}},
                         Paths::caches("book/pages"), Paths::caches("book"));
    }

    static void save(const QString& name, QColor color, QSize size = {640, 960})
    {
        QImage image(size, QImage::Format_RGB32);
        image.fill(color);
        // QImage::save creates no folders, so they have to be there first.
        QDir().mkpath(QFileInfo(Paths::caches(name)).path());
        image.save(Paths::caches(name));
    }

    static QColor colorAt(int x)
    {
        waitForRest();
        // Positions are given in points, but the picture is counted in pixels.
        return picture().pixelColor(QPoint(x, 250) * Metric::scale());
    }

    FullPageImageLayer* layer = blankView()->add<FullPageImageLayer>();
};

TEST_F(PicturePages, TwoViewersFollowTheRowOfPages)
{
    const QColor paper = colorAt(160);
    // Page 3 now ends at 313 / 2 = 156.5, so 150 still lies on it and 163 already on page 4.
    layer->setOffset(3.5 * kWidth);
    EXPECT_EQ(colorAt(150), Qt::red);
    EXPECT_EQ(colorAt(163), Qt::green);

    layer->setOffset(4 * kWidth);
    // Prepares the neighbour before the row moves. With two viewers for pages 4 and 5, page 3
    // still has a picture but nothing that shows it.
    layer->checkFullScreenImagePage(5);
    EXPECT_TRUE(layer->hasFullScreenImageAtPage(4) && layer->hasFullScreenImageAtPage(5));
    EXPECT_TRUE(layer->isPageFullImage(3) && !layer->hasFullScreenImageAtPage(3));
    EXPECT_EQ(layer->subviews().size(), 2);

    layer->setOffset(6 * kWidth);
    EXPECT_EQ(colorAt(160), paper) << "a picture outside the book is not shown";
    layer->setImages({});
    // Without pictures the layer must let touches through to whatever lies below.
    EXPECT_FALSE(layer->isPageFullImage(3) || layer->hitTest({160, 250}));
}

TEST_F(PicturePages, APinchEnlargesUntilThePageIsReset)
{
    layer->setOffset(5 * kWidth);
    const auto atOnce = answerOf<QImage>([&](auto done) { layer->snapshot(layer, done); });
    EXPECT_EQ(atOnce.pixelColor(atOnce.rect().center()), Qt::blue) << "a snapshot waits for the picture";
    pinch({160, 250}, 40, 200);
    auto* zoom = find<ZoomView>();
    EXPECT_GT(zoom->zoomScale(), 2);

    // Far more than allowed, to reach the limit: 2.5 times the picture's own size, here 2.5 * 3000
    // / 313, or about 24.
    zoom->zoomTo(1000, {160, 250});
    EXPECT_NEAR(zoom->zoomScale(), 2.5 * 3000 / kWidth, 0.01);
    EXPECT_EQ(colorAt(160), Qt::blue);
    // At that zoom the picture would be 4500 * 2.5 = 11250 points high.
    EXPECT_LE(waitFor("插图")->height(), 2048) << "no picture of the enlarged size is ever drawn";
    layer->resetFullScreenImageSize();
    EXPECT_EQ(zoom->zoomScale(), 1);
}

TEST(PictureFit, ZoomsOutToItsOwnSizeAndInBeyondIt)
{
    // Picture, fitted size, least and greatest zoom in a space of 320 by 480. With r as picture
    // width over fitted width, the least is the smaller of 1 and r, the greatest 2.5 times the
    // larger. For 1000 by 200, r is 1000 / 320 = 3.125, which gives 1 and 7.8125. An empty picture
    // is treated as 1 by 1.
    const std::tuple<QSizeF, QSizeF, double, double> cases[] = {{{640, 960}, {320, 480}, 1, 5},
                                                                {{100, 100}, {320, 320}, 0.3125, 2.5},
                                                                {{1000, 200}, {320, 64}, 1, 7.8125},
                                                                {{100, 960}, {50, 480}, 1, 5},
                                                                {{}, {320, 320}, 1.0 / 320, 2.5}};
    for (const auto& [picture, content, least, most] : cases) {
        const auto fit = NRFullScreenImageViewController::originStyle(picture, {320, 480});
        EXPECT_EQ(std::tuple(fit.content, fit.minimumZoom, fit.maximumZoom), std::tuple(content, least, most));
    }
}

} // namespace
