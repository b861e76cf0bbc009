/*
 * Gives the book tests a library in an optional and the helpers to fill and question it. A test
 * writes a file with download or packs a SampleEpub, import puts it on the shelf and opens it, and
 * the helpers turn contents, hits and folders into plain lists that can be compared at a glance.
 * Failures in import, or in finding a section or its page, are thrown, so a test stops there.
 * Section ids passed to the helpers are original ones; sectionOf maps them to the combined section
 * that has the page.
 */
#pragma once

#include "books/BookPaths.h"
#include "books/DataEngine.h"
#include "core/Files.h"
#include "core/Paths.h"
#include "samplebooks/SampleEpub.h"
#include "testsupport/Waiting.h"

#include <QDirIterator>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

inline constexpr PageLayout kPortrait{4, Orientation::Portrait};
inline constexpr PageLayout kLandscape{4, Orientation::Landscape};

/// Long enough for its page to close a combined section.
inline const QByteArray kLongText = QByteArray("<p>0123456789012345678901234567890123456789012</p>").repeated(700);

class LibraryTest : public testing::Test {
protected:
    static constexpr char kTag[] = "rsok:highlight;2015-01-02 10:20:30";

    /// As after a new start of the app.
    void restart()
    {
        // The old engine has to be gone before a new one starts, so that only stored data is seen
        // afterwards.
        library.reset();
        library.emplace();
    }

    // Overwrites a file of the same name, which tests use to let a download change.
    static QString download(const QString& name, const QByteArray& content)
    {
        const QString path = Paths::caches("download/" + name);
        EXPECT_TRUE(Files::write(path, content));
        return path;
    }

    std::shared_ptr<OpenBook> importFile(const QString& path)
    {
        const ImportResult result = library->importLocalBook(path);
        if (!result)
            throw std::runtime_error(result.reason().toStdString());
        return library->openBook(result.column().entryId);
    }

    // The id becomes the file name, and from that the entry id on the shelf.
    std::shared_ptr<OpenBook> import(const SampleEpub& epub, const QString& bookId = "book")
    {
        return importFile(download(bookId + ".epub", epub.bytes()));
    }

    /// The combined section that holds an original one.
    static QString sectionOf(const OpenBook& book, const QString& originalId)
    {
        const Section* original = book.pageMap().searchSectionOriginal(originalId);
        return original ? original->mappingId : throw std::runtime_error("no section " + originalId.toStdString());
    }

    static std::string pageOf(const OpenBook& book, const QString& originalId)
    {
        // Asking for the path has the page built if need be; without a path, value throws.
        const auto path = book.pages()->getBookSectionHtmlFilePath(sectionOf(book, originalId));
        return Files::read(path.value()).value().toStdString();
    }

    /// Wraps `text` as the reader's script does, and saves the page.
    static bool highlight(const OpenBook& book, const QString& originalId, const QString& text)
    {
        // Both arguments are filled in by one call, so a %1 inside the text would not be replaced
        // again.
        const QString mark = QString(R"(<a id="%1" href="%1" style="background:#f9e199">%2</a>)").arg(kTag, text);
        // Every occurrence in the HTML is wrapped, so the text should be unique there and written
        // as in the source, with its escapes.
        return book.pages()->saveBookSectionHtml(sectionOf(book, originalId),
                                                 QString::fromStdString(pageOf(book, originalId)).replace(text, mark));
    }

    /// One line a section: its depth as dashes, its title, its file and its anchor.
    static QStringList contentsOf(const OpenBook& book)
    {
        QStringList lines;
        for (const Section& section : book.getBookCatalogOriginal().sections()) {
            // A child of a top entry named S in a.xhtml gives "-S|a.xhtml#s", and a section
            // without a title starts with the bar.
            lines.append(QString(section.type - Section::kTopLevel, '-') + section.title + '|' +
                         section.originalLocalPath + (section.anchor.isEmpty() ? "" : '#' + section.anchor));
        }
        return lines;
    }

    /// The titles that the table of contents shows.
    static QStringList entriesOf(const OpenBook& book)
    {
        QStringList titles;
        for (const Section& section : book.getBookCatalogOriginal().sections()) {
            // Further pieces of a section that was cut for its length are left out.
            if (!section.continuesLast)
                titles.append(section.title);
        }
        return titles;
    }

    /// "title: before[keyword]after" for every hit in the book.
    static QStringList search(const OpenBook& book, const QString& keyword)
    {
        QStringList hits;
        for (const Section& section : book.getBookCatalog().sections()) {
            int order = 0;
            for (const BookSearchResult& hit : book.pages()->searchInChapterOrSection(section.id, keyword)) {
                // The order of hits starts again at 0 in each combined section.
                EXPECT_EQ(hit.order, order++);
                hits.append(hit.title + ": " + hit.beforeString + '[' + hit.keyWord + ']' + hit.afterString);
            }
        }
        return hits;
    }

    QStringList shelf()
    {
        QStringList ids;
        for (const Column& entry : library->getColumnsFromLocal())
            ids.append(entry.entryId);
        return ids;
    }

    /// The content of every file below a folder, by its path there.
    static QMap<QString, QByteArray> filesIn(const QString& folder)
    {
        QMap<QString, QByteArray> files;
        // Hidden files are included so that leftovers of unfinished work show up in comparisons.
        for (QDirIterator all(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); all.hasNext();) {
            const QString path = all.next();
            // The folder must come without a closing slash, as one more character is cut off. The
            // map sorts by path, so keys can be compared in order.
            files.insert(path.sliced(folder.size() + 1), Files::read(path).value_or("unreadable"));
        }
        return files;
    }

    std::optional<DataEngine> library{std::in_place};
};
