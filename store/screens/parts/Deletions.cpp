/*
 * Holds a deletion back for 300 ms, then looks for marks on the low-priority queue and asks if
 * there are some. `pending_` has the ids from the request until the deletion or a refusal, which
 * blocks repeats and makes the items pale.
 */
#include "store/parts/Deletions.h"

#include "core/WorkQueues.h"
#include "kit/screens/BSBaseViewController.h"
#include "storecore/shelf/Shelf.h"
#include "ui/screens/Alert.h"

namespace {
constexpr std::chrono::milliseconds kDoubleClick{300};
constexpr double kPale = 0.3;
} // namespace

void Deletions::request(const Book& book, std::function<void()> remove)
{
    if (pending_.contains(book.bookID))
        return;
    pending_.insert(book.bookID);
    onChanged();

    const auto finish = [this, id = book.bookID, remove = std::move(remove)] {
        // Cleared before `remove` runs, so the id can be requested again. `onChanged` is not
        // called here, so showing the result is up to `remove`.
        pending_.remove(id);
        remove();
    };
    MainQueue::after(screen_, kDoubleClick, [this, book, finish] {
        lowPriorityQueue().run(
            screen_, [book] { return Shelf::hasMarks(book); },
            [this, book, finish](bool hasMarks) { hasMarks ? ask(book, finish) : finish(); });
    });
}

void Deletions::ask(const Book& book, std::function<void()> confirmed)
{
    const auto keep = [this, id = book.bookID] {
        // Without this the item would stay pale and ignore further requests.
        pending_.remove(id);
        onChanged();
    };
    Alert::show(screen_, "删除《" + book.displayName + "》？", "书里的高亮、备注和书签会一起删除，重新下载也找不回来。",
                {{"取消", Choice::Role::Cancel, keep}, {"删除", Choice::Role::Destructive, std::move(confirmed)}});
}

double Deletions::alphaOf(const Book& book) const
{
    return pending_.contains(book.bookID) ? kPale : 1;
}
