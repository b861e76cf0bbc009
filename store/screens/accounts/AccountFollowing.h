#pragma once

#include "core/Lifetime.h"

#include <QString>

class BSBaseViewController;

/// Whether a verified account is followed, and the way to change that. A followed account stands on the shelf.
class AccountFollowing {
public:
    AccountFollowing(BSBaseViewController& screen, QString accountId, bool followed);

    /// One of the two answers below has changed.
    std::function<void()> onChanged = [] {};
    /// The server has accepted a change.
    std::function<void()> onAccepted = [] {};

    bool isFollowed() const { return followed_; }
    /// A change is on its way to the server; its button waits meanwhile.
    bool isUnderWay() const { return underWay_; }

    /// What the server says. It is not believed while a change is on its way.
    void setFollowed(bool followed);
    /// Follows or unfollows, after a login if need be.
    void toggle();

    static QString buttonTitle(bool followed) { return followed ? "取消关注" : "+关注"; }

private:
    BSBaseViewController& screen_;
    const QString accountId_;
    bool followed_;
    bool underWay_ = false;
};
