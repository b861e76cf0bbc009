/*
 * Covers how files reach the shelf: a whole download folder through ItunesBookImporter, or single
 * files through importLocalBook with its modes and options. The tests write files with download,
 * import them, and then look at three things: the shelf, the library's folder and what is left at
 * the source. The importer is also run on a thread of its own, after which settle has to be called
 * before the announcements are checked.
 */
#include "LibraryTest.h"
#include "books/import/ItunesBookImporter.h"
#include "core/NotificationCenter.h"
#include "util/Notifications.h"

#include <QTemporaryDir>

#include <thread>

namespace {

class Import : public LibraryTest {
protected:
    const QByteArray epub = SampleEpub().chapter("a", "<p>a</p>").bytes();
    // The same folder that the fixture's download writes to.
    const QString folder = Paths::caches("download");
};

TEST_F(Import, ADownloadsFolderGoesOnlyWhenEveryBookInItIsOnTheShelf)
{
    int imported = 0;
    QStringList announced;
    const Lifetime observer;
    // Adding the bool counts only announcements that arrive on the main queue, although the import
    // runs on another thread.
    NotificationCenter::observe(observer, Notifications::kBookImported, [&] { imported += MainQueue::isCurrent(); });
    NotificationCenter::observe(observer, Notifications::kBookBeUploaded, [&](const Notification& notice) {
        announced.append(notice.userInfo["columnsArray"].toList().at(0).value<Column>().entryId);
    });
    ItunesBookImporter importer(*library);
    const auto importFolder = [&] {
        std::jthread([&] { importer.importBookInDir(folder); }).join();
        settle();
    };

    // The files that fail are of three kinds: a damaged archive, an empty text and an unsupported
    // type. The id of b.EPUB keeps its ending, because only .epub in lower case is cut off.
    download("a*'.epub", epub);
    download("b.EPUB", epub);
    download("broken.epub", "no archive");
    download("empty.txt", "");
    download("notes.rtf", "notes");
    importFolder();
    EXPECT_THAT(shelf(), ElementsAre("a*'", "b.EPUB"));
    EXPECT_EQ(announced, shelf());
    EXPECT_EQ(imported, 3);
    EXPECT_EQ(Files::read(BookPaths::getBooksDir() + "/a*'/a*'.epub"), epub);
    EXPECT_THAT(filesIn(folder).keys(), ElementsAre("broken.epub", "empty.txt", "notes.rtf"));

    download("broken.epub", epub);
    download("empty.txt", "text");
    importFolder();
    EXPECT_THAT(shelf(), ElementsAre("a*'", "b.EPUB", "broken", "empty.txt"));
    // The folder goes although notes.rtf was still in it: a file of an unsupported type does not
    // hold it back, a book that failed does.
    EXPECT_FALSE(QFileInfo::exists(folder));

    download("late.epub", epub);
    importer.cancel();
    importFolder();
    EXPECT_EQ(shelf().size(), 4);
}

TEST_F(Import, ADownloadThatIsStillGrowingWaitsForTheNextRun)
{
    download("done.epub", epub);
    download("growing.txt", "first half");
    // The callback rewrites the file during the run, so the importer sees it change and leaves it
    // where it is.
    ItunesBookImporter importer(*library, [] { download("growing.txt", "first half, second half"); });
    importer.importBookInDir(folder);
    EXPECT_THAT(shelf(), ElementsAre("done"));
    EXPECT_THAT(filesIn(folder).keys(), ElementsAre("growing.txt"));

    importer.importBookInDir(folder);
    ASSERT_THAT(shelf(), ElementsAre("done", "growing.txt"));
    // Two hits prove that the complete text was stored; the first half alone would give one.
    EXPECT_EQ(search(*library->openBook("growing.txt"), "half").size(), 2);
}

TEST_F(Import, DocumentsAreFiledUnderTheGivenEntry)
{
    const ImportOptions options{.column = {{.entryId = "42", .summary = "kept"}}, .displayName = "手册 1.pdf"};
    const QString source = download("a.pdf", "%PDF");
    ASSERT_TRUE(library->importLocalBook(source, options));
    restart();
    const Column entry = library->getColumnFromLocal("42").value();
    // The display name serves as both title and file name, while the summary given with the entry
    // is kept.
    EXPECT_EQ(entry.title + entry.bookFileName + entry.summary + entry.iconName(), "手册 1.pdf手册 1.pdfkepthome_pdf");
    EXPECT_TRUE(entry.isLocalColumn && entry.isBookColumn());
    // A document has a single section under the entry's own id, and its page is the file itself.
    EXPECT_EQ(pageOf(*library->openBook("42"), "42"), "%PDF");
    EXPECT_THAT(search(*library->openBook("42"), "PDF"), IsEmpty());
    EXPECT_TRUE(QFileInfo::exists(source));

    // A second import under a known id succeeds but keeps the stored file. Only Replace takes the
    // new content, which download has already written to the same source path.
    EXPECT_TRUE(library->importLocalBook(download("a.pdf", "%PDF 2"), options));
    EXPECT_EQ(pageOf(*library->openBook("42"), "42"), "%PDF");
    EXPECT_TRUE(library->importLocalBook(source, {.by = ImportMode::Replace, .column = options.column}));
    EXPECT_EQ(pageOf(*library->openBook("42"), "42"), "%PDF 2");
    EXPECT_FALSE(library->getColumnFromLocal("42")->isLocalColumn);
}

TEST_F(Import, NamesCannotLeadElsewhere)
{
    // Without .epub, the last three names are empty, "." and "..", which would lead to the books
    // folder itself or above it. The others are refused as names too.
    for (const QString name : {"preview.epub", "trial.epub", ".work.epub", ".epub", "..epub", "...epub"})
        EXPECT_EQ(library->importLocalBook(download(name, epub)).error(), ImportError::BadName) << name;
    const QString source = download("a.epub", epub);
    // The names hold a way up, a separator, a null character, and more characters than common file
    // systems allow in a name.
    for (const QString& name : {QString("../a"), QString("a/b"), QString("a") + QChar::Null, QString(300, 'a')}) {
        EXPECT_EQ(library->importLocalBook(source, {.column = {{.entryId = name}}}).error(), ImportError::BadName);
        EXPECT_EQ(library->importLocalBook(source, {.displayName = name}).error(), ImportError::BadName);
    }
    EXPECT_EQ(library->importLocalBook(folder + "/missing.txt").error(), ImportError::Unreadable);
    EXPECT_EQ(library->importLocalBook(download("a.rtf", "a")).error(), ImportError::UnsupportedType);
    EXPECT_THAT(shelf(), IsEmpty());
    EXPECT_THAT(filesIn(BookPaths::getBooksDir()), IsEmpty());
}

TEST_F(Import, MovingRemovesNothingButTheBookAndItsDownloadFolder)
{
    const QTemporaryDir usersFolder;
    for (const QString& place : {Paths::documents(), Paths::documents("words"), Paths::caches(), usersFolder.path()}) {
        ASSERT_TRUE(Files::write(place + "/a.epub", epub) && Files::write(place + "/notes.rtf", "notes"));
        // From the second place on, the book is already on the shelf, and its source is removed
        // all the same. The refused notes.rtf has to stay.
        EXPECT_TRUE(library->importLocalBook(place + "/a.epub", {.by = ImportMode::Move}));
        EXPECT_FALSE(library->importLocalBook(place + "/notes.rtf", {.by = ImportMode::Move}));
        EXPECT_THAT(filesIn(place).keys(), ElementsAre("notes.rtf")) << place;
        Files::remove(place + "/notes.rtf");
    }

    const auto before = filesIn(BookPaths::getBooksDir());
    // Source and destination are the same file here, so removing the source after the import would
    // destroy the book.
    ASSERT_TRUE(library->importLocalBook(BookPaths::getBooksDir() + "/a/a.epub", {.by = ImportMode::Move}));
    EXPECT_EQ(filesIn(BookPaths::getBooksDir()), before);
}

} // namespace
