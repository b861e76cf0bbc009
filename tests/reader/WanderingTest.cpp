/*
 * Throws random turns, drags, jumps and changes of font size or page mode at an open book, six in
 * a row and often without a pause. After each round it waits for rest and compares what the page
 * draws with what the paging state claims. At the end it leaves the book and opens it again, which
 * must bring back the same text.
 */
#include "ReaderTest.h"

#include <QRandomGenerator>

using namespace std::chrono_literals;
using namespace person;
using namespace reading;

namespace {

/// Whatever is done, and however quickly, the page that comes to rest is the one that its number stands for.
TEST_F(ReaderTest, HastyHandsNeverLoseThePlace)
{
    // Sections of one page, of a few and of many, side by side.
    SampleEpub epub = novel::epub(6, kParagraphs);
    // The comment adds bytes but no visible text, so a short chapter can still be a section of its
    // own. The dice pick section indexes 0 to 5 and rely on there being six.
    const QByteArray padding = "<!--" + QByteArray(40'000, 'x') + "-->";
    epub.files["chapter2.xhtml"] = SampleEpub::xhtml("<p>one page</p>" + padding);
    epub.files["chapter3.xhtml"] = SampleEpub::xhtml(QByteArray("<p>a few pages</p>").repeated(40) + padding);
    read(epub);

    // An unset variable reads as 0, so runs repeat the same sequence of moves unless another seed
    // is given.
    QRandomGenerator dice(qEnvironmentVariableIntValue("KEMLIN_SEED"));
    const auto anySection = [&] { return screen().bookInfo().originalSectionsArray()[dice.bounded(6)]; };
    const std::function<void()> moves[] = {
        [] { press(Qt::Key_Right); },
        [] { press(Qt::Key_Left); },
        [] { press(Qt::Key_Left); },
        [] { drag({280, 300}, {60, 320}, 100ms); },
        [] { drag({40, 300}, {280, 300}, 100ms, Hand::Finger); },
        [] { rightClick({150, 130}); },
        [&] { pages().showOriginalSection(*anySection()); },
        [&] { pages().setCurrentPage(dice.bounded(pages().pageCount())); },
        [&] {
            // Read before the setting is overwritten, because the pages are told which size they
            // are coming from.
            const int former = MSSettings::valueForBookFontSize();
            MSSettings::setValueForBookFontSize(std::array{2, 4, 5, 6}[dice.bounded(4)]);
            pages().didChangeFontSize(former);
        },
        [&] {
            MSSettings::setValueForBookPageMode(MSSettings::PageMode(dice.bounded(2)));
            pages().didChangePageMode();
        },
    };
    for (int round = 0; round < 25; ++round) {
        for (int move = 0; move < 6; ++move) {
            // The wait that follows has a condition that never holds, so it is a plain pause. It
            // is zero at least half the time and otherwise at most 59 ms, which lets the next move
            // land in the middle of the last one.
            moves[dice.bounded(int(std::size(moves)))]();
            (void)waitUntil([] { return false; }, std::chrono::milliseconds(dice.bounded(2) * dice.bounded(60)));
        }
        waitForPage();
        SCOPED_TRACE(round);
        ASSERT_EQ(shown().layout(), NRBookInfo::currentLayout());
        ASSERT_EQ(shown().frameInWindow().topLeft(), QPointF(0, 0));
        ASSERT_TRUE(shown().isShowing());
        ASSERT_FALSE(pages().unvisiableSectionView().isShowing());
        // Pages lie side by side, 320 pixels apart, so on page 3 of a section the body starts at
        // -960.
        ASSERT_EQ(askPage("document.body.getBoundingClientRect().left").toDouble(), -320 * shown().currentPage());
        // The footer counts from 1 through the whole book: an offset of 40 and page 3 in the
        // section must show as 44.
        const int page = shown().section()->pages(shown().layout()).offset + shown().currentPage();
        ASSERT_TRUE(sees(QString("%1/%2").arg(page + 1).arg(pages().pageCount())));
    }
    const QString text = textOnPage();
    press(Qt::Key_Return);
    tap("返回");
    waitUntilGone("灯塔看守人");
    open(bookId);
    EXPECT_EQ(textOnPage(), text);
}

} // namespace
