/*
 * Sends shelf and catalog records through the archive format and checks that no key is lost and
 * that attached user data stays out.
 */
#include "ArchiveCheck.h"
#include "books/model/Column.h"

TEST(Records, AnArchiveKeepsEveryKey)
{
    const QVariantMap entry = throughArchive<Column>();
    // The counts are exact, so adding or removing an archived field means changing them here.
    EXPECT_EQ(keyCount(entry), 24);
    EXPECT_EQ(keyCount(entry["author"]), 8);
    EXPECT_EQ(keyCount(entry["roskEntryStatus"]), 5);
    EXPECT_EQ(keyCount(entry["roskBook"]), 23);
    EXPECT_EQ(keyCount(entry["catalogLink"]), 22);
    EXPECT_THAT(entry["catalogLink"].toMap().keys(), testing::IsSupersetOf({"titleshow", "needtrim"}));

    const QVariantMap catalog = throughArchive<BookCatalog>();
    const QVariantMap chapter = catalog["chapters"].toList().value(0).toMap();
    EXPECT_EQ(keyCount(catalog), 9);
    EXPECT_EQ(keyCount(chapter), 9);
    EXPECT_EQ(keyCount(chapter["sections"].toList().value(0)), 20);
}

TEST(Records, AShelfEntryIsCopiedWithoutWhatIsAttached)
{
    Column entry{{.entryId = "42", .title = "灯塔\n看守人", .author = {"林海"}}, 7, true};
    entry.setUserData("seen", 3);
    // A value without a key is ignored.
    entry.setUserData({}, 4);
    EXPECT_EQ(entry.userData, (QVariantMap{{"seen", 3}}));
    // The copy must equal an encoded and decoded entry, so neither carries the user data.
    EXPECT_TRUE(entry.archivedCopy() == KeyedArchive::decode<Column>(KeyedArchive::encode(entry)));
    // Setting an invalid value removes the key.
    entry.setUserData("seen", {});
    EXPECT_FALSE(entry.getUserData("seen").isValid());
}
