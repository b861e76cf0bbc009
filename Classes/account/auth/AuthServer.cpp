/*
 * Logs accounts in and out at the login service and keeps the stored account, the session cookies
 * and the wordbook in step. Requests go through ask(), which holds session cookies back until a
 * reply has proved to be a login. Passwords, outside tokens and the web page each have their own
 * exchange, but a new login passes through beginSession and then loginSucceeded, which stores the
 * account and announces it. session_ counts logins and logouts, so that autoLogin can recognise an
 * answer about an earlier session. The web login spans several calls, joined by webLoginKey_.
 */
#include "auth/AuthServer.h"

#include "KLWordBookManager/KLWordBook.h"
#include "auth/Credentials.h"
#include "auth/SessionCookies.h"
#include "core/Json.h"
#include "core/NotificationCenter.h"
#include "settings/AccountServers.h"
#include "settings/DictSettings.h"
#include "settings/Servers.h"
#include "stats/DictStatistics.h"
#include "util/Notifications.h"

using Percent::Fields;

namespace {

constexpr auto kToken = "DICT-PC";
constexpr qsizetype kLongestToken = 4096;
/// The `tp` of the service's own accounts.
constexpr auto kOwnAccount = "zultoken";
const std::pair<QString, QString> kProduct = {"product", "DICT"};
const std::pair<QString, QString> kWithUserInfo = {"um", "true"};

QUrl endpoint(const QString& name, const Fields& query)
{
    return Servers::url(Server::Login, "/login/acc/" + name + '?' + Percent::query(query));
}

Fields client(const QString& tp)
{
    return {{"app", "mobile"}, kProduct, {"tp", tp}};
}

QUrl loginEndpoint(const Fields& proof)
{
    const Fields form = {{"cf", "7"}, {"show", "true"}, {"format", "json"}};
    return endpoint("login", client(kOwnAccount) + form + proof + Fields{kWithUserInfo});
}

/// The session cookies of an answer count only once it has turned out to be a login. A ticket is good for one request,
/// and the service counts attempts.
void ask(Owner owner, const QUrl& url, const Http::Headers& headers, Http::Done done)
{
    Http::send(owner, {.url = url, .headers = headers, .holdsCookies = SessionCookies::names(), .repeatable = false},
               std::move(done));
}

QJsonObject replyOf(const Http::Response& response)
{
    return Json::parse(response.body).toObject();
}

// The member has to be there and be anything but the JSON value false. A body that is no JSON
// object gives an empty reply, which does not count.
bool saysLoggedIn(const Http::Response& response)
{
    const QJsonObject reply = replyOf(response);
    return response.ok() && reply.contains("login") && reply["login"] != false;
}

// A reply can start a new session only with both a token and a user id, neither of them overlong:
// a token of 4096 characters passes, one of 4097 does not.
bool namesAccount(const QJsonObject& reply)
{
    const QString token = Json::text(reply[kToken]);
    const QString userId = Json::text(reply["userid"]);
    return !token.isEmpty() && token.size() <= kLongestToken && !userId.isEmpty() &&
           userId.size() <= EchoedSetting::kLongest;
}

/// Only such a reply may leave out the token: the stored one is no use to another account.
bool isOfStoredAccount(const QJsonObject& reply)
{
    const auto& settings = DictSettings::sharedInstance();
    const QString userId = Json::text(reply["userid"]);
    return settings.isLoggedIn() && (userId.isEmpty() || userId == settings.authUserId());
}

/// A one-time id for a login, and the key that goes with it.
struct Ticket {
    std::optional<LoginError> error;
    QString pci;
    QString key;
};

void requestTicket(Owner owner, const Fields& kind, std::function<void(const Ticket&)> done)
{
    ask(owner, endpoint("rp", kind + Fields{{"format", "json"}}), {}, [done](const Http::Response& response) {
        const QJsonObject reply = replyOf(response);
        Ticket ticket{.pci = Json::text(reply["pci"]), .key = Json::text(reply["pc"])};
        // A ticket is of use only with both halves, so one missing half makes it an error.
        if (ticket.pci.isEmpty() || ticket.key.isEmpty())
            ticket.error = loginErrorOf(response);
        done(ticket);
    });
}

void logOutsideLogin(const QString& from)
{
    if (from == "tsina" || from == "tsina-normal")
        DictStatistics::logLoginDoneEventFrom("sina");
    else if (QStringList{"qq", "qq-normal", "cqq", "cqq-normal"}.contains(from))
        DictStatistics::logLoginDoneEventFrom("qq");
}

/// The host that gave out the token. No other gets to see it, whatever server is set later.
Setting<QString> tokenIssuer()
{
    return Setting<QString>("kAuthServerHost");
}

QString serviceHost()
{
    return QUrl(Servers::address(Server::Login)).host();
}

void clearAccount(const DictSettings& settings)
{
    // The token goes first, as it is what says "logged in"; loginSucceeded writes it last for the
    // same reason.
    for (const auto* field :
         {&settings.authServerPC, &settings.authUserId, &settings.userImageUrl, &settings.currentUser})
        field->clear();
    settings.authUserName.clear();
}

} // namespace

