/*
 * Sends taps, drags, wheel turns and keys to a window and checks which control answers, with text
 * measuring and the named pictures tested at the end without a fixture. Callbacks append to the
 * fixture's list of strings, so one comparison proves what answered, in which order, and that
 * nothing else did. Input is handled at once in most places, but animations are given time to come
 * to rest before positions or focus are read.
 */
#include "testui/WindowTest.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/MapView.h"
#include "ui/controls/Slider.h"
#include "ui/controls/TextField.h"
#include "ui/controls/TextView.h"
#include "ui/controls/private/CandidatePlace.h"
#include "ui/lists/ScrollView.h"
#include "ui/screens/Alert.h"
#include "ui/view/Animation.h"
#include "ui/view/PictureTable.h"

#include <QGuiApplication>

using testing::ElementsAre;

namespace {

class Views : public WindowTest {
protected:
    Button* addButton(View* parent, const QString& name, const QRectF& frame)
    {
        auto* button = parent->add<Button>(name, Button::Kind::Plain, [this, name] { heard << name; });
        button->setFrame(frame);
        return button;
    }

    View* view = blankView();
    QStringList heard;
};

TEST_F(Views, SmallButtonsAnswerBeyondTheirEdgesButNeverForANeighbour)
{
    addButton(view, "left", {100, 100, 20, 20});
    addButton(view, "right", {122, 100, 20, 20});
    view->addGesture<TapGesture>([&] { heard << "ground"; });
    // In turn the taps fall inside "left" though 3 from "right", 10 beside "left", 8 beyond the
    // corner of "right" both ways, and 40 from "left". The last is too far for a button and
    // reaches the gesture of the view behind.
    for (const QPointF point : {QPointF(119, 110), QPointF(90, 110), QPointF(150, 128), QPointF(60, 110)})
        person::tapAt(point);
    EXPECT_THAT(heard, ElementsAre("left", "left", "right", "ground"));
}

TEST_F(Views, ADragBelongsToTheListUnlessItStartsOnASlider)
{
    auto* list = view->add<ScrollView>();
    list->fillSuperview();
    list->setContentSize({320, 2000});
    Button* button = addButton(list->content(), "row", {0, 200, 320, 200});
    auto* slider = list->content()->add<Slider>();
    slider->setFrame(50, 450, 220, 20);

    // The drag ends at x 160, the middle of a slider from 50 to 270, hence 0.5. It also climbs 160
    // units, which would scroll the list if the slider did not keep the drag to itself.
    person::drag({60, 460}, {160, 300});
    EXPECT_NEAR(slider->value(), 0.5, 0.01);
    EXPECT_EQ(list->contentOffset().y(), 0);

    // This drag starts on the button, which must give up its highlight and its tap once the list
    // takes over.
    person::drag({160, 390}, {160, 290});
    EXPECT_GT(list->contentOffset().y(), 80);
    EXPECT_FALSE(button->isHighlighted());
    EXPECT_THAT(heard, testing::IsEmpty());
}

TEST_F(Views, ADragEndsWithTheNextMoveWhenItsReleaseWentElsewhere)
{
    auto* list = view->add<ScrollView>();
    list->fillSuperview();
    list->setContentSize({320, 2000});
    person::touchDown({100, 400});
    person::touchMove({100, 300});
    ASSERT_TRUE(list->isDragging());

    const QPointF place(100, 100);
    // A mouse move without a pressed button is proof that the release happened out of the window's
    // hearing. The event is built by hand because the press above must stay unreleased.
    QMouseEvent hover(QEvent::MouseMove, place, place, window.mapToGlobal(place), Qt::NoButton, Qt::NoButton, {});
    QCoreApplication::sendEvent(&window, &hover);
    EXPECT_FALSE(list->isDragging());
}

TEST_F(Views, AViewMayBeDeletedUnderTheFinger)
{
    View* doomed = view->add();
    doomed->fillSuperview();
    addButton(doomed, "gone", doomed->bounds());
    // The long press disposes of the view that holds both the pressed button and the gesture now
    // running. "gone" must stay silent, and the later tap must reach the new button, so no hold on
    // the old view may remain.
    doomed->addGesture<LongPressGesture>([doomed] { doomed->dispose(); });
    person::longPress({100, 100});
    addButton(view, "next", view->bounds());
    person::tapAt({100, 100});
    EXPECT_THAT(heard, ElementsAre("next"));
}

TEST_F(Views, AFieldReportsOnlyWhatAPersonDoesAndWhatIsAllowed)
{
    auto* field = view->add<TextField>();
    field->setFrame(10, 100, 300, 28);
    field->useSearchLook();
    field->setPlaceholder("查词");
    field->shouldChange = [](const QString& text) { return !text.contains('#'); };
    field->onChanged = [&] { heard << field->text(); };
    field->onReturn = [&] { heard << "return"; };
    auto* bar = new Label("docked");
    bar->resize({320, 40});
    field->setAccessoryView(bar);

    field->setText("a");
    person::tap("查词");
    EXPECT_EQ(person::waitFor("docked")->frame().bottom(), 568);
    // One character at a time: "#" is refused by shouldChange and changes nothing, "b" gives "ab",
    // "好" gives "ab好", and the line end calls onReturn.
    person::type("#b好\n");
    QInputMethodEvent composing("ni", {});
    QCoreApplication::sendEvent(window.focusObject(), &composing);
    EXPECT_TRUE(field->isComposing());
    QInputMethodEvent abandoned;
    QCoreApplication::sendEvent(window.focusObject(), &abandoned);
    person::tap("清除");
    // Absent are the "a" set by code, the refused "#", and the composition that was begun and
    // given up. Clearing counts as an act of the person, so it reports the empty text.
    EXPECT_THAT(heard, ElementsAre("ab", "ab好", "return", ""));

    view->endEditing();
    EXPECT_FALSE(person::sees("docked"));
}

// With OpenGL the window is scaled, and so shows a fault.
TEST_F(Views, CandidatesStandWhereTheCursorIsInTheScreensPixels)
{
    window.setPosition(300, 100);
    const QPointF cursor(40, 120);
    const QPointF told = window.mapToGlobal(CandidatePlace::inPixels(window).map(cursor));
    // Both sides should name one physical pixel. The transform works before the window's position
    // is added, the expectation scales afterwards. At a ratio of 2 the target is ((300 + 40) * 2,
    // (100 + 120) * 2) = (680, 440), so the transform must also make up for where the window
    // stands; that is why the window is moved off the origin.
    const QPointF shown = window.mapToGlobal(cursor) * window.devicePixelRatio();
    EXPECT_LE((told - shown).manhattanLength(), 1) << told.x() << ' ' << told.y();
}

TEST_F(Views, ABoxTakesReturnAsANewLineAndKeepsTheCursorInSight)
{
    auto* box = view->add<TextView>();
    box->setFrame(10, 100, 300, 70);
    box->onReturn = [&] { heard << box->text(); };
    person::tap(box);
    person::type("1\n2\n3\n4\n5\n6");
    // Return alone went into the text as a line break, so sending needs Control with it.
    person::press(Qt::Key_Return, Qt::ControlModifier);
    person::waitForRest();
    EXPECT_THAT(heard, ElementsAre("1\n2\n3\n4\n5\n6"));
    // The focused item gives its cursor in its own coordinates; mapping to the scene makes it
    // comparable with the box's frame in the window. Six lines in 70 units would leave less than
    // 12 for each, so the box has to scroll.
    const QRectF cursor =
        window.activeFocusItem()->mapRectToScene(window.activeFocusItem()->property("cursorRectangle").toRectF());
    EXPECT_TRUE(box->frameInWindow().contains(cursor.center()));
}

TEST_F(Views, AnAlertKeepsKeysFromTheScreenAndGoesWithItsOwner)
{
    auto* field = view->add<TextField>();
    field->setFrame(10, 100, 300, 28);
    field->onReturn = [&] { heard << "field"; };
    field->beginEditing();
    const QList<Choice> choices{{"取消", Choice::Role::Cancel, [&] { heard << "cancel"; }},
                                {"确定", Choice::Role::Default, [&] { heard << "ok"; }}};

    Alert::show(view, "问题", {}, choices);
    // The field had the focus, yet the alert takes both keys: "x" is dropped and Return picks the
    // default choice.
    person::type("x\n");
    Alert::showSheet(view, "问题", choices);
    person::press(Qt::Key_Escape);
    auto owner = std::make_unique<Lifetime>();
    Alert::show(*owner, "问题", {}, choices);
    // The third alert depends on a bare Lifetime instead of a view. Ending that takes the alert
    // away without running either choice, and the keys typed next go to the field even if the
    // alert is still fading.
    owner.reset();
    person::type("y\n");
    person::waitUntilGone("问题");
    EXPECT_THAT(heard, ElementsAre("ok", "cancel", "field"));
    EXPECT_EQ(field->text(), "y");
}

TEST_F(Views, TabReachesOnlyWhatAPersonCould)
{
    addButton(view, "behind", {0, 0, 100, 44});
    addButton(view, "parked", {-5000, 0, 100, 44});
    addButton(view, "clear", {0, 50, 100, 44})->setAlpha(0);
    addButton(view, "last", {0, 100, 100, 44});
    // Space presses whatever Tab has reached. The second Tab goes from "behind" straight to
    // "last", past the button parked outside the window and the one with no opacity.
    for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Space, Qt::Key_Tab, Qt::Key_Space})
        person::press(key);
    Alert::showSheet(view, "问题", {{"yes", Choice::Role::Destructive, [&] { heard << "yes"; }}});
    person::waitForRest();
    // With the sheet open, Tab stays within it instead of going on among the buttons behind.
    for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Space})
        person::press(key);
    EXPECT_THAT(heard, ElementsAre("behind", "last", "yes"));
}

