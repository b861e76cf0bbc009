/*
 * Breaks imports of one book in every way the helpers can arrange and checks what is left. Kills
 * and full disks strike a child process at step 1, 2, 3 and so on until a run gets through
 * unharmed, while power cuts are replayed from recorded states of the data folder. After each, the
 * book must be entirely the old or entirely the new edition with its marks, beside an intact
 * neighbour and an empty work folder. Archives that must be refused have to leave everything as it
 * was.
 */
#include "LibraryTest.h"
#include "books/import/Workshop.h"
#include "testsupport/FullDisk.h"
#include "testsupport/PowerCut.h"

#include <QProcess>

namespace {

/// A book with marks of every kind, and a neighbour. Imports of "book" go wrong around them.
class Reliability : public LibraryTest {
protected:
    void SetUp() override
    {
        import(edition("neighbour"), "neighbour");
        const auto book = import(edition("old"));
        const BookPosition place{.sectionId = sectionOf(*book, "a"), .portraitPage = 1, .fontSize = 4};
        ASSERT_TRUE(highlight(*book, "b", "same") && book->setBookMemo({place, kTag}) &&
                    book->setBookmark({place, "m"}) && book->saveBookReadInfo({place}));
        // Taken last, so that whatever importing and marking wrote is part of the state later
        // compared.
        files = filesIn(BookPaths::getBooksDir());
    }

    // The name goes into both the title and chapter a, which tells editions apart. Chapter b is
    // the same in all of them, so a highlight on it can be carried over.
    static SampleEpub edition(const QByteArray& name)
    {
        return SampleEpub{.metadata = "<dc:title>" + name + "</dc:title>"}
            .chapter("a", "<p>" + name + "</p>")
            .chapter("b", "<p>same</p>");
    }

    /// The name of the edition that is there, all of it and with its marks.
    QString wholeEdition()
    {
        const auto book = library->openBook("book");
        // The title comes from the shelf and the text from the page, so a record of one edition
        // beside the files of another fails here. The highlight sits in b, which is combined with
        // a on the same page.
        const QString name = library->getColumnFromLocal("book").value().title;
        EXPECT_THAT(pageOf(*book, "a"), testing::AllOf(HasSubstr("<p>" + name.toStdString()), HasSubstr(kTag)));
        EXPECT_EQ(book->getBookMemoInBook().size(), 1);
        EXPECT_EQ(book->getBookmarkInBook(kPortrait).size(), 1);
        EXPECT_EQ(book->getBookReadInfo(kPortrait).portraitPage, 1);
        EXPECT_EQ(search(*library->openBook("neighbour"), "neighbour").size(), 1);
        EXPECT_THAT(filesIn(BookPaths::workDir()).keys(), IsEmpty());
        return name;
    }

    void expectUntouched()
    {
        // This comes first because opening and reading the book must not change its files either.
        EXPECT_EQ(wholeEdition(), "old");
        EXPECT_TRUE(filesIn(BookPaths::getBooksDir()) == files);
        EXPECT_THAT(shelf(), ElementsAre("neighbour", "book"));
    }

    // `struck` is false once the step lies beyond the last one the import takes, which is how the
    // loops know they are done.
    struct Run {
        bool struck;
        bool succeeded;
        QString complaint;
    };

