/*
 * Checks how a printed word is read from a camera picture, stage by stage: finding the line of
 * text, repairing and looking up a word, picking the word under the centre, and pacing the frames.
 * The early tests feed drawn strokes or plain strings. The picture test photographs a PrintedPage
 * and cuts out its word box, so that the aim lies at the centre of what is read. The scanner test
 * puts in a recogniser that blocks until it is released, which decides when a reading ends.
 */
#include "camera/recognition/TextLineLocator.h"
#include "camera/recognition/WordReader.h"
#include "camera/recognition/WordRepair.h"
#include "camera/recognition/WordScanner.h"
#include "testpage/PrintedPage.h"
#include "testsupport/Waiting.h"

#include <QSemaphore>

namespace {

/// A picture with upright strokes in the rows from `top` to `bottom`.
QImage strokes(QSize size, int top, int bottom, QColor ink = Qt::black, QColor paper = Qt::white)
{
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(paper);
    QPainter painter(&picture);
    // Strokes 3 pixels wide start at every tenth column, and the row `bottom` is inked too: 90 to
    // 110 makes 21 rows.
    for (int left = 0; left < size.width(); left += 10)
        painter.fillRect(left, top, 3, bottom - top + 1, ink);
    return picture;
}

QString headWordOf(const QString& printed)
{
    // A missing entry becomes a default one, whose word compares equal to an empty string.
    return WordReader::entryFor(printed).value_or(KLDictWord()).word;
}

} // namespace

TEST(TextLine, IsTheRunOfInkThroughTheCentreInAnyColours)
{
    const QColor inks[][2] = {{Qt::black, Qt::white}, {Qt::white, Qt::black}, {Qt::cyan, Qt::white}};
    for (const auto& [ink, paper] : inks) {
        const auto line = locateTextLine(strokes({400, 200}, 90, 110, ink, paper));
        ASSERT_TRUE(line) << ink.name().toStdString();
        EXPECT_THAT(line->top, testing::AllOf(testing::Ge(86), testing::Le(90)));
        EXPECT_THAT(line->bottom, testing::AllOf(testing::Ge(110), testing::Le(114)));
    }
    // The middle of 200 rows is near row 100, so ink in rows 50 to 60 is not under the aim.
    EXPECT_FALSE(locateTextLine(strokes({400, 200}, 50, 60)));
    // Ink with no gap above or below still gives a line, here 120 of the 200 rows around the
    // middle.
    EXPECT_EQ(locateTextLine(strokes({400, 200}, 0, 199)), TextLine(40, 159));
    EXPECT_EQ(locateTextLine(strokes({150, 100}, 0, 99)), TextLine(0, 98));
    EXPECT_FALSE(locateTextLine({}));
    for (const QSize size : {QSize(1, 1), QSize(2, 2), QSize(300, 1)})
        EXPECT_FALSE(locateTextLine(strokes(size, 0, 0)));
}

TEST(WordRepair, TakesTheFirstCandidateThatIsKnown)
{
    // Both "bak" and "bake" are known, so that "baking" shows which candidate comes first. Where
    // no candidate is accepted the text comes back unchanged, as "tbe" does.
    const QStringList known{"study", "watch", "box", "run", "modern", "the", "knife", "happy", "bake", "bak", "quiz"};
    const std::pair<QString, QString> cases[] = {
        {"studies", "study"}, {"watches", "watch"},   {"knives", "knife"}, {"happiest", "happy"}, {"baking", "bak"},
        {"baked", "bake"},    {"quizzes", "quiz"},    {"modem", "modern"}, {"thc", "the"},        {"tbe", "tbe"},
        {"boxes", "boxes"},   {"running", "running"}, {"thcs", "thcs"},    {"STUDIES", "STUDIES"}};
    for (const auto& [text, guess] : cases) {
        EXPECT_EQ(
            WordRepair::TryDifferentWords(text, [&](auto word) { return known.contains(word, Qt::CaseInsensitive); }),
            guess);
    }
    EXPECT_EQ(WordRepair::CorrectSymbol2Alpha("(\"don't-go\"), he said; why?:."), "dontgo he said why");
}

TEST(WordReader, ShowsOnlyWhatTheDictionaryConfirms)
{
    EXPECT_EQ(headWordOf("(Remarkable),"), "remarkable");
    EXPECT_EQ(headWordOf("rcmarkable"), "remarkable");
    EXPECT_NE(headWordOf("he'll"), "hell");
    for (const QString text : {"", "of", "a.m.", "xqzzv", "a remarkable thing", "hos-"})
        EXPECT_EQ(headWordOf(text), "");
}

