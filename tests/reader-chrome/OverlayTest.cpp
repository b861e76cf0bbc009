/*
 * Tries the bars and panels that lie over a page: buttons, settings, night, bookmarks and the
 * progress slider. SetUp opens the long sample book and presents the overlay on host. A touch goes
 * to the overlay, which reports to this fixture as its delegate; the fixture notes the call in
 * heard and, for jumps, changes page and has the progress refreshed. The overlay then reads the
 * new state back through the answers of BookTest. Tests compare heard in order, so an extra report
 * fails them as much as a missing one.
 */
#include "BookTest.h"

#include "core/Clock.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "readerchrome/overlay/NRBookOperateController.h"
#include "readerchrome/util/BrightnessWindow.h"
#include "readerchrome/util/ViewUtil.h"
#include "testsupport/FullDisk.h"
#include "ui/controls/Slider.h"
#include "util/Notifications.h"

namespace {

class Overlay : public BookTest, public NRBookOperateDelegate {
protected:
    using Controller = NRBookOperateController;

    void SetUp() override
    {
        // The book must be open before the overlay is presented, as the overlay asks for it while
        // it builds its panels.
        open(novel());
        overlay->uiPresentAndAddToSuperView(host, true);
        waitForRest();
    }

    static bool isOn(const QString& name) { return static_cast<Control*>(waitFor(name))->isSelected(); }
    // Needs an open book, so it cannot be asked after a test has dropped it.
    int pageCount() { return book->pageCountForFontSize(NRBookInfo::currentLayout()); }

    void operateControllerBackgroundTouched(Controller&) override
    {
        heard.append("background");
        // The overlay does not leave by itself after a touch on the page; the delegate has to
        // dismiss it.
        overlay->uiDismissAndRemoveFromSuperViewAnimated(true);
    }
    void operateControllerActionSwipe(Controller&, SwipeGesture::Direction direction) override
    {
        heard.append(direction == SwipeGesture::Direction::Left ? "left" : "right");
        // By the time a swipe is reported, the overlay is already out of sight.
        EXPECT_FALSE(sees("设置"));
    }
    void operateControllerActionButtonBack(Controller&) override { heard.append("back"); }
    void operateControllerActionButtonCatalog(Controller&) override { heard.append("catalog"); }
    void operateControllerActionButtonSearch(Controller&) override { heard.append("search"); }
    void operateControllerActionButtonShare(Controller&) override { heard.append("share"); }
    void operateControllerActionButtonBookDetail(Controller&) override { heard.append("detail"); }
    void operateControllerBookmarkOperated(Controller&) override { heard.append("bookmark"); }
    void operateControllerJumpToPageIndex(Controller&, int target) override
    {
        // Moves to the target and keeps the old page in one step. Setting pageBefore is what
        // enables the button that leads back.
        pageBefore = std::exchange(page, target);
        overlay->uiRefreshReadProgressWithForcePageIndex(-1);
    }
    void operateControllerJumpBack(Controller&) override
    {
        // Needs a page to be stored. Emptying pageBefore along with the read makes
        // infoSourceCanJumpBack answer false, so a jump can be taken back once.
        page = *std::exchange(pageBefore, std::nullopt);
        overlay->uiRefreshReadProgressWithForcePageIndex(-1);
    }
    void operateControllerWillChangeFontSize(Controller&, int from, int to) override { hearSize("will", from, to); }
    void operateControllerDidChangeFontSize(Controller&, int from, int to) override { hearSize("did", from, to); }
    void operateControllerWillChangePageMode(Controller&, PageMode, PageMode to) override { hearMode("will", to); }
    void operateControllerDidChangePageMode(Controller&, PageMode, PageMode to) override { hearMode("did", to); }
    void operateControllerActionThemeChanged(Controller&, const QString& to, const QString& from) override
    {
        heard.append(from + " to " + to);
    }

    // Notes the stored size next to the announced ones, which shows whether the setting was
    // written before or after the call.
    void hearSize(const QString& when, int from, int to)
    {
        heard.append(QString("%1 %2>%3 stored %4").arg(when).arg(from).arg(to).arg(MSSettings::valueForBookFontSize()));
    }
    void hearMode(const QString& when, PageMode to)
    {
        heard.append(QString("%1 %2 stored %3").arg(when).arg(int(to)).arg(int(MSSettings::valueForBookPageMode())));
    }

