/*
 * Drives an open book for the tests: it opens and closes the reader, waits until paging has
 * settled and reads text and positions from the page's own document. Opening remembers the screen,
 * and the helpers that reach the pages go through that memory. Those that look at the page or
 * touch it wait for rest first, because positions taken during a turn would be out of date. A wait
 * that runs out throws with a list of what is on the screen.
 */
#include "testreader/Reading.h"

#include "core/Json.h"
#include "kit/Routes.h"
#include "reader/section/NRBookWebView.h"
#include "ui/screens/Window.h"

using namespace std::chrono_literals;

namespace {

// Weak, so that the tests don't keep the screen alive; closing waits for it to expire as proof
// that the app has let go of it.
std::weak_ptr<ViewController> opened;

/// Defines `drawn`: [character, left, top, right, bottom] for each character inside the page.
const QString kDrawn = R"(
    const drawn = []
    const range = new Range()
    const inside = rect => rect.width > 0 && rect.right > 0 && rect.left < 320
    for (const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT); walker.nextNode();) {
        const node = walker.currentNode
        range.selectNodeContents(node)
        if (!Array.from(range.getClientRects()).some(inside)) continue
        for (let at = 0; at < node.length; ++at) {
            range.setStart(node, at)
            range.setEnd(node, at + 1)
            const rect = range.getBoundingClientRect()
            if (inside(rect)) drawn.push([node.data[at], rect.left, rect.top, rect.right, rect.bottom])
        }
    }
)";

// Throws instead of recording a failure, so that a helper never goes on with a page that did not
// come.
void expect(const std::function<bool()>& condition, const std::string& what)
{
    if (!waitUntil(condition))
        throw std::runtime_error(what + "\nShowing: " + person::everythingSeen().join(" | ").toStdString());
}

} // namespace

void reading::open(const QString& bookId)
{
    routes().openBook(*Window::shared()->visibleScreen(), bookId);
    waitForOpening();
}

void reading::waitForOpening()
{
    // The reader must be the visible screen before it is remembered, or the previous screen would
    // be stored and the lookup of the reader would throw.
    expect([] { return dynamic_cast<NRBookController*>(Window::shared()->visibleScreen()); }, "no book was opened");
    opened = Window::shared()->visibleScreen()->weak_from_this();
    waitForPage();
}

void reading::close()
{
    person::press(Qt::Key_Escape);
    expect([] { return opened.expired(); }, "the book was never closed");
    settle();
}

// The reference does not hold the screen, so it must not be kept beyond the closing of the book.
NRBookController& reading::screen()
{
    if (auto* reader = dynamic_cast<NRBookController*>(opened.lock().get()))
        return *reader;
    throw std::runtime_error("no book is open");
}

Pagination& reading::pages()
{
    return screen().pagination();
}

NRBookSectionView& reading::shown()
{
    return pages().visiableSectionView();
}

void reading::waitForPage()
{
    const auto rests = [] { return screen().isViewLoaded() && pages().isAtRest(); };
    // Paging may start again while the rest of the window comes to a halt, so both have to hold
    // one after the other before the loop ends.
    do {
        expect(rests, "the page never came");
        person::waitForRest();
    } while (!rests());
    // Paging at rest does not mean that the document has been painted, so the section on show is
    // asked to report that itself.
    answerOf<bool>([](auto done) { shown().document().whenDrawn(Owner::app(), [done] { done(true); }); });
}

void reading::waitForNeighbour()
{
    expect([] { return pages().unvisiableSectionView().section() && !pages().isLoading(); }, "no neighbour was loaded");
}

QJsonValue reading::askPage(const QString& script)
{
    return answerOf<QJsonValue>([&](auto done) { shown().bookWebView().call(Owner::app(), "eval", {script}, done); });
}

QString reading::textOnPage()
{
    waitForPage();
    return askPage(kDrawn + "drawn.map(one => one[0]).join('')").toString();
}

QRectF reading::placeOf(const QString& text)
{
    waitForPage();
    // Writing the text as JSON quotes and escapes it for the script. Each entry of `drawn` is one
    // UTF-16 unit, so an index in the joined string is also an index in the list: three characters
    // found at 5 give entries 5 and 7.
    const QJsonValue found = askPage(kDrawn + QString("const text = %1;").arg(Json::write(text)) + R"(
        const at = drawn.map(one => one[0]).join('').indexOf(text)
        at < 0 ? [] : [drawn[at], drawn[at + text.length - 1]])");
    if (found.toArray().isEmpty())
        throw std::runtime_error("not on the page: " + text.toStdString());
    // Runs from the left and top of the first character to the right and bottom of the last. For
    // text that wraps onto another line this is not the box around all of it.
    const QRectF place(QPointF(found[0][1].toDouble(), found[0][2].toDouble()),
                       QPointF(found[1][3].toDouble(), found[1][4].toDouble()));
    return shown().bookWebView().mapRectToScene(place);
}

void reading::showOverlay()
{
    waitForPage();
    person::tapAt({160, 10});
    person::waitFor("进度");
    person::waitForRest();
}

void reading::selectWord(const QString& text)
{
    person::longPress(placeOf(text).center());
    person::waitFor("词典");
}

// Both texts must be on the current page, since each is looked up before the drag begins and a
// missing one throws.
void reading::selectRange(const QString& first, const QString& last)
{
    const QRectF from = placeOf(first);
    const QRectF to = placeOf(last);
    // One pixel inwards at both ends keeps the pointer on the first and last characters and off
    // their neighbours.
    person::drag({from.left() + 1, from.center().y()}, {to.right() - 1, to.center().y()}, 4s);
    person::waitFor("词典");
}
