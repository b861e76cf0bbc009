/*
 * Checks that files survive what a program cannot prevent: a power cut after a confirmed write, a
 * write killed half-way, and a data folder with open permissions. PowerCut::now() gives the
 * contents that would be left if the power failed at that moment, keyed by the path within the
 * container. It is asked right after a call has reported success.
 */
#include "core/Files.h"

#include "core/Database.h"
#include "core/Paths.h"
#include "core/Zip.h"
#include "testsupport/PowerCut.h"
#include "testsupport/Waiting.h"

namespace {

TEST(Files, WhatIsConfirmedOutlastsAPowerCut)
{
    const PowerCut cut(Paths::container());
    // The folders are new as well, so their own entries have to be on the disk before write()
    // returns true.
    ASSERT_TRUE(Files::write(Paths::documents("new/folders/file"), "first"));
    EXPECT_EQ(cut.now()["Documents/new/folders/file"], "first");
    ASSERT_TRUE(Files::write(Paths::documents("new/folders/file"), "second"));
    EXPECT_EQ(cut.now()["Documents/new/folders/file"], "second");

    // Both archives go to the same folder, and the text, "of 2" or "of 300", tells which of them a
    // file came from.
    for (const int count : {2, 300}) {
        QList<Zip::Entry> entries;
        for (int number = 1; number <= count; ++number)
            entries.append({"deep/" + QString::number(number), "of " + QByteArray::number(count)});
        ASSERT_TRUE(Files::write(Paths::temporary("archive"), Zip::pack(entries)));
        ASSERT_EQ(Zip::unpack(Paths::temporary("archive"), Paths::library("packs/one")), Zip::Result::Done);
        EXPECT_EQ(cut.now()["Library/packs/one/deep/2"], "of " + QByteArray::number(count));
    }

    Database database(Paths::documents("more/notes.db"), {}, QString("CREATE TABLE IF NOT EXISTS notes (text)"));
    ASSERT_TRUE(database.execute("INSERT INTO notes VALUES ('kept')"));
    PowerCut::restore(cut.now(), Paths::temporary("after"));
    // No table is created here, so the row can come only from the restored files.
    Database after(Paths::temporary("after/Documents/more/notes.db"), {}, Database::Prepare());
    EXPECT_EQ(after.value("SELECT text FROM notes"), "kept");
}

TEST(Files, WhatAKilledWriteLeftGoesWithTheFile)
{
    const QDir folder(Paths::temporary("discarded"));
    // Just the name with six letters after "note." goes along with "note". Another ending, or a
    // longer name before the dot, belongs to a different file.
    for (const QString name : {"note", "note.TNUEaE", "note.old", "notebook.TNUEaE"})
        ASSERT_TRUE(Files::write(folder.filePath(name), "text"));
    Files::discard(folder.filePath("note"));
    EXPECT_EQ(folder.entryList(QDir::Files), QStringList({"note.old", "notebook.TNUEaE"}));
}

TEST(Paths, AContainerThatWasThereAlreadyIsClosedToOthers)
{
    const QString folder = Paths::temporary("restored from a backup");
    QDir().mkpath(folder);
    // Opens the existing folder to others first, so that setContainer() has something to take
    // away.
    QFile::setPermissions(folder, QFile::permissions(folder) | QFile::ReadOther | QFile::ExeOther | QFile::ExeGroup);
    Paths::setContainer(folder);
    EXPECT_FALSE(QFile::permissions(folder) & (QFile::ReadOther | QFile::ExeOther | QFile::ExeGroup));
}

} // namespace
