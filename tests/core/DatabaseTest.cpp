/*
 * Checks that the database returns what was stored, undoes failed work completely, and survives
 * damaged files, full disks and leftover write-ahead logs. The fixture holds one table whose
 * column is unique, so that adding a value twice is an easy way to make a statement fail. Tests
 * close the database to have the next statement open the file again, and change or copy the file
 * in between. Files::takeDamageReports() tells whether a failure was taken for damage.
 */
#include "core/Database.h"

#include "core/Files.h"
#include "core/NotificationCenter.h"
#include "core/Paths.h"
#include "testsupport/FullDisk.h"
#include "testsupport/Waiting.h"

#include <thread>

namespace {

// The column has no declared type, so SQLite stores each value in the type it was given.
class DatabaseTest : public testing::Test {
protected:
    bool add(const QVariant& word) { return database.execute("INSERT INTO words VALUES (?)", {word}); }
    int count() { return database.value("SELECT count(*) FROM words").toInt(); }

    // Has to stand before `database`, which is initialised from it.
    const QString path = Paths::documents("words.db");
    Database database{path, "单词本", QString("CREATE TABLE IF NOT EXISTS words (word UNIQUE)")};
};

TEST_F(DatabaseTest, ValuesComeBackAsTheyWentIn)
{
    // The null string and the empty bytes must stay apart from the NULL at the end: the loop below
    // compares types as well as values.
    const QVariantList values = {"'); DROP TABLE words; --",
                                 QString(),
                                 QString("中😀") + QChar(0) + "b",
                                 QByteArray("\0\xff", 2),
                                 QByteArray(),
                                 qint64(1) << 60,
                                 0.1,
                                 QVariant()};
    for (const QVariant& value : values)
        ASSERT_TRUE(add(value));
    // Without the order SQLite may walk the index of the unique column and return the values
    // sorted.
    const auto rows = database.query("SELECT word FROM words ORDER BY rowid");
    ASSERT_EQ(rows.size(), values.size());
    for (qsizetype index = 0; index < values.size(); ++index) {
        // The column is found by name whatever the case of its letters.
        EXPECT_EQ(rows[index]["WORD"], values[index]);
        EXPECT_EQ(rows[index][0].typeId(), values[index].typeId());
    }
    EXPECT_FALSE(database.execute("INSERT INTO words VALUES (?)")) << "a cached statement must not reuse old values";
}

TEST_F(DatabaseTest, ATransactionIsAllOrNothingHoweverItFails)
{
    const std::function<bool()> failures[] = {
        [] { return false; },
        [&] { return add("a") || add("b") || true; },
        [&] { return !database.transaction([] { return false; }); },
    };
    for (const auto& failure : failures)
        EXPECT_FALSE(database.transaction([&] { return add("a") && failure(); }));
    // An exception undoes the work too and still reaches the caller.
    EXPECT_THROW(database.transaction([&] { return add("a") ? throw std::runtime_error("") : false; }),
                 std::runtime_error);
    EXPECT_EQ(count(), 0);

    std::vector<std::jthread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([&] {
            // Two transactions that overlapped would read the same count, and the unique column
            // would refuse the second. In turn they add 0 to 79.
            for (int round = 0; round < 20; ++round)
                EXPECT_TRUE(database.transaction([&] { return add(count()); }));
        });
    }
    // Destroying the threads joins them, so the count below sees their finished work.
    threads.clear();
    EXPECT_EQ(count(), 80);
}

TEST_F(DatabaseTest, ADamagedFileIsKeptAsideAndReportedOnce)
{
    // These bytes are no SQLite file, so the first statement has to move them aside and begin a
    // new one.
    Files::write(path, QByteArray(5000, 'x'));
    Lifetime shell;
    QStringList reports;
    NotificationCenter::observe(shell, Files::kDamageReported, [&] { reports += Files::takeDamageReports(); });
    EXPECT_TRUE(add("first"));
    EXPECT_EQ(Files::read(path + ".damaged"), QByteArray(5000, 'x'));

    // Damage behind an intact beginning shows only when it is read.
    database.close();
    QByteArray bytes = Files::read(path).value();
    // The first 4096 bytes, SQLite's usual first page with header and schema, stay intact, so that
    // opening succeeds.
    std::fill(bytes.begin() + 4096, bytes.end(), 'y');
    Files::write(path, bytes);
    // The call that meets the damage fails and its row is lost. The next one works in a fresh
    // file, which is why the count is 1.
    EXPECT_FALSE(database.transaction([&] { return add("second"); }));
    EXPECT_TRUE(add("third"));
    EXPECT_EQ(count(), 1);
    // The second damaged file gets a name of its own and leaves the first one in place.
    EXPECT_TRUE(Files::read(path + ".damaged-2") == bytes);

    settle();
    EXPECT_EQ(reports, QStringList{"单词本"});
}

