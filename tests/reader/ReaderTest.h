#pragma once

#include "books/DataEngine.h"
#include "testapp/AppTest.h"
#include "testreader/Novel.h"
#include "testreader/Reading.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

MATCHER_P(Says, part, "says " + QString(part).toStdString())
{
    return arg.contains(part);
}

MATCHER_P(Begins, start, "begins with " + QString(start).toStdString())
{
    return arg.startsWith(start);
}

class ReaderTest : public AppTest {
protected:
    /// Enough for a chapter to be a section of its own, of some fifty pages.
    static constexpr int kParagraphs = 200;

    void SetUp() override { launch(); }

    void read(const SampleEpub& epub) { reading::open(bookId = novel::shelve("book.epub", epub.bytes())); }
    void readNovel(int chapters = 3) { read(novel::epub(chapters, kParagraphs)); }
    void reopen()
    {
        reading::close();
        reading::open(bookId);
    }

    static QString firstChapter()
    {
        QString text = novel::titleOf(1);
        for (int number = 0; number < kParagraphs; ++number)
            text += novel::paragraph(1, number);
        return text;
    }

    /// By the table of contents.
    static void goToChapter(int chapter)
    {
        reading::showOverlay();
        person::tap("目录");
        person::tap(novel::titleOf(chapter));
        person::waitUntilGone("续读");
        reading::waitForPage();
    }
    static void turn(int pages)
    {
        for (int page = 0; page < std::abs(pages); ++page)
            person::press(pages > 0 ? Qt::Key_Right : Qt::Key_Left);
        reading::waitForPage();
    }
    /// Presses a button of the overlay and takes the overlay away.
    static void choose(const QString& name)
    {
        reading::showOverlay();
        person::tap(name);
        person::tapAt({160, 120});
        person::waitUntilGone("进度");
        reading::waitForPage();
    }

    QString bookId;
};

/// Each case once with pages that slide and once with pages that curl.
class BothPageModes : public ReaderTest, public testing::WithParamInterface<MSSettings::PageMode> {
protected:
    BothPageModes() { MSSettings::setValueForBookPageMode(GetParam()); }

    static bool curls() { return GetParam() == MSSettings::PageMode::PageByPage; }
    static void takePicture(const QString& name) { person::takePicture(name + (curls() ? "-curling" : "")); }
};
