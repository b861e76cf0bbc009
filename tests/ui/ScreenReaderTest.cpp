/*
 * Plays the part of a screen reader: it reads the accessibility tree and listens to the events the
 * controls send. The fixture switches accessibility on and installs a handler that adds names and
 * typed text to a shared list, and it serves as the delegate of a two-row table. One test compares
 * the whole tree before and after something covers it, one checks what is announced as focus and
 * messages change, and one reads the text of web pages.
 */
#include "testui/WindowTest.h"
#include "ui/controls/Button.h"
#include "ui/controls/Label.h"
#include "ui/controls/TextField.h"
#include "ui/lists/TableView.h"
#include "ui/screens/Alert.h"
#include "ui/screens/Toast.h"
#include "ui/web/WebView.h"

#include <private/qguiapplication_p.h>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>

using testing::ElementsAre;

namespace {

// Shared by the whole file, since the update handler is a plain function and carries no state of
// its own.
QStringList heard;

void hear(QAccessibleEvent* event)
{
    QAccessibleInterface* source = event->accessibleInterface();
    if (event->type() == QAccessible::Focus || event->type() == QAccessible::ObjectShow)
        heard << source->text(QAccessible::Name);
    else if (event->type() == QAccessible::TextInserted || event->type() == QAccessible::TextUpdated)
        heard << "+" + static_cast<QAccessibleTextUpdateEvent*>(event)->textInserted();
}

/// The names of all that can be reached from the window, in reading order; those out of sight in brackets.
QStringList told(QAccessibleInterface* item = QAccessible::queryAccessibleInterface(Window::shared()))
{
    QStringList names;
    for (int index = 0; index < item->childCount(); ++index) {
        QAccessibleInterface* child = item->child(index);
        // The walk tests the tree as it reads it: parent and child must agree on each other and on
        // the index, and an invisible item must not be listed at all.
        EXPECT_EQ(child->parent(), item);
        EXPECT_EQ(item->indexOfChild(child), index);
        EXPECT_FALSE(child->state().invisible);
        const QString name = child->text(QAccessible::Name);
        names << (child->state().offscreen ? "(" + name + ")" : name) << told(child);
    }
    // Drops containers without a name but keeps what was found inside them. A nameless item out of
    // sight would still show up, as "()".
    names.removeAll(QString());
    return names;
}

/// As if a screen reader ran, on a machine without a bus.
class ScreenReaders : public WindowTest, protected TableViewDelegate {
protected:
    ScreenReaders()
    {
        QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true);
        QAccessible::installUpdateHandler(hear);
        // Drops what an earlier test left in the shared list.
        heard.clear();
    }

    int numberOfRows(TableView&, int) override { return 2; }
    TableViewCell* cellForRow(TableView& table, IndexPath path) override
    {
        auto* cell = table.dequeue();
        cell->textLabel()->setText(path.row ? "second" : "first");
        return cell;
    }
    QString titleForHeader(TableView&, int) override { return "header"; }

    View* view = blankView();
};

TEST_F(ScreenReaders, AreToldOfWhatAPersonCouldSeeOrScrollTo)
{
    auto* table = view->add<TableView>(static_cast<TableViewDelegate*>(this));
    table->setFrame(0, 0, 320, 200);
    auto parked = std::make_unique<TableViewCell>();
    parked->textLabel()->setText("parked");
    // The cell is kept in the window without being a row of the table, so "parked" must not be
    // read out.
    table->keepInWindow(parked.get());
    auto* list = view->add<ScrollView>();
    list->setFrame(0, 200, 320, 100);
    list->setContentSize({320, 900});
    list->content()->add<Label>("further down")->setFrame(0, 800, 320, 40);
    // Three ways of being unreachable: no opacity, hidden, and beyond the right edge of a window
    // 320 wide. None may be named, not even in brackets, as no scrolling would bring them into
    // view.
    for (const QString name : {"clear", "hidden", "outside"})
        view->add<Label>(name)->setFrame(name == "outside" ? 320 : 0, 300, 100, 40);
    person::waitFor("clear")->setAlpha(0);
    person::waitFor("hidden")->setHidden(true);
    person::waitForRest();
    // A row is named twice, as the cell and as the label in it. "further down" lies at 800 in a
    // list 100 high, out of sight but within reach of scrolling, hence the brackets.
    const QStringList screen{"header", "first", "first", "second", "second", "(further down)"};
    EXPECT_EQ(told(), screen);

    auto front = makeScreen<ViewController>();
    front->setNavigationBarHidden(true);
    front->setStatusBarStyle(StatusBarStyle::Hidden);
    front->view()->add<Label>("in front")->setFrame(0, 0, 100, 40);
    window.present(front, false);
    // A screen in front takes the covered ones out of the tree, and dismissing it must bring back
    // exactly what was there.
    EXPECT_THAT(told(), ElementsAre("in front"));
    window.dismiss(front.get(), false);
    EXPECT_EQ(told(), screen);

    Alert* question = Alert::show(view, "sure?", {});
    person::waitForRest();
    // An alert given no choices still offers one button.
    EXPECT_THAT(told(), ElementsAre("sure?", "sure?", "确定"));
    question->dismiss();
    person::waitForRest();
    EXPECT_EQ(told(), screen);
}

