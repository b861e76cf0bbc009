#pragma once

#include "core/Lifetime.h"
#include "kit/ShareItem.h"

class Sharer;

/// What was sent without a network, one file each, until it has gone out or a person has taken it back.
class OfflineQueue {
public:
    struct Entry {
        QString sharerName;
        ShareItem item;
        QString status;
        /// Who was logged in to the app, if anybody.
        QString userId;
    };
    /// Null for a name that is not known.
    using SharerMaker = std::function<std::shared_ptr<Sharer>(const QString& name)>;

    static void add(Owner owner, const Entry& entry, std::function<void(bool kept)> done);

    explicit OfflineQueue(SharerMaker makeSharer) : makeSharer_(std::move(makeSharer)) {}

    /// Sends what waits, oldest first, if there is a network. What a service refuses is offered to the person again.
    void flush();

private:
    void send(const QString& path, const Entry& entry);
    void offerAgain(const QString& path, const Entry& entry, const QString& whatHappened);
    void forgetAndGoOn(const QString& path);

    SharerMaker makeSharer_;
    bool flushing_ = false;
    Lifetime lifetime_;
};