AuthServer& AuthServer::sharedInstance()
{
    static auto* const shared = new AuthServer;
    return *shared;
}

void AuthServer::setLoginCookie()
{
    const auto& settings = DictSettings::sharedInstance();
    if (!settings.isLoggedIn())
        SessionCookies::clear();
    else if (AccountServers::mayHearOf(settings.authUserId()))
        SessionCookies::restore();
    else // Cookies know no ports and may hold for a whole domain, so they would reach a neighbour of their server.
        SessionCookies::withhold();
}

void AuthServer::loginWithUserName(Owner owner, const QString& userName, const QString& password, Done done)
{
    const Credentials credentials(userName, password);
    ask(owner, loginEndpoint(credentials.fields()), {}, [=, this](const Http::Response& response) {
        const auto error = handleLogin(response);
        // Only a missing or unreadable answer leads to the second, encrypted attempt. A clear
        // refusal such as a wrong password goes straight to the caller and is not sent twice.
        if (error == LoginError::BadReply || error == LoginError::NoAnswer)
            loginEncrypted(owner, credentials, done);
        else
            done(error);
    });
}

void AuthServer::loginEncrypted(Owner owner, const Credentials& credentials, Done done)
{
    requestTicket(owner, client(kOwnAccount) + Fields{{"al", "RE1"}}, [=, this](const Ticket& ticket) {
        const auto cipher = credentials.encrypted(ticket.key);
        // Either the ticket or the encryption can fail. The ticket's own error goes first; a key
        // that yields no cipher is reported as a bad reply.
        if (ticket.error || !cipher)
            return done(ticket.error.value_or(LoginError::BadReply));
        ask(owner, loginEndpoint({{"pci", ticket.pci}}), {{"lo", *cipher}},
            [this, done](const Http::Response& response) { done(handleLogin(response)); });
    });
}

void AuthServer::loginWithToken(Owner owner, const QString& token, const QString& openId, Done done)
{
    Fields query =
        client("tpac") + Fields{{"cf", "7"}, {"f", "1"}, {"show", "true"}, {"format", "json"}, {"access_token", token}};
    // The open id picks the service: without one the token is taken as Sina's, with one as QQ's.
    query += openId.isEmpty() ? Fields{{"acc", kSina}} : Fields{{"acc", kQQ}, {"opid", openId}};
    ask(owner, endpoint("login", query), {},
        [this, done](const Http::Response& response) { done(handleLogin(response)); });
}

std::optional<LoginError> AuthServer::handleLogin(const Http::Response& response)
{
    const QJsonObject reply = replyOf(response);
    if (response.status != 200 || !namesAccount(reply))
        return loginErrorOf(response);
    // The old session's cookies go before the new ones are taken, so the two do not mix. Both
    // steps precede beginSession, so that whoever it notifies finds the new cookies in place.
    SessionCookies::clear();
    SessionCookies::accept(response);
    beginSession(reply);
    return std::nullopt;
}

