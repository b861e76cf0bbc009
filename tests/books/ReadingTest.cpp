/*
 * Exercises one imported book through paging, marks, re-import, deletion, previews and settings.
 * The fixture imports three chapters, looks up the two combined sections and measures them in
 * three layouts, so the page numbers expected further down follow from those measurements.
 * Positions go in as pages of a combined section and are kept as pages of the original section
 * inside it, which is why they survive new measurements and new editions. Tests that ask what was
 * really stored restart the library first, or read the database through a connection of their own.
 */
#include "LibraryTest.h"
#include "books/MSSettings.h"
#include "books/catalog/CatalogBuilder.h"
#include "books/model/KeyedArchive.h"
#include "core/PropertyList.h"
#include "core/UserDefaults.h"
#include "settings/Servers.h"
#include "util/Md5.h"

#include <thread>

namespace {

constexpr PageLayout kSmall{2, Orientation::Portrait};

/// Two combined sections: [a, a2, b] of 5 + 15 + 20 pages, half as many at the small size, and [c].
class Reading : public LibraryTest {
protected:
    void SetUp() override
    {
        // The nav point for a2 has to be added between chapters a and b, so that navigation keeps
        // the order of the text. It points into the middle of a.xhtml, which makes two original
        // sections out of one file. The chapters are added to `epub` itself, so tests can edit its
        // files and import it again as a later edition.
        epub.chapter("a", "<p>alpha</p><p id='two'>more</p>");
        epub.navPoints += SampleEpub::navPoint("a2", "a2", "a.xhtml#two");
        book = import(epub.chapter("b", "<p>beta</p>" + kLongText).chapter("c", "<p>gamma</p>"));
        first = sectionOf(*book, "a");
        second = sectionOf(*book, "c");
        measure();
    }

    void measure()
    {
        // The list holds the first page of each original section within the combined one, and the
        // last section runs to the total. In portrait that gives a pages 0 to 4, a2 pages 5 to 19
        // and b pages 20 to 39.
        book->calibratePage(first, 40, {0, 5, 20}, kPortrait);
        book->calibratePage(first, 20, {0, 2, 10}, kSmall);
        book->calibratePage(first, 29, {0, 5, 15}, kLandscape);
    }

    void reopen()
    {
        // The open book is let go before the restart, so the one opened afterwards must come from
        // storage. The ids in `first` and `second` stay valid, because the edition has not
        // changed.
        book.reset();
        restart();
        book = library->openBook("book");
    }

    // The range is the first page, counted through the whole book, and the number of pages. The id
    // must exist, since the search result is dereferenced unchecked.
    PageRange pagesOf(const QString& originalId, PageLayout layout = kPortrait) const
    {
        return book->pageMap().searchSectionOriginal(originalId)->pages(layout);
    }

    // The page counts from the start of the combined section, not of the book: page 21 of `first`
    // is the second page of b, and page 0 of `second` is page 40 of the book.
    static BookPosition at(const QString& sectionId, int page)
    {
        return {.sectionId = sectionId, .portraitPage = page, .fontSize = 4};
    }

    // Keeps the order in which the book returns its bookmarks, so comparing with ElementsAre also
    // checks the sorting.
    QStringList bookmarks(PageLayout layout) const
    {
        QStringList list;
        for (const Bookmark& mark : book->getBookmarkInBook(layout))
            list.append(QString("%1 in %2 at %3").arg(mark.indexId, mark.title).arg(mark.page(layout.orientation)));
        return list;
    }

