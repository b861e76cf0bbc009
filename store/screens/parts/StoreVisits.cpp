/*
 * Opens web pages and the login screen on behalf of the store's screens.
 */
#include "store/parts/StoreVisits.h"

#include "kit/Routes.h"
#include "kit/browser/KemlinSimpleWebviewController.h"
#include "settings/DictSettings.h"
#include "stats/DictStatistics.h"

void StoreVisits::openWebPage(BSBaseViewController& from, const QString& address)
{
    const auto browser = makeScreen<KemlinSimpleWebviewController>();
    browser->openURL(address);
    from.push(browser);
}

bool StoreVisits::requireLogin(BSBaseViewController& from, const QString& tip)
{
    if (DictSettings::sharedInstance().isLoggedIn())
        return true;
    DictStatistics::logBasicEventWithType(EventType::Action, "carvile_comment");
    routes().logIn(from, tip);
    // The caller has to stop on false. Nothing here resumes its action after the login, so the
    // person must start it again.
    return false;
}
