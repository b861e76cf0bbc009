/*
 * Exercises PlainBook on a book imported into a library, checking results both through PlainBook
 * and through the library's opened books. What PlainBook stores, such as a reading place or a
 * catalog, has to show up on the library's side. Replacing the catalog makes an already opened
 * book out of date, so the tests open it again before reading its pages.
 */
#include "bookslegacy/plain/PlainBook.h"
#include "../books/LibraryTest.h"
#include "bookslegacy/plain/MediaType.h"

namespace {

class Plain : public LibraryTest {
protected:
    Plain()
    {
        SampleEpub epub{.metadata = "<meta name='cover' content='cover.png'/>", .files = {{"cover.png", "picture"}}};
        book = import(epub.chapter("a", kLongText).chapter("b", "<p>beta</p>"));
    }

    std::shared_ptr<OpenBook> book;
    // Initialised before the constructor body imports the book, so it has to find the book when
    // called, not when made.
    PlainBook plain{library->getBookMgr(), "book"};
};

} // namespace

TEST_F(Plain, ABooksFilesAreFoundAndChecked)
{
    EXPECT_TRUE(plain.IsBookExist() && plain.IsPlainBookExist());
    EXPECT_FALSE(plain.IsBookFromUserExist());
    importFile(download("notes.txt", "text"));
    EXPECT_TRUE(PlainBook(library->getBookMgr(), "notes.txt").IsBookFromUserExist());
    // The name ".." would lead to a folder that exists, yet it must not count as a book.
    EXPECT_FALSE(PlainBook(library->getBookMgr(), "..").IsBookExist());
    EXPECT_EQ(plain.getBookCoverData(), "picture");
    EXPECT_EQ(getFileType("Application/PDF"), int(BookFileType::Pdf));

    EXPECT_TRUE(plain.getBookSectionHtmlFilePathOriginal("b").value().endsWith("/book/OEBPS/b.xhtml"));
    EXPECT_TRUE(plain.IsSectionExist("b") && plain.DeleteSectionFile("b"));
    EXPECT_FALSE(plain.IsSectionExist("b") || plain.IsSectionExist("unknown"));
}

TEST_F(Plain, PlacesAreStoredAsTheyAreGiven)
{
    ASSERT_TRUE(plain.setBookReadInfoInPercent(0.5));
    EXPECT_EQ(plain.getBookReadProcessInPercent(), 0.5);
    ASSERT_TRUE(plain.setPlainReadInfo(BookReadInfo::readInfoWithChapterId({}, "b", -1, 0, 4)));
    EXPECT_EQ(book->getBookReadInfo(kPortrait).sectionId, sectionOf(*book, "b"));

    // Both marks stand at 0.25, one in the whole book and one within section b, so each lookup
    // must return its own.
    ASSERT_TRUE(plain.setBookmarkInPercent(0.25, "one", "noon") &&
                plain.setPlainMark({{{}, "b"}, {}, {}, {}, 0.25}, "two"));
    EXPECT_EQ(plain.getBookmarkInBookInPercent(0.25).value().timeString, "noon");
    EXPECT_EQ(plain.getPlainMarkByPercent("b", 0.25).value().indexId, "two");
    ASSERT_TRUE(plain.deletePlainMark("one"));
    EXPECT_EQ(plain.getPlainAllMarks().size(), 1u);
}

TEST_F(Plain, CatalogsAreReplacedAndCopiesDeletedOneByOne)
{
    EXPECT_EQ(plain.getNextSectionIdForThisPage(0, kPortrait), sectionOf(*book, "b"));
    EXPECT_FALSE(plain.getNextSectionIdForThisPage(1000, kPortrait));

    const BookCatalog parsed{.chapters = {{.sections = {{.id = "only", .localPath = "b.xhtml"}}}},
                             .localPath = "OEBPS"};
    // With true this catalog is refused and the opened book stays current; with false it is stored
    // and the opened book is outdated.
    EXPECT_FALSE(plain.setCatalogAndCombineWithCancelMark(parsed, true));
    EXPECT_TRUE(book->isCurrent());
    ASSERT_TRUE(plain.setCatalogAndCombineWithCancelMark(parsed, false));
    EXPECT_FALSE(book->isCurrent());
    EXPECT_THAT(pageOf(*library->openBook("book"), "only"), HasSubstr("beta"));

    PlainBook preview(library->getBookMgr(), "book", CatalogType::Preview);
    ASSERT_TRUE(preview.setPlainCatalog(plain.getPlainCatalog().value()));
    // A stored preview catalog alone is not enough to open the preview; its sections must be
    // combined first.
    EXPECT_FALSE(library->openBook("book", true));
    ASSERT_TRUE(preview.combineBookSections() && plain.setBookmarkInPercent(0, "kept", {}));
    EXPECT_TRUE(library->openBook("book", true));

    ASSERT_TRUE(preview.deleteBook());
    EXPECT_FALSE(library->openBook("book", true));
    // The mark "kept" belongs to the full book and outlives the preview.
    EXPECT_EQ(plain.getPlainAllMarks().size(), 1u);
    ASSERT_TRUE(plain.deleteBook());
    EXPECT_THAT(shelf(), IsEmpty());
}

TEST_F(Plain, ACatalogLeadsToNoFileOutsideItsBook)
{
    import(SampleEpub().chapter("a", "<p>private</p>"), "other");
    // The first pair climbs out through the file, the second through the folder. Both end at a
    // chapter that really exists in "other", so a refusal cannot come from a missing file.
    for (const auto& [folder, file] :
         {std::pair{"OEBPS", "../../other/OEBPS/a.xhtml"}, {"../other/OEBPS", "a.xhtml"}}) {
        const BookCatalog catalog{.chapters = {{.sections = {{.id = "a", .localPath = file}}}}, .localPath = folder};
        EXPECT_FALSE(plain.setPlainCatalog(catalog)) << folder;
        EXPECT_FALSE(plain.setCatalogAndCombineWithCancelMark(catalog, false)) << folder;
    }
    EXPECT_TRUE(book->isCurrent());
    // The folder "/" is accepted, even though the test writes no 1.html.
    EXPECT_TRUE(plain.setPlainCatalog({.chapters = {{.sections = {{.localPath = "1.html"}}}}, .localPath = "/"}));
}

TEST_F(Plain, ASectionWithoutAFileIsLookedForUnderItsNumber)
{
    const QString folder = BookPaths::getBookUncompressedPath("book").value();
    ASSERT_TRUE(Files::write(folder + "/OEBPS/3.htm", "<p>third</p>") &&
                Files::write(folder + "/OEBPS/ch7.htm", "<p>seventh</p>"));
    // Neither section names a file: number 3 of x leads to 3.htm and the chapter's number 7 to
    // ch7.htm. The page of x shows both texts.
    const BookCatalog parsed{.chapters = {{.indexId = 7, .sections = {{.id = "x", .indexId = 3}, {.id = "y"}}}},
                             .localPath = "OEBPS"};
    ASSERT_TRUE(plain.setCatalogAndCombineWithCancelMark(parsed, false));
    EXPECT_THAT(pageOf(*library->openBook("book"), "x"), testing::AllOf(HasSubstr("third"), HasSubstr("seventh")));
}