    SampleEpub epub;
    std::shared_ptr<OpenBook> book;
    QString first;
    QString second;
};

TEST_F(Reading, MeasuredPagesRenumberBothCatalogsAndTheLastCountIsStored)
{
    // Landscape was measured as 29 pages with b starting at 15, which would leave b 14. It gets
    // 15, because the total is rounded up to 30 to fill the last screen of two pages.
    EXPECT_EQ(pagesOf("b", kLandscape), (PageRange{15, 15}));
    // False comes back for a measurement equal to the current one, for two starts where there are
    // three sections, and for a single page shared by all three.
    EXPECT_FALSE(book->calibratePage(first, 40, {0, 5, 20}, kPortrait));
    EXPECT_FALSE(book->calibratePage(first, 9, {0, 5}, kPortrait));
    EXPECT_FALSE(book->calibratePage(first, 1, {0, 0, 0}, kPortrait));
    // Each round differs from the one before and so counts as a change. Only the last, 2 pages
    // starting at {0, 0, 1}, may be found after reopening.
    for (int count = 100; count >= 2; --count)
        EXPECT_TRUE(book->calibratePage(first, count, {0, 0, 1}, kPortrait));

    reopen();
    // a and a2 both start on page 0, so a is left with no page and a2 owns it. c was not measured
    // and counts as one page after the two of `first`, which makes three in all and page 3 past
    // the end.
    EXPECT_EQ(pagesOf("a"), (PageRange{0, 0}));
    EXPECT_EQ(pagesOf("a2"), (PageRange{0, 1}));
    EXPECT_EQ(pagesOf("c"), (PageRange{2, 1}));
    EXPECT_EQ(book->pageMap().searchSectionWithPage(2, kPortrait)->section->id, second);
    EXPECT_EQ(book->getBookCatalog().pageCount(kPortrait), 3);
    EXPECT_FALSE(book->pageMap().searchSectionWithPage(3, kPortrait));
}

TEST_F(Reading, APageKeepsItsPlaceInItsSectionAcrossLayouts)
{
    // A page keeps its relative place within its original section. Portrait 30 is offset 10 of b's
    // 20 pages and becomes offset 5 of 10, small page 15; a section's last page stays its last, as
    // 19 to 39 shows. Landscape pages count as screens of two: page 14 still belongs to a2, but
    // shares its screen with 15, where b starts, and so leads to b's first portrait page, 20.
    const struct {
        PageLayout from;
        int page;
        PageLayout to;
        int expected;
    } cases[] = {
        {kPortrait, 30, kSmall, 15},  {kPortrait, 20, kSmall, 10},    {kPortrait, 19, kSmall, 9},
        {kSmall, 19, kPortrait, 39},  {kPortrait, 40, kSmall, 20},    {kLandscape, 14, kPortrait, 20},
        {kLandscape, 28, kSmall, 19}, {kLandscape, 8, kPortrait, 11},
    };
    for (const auto& each : cases)
        EXPECT_EQ(book->pageMap().calculatePageMapping(each.page, each.from, each.to), each.expected) << &each - cases;
}

TEST_F(Reading, ThePositionFollowsItsText)
{
    // With nothing saved yet, reading starts on the first page of the first section.
    EXPECT_EQ(book->getBookReadInfo(kPortrait).sectionId, first);
    EXPECT_EQ(book->getBookReadInfo(kPortrait).portraitPage, 0);

    ASSERT_TRUE(book->saveBookReadInfo({at(first, 30), 0.75}));
    reopen();
    EXPECT_EQ(book->getBookReadInfo(kPortrait).portraitPage, 30);
    EXPECT_EQ(book->getBookReadInfo(kPortrait).percent, 0.75);
    // Page 30 is offset 10 in b, which comes to 10 + 5 in the small layout and 15 + 7 in
    // landscape. Only the page of the requested orientation is filled in; the other is -1.
    EXPECT_EQ(book->getBookReadInfo(kSmall).portraitPage, 15);
    EXPECT_EQ(book->getBookReadInfo(kLandscape).landscapePage, 22);
    EXPECT_EQ(book->getBookReadInfo(kLandscape).portraitPage, -1);

    // b now starts at page 2 and has 23 pages. The stored offset of 10 is kept as it is, giving
    // 12.
    book->calibratePage(first, 25, {0, 1, 2}, kPortrait);
    EXPECT_EQ(book->getBookReadInfo(kPortrait).portraitPage, 12);
    // b shrinks to pages 2 to 4, so offset 10 is held back to its last page instead of running
    // into c.
    book->calibratePage(first, 5, {0, 1, 2}, kPortrait);
    EXPECT_EQ(book->getBookReadInfo(kPortrait).sectionId, first);
    EXPECT_EQ(book->getBookReadInfo(kPortrait).portraitPage, 4);
}

TEST_F(Reading, BookmarksAreSortedTitledAndDeletedByScreen)
{
    // Added out of reading order on purpose. The quote and the asterisk must come through the
    // database unchanged, and the mark in the unknown section is stored without an error but not
    // listed.
    const Bookmark marks[] = {
        {at(second, 0), "it's *"}, {at(first, 30), "late"}, {at(first, 5), "early"}, {at("gone", 1), "lost"}};
    for (const Bookmark& mark : marks)
        ASSERT_TRUE(book->setBookmark(mark));
    EXPECT_THAT(bookmarks(kSmall), ElementsAre("early in a2 at 2", "late in b at 15", "it's * in c at 0"));

    // Landscape page 6 is on the screen after the bookmark at 5, so nothing is removed, yet the
    // call still succeeds.
    EXPECT_TRUE(book->deleteBookmark(first, 6, kLandscape));
    EXPECT_TRUE(book->deleteBookmark(second, 0, kSmall));
    EXPECT_THAT(bookmarks(kLandscape), ElementsAre("early in a2 at 5", "late in b at 22"));
    // Pages 4 and 5 share a landscape screen, so this call does remove the bookmark at 5.
    EXPECT_TRUE(book->deleteBookmark(first, 4, kLandscape));
    EXPECT_THAT(bookmarks(kPortrait), ElementsAre("late in b at 30"));
}

TEST_F(Reading, NotesAreReplacedByIdAndListedBySection)
{
    // The first and last notes share an id, so the later one replaces the earlier. The note in the
    // unknown section is accepted but left out of the book's list, which leaves two.
    for (const BookMemo& memo :
         {BookMemo{{.sectionId = first}, kTag, "", "old"}, BookMemo{{.sectionId = "gone"}, "x"},
          BookMemo{{.sectionId = second}, "y"}, BookMemo{{.sectionId = first}, kTag, "", "新😀", 3}})
        ASSERT_TRUE(book->setBookMemo(memo));
    reopen();
    EXPECT_EQ(book->getBookMemoInBook().size(), 2);
    // The note was saved without a chapter; the chapter id expected here is filled in from the
    // catalog.
    const BookMemo expected{
        {.chapterId = book->getBookCatalog().chapters[0].id, .sectionId = first}, kTag, "", "新😀", 3};
    EXPECT_THAT(book->getBookMemoInSection(first), ElementsAre(expected));
    EXPECT_TRUE(book->deleteBookMemo(kTag));
    EXPECT_FALSE(book->isBookMemoExist(kTag));
    EXPECT_TRUE(book->isBookMemoExist("y"));
}

TEST_F(Reading, ANewEditionShowsItsTextAndKeepsTheMarksOnWhatIsUnchanged)
{
    ASSERT_TRUE(highlight(*book, "b", "beta") && book->setBookMemo({{.sectionId = first}, kTag, "", "note"}) &&
                book->saveBookReadInfo({at(first, 21)}));
    const std::string highlighted = pageOf(*book, "b");
    // Page c is read before the text changes, so a page carried over from the first edition would
    // show up below as the old word.
    EXPECT_THAT(pageOf(*book, "c"), HasSubstr("gamma"));
    EXPECT_EQ(pageOf(*import(epub), "b"), highlighted);

    // Chapter a changes while b, in the same combined section, does not. The page must show the
    // new text of a and still carry the highlight and note on b.
    epub.files["a.xhtml"].replace("alpha", "ALPHA");
    epub.files["c.xhtml"].replace("gamma", "GAMMA");
    const auto edition = import(epub);
    EXPECT_THAT(pageOf(*edition, "c"), HasSubstr("GAMMA"));
    EXPECT_THAT(pageOf(*edition, "b"), testing::AllOf(HasSubstr("ALPHA"), HasSubstr(std::string("href=\"") + kTag)));
    EXPECT_EQ(edition->getBookMemoInSection(sectionOf(*edition, "b")).size(), 1);
    const BookReadInfo place = edition->getBookReadInfo(kPortrait);
    const auto original =
        edition->pageMap().getOriginalSectionFromMappingSection(place.sectionId, place.portraitPage, kPortrait);
    // Page 21 of `first` was offset 1 in b, and that is where the reader must land in the new
    // edition.
    EXPECT_EQ(original.value().section->id, "b");
    EXPECT_EQ(original->page, 1);

    // Whoever still has the first edition open cannot spoil the new one.
    EXPECT_FALSE(book->isCurrent());
    EXPECT_FALSE(book->pages()->saveBookSectionHtml(first, "stale"));
    // True only means that the old book changed its own page numbers; the stored catalog checked
    // below must still be that of the new edition.
    EXPECT_TRUE(book->calibratePage(first, 7, {0, 1, 2}, kPortrait));
    settle();
    EXPECT_EQ(MainDB(BookPaths::databasePath(), "anonymous").catalogsOfBook("book", CatalogType::Full)->combined,
              edition->getBookCatalog());
}

TEST_F(Reading, AHighlightIsFoundAgainInAChapterThatWasRewritten)
{
    // The words around a highlight are what identifies it. The first case has three whales, and
    // only the one between `lead` and `tail` is right; the third finds the highlight although the
    // marked words themselves were changed. A highlight crossing tags is split into pieces, and
    // without any familiar surroundings it is dropped.
    const QByteArray lead = "It was a dark and stormy night, and the ", tail = " swam on towards the open sea.";
    const struct {
        const char* marked;
        QByteArray revised;
        /// With brackets in place of the highlight's pieces.
        QByteArray expected;
    } cases[] = {
        {"whale", "A whale, a whale! " + lead + "whale" + tail, "A whale, a whale! " + lead + "[whale]" + tail},
        {"whale", lead + "whale sank.", lead + "[whale] sank."},
        {"great whale", lead + "grey whale" + tail, lead + "[grey whale]" + tail},
        {"old grey whale", lead + "old <i>grey</i> whale" + tail, "[old ]<i>[grey]</i>[ whale] swam"},
        {"whale", lead + "<a href=\"http://sea/\">whale</a>" + tail, "sea/\">[whale]</a> swam"},
        {"鲸😀 &amp; calf", "&lt;" + lead + "鲸😀\n&amp; calf" + tail, "the [鲸😀\n&amp; calf] swam"},
        {"whale", "Nothing is left of the whale.", "of the whale."},
    };
    for (const auto& [marked, revised, expected] : cases) {
        SCOPED_TRACE(revised.toStdString());
        // Deleting the book first clears the marks of the previous case, so `hasMarks` starts out
        // false.
        library->getBookMgr().deleteBook("book");
        const auto former = import(SampleEpub().chapter("a", "<p>" + lead + marked + tail + "</p>"));
        EXPECT_FALSE(library->getBookMgr().hasMarks("book"));
        ASSERT_TRUE(highlight(*former, "a", marked));
        EXPECT_TRUE(library->getBookMgr().hasMarks("book"));
        ASSERT_TRUE(former->setBookMemo({{.sectionId = sectionOf(*former, "a")}, kTag, "", "note"}));

        // The text moves from chapter a to chapter b behind a new preface, so looking only in the
        // old chapter would not find it.
        const auto edition = import(SampleEpub().chapter("a", "<p>Preface</p>").chapter("b", "<p>" + revised + "</p>"));
        // Inside an existing link a piece is a mark element, since links cannot be nested. The
        // back reference makes the closing tag match the opening one.
        const QRegularExpression piece("<(a|mark) [^>]*data-highlight[^>]*f9e199[^>]*>([^<]*)</\\1>");
        const QString page = QString::fromStdString(pageOf(*edition, "b"));
        EXPECT_THAT(QString(page).replace(piece, "[\\2]").toStdString(), HasSubstr(expected.toStdString()));
        const int found = expected.contains('[');
        // The id appears once even when the highlight has three pieces, as in the case with the
        // italic word.
        EXPECT_EQ(page.count(QString(" id=\"") + kTag), found);
        EXPECT_EQ(edition->getBookMemoInSection(sectionOf(*edition, "b")).size(), found);
    }
}

TEST_F(Reading, AnOpenBookOutlastsImportsAndSearchesOnOtherThreads)
{
    std::jthread importer([&] {
        for (const QString id : {"one", "two", "three"})
            import(epub, id);
    });
    // The thread gets its own copies of the pages pointer and the section id, so it shares no
    // fixture members with the loop below.
    std::jthread searcher([pages = book->pages(), section = first] {
        for (int round = 0; round < 20; ++round) {
            EXPECT_EQ(pages->searchInChapterOrSection(section, "beta").size(), 1);
            EXPECT_TRUE(pages->getBookSectionHtmlFilePath(section));
        }
    });
    for (int count = 50; count < 100; ++count)
        book->calibratePage(first, count, {0, 5, 20}, kPortrait);
    // The three books must be there before they are opened below. The searcher is joined when it
    // goes out of scope, still inside the test.
    importer.join();
    EXPECT_EQ(library->openBook("book"), book);

    // Nobody but the library holds this book, and opening two others is enough to make it let go,
    // whereas "book" stayed the same object because the fixture holds it.
    const std::weak_ptr<OpenBook> oldest = library->openBook("one");
    EXPECT_TRUE(library->openBook("two") && library->openBook("three"));
    EXPECT_TRUE(oldest.expired());
}

TEST_F(Reading, ADeletedBookLeavesNothingAndStaysDeleted)
{
    import(epub, "book_deleting");
    // The neighbour's id begins with the deleted book's id, so removal by prefix would take it
    // along.
    const auto neighbour = filesIn(BookPaths::getBooksDir() + "/book_deleting");
    ASSERT_TRUE(book->setBookmark({at(first, 1), "m"}) && book->setBookMemo({{}, "n"}) &&
                book->saveBookReadInfo({at(first, 1)}));
    ASSERT_TRUE(library->getBookMgr().deleteBook("book"));

    // The book object outlives the deletion, but nothing done through it may bring rows or files
    // back, including the page count stored late.
    EXPECT_FALSE(book->saveBookReadInfo({at(first, 2)}));
    EXPECT_FALSE(book->pages()->getBookSectionHtmlFilePath(first));
    book->calibratePage(first, 7, {0, 1, 2}, kPortrait);
    settle();
    EXPECT_EQ(library->openBook("book"), nullptr);
    EXPECT_THAT(shelf(), ElementsAre("book_deleting"));
    EXPECT_EQ(filesIn(BookPaths::getBooksDir()).size(), neighbour.size());

    ASSERT_TRUE(library->getBookMgr().deleteBook("book_deleting"));
    Database database(BookPaths::databasePath(), {}, Database::Prepare());
    // Reading the names from the database covers every table there is, and the expected number
    // keeps the loop from passing on an empty list.
    const auto tables = database.query("select name from sqlite_master where type = 'table'");
    EXPECT_EQ(tables.size(), 7);
    for (const Database::Row& table : tables)
        EXPECT_EQ(database.value("select count(*) from " + table.text(0)), 0) << table.text(0);
}

TEST_F(Reading, PreviewsAndTrialsKeepTheirOwnHighlights)
{
    MainDB db(BookPaths::databasePath(), "anonymous");
    for (const CatalogType type : {CatalogType::Preview, CatalogType::Trial}) {
        const QString folder = *BookPaths::getBookUncompressedPath("sample", type);
        ASSERT_TRUE(Files::write(folder + "/a.html", "<p>alpha</p>"));
        const BookCatalog parsed{
            .chapters = {{.sections = {{.id = "a", .localPath = "a.html"}, {.id = "b", .localPath = "b.html"}}}}};
        BookCatalog original = CatalogBuilder::prepareCatalog(parsed, folder, type);
        const BookCatalog combined = CatalogBuilder::combineBookSections(original, type);
        ASSERT_TRUE(db.insertCatalogs("sample", type, {original, combined}));

        const auto copy = library->openBook("sample", type == CatalogType::Preview);
        // The same two sections make one page as a preview and two as a trial.
        EXPECT_EQ(copy->getBookCatalog().pageCount(kPortrait), type == CatalogType::Preview ? 1 : 2);
        // In the second round the preview under the same id is already highlighted, so a tag here
        // would mean that the two share their marks.
        EXPECT_THAT(pageOf(*copy, "a"), Not(HasSubstr(kTag)));
        EXPECT_TRUE(highlight(*copy, "a", "alpha"));
        EXPECT_THAT(pageOf(*copy, "a"), HasSubstr(kTag));
    }
    EXPECT_EQ(library->openBook("book", true), nullptr);

    const auto all = filesIn(BookPaths::getBooksDir());
    // Joined to the books folder, such ids would lead to a folder holding other books, to a
    // parent, or into another kind's folder. Each must be refused with no file touched.
    for (const QString id : {"preview", "trial", "", ".", "..", "trial/sample", "book/"})
        EXPECT_FALSE(library->getBookMgr().deleteBook(id)) << id;
    EXPECT_EQ(filesIn(BookPaths::getBooksDir()), all);

    // Another user's copy stays, less this user's highlights.
    ASSERT_TRUE(MainDB(BookPaths::databasePath(), "other").insertCatalogs("sample", CatalogType::Trial, {}));
    EXPECT_TRUE(library->getBookMgr().deleteBook("sample"));
    EXPECT_THAT(filesIn(BookPaths::getBooksDir(CatalogType::Preview)), IsEmpty());
    EXPECT_THAT(
        filesIn(BookPaths::getBooksDir(CatalogType::Trial)).keys(),
        ElementsAre("sample/a.html", testing::Truly([](const QString& name) { return name.startsWith("sample/co"); })));
}

TEST_F(Reading, OlderTablesGainColumnsAndDamagedRowsAreSkipped)
{
    ASSERT_TRUE(book->setBookmark({at(first, 1), "kept"}) && book->setBookmark({at(first, 2), "damaged"}));
    Database database(BookPaths::databasePath(), {}, Database::Prepare());
    // Dropping the column imitates a table from before it existed, and cutting the archive to 60
    // bytes makes it unreadable. The next start must add the column, or saving the new bookmark
    // would fail.
    ASSERT_TRUE(database.executeScript("alter table subscription_book_bookmark_table drop percent;"
                                       "update subscription_book_bookmark_table set bookmark_data = "
                                       "substr(bookmark_data, 1, 60) where index_id = 'damaged'"));
    database.close();
    reopen();
    ASSERT_TRUE(book->setBookmark({at(first, 23), "new", "", "", 0.1234567f}));
    EXPECT_THAT(bookmarks(kPortrait), ElementsAre("kept in a at 1", "new in b at 23"));

    const auto row = database.query("select * from subscription_book_bookmark_table where index_id = 'new'").at(0);
    EXPECT_EQ(row.text("pk"), Md5::encode("booknew0anonymous"));
    // Cut to six decimals, not rounded, which would give 0.123457.
    EXPECT_EQ(row.real("percent"), 0.123456);
    const QVariantMap stored = PropertyList::parse(row.bytes("bookmark_data")).toMap();
    EXPECT_EQ(stored["$class"], "Bookmark");
    // Page 23 of the combined section is stored as page 3 of b, since b starts at 20.
    EXPECT_EQ(stored["sectionId"], "b");
    EXPECT_EQ(stored["portraitPage"], 3);
    EXPECT_EQ(stored["isOriginalSection"], true);
    // An archive names its class, so a bookmark does not decode as a note.
    EXPECT_FALSE(KeyedArchive::decode<BookMemo>(row.bytes("bookmark_data")));
}

TEST(ReaderSettings, ReadingStoresTheDefault)
{
    // Asking comes first because it is the getter that writes the default to the user defaults.
    EXPECT_EQ(MSSettings::valueForBookFontSize(), 4);
    EXPECT_EQ(UserDefaults::standard().integer("K_BOOKFONT_SIZE"), 4);
    MSSettings::setValueForSkinName("Night");
    EXPECT_EQ(MSSettings::valueForSkinName(), "Night");
    MSSettings::setValueForSkinName({});
    EXPECT_EQ(MSSettings::valueForSkinName(), "Default");
}

TEST(SearchLink, KeywordsCannotAddParameters)
{
    ASSERT_TRUE(Servers::setAddress(Server::Reading, "books.example.org"));
    // The ampersand in the keywords becomes %26 and so stays part of the search instead of
    // starting a parameter.
    EXPECT_EQ(DataEngine::getSearchEngineUrlWithKeywords("a b&塔", DataEngine::SearchEngine::BaiduBaike).toEncoded(),
              "https://books.example.org/html/search.atom?search=a+b%26%E5%A1%94&from=baidubaike");
}

} // namespace