TEST(WordReader, ReadsTheWordUnderTheCentreAndNothingInBadPictures)
{
    const auto recogniser = Recogniser::load();
    ASSERT_TRUE(recogniser);
    const auto read = [&](const QImage& box) { return WordReader::wordAtCentre(*recogniser, box); };
    const auto boxOf = [](const PrintedPage& page) { return page.photograph().copy(PrintedPage::kWordBox); };

    EXPECT_EQ(read(boxOf(PrintedPage::aimedAt("thing"))), "thing");
    EXPECT_EQ(read(boxOf(PrintedPage::aimedAt("“Nobody"))), "Nobody");
    // A miss of 0.25 puts the aim at three quarters of the joined words' width, beyond the dash.
    EXPECT_EQ(read(boxOf({.words = {"one", "strange—wonderful", "day"}, .aimed = 1, .miss = {0.25, 0}})), "wonderful");
    PrintedPage negative = PrintedPage::aimedAt("journey");
    std::swap(negative.ink, negative.paper);
    EXPECT_EQ(read(boxOf(negative)), "journey");
    for (PrintedPage page : {PrintedPage::aimedAt("remarkable"), negative}) {
        page.shadow = 0.6;
        EXPECT_EQ(read(boxOf(page)), page.words[page.aimed]);
    }
    // The hyphen stays in the reading, and entryFor() finds nothing for such a half, as "hos-"
    // shows in the test above.
    for (const QString half : {"hos-", "remem-", "moun-", "gar-", "win-"})
        EXPECT_EQ(read(boxOf({.words = {"in", "the", half, "and"}, .aimed = 2})), half);
    EXPECT_EQ(read(boxOf({.words = {"he", "paused--", "and"}, .aimed = 1})), "paused") << "a typewriter's dash";
    const QImage box = boxOf(PrintedPage::aimedAt("remarkable"));
    EXPECT_EQ(read(box.scaledToWidth(5000, Qt::SmoothTransformation)), "remarkable");

    // The aim is at 0.2 of the word's width, so 0.8 of it lies to the right, where the box has
    // about 174 pixels.
    EXPECT_EQ(read(boxOf({.words = {"understanding"}, .miss = {-0.3, 0}, .pixelSize = 40})), "") << "cut by the box";
    EXPECT_EQ(read(box.scaledToHeight(9)), "");
    EXPECT_EQ(read({}), "");
    for (const QColor even : {Qt::black, Qt::white}) {
        EXPECT_EQ(read(boxOf({.ink = even, .paper = even})), "");
        EXPECT_EQ(read(boxOf({.ink = even, .paper = even, .noise = 30})), "");
    }
}

TEST(WordScanner, ReadsEveryThirteenthFrameAtMostAndOneAtATime)
{
    struct Slow : Recogniser {
        QList<Word> read(const QImage& picture) override
        {
            // Blocks until the test releases a permit. The release comes after the frames are
            // offered, so offer() must return while a reading still waits here.
            mayAnswer.acquire();
            return {{"apple", picture.rect().adjusted(150, 0, -150, 0), 1}};
        }
        QSemaphore mayAnswer;
    };
    const auto recogniser = std::make_shared<Slow>();
    WordScanner scanner(recogniser);
    int words = 0;
    scanner.onWord = [&](const KLDictWord&) { ++words; };
    const QImage frame = strokes({400, 120}, 50, 70);
    // Offers the frames while no reading can end, then lets readings finish and returns how many
    // words came since the last call.
    const auto wordsAfter = [&](int frames, bool cancelled = false) {
        for (int count = 0; count < frames; ++count)
            scanner.offer(frame, frame.rect());
        if (cancelled)
            scanner.cancel();
        recogniser->mayAnswer.release(10);
        settle();
        // Takes back the unused permits, or the next call's reading would end at once and no
        // longer keep the scanner busy.
        recogniser->mayAnswer.acquire(recogniser->mayAnswer.available());
        return std::exchange(words, 0);
    };
    EXPECT_EQ(wordsAfter(12), 0);
    EXPECT_EQ(wordsAfter(1), 1);
    // The 13th of these frames starts a reading that blocks, and the other 47 are passed over but
    // counted, so the single frame after them is due at once.
    EXPECT_EQ(wordsAfter(60), 1);
    EXPECT_EQ(wordsAfter(1), 1) << "the frames went on being counted";
    // The reading has begun when cancel() comes, and its word must not be delivered.
    EXPECT_EQ(wordsAfter(13, true), 0);
    EXPECT_EQ(wordsAfter(13), 1);
}
