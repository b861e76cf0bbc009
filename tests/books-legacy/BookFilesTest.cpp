/*
 * Checks where a book's files are placed under the books folder, and that text and pages written
 * there are found again. The one test is a chain: later steps use files written by earlier ones,
 * and a user name set through CommInfo also changes the names built by the files object made
 * before it.
 */
#include "bookslegacy/plain/BookFiles.h"
#include "../books/LibraryTest.h"
#include "bookslegacy/plain/CommInfo.h"
#include "util/Md5.h"

TEST(BookFiles, AreNamedAsStoredOnesAreAndStayInTheirFolder)
{
    const QString books = BookPaths::getBooksDir();
    const QString id = Md5::encode("b");
    const QString user = Md5::encode("anonymous");
    const BookFiles files("b");
    EXPECT_FALSE(files.getCatalogLocalFilePath("OEBPS"));

    ASSERT_TRUE(BookFiles::writeStringToBookFile(books + "/trial/b/a.txt", "灯塔", "UTF-16LE"));
    const QString text = files.getSectionLocalFilePath("/", "a.txt").value_or("");
    EXPECT_EQ(BookFiles::stringWithContentsOfBookFile(text, "UTF-16LE"), "灯塔");
    // Neither character exists in ISO-8859-1, so the write has to report failure.
    EXPECT_FALSE(BookFiles::writeStringToBookFile(text, "灯塔", "ISO-8859-1"));
    EXPECT_EQ(files.getBookSectionHtmlFilePathForSave("OEBPS", "Text/1.htm"),
              books + "/trial/b/OEBPS/Text" + user + "-1.htm");
    EXPECT_EQ(files.getBookContainerPath(), books + '/' + id + ".roskbookcontainer");
    EXPECT_EQ(BookFiles("b", CatalogType::Preview).getBookEpubPath(), books + "/preview/" + id + ".epub");
    EXPECT_TRUE(QFile::exists(files.getSectionLocalFilePath({}, BookPaths::kPlaceholderPage, true).value_or("")));
    EXPECT_FALSE(files.getSectionLocalFilePath("OEBPS", "../../c/a.txt") || files.getCatalogLocalFilePath(".."));

    // While the user's copy is empty it is passed over for the plain name co3.htm; with one byte
    // in it, the copy is chosen.
    const QString copy = books + '/' + id + "/OPS/" + user + "-co3.htm";
    ASSERT_TRUE(Files::write(copy, ""));
    EXPECT_EQ(files.numberedPage(3), books + '/' + id + "/OPS/co3.htm");
    ASSERT_TRUE(Files::write(copy, "x"));
    EXPECT_EQ(files.numberedPage(3), copy);

    // The empty name is ignored, so "other" stays in force.
    CommInfo::setUsername("other");
    CommInfo::setUsername({});
    EXPECT_TRUE(files.numberedPageForSave(3).endsWith(Md5::encode("other") + "-co3.htm"));
    CommInfo::setUsername(BookPaths::kUser);
    EXPECT_EQ(CommInfo::getBookContentTempFilePath("b"), Paths::temporary(id) + '/' + id + ".zip");

    EXPECT_EQ(CommInfo::getCustomIntKey("big"), 0);
    // This value needs 41 bits and would be lost in a 32-bit int.
    CommInfo::setCustomIntKey("big", 1LL << 40);
    EXPECT_EQ(CommInfo::getCustomIntKey("big"), 1LL << 40);
    EXPECT_EQ(CommInfo::getCustomKey("big").typeId(), QMetaType::QString);
}
