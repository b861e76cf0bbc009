#include "store/parts/DownloadedItem.h"

#include "books/DataEngine.h"
#include "core/WorkQueues.h"
#include "kit/Routes.h"
#include "kit/screens/BSBaseViewController.h"
#include "storecore/database/BookRecords.h"
#include "storecore/download/ItemFiles.h"

namespace {

enum class Content { Missing, EBook, Lesson, Unreadable };

Content contentOf(const QString& bookId)
{
    const auto files = ItemFiles::of(bookId);
    if (!files || !files->isInstalled())
        return Content::Missing;
    if (const auto entry = DataEngine::sharedInstance().getColumnFromLocal(bookId)) {
        const bool isReadable = entry->roskEntryStatus.type == RoskEntryStatus::kBook && hasPages(entry->fileType);
        return isReadable ? Content::EBook : Content::Unreadable;
    }
    // The library keeps an e-book's own file beside its pages: then it is the library's entry that has been lost.
    const bool wasEBook = QFile::exists(files->folder() + '/' + BookRecords::fileNameFromID(bookId));
    return wasEBook ? Content::Missing : Content::Lesson;
}

} // namespace

void openDownloadedItem(BSBaseViewController& from, const Book& book, std::function<void()> onMissing)
{
    const auto missing = [id = book.bookID, owner = Owner(from), onMissing] {
        BookRecords::updateDownload(DownloadStatus::None, 0, id);
        if (onMissing && owner.alive())
            onMissing();
    };
    // Not on the work queue, where a tap might wait behind another screen's requests.
    lowPriorityQueue().run(
        from, [id = book.bookID] { return contentOf(id); },
        [&from, book, missing](Content content) {
            // A second tap finds the reader of the first in front.
            if (!from.isActive())
                return;
            if (content == Content::Missing) {
                from.displayFailed("找不到书");
                missing();
            } else if (content == Content::EBook && routes().openBook) {
                routes().openBook(from, book.bookID);
            } else if (content == Content::Lesson && routes().openLesson) {
                routes().openLesson(from, {book.bookID, book.displayName, missing});
            } else {
                from.displayFailed("暂时无法打开这种资源");
            }
        });
}
