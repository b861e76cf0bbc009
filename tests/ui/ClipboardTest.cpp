/*
 * Checks that pasting survives a program that owns the clipboard but never answers. Under X11 the
 * copied text stays with its owner and is asked for at each paste, so a hung owner could freeze
 * whoever pastes. A helper class plays that owner over a connection of its own; the tests then
 * paste into a text field and into a web page and expect a message, no text and no long wait.
 */
#include "clipboard/Clipboard.h"
#include "testui/WindowTest.h"
#include "ui/controls/TextField.h"
#include "ui/web/WebView.h"

#include <QClipboard>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QKeyEvent>

#include <xcb/xcb.h>

using namespace person;

namespace {

/// A program that has copied something, and hangs.
class HungProgram {
public:
    HungProgram()
    {
        const xcb_window_t window = xcb_generate_id(display_.get());
        const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(display_.get())).data->root;
        // The window is never shown. It exists because X11 lets only a window own a selection.
        xcb_create_window(display_.get(), 0, window, root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                          XCB_COPY_FROM_PARENT, 0, nullptr);
        const auto asked = xcb_intern_atom(display_.get(), false, 9, "CLIPBOARD");
        const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> clipboard(
            xcb_intern_atom_reply(display_.get(), asked, nullptr), std::free);
        xcb_set_selection_owner(display_.get(), window, clipboard->atom, XCB_CURRENT_TIME);
        // Requests are buffered, so without the flush the claim might never reach the X server.
        // Nothing reads this connection afterwards, which is why every request for the text stays
        // unanswered.
        xcb_flush(display_.get());
    }

private:
    // Closing the connection removes the window and with it the claim, so the clipboard is hung
    // only while the object lives.
    std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> display_{xcb_connect(nullptr, nullptr),
                                                                          xcb_disconnect};
};

using CopiedText = WindowTest;

TEST_F(CopiedText, OfAProgramThatHangsHoldsNothingUpForLong)
{
    if (QGuiApplication::platformName() != "xcb")
        GTEST_SKIP() << "only X11 asks the program that has copied";
    auto* field = blankView()->add<TextField>();
    field->setFrame(20, 200, 280, 30);
    tap(field);
    auto* clipboard = QGuiApplication::clipboard();
    clipboard->setText("lighthouse");
    // A first paste that works shows that the field takes the key, so the later silence is due to
    // the hung owner.
    press(Qt::Key_V, Qt::ControlModifier);
    ASSERT_EQ(field->text(), "lighthouse");

    const HungProgram other;
    // Qt must first notice that it has lost the clipboard; until then it would paste its own copy.
    ASSERT_TRUE(waitUntil([clipboard] { return !clipboard->ownsClipboard(); }));
    QElapsedTimer clock;
    clock.start();
    // The key and the direct reading are timed together, so both must fit into the 4 s.
    press(Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(Clipboard::text(), "");
    // Qt alone gives each question 5 s.
    EXPECT_LT(clock.elapsed(), 4000);
    EXPECT_EQ(field->text(), "lighthouse");
    EXPECT_TRUE(sees("复制内容的程序没有响应，无法粘贴"));
}

TEST_F(CopiedText, OfAProgramThatHangsIsNotPastedIntoAPageByTheNextKey)
{
    if (QGuiApplication::platformName() != "xcb")
        GTEST_SKIP() << "only X11 asks the program that has copied";
    auto* page = blankView()->add<WebView>();
    page->setFrame(0, 50, 320, 400);
    page->loadHtml("<body style='margin:0'><input style='width:300px;height:60px'>");
    answerOf<bool>([&](auto done) { page->whenDrawn(Owner::app(), [done] { done(true); }); });
    // The page takes keys in its own time, so its value is asked for repeatedly until it matches.
    const auto holds = [page](const QString& text) {
        return waitUntil([&] {
            return answerOf<QJsonValue>([&](auto done) {
                       page->evaluate(Owner::app(), "document.querySelector('input').value", done);
                   }) == QJsonValue(text);
        });
    };
    // The page starts at y = 50 and its input is 60 high, so 80 lies in the middle of it.
    tapAt({100, 80});
    type("a");
    ASSERT_TRUE(holds("a"));

    const HungProgram other;
    // As the desktop does, before the key itself.
    QKeyEvent announcement(QEvent::ShortcutOverride, Qt::Key_V, Qt::ControlModifier);
    QCoreApplication::sendEvent(&window, &announcement);
    press(Qt::Key_V, Qt::ControlModifier);
    EXPECT_TRUE(sees("复制内容的程序没有响应，无法粘贴"));
    type("b");
    // Just the two typed letters: nothing was pasted between them, and the page still accepts
    // keys.
    EXPECT_TRUE(holds("ab"));
}

} // namespace
