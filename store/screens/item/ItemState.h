#pragma once

#include "storecore/model/Book.h"

/// What the device knows of the item that a page shows: the item, its trial copy and its parts.
///
/// The records are the truth. Whoever changes one calls `updateModel`, and the page follows.
class ItemState {
public:
    /// A placeholder of the shelf stands for the item that it names.
    explicit ItemState(Book book);

    /// The records have been read again.
    std::function<void()> onChanged = [] {};
    /// Only the progress of this item, trial copy or part has moved.
    std::function<void(const QString& bookId)> onProgress = [](const QString&) {};

    QString libID() const { return bookInfo_.bookID; }
    const Book& bookInfo() const { return bookInfo_; }
    const Book& trialBook() const { return trialBook_; }
    const QList<Book>& subBooks() const { return subBooks_; }
    /// The item, its trial copy or one of its parts; null for any other id.
    const Book* find(const QString& bookId) const;

    /// False while nothing but its id is known, and with that not even its price.
    bool hasRecord() const { return hasRecord_; }
    /// Some version is on the device, even if the download of a newer one has stopped.
    bool isReadable() const { return isReadable_; }
    bool isSeries() const { return !subBooks_.isEmpty(); }
    bool isCollected() const;
    bool isSubscribed() const { return isSubscribed_; }
    /// Its parts and comments are for buyers only. A card has nothing to hold back.
    bool isLocked() const { return bookInfo_.needsPayment() && !bookInfo_.isCard(); }
    bool isAllSubBooksDownloaded() const;
    bool isSomeSubBooksDownloading() const;

    void updateModel();
    /// What the server says of the item now, which is more than its record keeps. Shown from the next update on.
    void takeOffer(const Book& offer) { offer_ = offer; }
    void setProgress(const QString& bookId, double progress);

private:
    void updateBookInfoFromDb();
    /// Of a series: its parts have come, or none of them is out of date any more.
    bool hasNothingToWaitFor() const;

    Book bookInfo_;
    Book trialBook_;
    QList<Book> subBooks_;
    std::optional<Book> offer_;
    bool hasRecord_ = false;
    bool isReadable_ = false;
    bool isSubscribed_ = false;
};