void AuthServer::beginSession(const QJsonObject& account)
{
    // Makes the answer to an autoLogin that is still under way count as outdated. A mere refresh
    // of the stored account calls loginSucceeded directly and leaves the count alone.
    ++session_;
    AccountServers::note(Json::text(account["userid"]));
    loginSucceeded(account);
}

void AuthServer::loginSucceeded(const QJsonObject& account)
{
    const auto& settings = DictSettings::sharedInstance();
    // What the reply leaves out stays as it was, unless it was somebody else's.
    const QString userId = Json::text(account["userid"]);
    // True only if the reply names a different id. With "a1" stored, a reply with "a1" or no id
    // updates the account, while "b2" first clears it and tells the wordbook of the logout.
    const bool replacesAnother = settings.isLoggedIn() && !userId.isEmpty() && userId != settings.authUserId();
    if (replacesAnother) {
        clearAccount(settings);
        KLWordBook::sharedInstance().didLogout();
    }
    const auto take = [&](const char* member, const auto& setting) {
        if (const QString value = Json::text(account[member]); !value.isEmpty())
            setting.set(value);
    };
    take("userid", settings.authUserId);
    take("username", settings.authUserName);
    take("imageurl", settings.userImageUrl);
    // Read back from the setting, not the reply, so a reply without an id keeps the stored one.
    settings.currentUser.set(settings.authUserId());
    // The issuer changes only together with a token; a reply without one must not tie the old
    // token to another host.
    if (!Json::text(account[kToken]).isEmpty())
        tokenIssuer().set(serviceHost());
    // Last, because the token is what says "logged in" to a launch that finds the settings as they are now.
    take(kToken, settings.authServerPC);

    // Settings are complete and the wordbook knows the user before the notifications go out, so
    // observers find the new account.
    KLWordBook::sharedInstance().didLoginWithUser(settings.authUserId());
    if (replacesAnother)
        NotificationCenter::post(Notifications::kAccountLeft);
    NotificationCenter::post(Notifications::kAccountChanged);
}

void AuthServer::autoLogin(Owner owner, std::function<void(bool)> done)
{
    const auto& settings = DictSettings::sharedInstance();
    // The stored account is not to be named to the present server, so nothing is sent. The answer
    // is posted, not called here, so that the caller gets it later as it would a real one.
    if (settings.isLoggedIn() && !AccountServers::mayHearOf(settings.authUserId())) {
        if (done)
            MainQueue::post(owner, [done] { done(false); });
        return;
    }
    Http::Headers headers;
    const QString token = settings.authServerPC();
    if (!token.isEmpty() && tokenIssuer()() == serviceHost())
        headers.append({kToken, token.toUtf8()});

    const QUrl url = endpoint("co/cq", {{"cf", "7"}, kProduct, kWithUserInfo});
    // Remembers the session that the question is about.
    ask(owner, url, headers, [this, done, checked = session_](const Http::Response& response) {
        const QJsonObject reply = replyOf(response);
        bool valid = true;
        // Someone logged in or out in the meantime. The reply is about the earlier session and is
        // not stored; the present state is the answer.
        if (checked != session_) {
            valid = DictSettings::sharedInstance().isLoggedIn();
        } else if (saysLoggedIn(response) && (isOfStoredAccount(reply) || namesAccount(reply))) {
            SessionCookies::accept(response);
            // A reply about the stored account only refreshes it, even without a token. Another
            // account starts a new session.
            isOfStoredAccount(reply) ? loginSucceeded(reply) : beginSession(reply);
        } else {
            // Only a JSON object with a status below 500 is taken as a verdict against the
            // session. A reply of {"login": false} with status 200 gives false; a 503, an HTML
            // page or no answer gives true, so that an outage does not pass for an expired login.
            valid = !Json::parse(response.body).isObject() || response.status >= 500;
        }
        if (done)
            done(valid);
    });
}

