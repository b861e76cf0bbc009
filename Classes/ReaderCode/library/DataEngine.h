#pragma once

#include "books/BookMgr.h"

#include <QUrl>

/// The e-book library: where the store and the reader begin. Usable on any thread.
///
///     const ImportResult result = library.importLocalBook(path);            // on a worker
///     const auto book = library.openBook(result.column().entryId);
///     const BookReadInfo place = book->getBookReadInfo({.fontSize = 4});
///     queue.run(this, [pages = book->pages(), place] { return pages->getBookSectionHtml(place.sectionId); }, show);
///     book->calibratePage(place.sectionId, measuredCount, measuredStarts, {.fontSize = 4});
class DataEngine {
public:
    enum class SearchEngine { Baidu, Wikipedia, Kemlin, BaiduBaike };
    enum class BookStatus { UpToDate, UpdateAvailable };
    enum class DownloadStatus { NotDownloaded, Downloaded };

    static DataEngine& sharedInstance();
    /// It must outlive the books that it opens.
    DataEngine();

    /// The shelf, in the order of arrival.
    std::vector<Column> getColumnsFromLocal();
    /// With the bytes of its cover.
    std::optional<Column> getColumnFromLocal(const QString& bookId);

    /// The same for every book: the library takes in whole files only, and a new edition is the store's business.
    static BookStatus getBookStatus(const Column&) { return BookStatus::UpToDate; }
    static DownloadStatus getBookDownloadStatus(const Column&) { return DownloadStatus::Downloaded; }

    /// Blocks: use it on a worker. A success is announced by "NOTIFICATIONBOOKBEUPLOADED", with a list of the one
    /// Column under "columnsArray".
    ImportResult importLocalBook(const QString& path, const ImportOptions& options = {});

    /// The preview; or the full book, and failing that its trial copy. Null when the library has none.
    std::shared_ptr<OpenBook> openBook(const QString& bookId, bool isPreview = false);

    /// For deleting books.
    BookMgr& getBookMgr() { return bookMgr_; }

    /// The reading service's page for a web search. Empty when no server is set.
    static QUrl getSearchEngineUrlWithKeywords(const QString& keywords, std::optional<SearchEngine> from = {});

private:
    MainDB db_;
    BookMgr bookMgr_;
};
