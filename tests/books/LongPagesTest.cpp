/*
 * Imports chapters far longer than a page should be and checks that they are cut into sections
 * without losing or repeating text. Counting hits of a marker that stands once in each line shows
 * whether every line survived, and entriesOf shows that the cuts add no entries to the contents.
 */
#include "LibraryTest.h"

namespace {

class LongPages : public LibraryTest {
protected:
    // A line has 105 bytes: 97 of text, as 灯 takes three and &lt; four, and 8 of markup. 3000 of
    // them make 315,000 bytes.
    static QByteArray paragraphs(int count) { return ("<p>灯&lt;" + QByteArray(90, 'x') + "</p>\n").repeated(count); }

    static qsizetype longestSection(const OpenBook& book)
    {
        qsizetype longest = 0;
        for (const Section& section : book.getBookCatalog().sections())
            longest = std::max(longest, book.pages()->getBookSectionHtml(section.id).value().size());
        return longest;
    }
};

TEST_F(LongPages, WhateverItsMarkupNoSectionIsLongAndNothingIsLost)
{
    const QByteArray line = "灯&lt;" + QByteArray(90, 'x');
    // The same text offers different places to cut: between paragraphs, inside nested blocks,
    // within a single table cell, between list items, at line breaks, at newlines, and at last
    // only at the ends of sentences.
    const QByteArray bodies[] = {
        paragraphs(3000),
        "<div><section><blockquote>" + paragraphs(3000) + "</blockquote></section></div>",
        "<table><tr><td>" + paragraphs(3000) + "</td></tr></table>",
        "<ol>" + ("<li>" + line + "</li>").repeated(3000) + "</ol>",
        (line + "<br/>").repeated(3000),
        "<pre>" + (line + '\n').repeated(3000) + "</pre>",
        "<p>" + (line + "。").repeated(3000) + "</p>",
    };
    for (const QByteArray& body : bodies) {
        SCOPED_TRACE(body.left(20).toStdString());
        const auto book = import(SampleEpub().chapter("one", body));
        EXPECT_LT(longestSection(*book), 80'000);
        // Each line must be found exactly once, and under the chapter's title even in later
        // pieces.
        EXPECT_EQ(search(*book, "灯<").filter("one: ").size(), 3000);
        EXPECT_THAT(entriesOf(*book), ElementsAre("one"));
    }
}

TEST_F(LongPages, EntriesStylesAndNotesStayWithTheirText)
{
    SampleEpub epub =
        SampleEpub().page("a", "a.xhtml",
                          "<div class='around'><p>first<sup><a href='#note'>1</a></sup></p>" + paragraphs(270) +
                              "<a id='b'/><h2>second</h2>" + paragraphs(500) + "<p id='c'>third</p>" + paragraphs(400) +
                              "<p><a id='note'/>the note</p></div>",
                          "<style>.around > p { color: red }</style>");
    epub.navPoints = SampleEpub::navPoint("a", "A", "a.xhtml") + SampleEpub::navPoint("b", "B", "a.xhtml#b") +
                     SampleEpub::navPoint("c", "C", "a.xhtml#c");
    import(epub);
    // The cuts have to be found again from what was stored, not from the memory of the import.
    restart();
    const auto book = library->openBook("book");

    EXPECT_THAT(entriesOf(*book), ElementsAre("A", "B", "C"));
    EXPECT_THAT(search(*book, "second"), ElementsAre("B: [second]"));
    EXPECT_THAT(search(*book, "third"), ElementsAre("C: [third]"));
    EXPECT_FALSE(book->pageMap().searchSectionOriginal("b")->sameSectionWithLast) << "the cut is at the heading";
    // The wrapping div is opened again in the later piece and the style comes with it, otherwise
    // the rule for its direct children would no longer match.
    EXPECT_THAT(pageOf(*book, "c"), testing::AllOf(HasSubstr(R"(class="around")"), HasSubstr("> p { color: red }"),
                                                   Not(HasSubstr("second"))));
    // The note stands at the end of the file, but the page with the link to it has it too, so the
    // link works there. Search still counts it once, at its own place.
    EXPECT_THAT(pageOf(*book, "a"), HasSubstr(R"(id="note">the note)"));
    EXPECT_THAT(search(*book, "the note"), ElementsAre("C: [the note]"));
}

} // namespace