void AuthServer::logout()
{
    ++session_;
    const auto& settings = DictSettings::sharedInstance();
    // Has to come before clearAccount, which empties currentUser. The login screen offers this
    // name again.
    if (const QString user = settings.currentUser(); !user.isEmpty())
        settings.setLastLoginUser(user);
    clearAccount(settings);
    KLWordBook::sharedInstance().didLogout();
    SessionCookies::clear();
    NotificationCenter::post(Notifications::kAccountLeft);
    NotificationCenter::post(Notifications::kAccountChanged);
}

void AuthServer::loginURLWithTp(Owner owner, const QString& tp, std::function<void(WebLogin)> done)
{
    requestTicket(owner, client(tp), [this, tp, done](const Ticket& ticket) {
        if (ticket.error)
            return done({.error = ticket.error});
        // Kept for requestUserInfoAndCookie; the page's address carries only the id that belongs
        // to it.
        webLoginKey_ = ticket.key.toUtf8();
        done({.page = endpoint("login", client(tp) + Fields{{"cf", "7"}, {"pci", ticket.pci}, kWithUserInfo})});
    });
}

QUrl AuthServer::loginSuccessURL()
{
    return Servers::url(Server::Login, "/login/success.html");
}

// Needs the key from loginURLWithTp. It first asks with that key for the account, then checks the
// token it got with a second request. Nothing is stored until both have succeeded, and a failure
// of either gives up the web login.
void AuthServer::requestUserInfoAndCookie(Owner owner, Done done)
{
    const auto fail = [this, done](const Http::Response& response) {
        abandonWebLogin();
        // An empty reply is judged by the response itself; one with content is an answer, and so a
        // refusal.
        done(replyOf(response).isEmpty() ? loginErrorOf(response) : LoginError::Refused);
    };
    ask(owner, endpoint("poll", {kProduct}), {{"pc", webLoginKey_}}, [=, this](const Http::Response& poll) {
        const QJsonObject account = replyOf(poll);
        if (!saysLoggedIn(poll) || !namesAccount(account))
            return fail(poll);
        logOutsideLogin(account["from"].toString());
        const Http::Headers token = {{kToken, Json::text(account[kToken]).toUtf8()}};
        ask(owner, endpoint("co/cq", {kProduct, kWithUserInfo}), token, [=, this](const Http::Response& check) {
            if (!saysLoggedIn(check))
                return fail(check);
            // Cleared on success, so that a later abandonWebLogin, such as the login screen's on
            // release, finds nothing pending and leaves the cookies alone.
            webLoginKey_.clear();
            SessionCookies::accept(poll);
            SessionCookies::accept(check);
            // The poll's reply is used, because that is the one checked for a token and a user id.
            beginSession(account);
            done(std::nullopt);
        });
    });
}

void AuthServer::abandonWebLogin()
{
    // Taking the key out makes a second call do nothing; the cookies are set anew only if a web
    // login was pending.
    if (!std::exchange(webLoginKey_, {}).isEmpty())
        setLoginCookie();
}

QUrl AuthServer::registrationURL()
{
    return Servers::url(Server::Login, "/reg/register?product=duduzirede_vaduro");
}

void AuthServer::getPciForLoginInSafari(Owner owner, std::function<void(QString)> done)
{
    const Http::Headers session = SessionCookies::asHeaders();
    // Without session cookies there is nothing to hand over, so the caller gets an empty string,
    // as it does when the reply has no id.
    if (session.isEmpty())
        return MainQueue::post(owner, [done] { done({}); });
    ask(owner, endpoint("se/cross/first", {kProduct}), session,
        [done](const Http::Response& response) { done(replyOf(response)["pci"].toString()); });
}

QUrl AuthServer::formLoginUrlForSafariWithPci(const QString& pci, const QString& target)
{
    return endpoint("cross/second", {{"pci", pci}, {"ru", target}});
}
