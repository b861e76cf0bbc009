/*
 * Checks the login, fetches a ticket for the browser and opens the pay page through a login
 * address that carries both. One flag spans these asynchronous steps, and every outcome passes
 * through the same closure, which clears it.
 */
#include "store/coins/PayHandOver.h"

#include "auth/AuthServer.h"
#include "core/MainQueue.h"
#include "kit/browser/Links.h"
#include "settings/DictSettings.h"

void PayHandOver::open(const QUrl& payPage, std::function<void(Outcome)> done)
{
    if (std::exchange(underWay_, true))
        return;
    const auto end = [this, done = std::move(done)](Outcome outcome) {
        // Cleared before done runs, so that a callback which redraws its button already reads
        // isUnderWay() as false.
        underWay_ = false;
        done(outcome);
    };
    if (!DictSettings::sharedInstance().isLoggedIn())
        return MainQueue::post(lifetime_, [end] { end(Outcome::NotLoggedIn); });

    AuthServer::sharedInstance().autoLogin(lifetime_, [this, payPage, end](bool valid) {
        if (!valid)
            return end(Outcome::NotLoggedIn);
        AuthServer::sharedInstance().getPciForLoginInSafari(lifetime_, [payPage, end](const QString& pci) {
            if (pci.isEmpty())
                return end(Outcome::NoTicket);
            Links::openInSafari(AuthServer::formLoginUrlForSafariWithPci(pci, payPage.toEncoded()).toEncoded());
            end(Outcome::Opened);
        });
    });
}

void PayHandOver::cancel()
{
    lifetime_.renewLifetime();
    // A cancelled attempt does not reach its closure, so the flag is reset here; otherwise open()
    // would keep returning early.
    underWay_ = false;
}