    /// Imports in a process that the saboteur strikes, then starts anew.
    Run importSabotaged(const QString& source, const QString& how, int step)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        // Set only in the child's environment, so the test process itself is never struck.
        environment.insert("LD_PRELOAD", SABOTEUR);
        environment.insert(how, QString::number(step));
        QProcess process;
        process.setProcessEnvironment(environment);
        process.start(KEMLIN_BOOK, {"--data", Paths::container(), source});
        EXPECT_TRUE(process.waitForFinished(120'000));
        // The library is started again because another process has changed the data, and because
        // this start has to clear up after a broken import.
        restart();
        return {process.readAllStandardOutput().contains("struck"),
                process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0,
                process.readAllStandardError()};
    }

    /// Strikes at every step in turn. `check` is told of each run whether the new edition came of it.
    void sabotageEveryStep(const QString& how, const std::function<void(const Run&, bool)>& check)
    {
        const QString source = download("new/book.epub", edition("new").bytes());
        int step = 0;
        // The first run that is not struck ends the loop, after its result has been checked like
        // the others. A failure ends it too, since later steps would start from a spoilt state.
        for (bool struck = true; struck && !HasFailure();) {
            SCOPED_TRACE(++step);
            const Run run = importSabotaged(source, how, step);
            struck = run.struck;
            const bool replaced = wholeEdition() == "new";
            check(run, replaced);
            // Puts the old edition back so that each step starts from the same point. The files
            // are listed again to match this fresh import.
            if (replaced) {
                import(edition("old"));
                files = filesIn(BookPaths::getBooksDir());
            }
            expectUntouched();
        }
        // Had the saboteur not loaded, the first run would pass unharmed and the loop would stop
        // at step 1; this catches that.
        EXPECT_GT(step, 30);
    }

    QMap<QString, QByteArray> files;
};

TEST_F(Reliability, AnImportKilledAtAnyStepLeavesOneWholeEdition)
{
    // A killed import may end with either edition, but one that was not struck must have brought
    // the new one.
    sabotageEveryStep("KILL_AT", [](const Run& run, bool replaced) { EXPECT_TRUE(replaced || run.struck); });
}

TEST_F(Reliability, APowerCutAtAnyStepLeavesOneWholeEditionAndWhatWasConfirmed)
{
    const QString source = download("new/book.epub", edition("new").bytes());
    // Recording begins before the import, so that its first step is included.
    std::optional<PowerCut> cut(Paths::container());
    ASSERT_TRUE(library->importLocalBook(source));
    const auto imported = cut->atEveryStep();
    ASSERT_TRUE(highlight(*library->openBook("book"), "a", "new"));
    const auto highlighted = cut->now();
    ASSERT_TRUE(
        library->openBook("book")->setBookMemo({{.sectionId = sectionOf(*library->openBook("book"), "a")}, "2"}));
    const auto noted = cut->now();
    // Recording ends before the restores below start writing to the same folder.
    cut.reset();

    const auto startFrom = [this](const PowerCut::Remains& remains) {
        // The library is closed before its files are replaced underneath it.
        library.reset();
        PowerCut::restore(remains, Paths::container());
        restart();
    };
    for (const auto& remains : imported) {
        SCOPED_TRACE(&remains - imported.data());
        startFrom(remains);
        // Either edition will do at a step in between, so the name is ignored here. Only the last
        // state, after the import reported success, must be the new one.
        wholeEdition();
    }
    EXPECT_EQ(wholeEdition(), "new");
    startFrom(highlighted);
    // A highlight and a note count as confirmed once their calls return, so a cut right afterwards
    // must not lose them.
    EXPECT_THAT(pageOf(*library->openBook("book"), "a"), HasSubstr(">new</a>"));
    startFrom(noted);
    EXPECT_EQ(library->openBook("book")->getBookMemoInBook().size(), 2);
}

TEST_F(Reliability, ADiskThatFillsAtAnyStepLeavesTheOldBookAndSaysWhy)
{
    sabotageEveryStep("FULL_AT", [](const Run& run, bool replaced) {
        // Success must be reported exactly when the new edition is in place, and the reason for
        // failure only when it is not.
        EXPECT_EQ(run.succeeded, replaced);
        EXPECT_EQ(run.complaint.contains(ImportResult(ImportError::CannotWrite).reason()), !replaced) << run.complaint;
    });
}

TEST_F(Reliability, AFirstImportKilledAtAnyStepLeavesABookOrNothing)
{
    const QString source = download("first.txt", "text");
    // There is no earlier edition to fall back on, so until the book appears the shelf must look
    // as though nothing had been imported. Each run before that must have been struck, or an
    // unharmed import would have left no book.
    for (int step = 1; !library->getColumnFromLocal("first.txt") && !HasFailure(); ++step) {
        expectUntouched();
        ASSERT_TRUE(importSabotaged(source, "KILL_AT", step).struck);
    }
    EXPECT_EQ(search(*library->openBook("first.txt"), "text").size(), 1);
}

TEST_F(Reliability, AnotherStartLeavesARunningImportAlone)
{
    MainDB db(BookPaths::databasePath(), "anonymous");
    // Stands for an import still at work. A start clears the work folder of killed imports, but
    // must leave this one's files alone.
    const Workshop workshop(db);
    ASSERT_TRUE(Files::write(workshop.incoming() + "/page", "text"));
    restart();
    EXPECT_TRUE(QFileInfo::exists(workshop.incoming() + "/page"));
}

TEST_F(Reliability, AFullDiskKeepsTheSourceAndTheOpenBook)
{
    const auto book = library->openBook("book");
    for (const QString& source :
         {download("book.epub", edition("new").bytes()), download("a.txt", kLongText), download("a.pdf", kLongText)}) {
        // Lasts for one round, so each source meets a full disk of its own and the final checks
        // run without one.
        const FullDisk disk(10'000);
        // Moving would remove the source on success; after a failure it must still be there.
        EXPECT_EQ(library->importLocalBook(source, {.by = ImportMode::Move}).error(), ImportError::CannotWrite);
        EXPECT_TRUE(QFileInfo::exists(source));
    }
    EXPECT_TRUE(book->isCurrent());
    expectUntouched();
}

TEST_F(Reliability, DamagedHostileAndEndlessArchivesAreRefusedWithAReason)
{
    const SampleEpub good = edition("new");
    // Replaces the entry of the same name, or adds one if there is none, and leaves the rest of
    // the good book as it is.
    const auto with = [&](Zip::Entry entry) {
        QList<Zip::Entry> entries = good.entries();
        entries.removeIf([&](const Zip::Entry& other) { return other.name == entry.name; });
        return Zip::pack(entries << entry);
    };
    const auto container = [&](const QByteArray& path) {
        return with({"META-INF/container.xml",
                     "<container><rootfiles><rootfile full-path='" + path + "'/></rootfiles></container>"});
    };
    // Each entity repeats the one below ten times: e0 has 2 characters, e1 has 20, and e12 would
    // have two million million. The file entity would read from a device that never ends. The
    // import must come back without expanding either.
    QByteArray laughs = "<!DOCTYPE package [<!ENTITY e0 'ha'><!ENTITY file SYSTEM 'file:///dev/zero'>";
    for (int level = 1; level <= 12; ++level)
        laughs += QString("<!ENTITY e%1 '%2'>").arg(level).arg(QString("&e%1;").arg(level - 1).repeated(10)).toUtf8();
    laughs += "]><package version='&e12;'><metadata><title>&file;&e12;</title></metadata></package>";

    // Changing the case of the media type keeps its length, so the archive's offsets still hold
    // and only the content is wrong. Entry names, a link and a package path that lead out of the
    // book's folder are refused as unsafe, while a page list doing so just leaves no pages. At 33
    // MiB, a single page is already too large.
    const std::pair<QByteArray, ImportError> cases[] = {
        {"no archive", ImportError::Damaged},
        {good.bytes().chopped(100), ImportError::Damaged},
        {good.bytes().replace("application/epub+zip", "application/EPUB+zip"), ImportError::Damaged},
        {with({"META-INF/container.xml", "<container"}), ImportError::Damaged},
        {with({"../../../neighbour/OEBPS/a.xhtml", "spoilt"}), ImportError::Unsafe},
        {with({BookPaths::getBooksDir() + "/neighbour/OEBPS/a.xhtml", "spoilt"}), ImportError::Unsafe},
        {with({.name = "OEBPS/a.xhtml", .content = "/etc/passwd", .link = true}), ImportError::Unsafe},
        {container("../../../neighbour/OEBPS/content.opf"), ImportError::Unsafe},
        {container("nowhere.opf"), ImportError::NoPages},
        {SampleEpub().list("a", "../../../../neighbour/OEBPS/a.xhtml").list("b", "missing.xhtml").bytes(),
         ImportError::NoPages},
        {with({"OEBPS/content.opf", laughs}), ImportError::NoPages},
        {with({"OEBPS/content.opf", QByteArray("<a>").repeated(100'000)}), ImportError::NoPages},
        {with({"zeros", QByteArray(64 << 20, '\0')}), ImportError::TooLarge},
        {with({"OEBPS/a.xhtml", QByteArray(33 << 20, 'a')}), ImportError::TooLarge},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        const QString source = download("book.epub", each.first);
        const ImportResult result = library->importLocalBook(source, {.by = ImportMode::Move});
        EXPECT_EQ(result.error(), each.second);
        EXPECT_NE(result.reason(), "");
        EXPECT_TRUE(QFileInfo::exists(source));
        // Checked after each archive, so that damage is traced to the case that did it.
        expectUntouched();
    }
}

} // namespace