    View* host = blankView();
    std::shared_ptr<Controller> overlay = makeScreen<Controller>(*this, this);
};

TEST_F(Overlay, ItsButtonsReportAndOnlyThePageBetweenTheBarsClosesIt)
{
    takePicture("overlay");
    routes().presentFeedback = [this](ViewController&) { heard.append("feedback"); };
    // Seven names but six reports: a touch on a bar's background is swallowed, as is the one
    // between the buttons below.
    for (const char* name : {"返回", "目录", "搜索", "分享", "详情", "反馈", "背景"})
        tap(name);
    tapAt({100, 20});
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("back", "catalog", "search", "share", "detail", "feedback"));
    // Building the sample again gives the same number of bytes as the imported file.
    EXPECT_EQ(overlay->getBookSize(), novel().bytes().size());

    tap("进度");
    EXPECT_FALSE(sees("亮度"));
    tapAt({160, 400});
    waitUntilGone("设置");

    // Presented anew, the overlay starts with the settings and not with the progress panel it was
    // left on.
    overlay->uiPresentAndAddToSuperView(host, false);
    EXPECT_TRUE(isOn("设置") && !isOn("进度") && sees("亮度"));
    drag({250, 200}, {50, 200});
    overlay->uiPresentAndAddToSuperView(host, false);
    press(Qt::Key_Escape);
    EXPECT_THAT(heard, ElementsAre("background", "left", "background"));

    // Asked for again while it is leaving, it stays.
    overlay->uiPresentAndAddToSuperView(host, true);
    waitForRest();
    // The escape key has just started the dismissal, so the panel must have come all the way back
    // to the screen's lower edge.
    EXPECT_EQ(waitFor("设置")->frameInWindow().bottom(), Metric::screenHeight);
}

TEST_F(Overlay, ASettingIsStoredBetweenItsTwoAnnouncements)
{
    EXPECT_TRUE(isOn("中") && isOn("羊皮纸") && isOn("滑动"));
    // The second tap on a choice already made reports nothing, so five taps lead to five notes:
    // two for the size, two for the page mode and one for the paper.
    for (const char* name : {"极大", "极大", "仿真", "绿色", "绿色"})
        tap(name);
    EXPECT_THAT(heard, ElementsAre("will 4>6 stored 4", "did 4>6 stored 6", "will 0 stored 1", "did 0 stored 0",
                                   "default to green"));

    const BrightnessWindow* dimming = BrightnessWindow::initGlobalInstance();
    EXPECT_EQ(dimming->alpha(), 0);
    // A tap lands in the middle of the slider, hence half brightness, for which the dimming window
    // has an opacity of 0.35.
    tap("亮度");
    EXPECT_NEAR(ViewUtil::brightnessValue(), 0.5, 0.01);
    EXPECT_NEAR(dimming->alpha(), 0.35, 0.01);
    tap("小");
    EXPECT_EQ(MSSettings::valueForBookFontSize(), 2) << "touches pass through the dimming";
}

TEST_F(Overlay, NightChangesTheSkinAndKeepsAChosenPaperForTheDay)
{
    Lifetime listening;
    // The flag arrives as a bool and is written as "true" or "false", in the same list as the
    // delegate's reports.
    NotificationCenter::observe(listening, Notifications::kNight,
                                [&](const Notification& notice) { heard.append(notice.userInfo["night"].toString()); });
    // A point in the upper bar. Night must darken it, and the day must bring back exactly this
    // colour, although another paper has been chosen by then.
    const QColor day = picture().pixelColor(100, 10);
    tap("夜间");
    waitForRest();
    EXPECT_TRUE(MSSettings::valueForNight() && isOn("夜间") && !sees("亮度"));
    EXPECT_LT(picture().pixelColor(100, 10).lightness(), 60);

    tap("设置");
    // Chosen at night, the paper is stored without a report to the delegate and shows its effect
    // in the day's theme.
    tap("粉色");
    takePicture("overlay-night");
    tap("夜间");
    waitForRest();
    EXPECT_THAT(heard, ElementsAre("true", "false"));
    EXPECT_EQ(NRBookInfo::currentThemeName(), "pink");
    EXPECT_EQ(picture().pixelColor(100, 10), day);
}