TEST_F(DatabaseTest, AFullDiskLosesNothingAndIsNoDamage)
{
    ASSERT_TRUE(add("kept"));
    // With no room the first write fails. With 5000 bytes beyond the file's size writing can
    // begin, but the 100,000 bytes cannot fit.
    for (const rlim_t room : {rlim_t(0), rlim_t(Files::size(path) + 5000)}) {
        database.close();
        const FullDisk full(room);
        // The deletion comes before the write that fails, so "kept" is still there only if both
        // are undone.
        EXPECT_FALSE(database.transaction(
            [&] { return database.execute("DELETE FROM words") && add(QByteArray(100'000, 'x')); }));
        EXPECT_EQ(database.value("SELECT word FROM words"), "kept");
    }
    EXPECT_TRUE(add("later"));
    EXPECT_EQ(count(), 2);
    EXPECT_TRUE(Files::takeDamageReports().isEmpty());
}

TEST_F(DatabaseTest, AFileWithAWriteAheadLogOpensOnAFullDisk)
{
    ASSERT_TRUE(database.execute("PRAGMA journal_mode = WAL") && add("in the file"));
    database.close();
    // SQLite by itself removes the log when the last connection closes; here it must stay, with
    // nothing in it.
    EXPECT_EQ(Files::read(path + "-wal"), QByteArray()) << "a full disk may refuse to make it anew";

    // As a run that was killed leaves it, with its last word in the log only.
    ASSERT_TRUE(add("in the log"));
    const QString killed = Paths::documents("killed.db");
    // Both files are copied while the database is open, since closing it would move the last word
    // out of the log.
    ASSERT_TRUE(QFile::copy(path, killed) && QFile::copy(path + "-wal", killed + "-wal"));
    database.close();

    for (const QString& file : {path, killed}) {
        SCOPED_TRACE(file.toStdString());
        Database words(file, "单词本", Database::Prepare());
        const auto counted = [&] { return words.value("SELECT count(*) FROM words").toInt(); };
        for (int run = 0; run < 2; ++run) {
            // The disk is full before close(), so closing as well as opening again has to manage
            // without room.
            const FullDisk full;
            words.close();
            EXPECT_EQ(counted(), 2);
            EXPECT_FALSE(words.execute("DELETE FROM words"));
        }
        EXPECT_TRUE(words.execute("INSERT INTO words VALUES ('with room again')"));
        words.close();
        EXPECT_EQ(counted(), 3);
    }
    EXPECT_TRUE(Files::takeDamageReports().isEmpty());
}

TEST_F(DatabaseTest, EmptyingTheLogsMakesAFileWholeAndStopsNobody)
{
    const QString copy = Paths::documents("copy.db");
    // Copies the main file without its log, so it counts just the rows that have reached that
    // file.
    const auto countInCopy = [&] {
        Files::remove(copy);
        QFile::copy(path, copy);
        return Database(copy, {}, Database::Prepare()).value("SELECT count(*) FROM words").toInt();
    };
    ASSERT_TRUE(database.execute("PRAGMA journal_mode = WAL") && add("a"));
    EXPECT_EQ(countInCopy(), 0);
    testing::internal::CaptureStderr();
    EXPECT_TRUE(database.transaction([&] {
        // The transaction around it holds the database, so emptying has to give up quietly instead
        // of waiting for it.
        Database::emptyLogs();
        return add("b");
    }));
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << "being busy is no fault";
    EXPECT_EQ(countInCopy(), 0) << "without the writer's lock, SQLite before 3.51.3 can damage the file";
    Database::emptyLogs();
    EXPECT_EQ(countInCopy(), 2);
    EXPECT_EQ(Files::size(path + "-wal"), 0);
    EXPECT_TRUE(add("c"));
    EXPECT_EQ(count(), 3);
}

TEST_F(DatabaseTest, ALogWhoseFileIsEmptyOrGoneIsKept)
{
    ASSERT_TRUE(database.execute("PRAGMA journal_mode = WAL") && add("in the log"));
    // Read before closing, because close() empties the log.
    const QByteArray log = Files::read(path + "-wal").value();
    database.close();
    for (const bool isGone : {false, true}) {
        const QString lost = Paths::documents(isGone ? "gone.db" : "empty.db");
        Files::write(lost + "-wal", log);
        if (!isGone)
            Files::write(lost, {});
        Database words(lost, lost, "CREATE TABLE IF NOT EXISTS words (word)");
        EXPECT_TRUE(words.execute("INSERT INTO words VALUES ('new')"));
        // The log belongs to no file that could be read with it, so it is moved aside before the
        // new database starts a log under the same name.
        EXPECT_TRUE(Files::read(lost + ".damaged-wal") == log);
        EXPECT_EQ(Files::takeDamageReports(), QStringList{lost});
    }
}

} // namespace