TEST_F(Views, AnInterruptedAnimationStillCompletesAndLeavesTheNewValue)
{
    View* box = view->add();
    std::optional<bool> finished;
    Animation::run(
        view, Motion::move, [&] { box->setFrame(200, 0, 50, 50), box->setAlpha(0.5); },
        [&](bool whole) { finished = whole; });
    // The frame reads as its final value as soon as run returns, before the movement has been
    // shown.
    EXPECT_EQ(box->frame().x(), 200);
    box->setFrame(10, 10, 20, 20);
    person::waitForRest();
    // An optional without a value is not equal to false, so this proves both that the completion
    // ran and that it was told of the interruption.
    EXPECT_EQ(finished, false);
    EXPECT_EQ(QRectF(box->position(), box->size()), QRectF(10, 10, 20, 20));
    // Only the frame was overridden, so the opacity still arrives where the animation was taking
    // it.
    EXPECT_EQ(box->opacity(), 0.5);
}

TEST_F(Views, TheMapZoomsAroundThePointerAndCarriesItsPins)
{
    auto* map = view->add<MapView>();
    map->fillSuperview();
    const Coordinate beijing{39.9, 116.4};
    map->setRegion({30, 100}, 3);
    auto* pin = new Control;
    map->setPins({beijing}, [pin](int) { return pin; });
    const QPointF before = map->pointFor(beijing);

    person::wheel(before, -200);
    person::waitForRest();
    EXPECT_GT(map->zoomLevel(), 4);
    // The wheel turned right over the place of the pin. One distance therefore checks two things:
    // the place stayed under the pointer, and the pin followed its coordinate.
    EXPECT_LT(QLineF(pin->center(), before).length(), 1);
    const QPoint inland = (map->pointFor({36, 112}) * Metric::scale()).toPoint();
    // The colour is awaited, since the map may be drawn after the zoom has come to rest.
    EXPECT_TRUE(waitUntil([&] { return person::picture().pixelColor(inland) == Color::land; }));
}

