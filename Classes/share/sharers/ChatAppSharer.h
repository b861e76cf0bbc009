#pragma once

#include "share/base/Sharer.h"

/// What WeChat and Brelo do alike: a text goes through the form, a picture at once, and the app answers later.
class ChatAppSharer : public Sharer {
public:
    /// The app itself knows who is logged in; this forgets only what an earlier version may have kept.
    void logout() const override;

protected:
    explicit ChatAppSharer(qsizetype largestPicture) : largestPicture_(largestPicture) {}

    /// Both answer false when the app could not be opened. Its answer goes to `peerDidAnswer`.
    virtual bool sendStatus() = 0;
    virtual bool sendImage(const QByteArray& jpeg) = 0;

    int scene() const { return item.isTimeline ? 1 : 0; }

private:
    bool prepareItem() override;
    void show() override;
    bool canShareOffline() const override { return false; }
    void send() override;
    void handedOver(bool opened);

    const qsizetype largestPicture_;
};