TEST_F(Overlay, BookmarksOfTheSameSecondAreAllKept)
{
    // The clock stands still, so both bookmarks get the same time and must be told apart by
    // something else.
    Clock::set(QDateTime({2024, 3, 9}, {13, 5}));
    for (const int marked : {3, firstPageOf("c20") + 1}) {
        page = marked;
        // The overlay does not notice that page was changed behind its back; it has to be told to
        // look again.
        overlay->uiRefreshBookmarkStateAnimated();
        EXPECT_FALSE(isOn("书签"));
        tap("书签");
        EXPECT_TRUE(isOn("书签"));
    }
    EXPECT_EQ(book->bookmarksArrayForFontSize(NRBookInfo::currentLayout()).size(), 2);

    // While the book is loading, the button neither removes the bookmark nor reports anything.
    loading = true;
    tap("书签");
    loading = false;
    EXPECT_TRUE(isOn("书签"));
    tap("书签");
    EXPECT_FALSE(book->isBookmarkEnableInPageIndex(page, NRBookInfo::currentLayout()));
    EXPECT_TRUE(book->isBookmarkEnableInPageIndex(3, NRBookInfo::currentLayout()));
    // Two bookmarks set and one removed; the tap during loading is missing from the count.
    EXPECT_EQ(heard.count("bookmark"), 3);

    // From here to the end of the test writing fails. The button must stay off, as nothing was
    // stored.
    const FullDisk full;
    tap("书签");
    waitFor("书签未能保存");
    EXPECT_FALSE(isOn("书签"));
}

TEST_F(Overlay, TheSliderNamesItsPlaceReachesTheLastPageAndLeadsBackOnce)
{
    page = 7;
    tap("进度");
    auto* slider = static_cast<Slider*>(waitFor("阅读进度"));
    auto* back = static_cast<Control*>(waitFor("回到跳转前"));
    // The value is the page divided by the number of pages, so page 7 of 100 would stand at 0.07.
    EXPECT_DOUBLE_EQ(slider->value(), 7.0 / pageCount());
    EXPECT_FALSE(back->isEnabled());

    for (const auto& [value, title] : {std::pair{0.0, "第1章 上岛"}, {1.0, "第30章 上岛"}}) {
        slider->setValue(value);
        // Called by hand in place of a moving finger. It shows the bubble with the chapter's title
        // but does not turn the page.
        slider->onChanged(value);
        const QRectF bubble = waitFor(title)->superview()->frameInWindow();
        // The bubble is 150 wide and keeps 2 points away from both sides of the window, even with
        // the thumb at either end.
        EXPECT_TRUE(bubble.left() >= 2 && bubble.right() <= 318 && bubble.width() == 150);
    }
    EXPECT_TRUE(sees(QString("%1页").arg(pageCount())));
    takePicture("overlay-progress");

    tap(slider);
    // The middle of the slider, rounded down: with 100 pages this is index 49.
    EXPECT_EQ(page, (pageCount() - 1) / 2) << "beside the thumb a touch brings it there";
    tap(slider);
    EXPECT_EQ(page, (pageCount() - 1) / 2) << "and on the thumb it does nothing";
    // Put back by hand, so that the drag starts from page 7 and this is the page to return to.
    page = 7;
    drag(slider->frameInWindow().center(), {319, slider->frameInWindow().center().y()});
    EXPECT_EQ(page, pageCount() - 1);
    EXPECT_FALSE(sees("第30章 上岛"));
    tap(back);
    EXPECT_EQ(page, 7);
    EXPECT_FALSE(back->isEnabled());

    // From now on the answers for the book and its section are null.
    book.reset();
    tap("进度");
    EXPECT_EQ(slider->value(), 0);
    tap(slider);
    EXPECT_EQ(page, 7) << "without pages there is nowhere to go";
}

} // namespace
