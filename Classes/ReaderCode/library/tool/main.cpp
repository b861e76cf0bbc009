/*
 * A command line tool that imports one book file into a library folder, opens it and prints its
 * contents, then on request the hits of a keyword and the paths of its built pages. The exit
 * status is 2 for a wrong number of files, and 1 when the book cannot be imported or opened or a
 * page cannot be built.
 */
#include "books/DataEngine.h"
#include "core/Paths.h"

#include <QCommandLineParser>
#include <QCoreApplication>
#include <QTemporaryDir>
#include <QTextStream>

namespace {

constexpr PageLayout kLayout;

void printContents(QTextStream& out, const Column& entry, const OpenBook& book)
{
    out << entry.title << (entry.author.name.isEmpty() ? "" : " / ") << entry.author.name << '\n';
    if (!entry.coverImageLink.href.isEmpty())
        out << "cover: " << entry.coverImageLink.href << '\n';
    out << "about " << book.getBookCatalog().pageCount(kLayout) << " pages\n\n";
    for (const Section& section : book.getBookCatalogOriginal().sections()) {
        // Page numbers are shown from one, so an offset of 0 prints as 1. Each level below the top
        // one indents the title by two more blanks.
        out << QString::number(section.pages(kLayout).offset + 1).rightJustified(5) << "  "
            << QString(2 * (section.type - Section::kTopLevel), ' ') << (section.title.isEmpty() ? "-" : section.title)
            << "  (" << section.originalLocalPath << (section.anchor.isEmpty() ? "" : "#") << section.anchor
            << (section.unavailable ? ", missing" : "") << ")\n";
    }
}

bool printPages(QTextStream& out, const OpenBook& book)
{
    out << '\n';
    // Stops at the first page that fails, so the sections after it are neither built nor listed.
    return std::ranges::all_of(book.getBookCatalog().sections(), [&](const Section& section) {
        const auto path = book.pages()->getBookSectionHtmlFilePath(section.id);
        out << path.value_or("cannot build the page of " + section.id) << '\n';
        return path.has_value();
    });
}

void printHits(QTextStream& out, const OpenBook& book, const QString& keyword)
{
    out << '\n';
    for (const Section& section : book.getBookCatalog().sections()) {
        // The match is set in square brackets, and simplified() folds line breaks and runs of
        // blanks, so the text of a hit keeps to one line.
        for (const BookSearchResult& hit : book.pages()->searchInChapterOrSection(section.id, keyword))
            out << hit.title << ": " << (hit.beforeString + '[' + hit.keyWord + ']' + hit.afterString).simplified()
                << '\n';
    }
}

} // namespace

int main(int argc, char** argv)
{
    QCoreApplication application(argc, argv);
    const QCommandLineOption data("data", "Keeps the library in <folder>, not in a temporary one.", "folder");
    const QCommandLineOption pages("pages", "Builds every page and prints its path.");
    const QCommandLineOption search("search", "Prints every hit of <keyword>.", "keyword");
    QCommandLineParser arguments;
    arguments.setApplicationDescription("Imports a copy of a book file and prints its contents.");
    arguments.addHelpOption();
    arguments.addOptions({data, pages, search});
    arguments.addPositionalArgument("file", "An ePub, a text, or a PDF or Office document.");
    arguments.process(application);
    // showHelp() ends the process, so the code below can count on exactly one file.
    if (arguments.positionalArguments().size() != 1)
        arguments.showHelp(2);

    // Only when it is needed: a run that is killed leaves it behind.
    std::optional<QTemporaryDir> temporary;
    // The folder is made only without the data option. It is declared before the library and so is
    // removed after the library has gone.
    if (!arguments.isSet(data) && !temporary.emplace().isValid())
        qFatal("Cannot make a temporary folder");
    // Has to come before the library is made, so that the engine does not start with another
    // folder.
    Paths::setContainer(temporary ? temporary->path() : arguments.value(data));

    DataEngine library;
    const ImportResult result = library.importLocalBook(arguments.positionalArguments().first());
    // A failed import and a book that will not open both end up as a null book, and the message
    // below tells them apart. It goes to the error stream, which keeps the standard output to
    // results.
    const auto book = result ? library.openBook(result.column().entryId) : nullptr;
    if (!book) {
        QTextStream(stderr) << (result ? "无法打开这本书" : result.reason()) << '\n';
        return 1;
    }
    QTextStream out(stdout);
    printContents(out, result.column(), *book);
    if (arguments.isSet(search))
        printHits(out, *book, arguments.value(search));
    // The pages are built only when asked for, and only they can still make the run fail. A search
    // without hits ends with 0.
    return arguments.isSet(pages) && !printPages(out, *book) ? 1 : 0;
}
