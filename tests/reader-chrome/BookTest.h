/*
 * Gives reader tests a window, an imported sample book and ready answers to the questions of a
 * reading screen. A test calls open first, which fills entry and book, and then sets page, loading
 * or pageBefore. The overridden answers read these fields at the moment they are asked, so a
 * change counts from the next question on. Subclasses that act as a delegate write what they are
 * told to heard.
 */
#pragma once

#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "readerchrome/NRBookControllerInfoSource.h"
#include "readerchrome/skin/NRSkinManager.h"
#include "samplebooks/SampleEpub.h"
#include "testui/WindowTest.h"

using namespace person;
using testing::ElementsAre;
using testing::IsEmpty;

/// A window, and a book that is open in a reading screen of which only the answers exist.
class BookTest : public WindowTest, public NRBookControllerInfoSource {
protected:
    /// Thirty chapters, of which every few make a combined section. Chapter n says "灯塔n" once.
    static SampleEpub novel()
    {
        const QByteArray filler = QByteArray("<p>船在雾里走了很久，马达声像一根线，把我们和岸连着。</p>").repeated(100);
        SampleEpub epub;
        for (int number = 1; number <= 30; ++number) {
            const QByteArray n = QByteArray::number(number);
            epub.page("c" + n, n + ".xhtml",
                      "<p>天快黑的时候我才看见灯塔" + n + "，它比信里写的要矮一些。</p>" + filler);
            epub.navPoints += SampleEpub::navPoint("c" + n, "第" + n + "章 上岛", n + ".xhtml");
        }
        return epub;
    }

    // Takes the way of a book from outside: written to the caches, imported, then opened by the id
    // that the import gave. A failed write leaves this method but not the test that called it.
    void open(const SampleEpub& epub)
    {
        const QString path = Paths::caches("download/book.epub");
        ASSERT_TRUE(Files::write(path, epub.bytes()));
        entry = DataEngine::sharedInstance().importLocalBook(path).column();
        book = NRBookInfo::open(entry.entryId, false);
    }

    static void turnToNight()
    {
        MSSettings::setValueForNight(true);
        NRSkinManager::sharedManager().changeSkin(NRSkinManager::kNight);
    }

    // Counted from 0 through the whole book, in the current layout. Needs an open book that knows
    // the id.
    int firstPageOf(const QString& originalId)
    {
        return book->originalSectionWithSectionId(originalId)->pages(NRBookInfo::currentLayout()).offset;
    }

    NRBookInfo* infoSourceForBookInfo() override { return book.get(); }
    const Column& infoSourceForBookColumn() override { return entry; }
    bool infoSourceForIsPreview() override { return false; }
    bool infoSourceForIsLoading() override { return loading; }
    bool infoSourceForIsVisiableLoading() override { return loading; }
    int infoSourceForCurrentPageIndex() override { return page; }
    const Section* infoSourceForCurrentSection() override
    {
        // Null once a test has dropped its book, so that a screen can be tried without one.
        return book ? book->sectionWithPageIndex(page, NRBookInfo::currentLayout()) : nullptr;
    }
    bool infoSourceCanJumpBack() override { return pageBefore.has_value(); }

    Column entry;
    std::unique_ptr<NRBookInfo> book;
    int page = 0;
    // Holds the page to return to; infoSourceCanJumpBack asks no more than whether it is there.
    std::optional<int> pageBefore;
    bool loading = false;
    /// What the delegate has heard.
    QStringList heard;
};
