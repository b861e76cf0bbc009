/*
 * Checks what the window really draws and does: the pixels of a web page in a snapshot, the place
 * of a flipped or turned view, a ticker destroyed by its own step, and the edit menu of a text
 * field. The tests build their views under the fixture's blank view and change them. Since
 * drawing, animation and web content take time, they then wait for a condition or for rest before
 * checking.
 */
#include "testui/WindowTest.h"
#include "ui/controls/TextField.h"
#include "ui/screens/EditMenu.h"
#include "ui/view/Animation.h"
#include "ui/view/FrameTicker.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QThread>

using namespace person;

namespace {

class Effects : public WindowTest {
protected:
    QImage snapshotOf(View* pictured)
    {
        // The picture comes through a callback, and the wait turns that into a return value. A
        // null image still counts as an answer because the optional is then set, which tells a
        // removed view from a callback that never ran.
        std::optional<QImage> picture;
        pictured->snapshot(view, [&](const QImage& taken) { picture = taken; });
        EXPECT_TRUE(waitUntil([&] { return picture.has_value(); }));
        return picture.value_or(QImage());
    }

    View* view = blankView();
};

TEST_F(Effects, ASnapshotShowsWhatAPageWasLastTold)
{
    View* sheet = view->add();
    sheet->setFrame(0, 100, 200, 100);
    auto* page = sheet->add<WebView>();
    page->fillSuperview();
    page->loadHtml("<script>function paint(color) { document.documentElement.style.background = color }</script>");
    for (const char* color : {"#ff0000", "#00ff00", "#0000ff"}) {
        page->call(page, "paint", {color});
        const QImage picture = snapshotOf(sheet);
        // The picture is measured in device pixels: at a scale of 2 this sheet of 200 by 100 gives
        // 400 by 200.
        ASSERT_EQ(picture.size(), (sheet->size() * Metric::scale()).toSize());
        EXPECT_EQ(picture.pixelColor(picture.rect().center()).name(), color);
    }
    sheet->removeFromSuperview();
    EXPECT_TRUE(snapshotOf(sheet).isNull());
}

TEST_F(Effects, ATurnAndAFlipMoveAroundTheMiddle)
{
    View* card = view->add();
    card->setFrame(100, 100, 100, 40);
    Animation::run(card, Motion::flip, [&] { card->setFlip(180); });
    waitForRest();
    // A half flip swaps left and right, so the card's own origin lies at its right edge, x = 100 +
    // 100.
    EXPECT_EQ(card->mapToScene({0, 0}).toPoint(), QPoint(200, 100));
    card->setFlip(0);
    card->setAngle(90);
    // The middle stays at (150, 120) while 100 by 40 becomes 40 by 100, so left is 150 - 20 and
    // top is 120 - 50.
    EXPECT_EQ(card->frameInWindow().toRect(), QRect(130, 70, 40, 100));
}

TEST_F(Effects, AStepMayDestroyItsTicker)
{
    auto ticker = std::make_unique<FrameTicker>();
    int steps = 0;
    ticker->start([&] {
        // Late enough for the next beat to owe several steps.
        QThread::msleep(60);
        if (++steps == 2)
            ticker.reset();
    });
    ASSERT_TRUE(waitUntil([&] { return !ticker; }));
    // A third step would mean that the steps still owed went on after the ticker was gone.
    EXPECT_EQ(steps, 2);
}

TEST_F(Effects, TheRightButtonCopiesAndPastesButNeverAPassword)
{
    auto* field = view->add<TextField>();
    field->setFrame(20, 200, 280, 30);
    field->setText("lighthouse");
    const auto choose = [&](const QString& title) {
        rightClick({60, 215});
        takePicture("edit-menu");
        tap(title);
    };
    choose("全选");
    choose("剪切");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "lighthouse");
    choose("粘贴");
    choose("粘贴");
    // The cut emptied the field, so two pastes give the word exactly twice.
    EXPECT_EQ(field->text(), "lighthouselighthouse");

    field->setSecure(true);
    choose("全选");
    rightClick({60, 215});
    waitFor("粘贴");
    EXPECT_FALSE(sees("复制") || sees("剪切"));
    tapAt({160, 400});
    EXPECT_FALSE(EditMenu::isOpen());
}

} // namespace
