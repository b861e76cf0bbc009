#pragma once

#include "auth/LoginError.h"

class Credentials;

/// The client of the account service: logs in and out, and keeps the session in the settings and the cookie store.
///
/// Main thread only; every call goes over HTTPS. A login either happens whole, ending with the broadcast
/// kAccountChanged, or changes nothing. Ending the owner abandons a call.
class AuthServer {
public:
    /// No error means logged in.
    using Done = std::function<void(std::optional<LoginError> error)>;

    static AuthServer& sharedInstance();

    /// Puts the cookies of the stored session back, unless a server is set that the account does not belong to. At
    /// launch, before any page or sync, and whenever a server changes.
    void setLoginCookie();

    /// If the plain request is lost or misunderstood, the credentials are sent once more, encrypted. Never after the
    /// server has refused them, or has shown a bad certificate.
    void loginWithUserName(Owner owner, const QString& userName, const QString& password, Done done);

    /// With what an outside service's app has granted: QQ's token comes with an open id, Sina Weibo's without.
    void loginWithToken(Owner owner, const QString& token, const QString& openId, Done done);

    /// Checks the stored session and renews it. False only when the server says that it is over, which logs nobody
    /// out: without a clear answer the session counts as good.
    void autoLogin(Owner owner, std::function<void(bool valid)> done = {});

    /// Needs no network.
    void logout();

    // A login in a web page: open the page, wait for the browser to reach `loginSuccessURL()`, then ask for the
    // account, or give up.
    struct WebLogin {
        std::optional<LoginError> error;
        QUrl page;
    };
    /// The `tp` of the outside services.
    static constexpr auto kQQ = "cqq";
    static constexpr auto kSina = "tsina";
    void loginURLWithTp(Owner owner, const QString& tp, std::function<void(WebLogin)> done);
    static QUrl loginSuccessURL();
    void requestUserInfoAndCookie(Owner owner, Done done);
    /// Takes back whatever cookies an unfinished page has set.
    void abandonWebLogin();

    static QUrl registrationURL();

    // Carrying the session over to the system's browser.
    /// Answers a one-time ticket; empty when there is no session or no ticket.
    void getPciForLoginInSafari(Owner owner, std::function<void(QString pci)> done);
    static QUrl formLoginUrlForSafariWithPci(const QString& pci, const QString& target);

private:
    AuthServer() = default;

    void loginEncrypted(Owner owner, const Credentials& credentials, Done done);
    std::optional<LoginError> handleLogin(const Http::Response& response);
    void loginSucceeded(const QJsonObject& account);
    void beginSession(const QJsonObject& account);

    /// Rises with every change of account, so that the check of an earlier session cannot bring it back.
    int session_ = 0;
    /// What the server knows the web login under way by.
    QByteArray webLoginKey_;
};
