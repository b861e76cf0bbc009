/*
 * Keeps one follow state for a screen and lets one change at a time go to the server. The state
 * turns when the server accepts, not when the button is tapped, and the shelf's collection is
 * changed before the screen hears of it. The callbacks should be set before `toggle` or
 * `setFollowed` is called, or their news is lost.
 */
#include "store/accounts/AccountFollowing.h"

#include "kit/screens/BSBaseViewController.h"
#include "store/parts/StoreOrder.h"
#include "store/parts/StoreVisits.h"
#include "storecore/database/Collections.h"
#include "ui/screens/Toast.h"
#include "util/KLUtils.h"

AccountFollowing::AccountFollowing(BSBaseViewController& screen, QString accountId, bool followed)
    : screen_(screen), accountId_(std::move(accountId)), followed_(followed)
{
}

void AccountFollowing::setFollowed(bool followed)
{
    // The exchange stores the new value and returns the old one, so repeating the same state
    // doesn't call `onChanged`.
    if (!underWay_ && std::exchange(followed_, followed) != followed)
        onChanged();
}

void AccountFollowing::toggle()
{
    if (underWay_ || !StoreVisits::requireLogin(screen_, "登录后可以关注公众号"))
        return;
    underWay_ = true;
    onChanged();

    const bool follow = !followed_;
    const auto show = Owner(screen_).guard([this, follow](OrderOutcome outcome) {
        // Cleared before the callbacks, so that the button can be enabled again and `setFollowed`
        // is heeded if `onAccepted` leads to it.
        underWay_ = false;
        followed_ = outcome == OrderOutcome::Accepted ? follow : followed_;
        onChanged();
        switch (outcome) {
        case OrderOutcome::Accepted: return onAccepted();
        case OrderOutcome::Refused: return Toast::show("网络异常，请稍后再试");
        case OrderOutcome::Unanswered: return Toast::show(KLUtils::unansweredBy("书城"), Toast::kLasting);
        }
    });
    // The shelf follows the server even if the screen has been left by then.
    const QUrl url =
        BSUtils::podcastRequestUrlWithParams({{"mode", follow ? "follow" : "unFollow"}, {"id", accountId_}});
    // Captures the id by value and not `this`, because this part may run after the object has
    // gone.
    const auto done = [id = accountId_, follow, show = std::function<void(OrderOutcome)>(show)](OrderOutcome outcome) {
        const bool accepted = outcome == OrderOutcome::Accepted;
        if (accepted && follow)
            Collections::collectBook(id);
        else if (accepted)
            Collections::unCollectBook(id);
        show(outcome);
    };
    sendStoreOrder(Owner::app(), url, done);
}
