#pragma once

#include "core/Lifetime.h"
#include "store/item/ItemState.h"

struct Notification;

/// Starts, pauses, cancels and deletes the downloads of an item, its trial copy and its parts. It asks no questions.
///
/// Each takes its book by value: the state's own ones are replaced while it works.
class ItemDownloads {
public:
    explicit ItemDownloads(ItemState& item) : item_(item) {}

    /// Keeps the state in step with the downloader, and tells of failures, for as long as `owner` lives.
    void follow(Owner owner);

    /// Starts or goes on with a download, or pauses it while it runs. The item comes onto the shelf.
    void download(Book book);
    void downloadTrialBook();
    /// The installed version stays until the new one has arrived.
    void updateBook(Book book);
    /// Gives up a running or stopped download, with what has arrived.
    void closeDownload(Book book);
    void deleteDownloadedBook(Book book);
    /// Throws away what has arrived of a stopped download, and leaves its record alone. Nothing calls it yet.
    static void removeJobTmpFile(const Book& book);

    /// Every part that is not there or has an update.
    void downloadAll();
    /// Gives up the parts that are on their way.
    void stopAll();

    void favBook();

private:
    void discard(const Book& book);
    void receiverDownloadFailed(const Notification& notice);

    ItemState& item_;
};
