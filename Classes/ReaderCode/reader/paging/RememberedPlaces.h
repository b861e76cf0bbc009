#pragma once

#include "books/model/BookPosition.h"

#include <functional>
#include <optional>

class NRBookInfo;
class NRBookSectionView;

/// The places in a book to which its reader may come back: where they were reading, the bookmarks, and the page that
/// the last jump has left. All are kept in the stored form.
class RememberedPlaces {
public:
    explicit RememberedPlaces(NRBookInfo& book) : book_(book) {}

    /// A jump is about to leave the page on show. Looking at one hit of a search after another is one jump.
    void leave(const NRBookSectionView& shown, bool forHit);
    /// The reader goes on from where the last jump has led.
    void readOn() { isLookingAtHits_ = false; }
    bool canGoBack() const { return canGoBack_; }
    /// The page that was left; nothing a second time.
    std::optional<BookPosition> goBack();

    /// Has a section that has just been measured look up the places in it that were counted in another size. `then` is
    /// forgotten if another load begins.
    void findIn(NRBookSectionView& view, std::function<void()> then);

private:
    std::vector<BookPosition> placesToFindIn(const NRBookSectionView& view) const;

    NRBookInfo& book_;
    std::optional<BookPosition> left_;
    bool canGoBack_ = false;
    bool isLookingAtHits_ = false;
};
