/*
 * Tries the small things that appear over a screen: tips with an arrow, the waiting ring, toasts,
 * and a panel with a cancel button. The recurring question is who gets a touch. For this a button
 * lies at the lower end of host and notes "behind" whenever a touch reaches it, in the same list
 * as the callbacks of the popups. The order in heard therefore shows both what was reported and
 * what was let through.
 */
#include "readerchrome/popups/CustomIndicator.h"
#include "readerchrome/popups/CustomPopView.h"
#include "readerready/CustomWatingView.h"
#include "testui/WindowTest.h"
#include "ui/controls/Button.h"
#include "ui/controls/ImageView.h"
#include "ui/controls/Label.h"
#include "ui/controls/ProgressView.h"

using namespace person;
using testing::ElementsAre;

namespace {

class Popups : public WindowTest {
protected:
    Popups()
    {
        host->add<Button>("behind", Button::Kind::Plain, [this] { heard.append("behind"); })->setFrame(0, 500, 320, 44);
    }

    void showTip(const std::optional<QString>& icon = {})
    {
        auto* tip = CustomPopView::showCanBeClickedTips(
            "有新章节", {150, 200, 20, 20}, true, host, [this] { heard.append("click"); }, icon);
        tip->onDismissed = [this] { heard.append("gone"); };
    }

    // Lies on the button, which reaches from 500 to 544.
    static constexpr QPointF kBehind{160, 520};
    View* host = blankView();
    QStringList heard;
};

TEST_F(Popups, ATipKeepsToTheHostPointsAtItsPlaceAndGoesByItselfOrAtATap)
{
    // One place near each side of the window, 320 wide. The bubble stops 8 points from the side
    // while its arrow still points at x.
    for (const auto& [x, isBottom] : {std::pair{300.0, true}, {20.0, false}}) {
        const CustomPopView* tip =
            CustomPopView::showAutoDismissedTips("轻点两侧翻页", {x - 5, 200, 10, 10}, isBottom, host);
        waitForRest();
        const QRectF bubble = tip->contentView()->frameInWindow();
        EXPECT_EQ(isBottom ? 320 - bubble.right() : bubble.left(), 8);
        // The place reaches from 200 to 210: a tip above it ends at 200, one below it begins at
        // 210.
        EXPECT_EQ(isBottom ? bubble.bottom() : bubble.top(), isBottom ? 200 : 210);
        EXPECT_EQ(tip->angleImageView()->frameInWindow().center().x(), x);
        takePicture(isBottom ? "tip-above" : "tip-below");
        // The first tip is sent away by a tap, the second waits for its time to run out. The tap
        // is used up by the tip: after both rounds a single "behind" is expected, from the tap
        // that follows them.
        if (isBottom)
            tapAt(kBehind);
        waitUntilGone("轻点两侧翻页");
    }
    tapAt(kBehind);
    EXPECT_THAT(heard, ElementsAre("behind"));
}

TEST_F(Popups, AClickableTipLeavesTheHostItsTouches)
{
    showTip("icon");
    waitForRest();
    takePicture("tip-clickable");
    tapAt(kBehind);
    // A tap on the tip reports the click and then its end. The close button below reports the end
    // alone.
    tap("有新章节");
    waitUntilGone("有新章节");
    showTip();
    tap("关闭");
    waitForRest();
    EXPECT_THAT(heard, ElementsAre("behind", "click", "gone", "gone"));

    // Deleted while it fades in, it leaves nothing in the way.
    delete CustomPopView::showAutoDismissedTips("x", {}, false, host);
    tapAt(kBehind);
    EXPECT_EQ(heard.last(), "behind");
}

TEST_F(Popups, TheWaitingRingBlocksTouchesAndAToastNeverDoes)
{
    CustomIndicator::showLoadingView();
    waitFor("请稍候");
    tapAt(kBehind);
    EXPECT_TRUE(heard.isEmpty());

    // The indicator is shared, and the same box serves the ring and the toasts, so it can be kept
    // across the calls.
    const View* box = CustomIndicator::initGlobalInstance()->mainView();
    CustomIndicator::showIndicatorOnTimerString("宽一些", {200, 60});
    EXPECT_EQ(box->size(), QSizeF(200, 60));
    tapAt(kBehind);
    EXPECT_THAT(heard, ElementsAre("behind"));

    for (int type = 1; type <= 9; ++type) {
        // Each call replaces the toast before it, and its size is there at once, without waiting.
        // Type 8 is wide, and type 9 has no picture.
        CustomIndicator::showIndicatorOnTimerWithType(CustomIndicator::Type(type), "已无可读章节");
        EXPECT_EQ(box->width(), type == 8 ? 182 : 101);
        EXPECT_EQ(static_cast<ImageView*>(box->subviews()[1])->picture().isNull(), type == 9);
    }
    waitFor("已无可读章节");
    waitUntilGone("已无可读章节");
}

TEST_F(Popups, TheWaitingPanelReportsItsButton)
{
    auto* panel = host->add<CustomWatingView>();
    panel->setCenter({160, 200});
    panel->textLabel()->setText("正在更新");
    panel->progressView()->setProgress(0.4);
    // Tapped before a handler is set, the button must do nothing; the one "cancel" comes from the
    // second tap.
    tap("取消");
    panel->waitingCancelButtonPressed = [this] { heard.append("cancel"); };
    tap("取消");
    EXPECT_THAT(heard, ElementsAre("cancel"));
    takePicture("waiting-panel");
}

} // namespace