TEST_F(ScreenReaders, HearWhereAPersonIs)
{
    EXPECT_TRUE(QAccessible::queryAccessibleInterface(&window)->state().active);
    view->add<TableView>(static_cast<TableViewDelegate*>(this))->setFrame(0, 100, 320, 200);
    auto* password = view->add<TextField>();
    password->setPlaceholder("password");
    password->setFrame(0, 0, 320, 44);
    password->setSecure(true);
    // Waits, compares and empties the list in one go, so that a later call sees just the new
    // announcements.
    const auto hears = [](const QStringList& expected) {
        person::waitForRest();
        EXPECT_EQ(std::exchange(heard, {}), expected);
    };
    hears({});

    person::press(Qt::Key_Tab);
    hears({"password"});
    person::type("ab");
    // A secure field announces a dot for a letter, never the letter.
    hears({"+•", "+•"});
    password->endEditing();
    person::press(Qt::Key_Down);
    // Once the field has given up the focus, the arrow key goes to the table and its first row is
    // announced.
    hears({"first"});
    Alert::show(view, "sure?", "really");
    hears({"sure? really"});
    Toast::show("saved");
    hears({"saved"});
}

TEST_F(ScreenReaders, ReadAPagesText)
{
    auto* page = view->add<WebView>();
    page->fillSuperview();
    page->setAccessibleName("page");
    page->loadHtml("<h1>灯塔</h1><p>a <b>light</b>house");
    // The page being announced is the sign that its text can be read.
    ASSERT_TRUE(waitUntil([] { return heard.contains("page"); }));
    QAccessibleInterface* item = QAccessible::queryAccessibleInterface(page);
    // Separate blocks are joined by a space, while the bold part of a word must not split it.
    EXPECT_EQ(item->text(QAccessible::Description), "灯塔 a lighthouse");
    // The web engine's own account of it, with links and headings to go through, comes a little later.
    const std::function<bool(QAccessibleInterface*)> hasHeading = [&](QAccessibleInterface* around) {
        for (int index = 0; index < around->childCount(); ++index) {
            if (around->child(index)->text(QAccessible::Name) == "灯塔" || hasHeading(around->child(index)))
                return true;
        }
        return false;
    };
    EXPECT_TRUE(waitUntil([&] { return hasHeading(item); }));

    // A book's page ends in the middle of a paragraph.
    heard.clear();
    page->loadHtml("<body style='margin: 0; height: 100px; columns: 320px; column-gap: 0'>first " +
                   QString("word ").repeated(200) + "last");
    // The list was cleared before loading, or the first page's announcement would end this wait at
    // once.
    ASSERT_TRUE(waitUntil([] { return heard.contains("page"); }));
    const QString text = QAccessible::queryAccessibleInterface(page)->text(QAccessible::Description);
    // The repeated words alone make 1000 characters. Fewer than 500, ending in a whole "word" and
    // without "last", means that the text stops with the column in view.
    EXPECT_TRUE(text.startsWith("first word") && text.endsWith("word") && text.size() < 500) << text;
}

} // namespace
