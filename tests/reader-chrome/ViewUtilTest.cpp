/*
 * Checks the helpers that dim the screen, restyle and measure views, take pictures of them, find
 * packaged files and log how long a screen was shown. Brightness lives in a stored value and in
 * one global dimming window, which has to be created before its alpha can be read and is taken
 * down at the end. Pictures arrive through a callback, so they are awaited with answerOf. The time
 * on show is measured against a clock that the test moves by hand.
 */
#include "readerchrome/util/ViewUtil.h"

#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "readerchrome/util/BrightnessWindow.h"
#include "readerchrome/util/CommonViewController.h"
#include "readerready/MoreViewUtil.h"
#include "testui/WindowTest.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/lists/TableView.h"
#include "util/Notifications.h"

using namespace person;
using namespace std::chrono_literals;

namespace {

using ReaderViews = WindowTest;

TEST_F(ReaderViews, BrightnessIsStoredDimsNoFurtherThanLegibleAndCanBeLiftedForAWhile)
{
    ViewUtil::setScreenBrightness(0);
    const BrightnessWindow* dimming = BrightnessWindow::initGlobalInstance();
    for (const double wrong : {1.2, -0.1, qQNaN()})
        ViewUtil::setScreenBrightness(wrong);
    // The dimming is 0.7 times the brightness that is missing: 0 gives 0.7, and 0.5 gives 0.35
    // further down. The values out of range have left it at its darkest.
    EXPECT_DOUBLE_EQ(dimming->alpha(), 0.7);

    ViewUtil::setScreenBrightness(0.5);
    ViewUtil::tempTopScreenBrightness();
    EXPECT_EQ(dimming->alpha(), 0);
    // Lifting the dimming leaves the stored value alone, which is what recovering goes back to.
    EXPECT_EQ(ViewUtil::brightnessValue(), 0.5);
    ViewUtil::recoverScreenBrightness();
    EXPECT_DOUBLE_EQ(dimming->alpha(), 0.35);
    BrightnessWindow::uninitGlobalInstance();
    EXPECT_FALSE(BrightnessWindow::existing());
}

TEST_F(ReaderViews, TheReadersFaceReachesTextsAtTheirOwnSizeButNoTable)
{
    View* root = blankView();
    auto* label = ViewUtil::addViewInView(root, 5)->add<Label>("灯塔", Type::caption);
    auto* button = root->add<Button>("续读");
    auto* inTable = root->add<TableView>()->add<Label>();
    ViewUtil::updateFontOfView(root);
    EXPECT_EQ(label->style(), Type::caption.serif());
    EXPECT_EQ(button->style(), Type::row.serif());
    // The walk over the views passes tables by, so this label keeps its default style.
    EXPECT_EQ(inTable->style(), Type::row);

    label->setNumberOfLines(0);
    ViewUtil::resetView(label, 40);
    // Eight characters in a width of 40 wrap into three lines.
    EXPECT_EQ(ViewUtil::updateLabel(label, "船在雾里走了很久"), 3 * Type::caption.lineHeight);
    ViewUtil::translateViewByOffsetX(label, 7);
    ViewUtil::extentViewByOffsetY(label, 1);
    // Moved right by 7, and three lines of 18 plus the extra 1 make the height of 55.
    EXPECT_EQ(label->frame(), QRectF(7, 0, 40, 55));
    EXPECT_EQ(ViewUtil::updateLabel(label, ""), 0);
    ViewUtil::removeViewOfTag(5, root);
    EXPECT_FALSE(root->viewWithTag(5));
}

TEST_F(ReaderViews, PicturesOfAViewAreCutScaledAndGivenAStrip)
{
    View* page = blankView()->add();
    page->setFrame(0, 0, 300, 200);
    page->setBackgroundColor(Qt::red);
    const auto strip = answerOf<QImage>([&](auto done) {
        ViewUtil::snapImageFromView(page, *page, Picture::named("imageKdnrWaterMarkLogo"), Qt::black, Qt::white, true,
                                    done);
    });
    // The view's 200 rows are followed by a strip of 51, so row 199 is still red and row 200 is
    // the first white one.
    EXPECT_EQ(strip.size(), QSize(300, 251));
    EXPECT_EQ(strip.pixelColor(290, 199), Qt::red);
    EXPECT_EQ(strip.pixelColor(290, 200), Qt::white);
    const auto part = answerOf<QImage>([&](auto done) { ViewUtil::imageFromView(page, page, {10, 10, 80, 40}, done); });
    EXPECT_EQ(part.size(), QSize(80, 40) * Metric::scale());
    // The picture fills the square and keeps its shape: 80 by 40 grows to 200 by 100, not to 100
    // by 50.
    EXPECT_EQ(ViewUtil::scaledImage(part, {100, 100}).deviceIndependentSize(), QSizeF(200, 100));
}

TEST_F(ReaderViews, OnlyTheServicesFilesAreFoundInThePackage)
{
    EXPECT_EQ(ViewUtil::getBookCssJsUrls().size(), 28);
    EXPECT_TRUE(
        QFileInfo::exists(ViewUtil::getLocalFilePathForCachedUrl("http://any/x/style-iphone.css").toLocalFile()));
    // The second name is only the tail of a packaged one, so matching by ending would wrongly find
    // it.
    for (const char* other : {"http://any/sample.htm", "http://any/iphone.css", ""})
        EXPECT_TRUE(ViewUtil::getLocalFilePathForCachedUrl(other).isEmpty()) << other;
}

TEST_F(ReaderViews, AScreenLogsItsTimeOnShowWithoutThatBehindAnotherWindow)
{
    // Static because a message handler is a plain function pointer, so the lambda can't capture
    // anything.
    static QString logged;
    Clock::set(Clock::now());
    auto* screen = show(makeScreen<CommonViewController>());
    EXPECT_FALSE(ViewUtil::removeCustomWindowController(*screen, false));
    screen->interfaceId = "目录";
    // Each round adds 10 seconds in front and an hour behind another window. Only the former
    // count, which makes 20s.
    for (int stay = 0; stay < 2; ++stay) {
        Clock::advance(10s);
        NotificationCenter::post(Notifications::kWillResignActive);
        Clock::advance(1h);
        NotificationCenter::post(Notifications::kDidBecomeActive);
    }
    const auto former = qInstallMessageHandler([](QtMsgType, const auto&, const QString& line) { logged = line; });
    screen->residentTimeFlush();
    qInstallMessageHandler(former);
    EXPECT_EQ(logged, "统计： 界面：目录 时长：20s");
}

} // namespace
