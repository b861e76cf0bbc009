/*
 * Connects login to the rest of the app: it keeps the login cookie in step with the chosen server,
 * offers the routes to the login and account screens, and checks a stored session once the first
 * frame is up. When an account is left, the cookies of web pages are cleared as well.
 */
#include "account/AccountViewController.h"
#include "account/KemlinLoginViewController.h"
#include "auth/AuthServer.h"
#include "core/CookieJar.h"
#include "core/NotificationCenter.h"
#include "kit/Routes.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "shell/features/Features.h"
#include "ui/screens/Toast.h"
#include "util/Notifications.h"

namespace {

class AccountFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        AuthServer::sharedInstance().setLoginCookie();
        // The cookie is set again after a change of server, since the one from launch was made for
        // the earlier choice.
        NotificationCenter::observe(this, Servers::kChanged, [] { AuthServer::sharedInstance().setLoginCookie(); });
        NotificationCenter::observe(this, Notifications::kAccountLeft, forgetPages);
        routes().logIn = [](ViewController& from, const QString& tip) {
            if (!Servers::isConfigured(Server::Login))
                return Toast::show("还没有设置服务器，暂时无法登录", Toast::kLasting);
            // Without a login server this point is not reached, and the person gets a message
            // instead of a form that could not work.
            const auto screen = makeScreen<KemlinLoginViewController>();
            screen->updateLoginTip(tip);
            from.navigationController()->push(screen);
        };
        routes().openAccount = [](ViewController& from) {
            from.navigationController()->push(makeScreen<AccountViewController>());
        };
    }

    void didAppear() override
    {
        const auto& settings = DictSettings::sharedInstance();
        if (!settings.isLoggedIn())
            return;
        // The answer may come after the person has logged out, so the login is checked again
        // before an expired session is mentioned.
        AuthServer::sharedInstance().autoLogin(this, [&settings](bool valid) {
            if (!valid && settings.isLoggedIn())
                Toast::show(describe(LoginError::SessionExpired), Toast::kLasting);
        });
    }

private:
    /// To pages on which the last person has logged in, such as QQ's, the next one would still be that person.
    static void forgetPages()
    {
        // The predicate accepts every cookie, the app's own login cookie included, which is why
        // that one is set again right after.
        CookieJar::shared().removeIf([](const QNetworkCookie&) { return true; });
        AuthServer::sharedInstance().setLoginCookie();
    }
};

} // namespace

std::unique_ptr<Feature> makeAccountFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<AccountFeature>(app);
}