TEST_F(Views, ScreenReadersFindControlsByNameAndCanPressThem)
{
    addButton(view, "登录", {10, 10, 100, 44});
    auto* password = view->add<TextField>();
    password->setSecure(true);
    password->setText("secret");

    QStringList values;
    // Goes down the accessibility tree, noting values and pressing the named button through its
    // action interface, as assistive software would, with no pointer involved. The password has
    // six letters, so its value must read as six dots.
    const std::function<void(QAccessibleInterface*)> walk = [&](QAccessibleInterface* item) {
        values << item->text(QAccessible::Value);
        if (item->role() == QAccessible::Button && item->text(QAccessible::Name) == "登录")
            item->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
        for (int index = 0; index < item->childCount(); ++index)
            walk(item->child(index));
    };
    walk(QAccessible::queryAccessibleInterface(&window));
    EXPECT_THAT(heard, ElementsAre("登录"));
    EXPECT_THAT(values, testing::Contains("••••••"));
}

TEST(Text, FitsItsMeasuredSizeAndIsCutWhenThereIsLess)
{
    for (const QString text : {"lighthouse keeper", "灯塔 [ˈlaɪthaʊs] 看守人", "👩‍👩‍👧 family"}) {
        const QSizeF size = measureText(text, Type::row);
        EXPECT_EQ(size.height(), Type::row.lineHeight);
        EXPECT_FALSE(TextBlock(text, Type::row, size.width(), 1).isCut()) << text;
        const TextBlock narrow(text, Type::row, size.width() - 10, 1);
        EXPECT_TRUE(narrow.isCut());
        // The width offered is 10 less than the text needs; the check allows one unit above that.
        EXPECT_LE(narrow.size().width(), size.width() - 9);
    }
    // Quotes are as wide as a character in Chinese alone.
    const TextStyle serif = Type::row.serif();
    // The three quote marks may add less than 1.5 font sizes together; at full width they would
    // add about 3.
    EXPECT_LT(measureText("“Ahab’s”", serif).width(), measureText("Ahabs", serif).width() + serif.size * 1.5);
    // Two characters and two full-width quotes make four font sizes.
    EXPECT_GE(measureText("“灯塔”", serif).width(), 4 * serif.size);
    // A million letters must still end after the two lines allowed.
    EXPECT_EQ(measureText(QString(1'000'000, 'w'), Type::row, 100, 2).height(), 2 * Type::row.lineHeight);
}

TEST(Pictures, EveryNamedOneDrawsSomething)
{
    // Static, because the message handler is a plain function pointer and its lambda cannot
    // capture a local variable.
    static QStringList warnings;
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& text) { warnings << text; });
    const QStringList names = PictureTable::shared().names();
    ASSERT_FALSE(names.isEmpty());
    for (const QString& name : names) {
        const QImage image = Picture::named(name + "_pressed.png").toImage(2);
        // Treats the image as one run of 32-bit pixels, width times height; one pixel that is not
        // fully transparent is enough.
        const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
        EXPECT_TRUE(std::any_of(pixels, pixels + image.width() * image.height(), [](QRgb pixel) {
            return qAlpha(pixel) > 0;
        })) << name;
    }
    EXPECT_THAT(warnings, testing::IsEmpty());
}

} // namespace
